import { texts } from '../core/texts';

/** What the list and the dialog both say. */
export const labels = texts({
  LabelActivityType: ['Aktivitätstyp', 'Activity Type', "Type d'activité"],
  LabelCaption: ['Bezeichnung', 'Name', 'Désignation'],
  LabelStartDate: ['Startdatum', 'Start Date', 'Date de début'],
  LabelEnddate: ['Enddatum', 'End Date', 'Date de fin'],
  LabelObject: ['Vorgang', 'Process', 'Processus'],
  LabelContact: ['Adresse', 'Address', 'Adresse'],
});
