/*
 * Runs small bills through `billRowsOf` and compares a short picture of the rows: a heading as `#
 * ` with its caption, a line as the category drawn beside it, which is empty where it repeats.
 */
import { expect, test } from 'vitest';
import type { BillOfItemsRow } from '../records';
import { billRowsOf } from './rows';

let lastId = 0;
const line = (IdST2JG: number | null, Group: string | null, Category: string | null): BillOfItemsRow => ({
  ...{ IdST2JG, Group, Category, IdST2J: ++lastId, Caption: 'line' },
});
/**
 * Two group ids under one name: two headings by id, a single one by name.
 */
const twins = [line(1, 'Hall', 'A'), line(2, 'Hall', 'A')];

test.each<[string, BillOfItemsRow[], boolean, string[]]>([
  ['groups of one name, by their ids', twins, true, ['# Hall', 'A', '# Hall', 'A']],
  ['groups of one name, by that name', twins, false, ['# Hall', 'A', '']],
  ['a group without lines', [{ IdST2JG: 1, Group: 'Spares' }], true, ['# Spares']],
  ['lines before the first group', [line(null, null, 'A'), line(1, 'Hall', 'B')], true, ['A', '# Hall', 'B']],
  [
    'a category again after a line without one',
    [line(1, 'Hall', 'A'), line(1, 'Hall', 'A'), line(1, 'Hall', null), line(1, 'Hall', 'A')],
    true,
    ['# Hall', 'A', '', '', 'A'],
  ],
  [
    'a group that comes up twice',
    [line(1, 'Hall', 'A'), line(2, 'Foyer', 'A'), line(1, 'Hall', 'A')],
    false,
    ['# Hall', 'A', '# Foyer', '', '# Hall', ''],
  ],
])('a bill draws %s', (_name, bill, byId, expected) => {
  const rows = billRowsOf(bill, byId);
  expect(rows.map((row) => (row.line ? row.category : `# ${row.caption}`))).toEqual(expected);
  // Matters most for the group that comes up twice: its second heading finds `group Hall` taken
  // and, with four rows before it, becomes `group Hall at 4`.
  expect(new Set(rows.map(({ key }) => key)).size).toBe(rows.length);
});
