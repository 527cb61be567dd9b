import { texts } from '../../core/language/texts';
import { rules } from './rules';

export const labels = texts({
  LabelItemSelect: ['Artikel', 'Item', 'Article'],
  LabelItemGroup: [...rules.group, 'Groupe'],
  LabelAddGroup: [...rules.addGroup, 'Groupe'],
});
