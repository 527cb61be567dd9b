import { texts } from '../core/language/texts';

/** What items are described with, here and where they are booked. */
export const itemLabels = texts({
  LabelGroup: ['Gruppe', 'Group', 'Groupe'],
  LabelDays: ['Tage', 'Days', 'Jours'],
  LabelPrice: ['Preis', 'Price', 'Prix'],
  LabelDiscount: ['Rabatt', 'Discount', 'Remise'],
  LabelLocation: ['Lagerort', 'Stock Location', 'Lieu de stockage'],
});

/** Of a workshop activity, which is entered at an item and while scanning. */
export const workshopLabels = texts({
  LabelServiceTyp: ['Auftragstyp', 'Type of Activity', 'Type de mission'],
  LabelDamagedCause: ['Ursache', 'Cause', 'Cause'],
  LabelAttachment: ['Anhang', 'Attachment', 'Pièces jointes'],
});
