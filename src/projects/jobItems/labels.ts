/*
 * Completes the version's German and English wording with the French.
 */
import { texts } from '../../core/language/texts';
import { rules } from './rules';

export const labels = texts({
  LabelItemGroup: [...rules.group, 'Groupe'],
  LabelAddGroup: [...rules.addGroup, 'Groupe'],
});
