/*
 * Checks how cell values are written and read, how levels become a tree, where rows may move and
 * what clicks select. Small helpers build the tables without a server, and a list of levels
 * becomes a table of one column. Texts depend on the culture and currencies in the shared App
 * settings, which are therefore set anew before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { App } from '../../core/app.svelte';
import { getCellValueByColumnName } from './cells';
import { formatOf, toPictureAddress } from './formats';
import { standardSettings, type GridOptions } from './options';
import type { GridTableData } from './records';
import { branchToOpen, isAllowed } from './rows/rowOrder';
import { selectRow } from './selection';
import { GridTable } from './table.svelte';
import { linesOf, treeOf } from './tree';

const tableOf = (data: GridTableData, options?: Partial<GridOptions>) =>
  new GridTable(data, { ...standardSettings, listUrl: '', ...options }, {}, () => 15);

const withLevels = (levels: number[], options?: Partial<GridOptions>) =>
  tableOf({ Columns: [{ Name: 'level' }], Data: levels.map((level) => [level]) }, options);

beforeEach(() => {
  const Currencies = [
    { ID: 1, Symbol: '€' },
    { ID: 2, Symbol: 'CHF' },
  ];
  App.GlobalWebSettings = { LNG: 0, GlobalizeCulture: 'de', Currencies };
});

// Reading back can lose digits: 1234.6 is written as 1.235 and comes back as 1235.
test.for([
  ['n0', 1234.6, '1.235', 1235],
  ['n3', '1,5', '1,500', 1.5],
  ['percent', 0.125, '12,50', 0.125],
  ['currency', 1200, '1.200,00 €', 1200],
  ['P0', 5, '5,00', 5],
  ['date', '2026-03-02T00:00:00', '02.03.2026', '2026-03-02T00:00:00.000'],
  ['datetime', '2026-03-02T09:05:00', '02.03.26 09:05', '2026-03-02T09:05:00.000'],
  ['n2', 'many', '', undefined],
  ['constructor', 7, '', undefined],
] as const)('the format %s writes %s as "%s" and reads it back', ([name, value, text, read]) => {
  expect(formatOf(name).write(value)).toBe(text);
  expect(formatOf(name).read?.(text)).toBe(read);
});

test('a typed moment takes what it leaves out from the one before', () => {
  App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en-US' };
  const { read } = formatOf('datetime');
  // The text lacks the year and the half of the day; 2036 and the afternoon of 17:00 fill them, so
  // 5:30 becomes 17:30.
  expect(read?.('Oct 16 5:30', '2036-10-15T17:00:00')).toBe('2036-10-16T17:30:00.000');
});

test('a row brings its own currency, formats and alignments', () => {
  const Columns = ['idcur', 'format', 'align', 'A', 'B'].map((Name) => ({ Name, Format: 'currency' }));
  // The lists count from behind the three id columns: A's entry first, then B's. A null falls back
  // to the column's format or that format's alignment; currency 9 is not in the settings, so its
  // amount has no symbol.
  const Data = [
    [2, null, null, 1, null],
    [9, ['currency', 'n0'], [null, 'center'], 1, 2],
  ];
  const table = tableOf(
    { Columns, Data, CountIdColumns: 3 },
    { rowFormatColumnName: 'format', rowAlignColumnName: 'align' },
  );
  const cells = [0, 1].flatMap((index) => table.columns.map((column) => table.cellOf(index, column)));
  expect(cells.map(({ text, align }) => `${text}|${align}`)).toEqual([
    '1,00 CHF|right',
    '|right',
    '1,00 |right',
    '2|center',
  ]);
  expect(() => getCellValueByColumnName(Columns, [1], 'A')).toThrow('count(tableColumns) != count(tableRow)');
});

test('a picture has no address of a script', () => {
  const addresses = [
    'javascript:alert(1)',
    'data:text/html,x',
    'data:image/png;base64,AA',
    'https://a.example/b.png',
  ];
  expect(addresses.map(toPictureAddress)).toEqual([undefined, undefined, ...addresses.slice(2)]);
});

test('only a first level above 0 makes a tree, whose lines end with their branch', () => {
  expect(withLevels([0, 1]).columns).toHaveLength(1);
  // Row 0 holds rows 1 to 5, row 1 holds 2 and 3, row 4 holds 5. Expanding on 5 opens 0 and 4 but
  // not 1, so 2 and 3 stay hidden.
  const levels = [2, 1, 0, 0, 1, 0, 2];
  const table = withLevels(levels);
  expect(table.visible).toEqual([0, 6]);
  table.expandOnIndex(5);
  expect(table.visible).toEqual([0, 1, 4, 5, 6]);
  expect([0, 2, 3, 5].map((index) => linesOf(treeOf(levels), index))).toEqual([
    [],
    [true, true],
    [true, false],
    [false, false],
  ]);
});

test('a row of a tree keeps its level when it is moved', () => {
  const table = withLevels([2, 1, 0, 1, 0, 1, 2, 1]);
  table.expand([0, 1]);
  const gaps = [0, 1, 2, 3, 4, 5, 6];
  expect(table.visible).toEqual([0, 1, 2, 3, 5, 6]);
  // Row 5 has level 1. Gap 1 puts it first in the open row 0; gaps 4 and 5 leave it where it
  // stands.
  expect(gaps.filter((gap) => isAllowed(table, 5, gap))).toEqual([1, 4, 5]);
  // Gap 6 lies below row 6, which is closed and one level higher than row 5.
  expect(gaps.map((gap) => branchToOpen(table, 5, gap)).filter(Boolean)).toEqual([6]);
});

test('Ctrl adds one row, Shift a range, and a plain click leaves one or none', () => {
  const onselect = vi.fn();
  const table = withLevels([0, 0, 0, 0, 0], { allowMultiSelect: true, onselect });
  const click = (index: number, keys: MouseEventInit = {}) => {
    selectRow(table, index, new MouseEvent('click', keys));
    return [...table.selected].sort();
  };
  // No row is marked yet, so there is no range, but the next one would begin at 4.
  expect(click(4, { shiftKey: true })).toEqual([]);
  expect(click(0)).toEqual([0]);
  expect(click(4, { ctrlKey: true })).toEqual([0, 4]);
  expect(click(2, { shiftKey: true })).toEqual([0, 2, 3, 4]);
  expect(click(3)).toEqual([3]);
  expect(click(3)).toEqual([]);
  // The range counts once; the first click and the last, which deselects, call nothing.
  expect(onselect).toHaveBeenCalledTimes(4);
});
