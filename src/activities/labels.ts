import { texts } from '../core/language/texts';

/** What the list and the dialog both say. */
export const labels = texts({
  LabelActivityType: ['Aktivitätstyp', 'Activity Type', "Type d'activité"],
  LabelObject: ['Vorgang', 'Process', 'Processus'],
});
