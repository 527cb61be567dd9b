/*
 * Runs small tables through the chart code and compares the places, colours and texts that come
 * out, without drawing anything. Raw records become a ChartTable in readTable, and the pie, line
 * and bar functions each lay that out on their own. The final cases feed gaps and unreadable
 * values to all three layouts.
 */
import { expect, test } from 'vitest';
import { App } from '../../core/app.svelte';
import { barsOf } from './bars';
import { readTable, type ChartTable } from './chartTable';
import { legendOf } from './legend';
import { dateTickTexts, linesOf } from './lines';
import { slicesOf } from './pie';
import { wrapAxisChartText } from './plot';
import type { ChartValue } from './records';

App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en-GB' };

/**
 * The first data row decides how many series there are, so with rows like A, 5 the caption Two is
 * ignored.
 */
const tableOf = (types: string, ...rows: ChartValue[][]) =>
  readTable([types.split(' '), ['Label', 'One', 'Two'], ...rows]) as ChartTable;

test('a table without a row draws nothing', () => {
  for (const data of [null, [], [['string'], ['Label']]]) expect(readTable(data)).toBeUndefined();
});

test('a pie is sorted by value and coloured in the order received', () => {
  const slices = slicesOf(tableOf('string decimal', ['A', 5], ['B', 2000.5], ['C', 10]));
  expect(slices.map(({ label, color, value }) => [label, color, value])).toEqual([
    ['B', '#ff7f0e', '2,000.5'],
    ['C', '#2ca02c', '10'],
    ['A', '#1f77b4', '5'],
  ]);
  const eleven = Array.from({ length: 11 }, (_, index) => [index, 20 - index]);
  // The rows already descend, so place 10 holds the eleventh label, whose colour wraps round the
  // palette of ten to the first.
  expect(slicesOf(tableOf('integer integer', ...eleven))[10]?.color).toBe('#1f77b4');
});

test('bars stand on the zero line or hang from it, and only several series have a legend', () => {
  const table = tableOf('string decimal decimal', ['A', 100, -400], ['B', null, 50]);
  // The values span -400 to 100, so zero lies a fifth of the way down and the captions start at
  // the bottom.
  const { zero, top, bottom, captionsAt, groups } = barsOf(table, 400);
  const [standing, hanging, missing] = groups.flatMap(({ bars }) => bars);
  expect([standing?.y, standing?.height]).toEqual([top, zero - top]);
  expect([hanging?.y, hanging?.height]).toEqual([zero, bottom - zero]);
  expect([missing?.height, captionsAt]).toEqual([0, bottom]);
  expect(legendOf(table).map(({ label }) => label)).toEqual(['One', 'Two']);

  const positive = tableOf('string integer', ['A', 7], ['B', 9]);
  expect([barsOf(positive, 400).zero, legendOf(positive)]).toEqual([bottom, []]);
});

test.each([
  [
    'days',
    ['2026-02-28', '2026-03-01', '2026-03-07', '2026-03-08'],
    ['28/02/2026', 'Mar', '07/03/2026', 'Sunday'],
  ],
  ['weeks', ['2026-02-22', '2026-03-01', '2026-03-08'], ['22/02/2026', 'Mar', '08/03/2026']],
  ['months', ['2026-12-01', '2027-01-01'], ['Dec', '2027']],
])('ticks that are %s apart can be told apart', (_name, days, texts) => {
  // Without a zone, T00:00 is read as local midnight, which the month and Sunday rules depend on.
  expect(dateTickTexts(days.map((day) => new Date(`${day}T00:00`)))).toEqual(texts);
});

test('a long label is wrapped with all its words', () => {
  expect(wrapAxisChartText('  Open air concert hall', 60)).toEqual(['Open air', 'concert', 'hall']);
});

test.each([
  tableOf('string decimal', [null, null], ['B', 0]),
  tableOf('datetime decimal', ['2026-03-02T00:00:00', 0.25], [null, 0.5], ['soon', 'much']),
  tableOf('integer integer', [2026, 3]),
  tableOf('other', ['no number']),
])('every number of a chart is one, whatever its table holds: $labelType', (table) => {
  const models = [slicesOf(table), linesOf(table, 300), barsOf(table, 300)];
  // JSON writes a NaN or Infinity as null, so the pattern catches bad numbers both as values and
  // inside paths or texts.
  expect(JSON.stringify(models)).not.toMatch(/NaN|null|undefined|"(width|height)":-/);
});
