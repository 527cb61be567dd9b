/*
 * Checks how answers of the server become timeline entries for the room plan and the OBU screen,
 * and how `Span` corrects one day when the other is moved. The entry tests build their elements
 * with `element` and convert them for the week from 8 to 15 May 2026. One of them also packs the
 * result, to see which bars share a row.
 */
import { expect, test } from 'vitest';
import { App } from '../core/app.svelte';
import { obuEntries } from './obuEntries';
import { roomEntries } from './roomEntries';
import { Span } from './span.svelte';
import { pack } from './timeline/packing';

// The expected captions, such as 'Taken', are the English ones, so the language has to be set
// before the tests run.
App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en-GB' };

/**
 * Months count from 0, so 4 is May.
 */
const range = { start: new Date(2026, 4, 8), end: new Date(2026, 4, 15) };
const may = (day: number) => `2026-05-${String(day).padStart(2, '0')}T00:00:00`;
const element = (IdT: number, Caption: string | null, from = 9, to = 10, Color: string | null = null) => ({
  ...{ Id: 1, IdT, Caption, Color },
  ...{ StartDate: may(from), EndDate: may(to) },
});
const jobView = { isRoomView: false, showsBookings: true };

test('an availability says what is left of its room', () => {
  // 'many' and null give no number, which is neither above nor below zero, so they end up as
  // 'Taken' just like '0'.
  const answer = ['3', '0', '-2', 'many', null].map((count) => element(74, count));
  expect(roomEntries(answer, range, jobView).map(({ Caption, Color }) => `${Caption}${Color}`)).toEqual([
    ...['#9c9c9d', 'Taken#ffad28', 'Overbooking#ff241a'],
    ...['Taken#ffad28', 'Taken#ffad28'],
  ]);
});

/**
 * The room is dated outside the week but still shows, as rooms take the days of the range. The
 * bookings that only touch the range at 8 or 15 May are dropped, as are kind 75, which has no
 * look, and the booking without an end.
 */
const hall = [
  ...[element(73, 'Hall\r\n400 seats', 1, 2), element(74, '0', 8, 15)],
  ...[element(76, 'Fair\nStand 4', 12, 20, 'red; top: 0'), element(77, 'Set-up', 12, 13, '#FFA')],
  ...[
    element(76, 'Ends as it begins', 1, 8),
    element(76, 'Begins as it ends', 15, 16),
    element(75, 'Use type'),
  ],
  ...[{ ...element(76, 'Undated'), EndDate: null }, element(73, 'Foyer')],
];

// In the job view the booking heads a row that also holds its use; in the room view the two lie in
// separate rows. The empty caption is the spacer before the second room.
test.each([
  [jobView, ['[Hall] Taken', '[Fair] Set-up', '', '[Foyer]']],
  [{ ...jobView, isRoomView: true }, ['[Hall] Taken', 'Fair', 'Set-up', '', '[Foyer]']],
  [{ ...jobView, showsBookings: false }, ['[Hall] Taken', 'Set-up', '', '[Foyer]']],
])('the rooms stand in rows for %j', (view, rows) => {
  const packed = pack(roomEntries(hall, range, view), {
    limitStartDate: range.start,
    limitEndDate: range.end,
    hasSideContainer: true,
  });
  const shown = packed.rows.map((bars, row) =>
    bars
      .filter((bar) => bar.row === row)
      .map(({ entry }) => (entry.EntireRow ? `[${entry.EntireRowCaption}]` : entry.Caption)),
  );
  expect(shown.map((captions) => captions.join(' '))).toEqual(rows);
});

test('a booking keeps its whole caption, gets no colour that is none, and is cut in the job view', () => {
  const booking = { Tooltip: 'Fair\nStand 4', Color: '#FFFFFF', EndDate: range.end, RightDateOverflow: true };
  // Index 2 is the booking, after the room and its availability. It runs until 20 May: the job
  // view cuts it at 15 May, the room view leaves it.
  expect(roomEntries(hall, range, jobView)[2]).toMatchObject(booking);
  expect(roomEntries(hall, range, { ...jobView, isRoomView: true })[2]?.EndDate).toEqual(new Date(may(20)));
});

test.each([
  [true, [0, 27, 0, 14, 9, 4, 8]],
  [false, [0, 27, 0, 14, 9, 8]],
])('the calendars get a header also when the first lies outside; jobs wanted: %s', (showsJobs, kinds) => {
  // 'Past' lies outside the range and is dropped, yet the header of the calendars stays. The
  // caption 'null' counts as empty, and kind 99 is unknown.
  const answer = [
    ...[element(27, 'Past', 1, 2), element(27, 'null'), element(14, 'Group', 1, 2), element(9, 'Date')],
    ...[element(4, 'Job'), element(8, 'Entry'), element(99, 'Unknown')],
  ];
  const entries = obuEntries(answer, range, { showsJobs, eventsCaption: 'Events' });
  expect(entries.map(({ IdTable }) => IdTable)).toEqual(kinds);
  expect(entries.flatMap((entry) => entry.EntireRowCaption || entry.Caption || [])).toEqual([
    'Events',
    'Group',
    'Date',
    'Entry',
  ]);
});

// The end of 15 May 2026 stays for a start exactly one year before it, but a start one day earlier
// gives a plan of one month. One month from 31 January 2028 runs past the 29 days of February to 2
// March.
test.each([
  ['2026-05-14', '2026-05-15'],
  ['2026-05-15', '2026-05-16'],
  ['2025-05-15', '2026-05-15'],
  ['2025-05-14', '2025-06-14'],
  ['2028-01-31', '2028-03-02'],
])('a start moved to %s has its end on %s', (start, end) => {
  const span = new Span(7, () => undefined, new AbortController().signal);
  span.range = range;
  span.changeStart(new Date(`${start}T00:00`));
  expect([span.range.end, span.until]).toEqual(Array(2).fill(new Date(`${end}T00:00`)));
});

// An end on the start day is pushed on by a day. An end before the start takes the start along: 1
// May gives 1 to 2 May.
test.each([
  ['2026-05-09', '2026-05-08', '2026-05-09'],
  ['2026-05-08', '2026-05-08', '2026-05-09'],
  ['2026-05-01', '2026-05-01', '2026-05-02'],
])('an end moved to %s leaves the plan at least one day', (typed, start, end) => {
  const span = new Span(7, () => undefined, new AbortController().signal);
  span.range = range;
  span.changeEnd(new Date(`${typed}T00:00`));
  const expected = { start: new Date(`${start}T00:00`), end: new Date(`${end}T00:00`) };
  expect([span.range, { start: span.from, end: span.until }]).toEqual([expected, expected]);
});
