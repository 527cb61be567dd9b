/*
 * Checks the rows for an item and for its test result, and the wording by version and language.
 * Rows are compared as complete lists of `label: value`, so a row too many, a missing one or a
 * changed order fails.
 */
import { expect, test } from 'vitest';
import { importAt } from '../testing/setup';
import { labelsIn } from './labels';
import { stockTypeRows, testRows, type Row } from './panels';

const labels = labelsIn(1);
const lines = (rows: Row[]) => rows.map(({ label, value }) => `${label}: ${value}`);

// The first item has three members and so no rows. The second has four, but a width alone makes no
// size, and a price of 0 is left out. The third shows its weight of 0 and a dash for the missing
// height.
test.each([
  [{ Caption: 'Mic', Weight: 1, Width: 2 }, []],
  [{ Caption: 'Mic', Width: 2, RentalPrice: 0, RealPower: null }, ['Barcode: X']],
  [
    { Caption: 'Mic', Weight: 0, Width: 1200.5, Depth: 3 },
    ['Barcode: X', 'Weight: 0,00 kg', 'Width/Height/Depth: 1.200,50 / – / 3,00'],
  ],
])('the item %o has the rows %o', (StockType, expected) => {
  const details = { GlobalizeCulture: 'de', Barcode: 'X', WeightUnit: 'kg', StockType };
  expect(lines(stockTypeRows(details, labels))).toEqual(expected);
});

test('a measure of 0 shows, a limit only above 0, and the day as on the wall', () => {
  // `SubLeakage` is a measure of 0 with a limit of 0, and `GroundWireResistanceLimit` is a limit
  // without a measure, which gets no row.
  const TestResult = {
    ...{ ID: 1, TestDay: '2026-03-02T09:05:00Z', SubLeakage: 0, SubLeakageLimit: 0 },
    ...{ InsulationResistance: 20, InsulationResistanceLimit: 1, GroundWireResistanceLimit: 0.3 },
  };
  expect(lines(testRows({ GlobalizeCulture: 'en-GB', TestResult }, labels))).toEqual([
    'Test Date: 02/03/2026 09:05',
    'Protection category: ',
    'Test type: ',
    'Test Result: ',
    'Insulation Resistance (RISO): 20.00 MOhm ( > 1.00 MOhm)',
    'Substitute Leakage Current (IEA): 0.00 mA',
  ]);
  // The malformed culture name must fall back to English instead of throwing, and a missing day
  // gives the dash.
  expect(testRows({ GlobalizeCulture: 'no such_culture', TestResult: { ID: 1 } }, labels)[0]?.value).toBe(
    '–',
  );
  expect(testRows({ TestResult: { ...TestResult, ID: 0 } }, labels)).toEqual([]);
});

// 6.6 has no French, so language 2 gets its English wording there.
test.each([
  ['6.6', 2, 'Leakage'],
  ['6.7', 2, 'Courant différentiel'],
  ['6.7', 3, 'Differential Leakage Current'],
  ['6.7', null, 'Differenzstrom'],
])('the page of %s speaks language %s', async (version, LNG, text) => {
  const { labelsIn } = await importAt(version, () => import('./labels'));
  expect(labelsIn(LNG).labelTPLeakage).toBe(text);
});
