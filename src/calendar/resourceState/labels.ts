/*
 * Holds the German, English and French wording for adding and naming a resource state.
 */
import { texts } from '../../core/language/texts';

export const labels = texts({
  LabelAddResourceState: [
    'Ressourcenstatus hinzufügen',
    'Add Resource Status',
    "Ajouter l'État des ressources",
  ],
  resourceState: ['Ressourcenstatus', 'Resource Status', 'État des ressources'],
});
