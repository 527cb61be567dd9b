/*
 * Checks which rows a record yields and how their values are formatted, with the module imported
 * for a given server version.
 */
import { expect, test } from 'vitest';
import { importAt } from '../testing/setup';

const importRows = (version: '6.2' | '6.7') => importAt(version, () => import('./crmRows'));

test('a record adds the rows that it fills to the nine that always show', async () => {
  const { rowsOfRecord } = await importRows('6.7');
  const rows = rowsOfRecord({
    IdLead: 1,
    Position: 'Buyer',
    Comment: '',
    Industry: null,
    CRMExtension: null,
  });
  // Only the position is filled: the empty comment, the null industry and the missing department
  // and category drop out.
  expect(rows.map(([, value]) => value ?? '')).toEqual(['Buyer', ...Array<string>(9).fill('')]);
});

test('only the budget is formatted, and 0 is a value', async () => {
  const { rowsOfDetails } = await importRows('6.2');
  // The slice skips the five rows before the numbers.
  const valuesOf = (amount: number) =>
    rowsOfDetails({ ProjectsPerYear: 0, BudgetPerYear: amount, Employees: 0, Income: amount })
      .slice(5)
      .map(([, value]) => value);
  expect(valuesOf(1234.5)).toEqual([0, '1,234.50', 0, 1234.5]);
  expect(valuesOf(0)).toEqual([0, '0.00', 0, 0]);
});
