import { texts } from '../core/language/texts';

/** What all parts of the client say in the same words. */
export const commonLabels = texts({
  LabelAdd: ['Hinzufügen', 'Add', 'Ajouter'],
  LabelEdit: ['Bearbeiten', 'Edit', 'Modifier'],
  LabelSave: ['Speichern', 'Save', 'Enregistrer'],
  LabelDelete: ['Löschen', 'Delete', 'Supprimer'],
  LabelCancel: ['Abbrechen', 'Cancel', 'Annuler'],
  LabelClose: ['Schließen', 'Close', 'Fermer'],
  LabelBack: ['Zurück', 'Back', 'Retour'],
  LabelSelect: ['Auswählen', 'Select', 'Sélectionner'],
  LabelAll: ['Alle', 'All', 'Tous les'],
  LabelTryAgain: ['Erneut versuchen', 'Try again', 'Essayer à nouveau'],
  LabelNoEntries: ['Keine Einträge', 'No entries', 'Aucune entrée'],
  /** In the empty input of a search. */
  LabelSearch: ['Suchen...', 'Search...', 'Rechercher...'],
  /** What a record is called. */
  LabelCaption: ['Bezeichnung', 'Name', 'Désignation'],
  /** Mostly that of a person or a file. */
  LabelName: ['Name', 'Name', 'Nom'],
  LabelDescription: ['Beschreibung', 'Description', 'Description'],
  LabelNotes: ['Bemerkung', 'Notes', 'Remarque'],
  LabelType: ['Typ', 'Type', 'Type'],
  LabelCategory: ['Kategorie', 'Category', 'Catégorie'],
  LabelStatus: ['Status', 'Status', 'Statut'],
  LabelQuantity: ['Anzahl', 'Quantity', 'Nombre'],
  LabelAddress: ['Adresse', 'Address', 'Adresse'],
  LabelSite: ['Standort', 'Site', 'Site'],
  LabelDate: ['Datum', 'Date', 'Date'],
  LabelStartDate: ['Startdatum', 'Start Date', 'Date de début'],
  LabelStartTime: ['Startzeit', 'Start time', 'Heure de début'],
  LabelEndDate: ['Enddatum', 'End Date', 'Date de fin'],
  LabelEndTime: ['Endzeit', 'End time', 'Heure de fin'],
});
