import { texts } from '../core/texts';

/** What all parts of the client say in the same words. */
export const commonLabels = texts({
  LabelAdd: ['Hinzufügen', 'Add', 'Ajouter'],
  LabelEdit: ['Bearbeiten', 'Edit', 'Modifier'],
  LabelSave: ['Speichern', 'Save', 'Enregistrer'],
  LabelDelete: ['Löschen', 'Delete', 'Supprimer'],
  LabelCancel: ['Abbrechen', 'Cancel', 'Annuler'],
  LabelClose: ['Schließen', 'Close', 'Fermer'],
  LabelTryAgain: ['Erneut versuchen', 'Try again', 'Essayer à nouveau'],
  LabelNoEntries: ['Keine Einträge', 'No entries', 'Aucune entrée'],
  /** In the empty input of a search. */
  LabelSearch: ['Suchen...', 'Search...', 'Rechercher...'],
  LabelStartDate: ['Startdatum', 'Start Date', 'Date de début'],
  LabelStartTime: ['Startzeit', 'Start time', 'Heure de début'],
  LabelEndDate: ['Enddatum', 'End Date', 'Date de fin'],
  LabelEndTime: ['Endzeit', 'End time', 'Heure de fin'],
});
