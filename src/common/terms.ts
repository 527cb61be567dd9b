import { texts } from '../core/language/texts';

/** Words that several features use. They stand apart from `commonLabels`, which is loaded at every start. */
export const terms = texts({
  LabelCompany: ['Firma', 'Company', 'Société'],
  LabelContactPerson: ['Ansprechpartner', 'Contact', 'Personne de contact'],
  /** The user who is responsible for a record. */
  LabelManager: ['Bearbeiter', 'Manager', 'Responsable'],
  LabelHeadData: ['Kopfdaten', 'Main Data', "Données d'en-tête"],
  LabelText: ['Text', 'Text', 'Texte'],
  LabelComment: ['Kommentar', 'Notes', 'Commentaire'],
  LabelItem: ['Artikel', 'Item', 'Article'],
  LabelItemCaption: ['Artikelbezeichnung', 'Item Name', "Désignation de l'article"],
  LabelResourceType: ['Ressourcentyp', 'Resource Type', 'Type de ressource'],
  LabelOpenJob: ['Job öffnen', 'Open Job', "Ouvrir l'Job"],
  LabelCost: ['Kosten', 'Costs', 'Coûts'],
  LabelTotal: ['Gesamt', 'Total', 'Total'],
  LabelView: ['Ansicht', 'View', 'Vues'],
  LabelUpload: ['Hochladen', 'Upload', 'Télécharger'],
  LabelYes: ['Ja', 'Yes', 'Oui'],
  LabelNo: ['Nein', 'No', 'Non'],
});
