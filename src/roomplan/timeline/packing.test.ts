/*
 * Feeds short lists of entries to pack and compares the rows, row counts and day positions that
 * come out. Rows are written as captions, so a whole layout reads as a few strings. The entries
 * are frozen: packing that wrote to them would throw.
 */
import { expect, test } from 'vitest';
import { addHour } from '../../common/time/dates';
import type { MultiTimelineEntry } from './entry';
import { hasBand, pack, type Packed } from './packing';

const start = new Date(2026, 4, 4);
const limits = { limitStartDate: start, limitEndDate: addHour(start, 72), hasSideContainer: true };

/** Times are hours from the start. */
const entry = (Caption: string, Level: number, from: number, to: number, more = {}): MultiTimelineEntry =>
  Object.freeze({
    ...{ IdObject: 0, IdTable: 0, Color: '#FFFFFF', Caption, Level },
    ...{ StartDate: addHour(start, from), EndDate: addHour(start, to), ...more },
  });
const header = (Caption: string, from = 0, to = 72) => entry(Caption, 4, from, to, { EntireRow: true });

/**
 * A bar with a band or frame stands in each row that it reaches, so only its first one counts
 * here. Captions follow the list, not the time.
 */
const rowsOf = ({ rows }: Packed) =>
  rows.map((bars, row) => bars.flatMap((bar) => (bar.row === row ? bar.entry.Caption : [])).join(' '));

/**
 * By level, u1 and u2 belong to b1, while b2 closes b1 and is a child of B again.
 */
const twoGroups = [
  ...[header('A'), entry('a1', 2, 0, 20), entry('a2', 2, 10, 30), entry('a3', 2, 25, 40)],
  ...[header('B'), entry('b1', 2, 5, 15), entry('u1', 1, 6, 8), entry('u2', 1, 7, 9), entry('b2', 2, 30, 50)],
];

test('the children of a group begin in its row beside a side column, and below it without', () => {
  const packed = pack(twoGroups, limits);
  expect(rowsOf(packed)).toEqual(['A a1 a3', 'a2', 'B b1 b2', 'u1', 'u2']);
  // The own row is counted even where children begin in it: A needs 1 + 2 = 3, though it takes
  // only two rows beside a side column. B needs 1 + 3, as b1 brings two overlapping children.
  expect(packed.bars.map(({ NeededRows }) => NeededRows)).toEqual([3, 1, 1, 1, 4, 3, 1, 1, 1]);
  // A band is found from each of its rows, also when its first is scrolled away.
  expect(packed.rows.map((bars) => bars.find(hasBand)?.entry.Caption).join('')).toBe('AABBB');
  expect(rowsOf(pack(twoGroups, {}))).toEqual(['A', 'a1 a3', 'a2', 'B', 'b1 b2', 'u1', 'u2']);
});

// In the last case b would fit beside a in row 0, but its child needs the row below, where "late"
// lies at the same hours. So b goes to row 2 and x to row 3.
test.each([
  [
    'an entry that needs no row has its children in its own',
    [header('G'), entry('p', 3, 0, 30), entry('J', 2, 5, 25, { RowNeedSpace: false })].concat(
      entry('x1', 1, 5, 10),
      entry('x2', 1, 12, 20),
      entry('x3', 1, 8, 14),
    ),
    ['G p', 'J x1 x2', 'x3'],
  ],
  ['one that ends as the next begins shares its row', [entry('b', 1, 5, 9), entry('a', 1, 0, 5)], ['b a']],
  [
    'a whole-row entry shares none',
    [entry('a', 4, 0, 5), header('B', 6, 9), header('C', 20, 30)],
    ['a', 'B', 'C'],
  ],
  [
    'a level between two others is one more child',
    [entry('p', 5, 0, 9), entry('a', 3, 0, 4), entry('b', 4, 5, 9)],
    ['p', 'a b'],
  ],
  [
    'a level above the first is not lost',
    [entry('a', 3, 0, 9), header('G'), entry('b', 3, 0, 9)],
    ['a', 'G b'],
  ],
  [
    'a parent finds room for its children too',
    [entry('a', 3, 0, 9), entry('late', 2, 20, 30), entry('b', 3, 20, 30), entry('x', 2, 20, 30)],
    ['a', 'late', 'b', 'x'],
  ],
])('%s', (_name, entries, rows) => {
  expect(rowsOf(pack(entries, limits))).toEqual(rows);
});

test('limits cut all but whole-row entries; without them the range is that of the entries', () => {
  const entries = [header('G', -48, 120), entry('a', 1, -6, 96)];
  const [whole, cut] = pack(entries, limits).bars;
  expect(whole).toMatchObject({ from: -2, to: 5 });
  expect(cut).toMatchObject({ from: 0, to: 3, isCutLeft: true, isCutRight: true });
  // The whole-row entry does not count for the range. The other begins on May 3 and ends at
  // midnight of May 8, and the day of that end is included, which makes six.
  expect(pack(entries, {})).toMatchObject({ start: new Date(2026, 4, 3), days: 6 });
  expect(pack([], {})).toMatchObject({ days: 3, rows: [] });
});

test.each(['2026-10-22', '2026-03-26'])(
  'the week from %s, in which the clocks change, has seven equal days',
  (day) => {
    // With a time and no zone the text is read as local midnight; a date alone would be read as
    // UTC.
    const limitStartDate = new Date(`${day}T00:00`);
    const noon = entry('a', 1, 0, 0, {
      StartDate: addHour(limitStartDate, 132),
      EndDate: addHour(limitStartDate, 144).getTime(),
    });
    const packed = pack([noon], { limitStartDate, limitEndDate: addHour(limitStartDate, 168) });
    // By the wall clock 132 / 24 is 5.5 and 144 / 24 is 6. An hour too many in the week would
    // round its length up to 8 days.
    expect(packed).toMatchObject({ days: 7, bars: [{ from: 5.5, to: 6 }] });
  },
);
