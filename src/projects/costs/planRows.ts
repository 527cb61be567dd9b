import { convertToPercentString } from '../../core/language/culture';
import { texts, type Text } from '../../core/language/texts';
import { byVersion } from '../../core/versions';
import type { Amount, CostPlan } from './records';

type Caption =
  'LabelMaterialDiscount' | 'LabelDiscountValue' | 'LabelGenericResource' | 'LabelRentalPriceSum';

interface Rules extends Record<Caption | 'LabelCalcRentalPriceSum', Text> {
  /** The total that "Apply" takes over. */
  proposedTotal: 'RentalPriceSumNoDiscount' | 'CalcRentalPriceSum';
}

const { proposedTotal, ...captions } = byVersion<Rules>({
  '6.0': {
    proposedTotal: 'RentalPriceSumNoDiscount',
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
    proposedTotal: 'CalcRentalPriceSum',
    LabelCalcRentalPriceSum: ['Gesamtsumme kalkuliert', 'Total calculated', 'Total calculé'],
  },
});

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

/** What one kind of work brings and costs. */
export interface PlanRow {
  caption: string;
  income: Amount;
  expenses: Amount;
  share: string;
}

/** The share of the income that is left. Nothing where an amount is missing, which is not the same as 0. */
export function PercentOf(income: Amount, expenses: Amount): string {
  if (typeof income !== 'number' || typeof expenses !== 'number') return '';
  const shareWithoutIncome = expenses === 0 ? 0 : -1;
  const share = income === 0 ? shareWithoutIncome : 1 - expenses / income;
  return `${convertToPercentString(100 * share)} %`;
}

function row(caption: string, income: Amount, expenses?: Amount): PlanRow {
  return { caption, income, expenses, share: PercentOf(income, expenses) };
}

const unlessZero = ({ income, expenses }: PlanRow): boolean => income !== 0 || expenses !== 0;

/** Manufacturing, generic resources and rooms are rare, and have a row only in the plans that have them. */
export function planRowsOf(plan: CostPlan) {
  const manufacturing = row(planLabels.LabelManufactoring, plan.ItemTotalManufacturingPrice, 0);
  const generic = row(planLabels.LabelGenericResource, plan.GenResIncome, plan.GenResExpensePlan);
  return {
    items: row(planLabels.LabelMaterial, plan.ItemIncome, plan.ItemExpensePlan),
    itemDetails: [manufacturing].filter(unlessZero),
    resources: row(planLabels.LabelRessource, plan.ResourceIncome, plan.ResourceExpensePlan),
    resourceDetails: [
      row(planLabels.LabelPersonal, plan.StaffIncome, plan.StaffExpensePlan),
      row(planLabels.LabelVehicle, plan.VehicleIncome, plan.VehicleExpensePlan),
      ...[generic].filter(unlessZero),
    ],
    resourceSum: row(planLabels.LabelRessourceSum, plan.ResourceIncome, plan.ResourceExpensePlan),
    rooms: plan.RoomIncome === 0 ? undefined : row(planLabels.LabelRooms, plan.RoomIncome),
  };
}

export const proposedTotalOf = (plan: CostPlan): Amount => plan[proposedTotal];
