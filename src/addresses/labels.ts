import { texts } from '../core/texts';

/** What several screens of addresses say. */
export const labels = texts({
  chooseAddress: ['Adresse wählen', 'Choose address', 'Choisir une adresse'],
  noEntries: ['Keine Einträge', 'No entries', 'Aucune entrée'],
});
