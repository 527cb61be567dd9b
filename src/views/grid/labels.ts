/*
 * Captions of the grid, each in the order German, English, French.
 */
import { texts } from '../../core/language/texts';

export const labels = texts({
  LabelAction: ['Aktion', 'Action', 'Action'],
  LabelColumn: ['Spalten', 'Columns', 'Colonnes'],
  level: ['Ebene', 'Level', 'Niveau'],
  move: ['Verschieben', 'Move', 'Déplacer'],
});
