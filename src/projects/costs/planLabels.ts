/*
 * Gives the cost plan's captions in German, English and French, in that order. Captions whose
 * wording depends on the server's version are chosen by `byVersion` and then merged with the
 * constant ones into a single set.
 */
import { texts, type Text } from '../../core/language/texts';
import { byVersion } from '../../core/versions';

/**
 * Each name here needs an entry under '6.0', the first version listed.
 */
type Reworded =
  | 'LabelMaterialDiscount'
  | 'LabelDiscountValue'
  | 'LabelGenericResource'
  | 'LabelRentalPriceSum'
  | 'LabelCalcRentalPriceSum';

/**
 * A later entry names only what it changes: '6.4' rewords the calculated total alone, so the other
 * four rely on `byVersion` keeping their '6.3' wording. "Generische Ressourcen", for example,
 * becomes "Arbeitsmittel" with '6.3'.
 */
const captions = byVersion<Record<Reworded, Text>>({
  '6.0': {
    LabelMaterialDiscount: ['Material Rabatt', 'Items Discount'],
    LabelDiscountValue: ['Rabatt Betrag', 'Discount amount'],
    LabelGenericResource: ['Generische Ressourcen', 'Generic Resources'],
    LabelRentalPriceSum: ['Auftragssumme', 'Total'],
    LabelCalcRentalPriceSum: ['Auftragssumme unrabattiert', 'Total No Discount'],
  },
  '6.3': {
    LabelMaterialDiscount: ['Jobmaterialrabatt', 'Item Discount', 'Remise sur le matériel'],
    LabelDiscountValue: ['Rabatt Betrag', 'Discount Amount', 'Montant de la remise'],
    LabelGenericResource: ['Arbeitsmittel', 'Generic Resource', 'Outils de travail'],
    LabelRentalPriceSum: ['Gesamtsumme', 'Total', 'Total'],
    LabelCalcRentalPriceSum: ['Gesamtsumme unrabattiert', 'Total without discount'],
  },
  '6.4': {
    LabelCalcRentalPriceSum: ['Gesamtsumme kalkuliert', 'Total calculated', 'Total calculé'],
  },
});

/**
 * The versioned captions are spread first, so a name repeated below would replace its wording for
 * every version.
 */
export const planLabels = texts({
  ...captions,
  LabelIncome: ['Erlöse', 'Income', 'Produits'],
  LabelExpenses: ['Aufwendungen', 'Expenses', 'Charges'],
  LabelPart: ['Anteil', 'Share', 'Part'],
  LabelMaterial: ['Material', 'Items', 'Matériel'],
  LabelManufactoring: ['Fertigung', 'Manufacturing', 'Fabrication'],
  LabelRessource: ['Ressourcen', 'Resources', 'Ressources'],
  LabelPersonal: ['Personal', 'Staff', 'Personnel'],
  LabelVehicle: ['Fahrzeuge', 'Vehicles', 'Véhicules'],
  LabelRessourceSum: ['Ressourcensumme', 'Resource total', 'Total des ressources'],
  LabelRooms: ['Räume', 'Rooms', 'Salles'],
  LabelTax: ['MwSt', 'Tax', 'TVA'],
  LabelRentalPriceSumInc: ['Brutto', 'Total incl. Tax', 'Total TTC'],
  LabelApply: ['übernehmen', 'Apply', 'Appliquer'],
  fixDiscount: ['Rabatt fixieren', 'Fix discount', 'Fixer la remise'],
});
