/*
 * Pins down how a cost plan becomes captioned rows with a share, and which total each version
 * proposes. The first table feeds PercentOf directly, the second reads the rows of planRowsOf back
 * as text, and the third loads the module for a given version, because its rules are picked at
 * module level.
 */
import { expect, test } from 'vitest';
import { importAt } from '../../testing/setup';
import { PercentOf, planRowsOf } from './planRows';
import type { CostPlan } from './records';

// 200 and 50 give 1 - 50 / 200 = 0.75. An income of 0 cannot be divided by, so it yields a fixed 0
// or -1.
test.each([
  [200, 50, '75.00 %'],
  [100, 150, '-50.00 %'],
  [0, 0, '0.00 %'],
  [0, 30, '-100.00 %'],
  [null, 30, ''],
  [200, undefined, ''],
])('of an income of %s with expenses of %s, the share is "%s"', (income, expenses, share) => {
  expect(PercentOf(income, expenses)).toBe(share);
});

/**
 * Real zeros, since only an amount of exactly 0 drops a row: the plan `{}` keeps all three.
 */
const none = { ItemTotalManufacturingPrice: 0, GenResIncome: 0, GenResExpensePlan: 0, RoomIncome: 0 };

test.each<[CostPlan, string[]]>([
  [none, []],
  [{ ...none, GenResExpensePlan: 5 }, ['Arbeitsmittel -100.00 %']],
  [{ ...none, ItemTotalManufacturingPrice: 80, RoomIncome: 9 }, ['Fertigung 100.00 %', 'Räume ']],
  [{}, ['Fertigung ', 'Arbeitsmittel ', 'Räume ']],
])('the rare rows of %o are %o', (plan, expected) => {
  const { itemDetails, resourceDetails, rooms } = planRowsOf(plan);
  // The first two resource rows, staff and vehicles, are there in every plan and are cut off.
  const rows = [...itemDetails, ...resourceDetails.slice(2), ...(rooms ? [rooms] : [])];
  expect(rows.map(({ caption, share }) => `${caption} ${share}`)).toEqual(expected);
});

test.each([
  ['6.2', 'Auftragssumme unrabattiert', 1],
  ['6.3', 'Gesamtsumme unrabattiert', 1],
  ['6.4', 'Gesamtsumme kalkuliert', 2],
])('%s proposes the total "%s"', async (version, caption, total) => {
  const { proposedTotalOf } = await importAt(version, () => import('./planRows'));
  const { planLabels } = await import('./planLabels');
  expect(planLabels.LabelCalcRentalPriceSum).toBe(caption);
  expect(proposedTotalOf({ RentalPriceSumNoDiscount: 1, CalcRentalPriceSum: 2 })).toBe(total);
});
