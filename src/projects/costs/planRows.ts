import { convertToPercentString } from '../../core/language/culture';
import { byVersion } from '../../core/versions';
import { planLabels } from './planLabels';
import type { Amount, CostPlan } from './records';

const rules = byVersion<{ proposedTotal: 'RentalPriceSumNoDiscount' | 'CalcRentalPriceSum' }>({
  '6.0': { proposedTotal: 'RentalPriceSumNoDiscount' },
  '6.4': { proposedTotal: 'CalcRentalPriceSum' },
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

/** The total that "Apply" takes over. */
export const proposedTotalOf = (plan: CostPlan): Amount => plan[rules.proposedTotal];
