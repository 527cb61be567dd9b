import { texts } from '../core/texts';

/** What the list and the dialog both say. */
export const labels = texts({
  LabelActivityType: ['Aktivitätstyp', 'Activity Type', "Type d'activité"],
  LabelCaption: ['Bezeichnung', 'Name', 'Désignation'],
  LabelObject: ['Vorgang', 'Process', 'Processus'],
  LabelContact: ['Adresse', 'Address', 'Adresse'],
});
