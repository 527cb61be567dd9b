/*
 * Checks how calendar entries become bars in a week, and the date arithmetic of the month view and
 * its picker. The week cases go through `drawn`, which places a single entry and draws its bar as
 * text, so that each row of the table shows the dates beside the expected picture. The other tests
 * call the functions directly.
 */
import { expect, test } from 'vitest';
import { mondaysOf, queryOf, stepWithinYear } from './month/month';
import { placeBars } from './weekBars';

/** "03-04 10:00" is ten o'clock on the fourth of March 2026. */
const wire = (text: string) => (text ? `2026-${text.replace(' ', 'T')}` : null);
/**
 * `Id` and `IdT` are arbitrary, since placing reads only the dates. An empty text becomes null, a
 * missing date.
 */
const entry = (start: string, end: string) => ({ Id: 1, IdT: 3, StartDate: wire(start), EndDate: wire(end) });

/** The week as a text: a bar's days as "#", with its arrows. */
function drawn(monday: string, start: string, end: string): string {
  const [bar] = placeBars([entry(start, end)], new Date(`2026-${monday}T00:00`));
  if (!bar) return '';
  // A bar with `startDay` 1 and `widthCount` 2 gives ".##....". No bar at all gives an empty text
  // instead of seven dots.
  const days = ('.'.repeat(bar.startDay) + '#'.repeat(bar.widthCount)).padEnd(7, '.');
  return `${bar.hasLeftArrow ? '<' : ''}${days}${bar.hasRightArrow ? '>' : ''}`;
}

// The end is exclusive: until 03-05 00:00 the bar ends on the fourth, one second later it takes
// the fifth too. An entry without length still gets the day on which it starts. The rows on clock
// changes fit Central Europe, 29 March and 25 October 2026; in a zone without these changes they
// pass as ordinary weeks. The last row starts on a Thursday, as the first day need not be a
// Monday.
test.each([
  ['03-02', '03-03 10:00', '03-05 00:00', '.##....'],
  ['03-02', '03-03 10:00', '03-05 00:00:01', '.###...'],
  ['03-02', '03-04 10:00', '03-10 09:00', '..#####>'],
  ['03-09', '03-04 10:00', '03-10 09:00', '<##.....'],
  ['03-09', '03-04 10:00', '03-20 09:00', '<#######>'],
  // Midnight between two weeks belongs to neither bar.
  ['03-02', '03-07 10:00', '03-09 00:00', '.....##'],
  ['03-09', '03-07 10:00', '03-09 00:00', ''],
  ['03-02', '03-09 00:00', '03-09 00:00', ''],
  ['03-09', '03-09 00:00', '03-09 00:00', '#......'],
  ['03-02', '03-04 10:00', '', ''],
  // Weeks in which the clocks change.
  ['03-23', '03-30 00:30', '03-30 09:00', ''],
  ['10-19', '10-24 00:00', '10-26 00:00', '.....##'],
  ['10-19', '10-25 23:15', '10-25 23:45', '......#'],
  ['10-22', '10-24 08:00', '10-27 00:00', '..###..'],
])('in the week from %s, %s to %s is "%s"', (monday, start, end, days) => {
  expect(drawn(monday, start, end)).toBe(days);
});

test('each bar takes the lowest line that is free on all its days, in the order of the answer', () => {
  const entries = [
    entry('03-02 08:00', '03-04 00:00'),
    entry('03-04 00:00', '03-04 09:00'),
    entry('03-02 10:00', '03-04 11:00'),
    entry('03-04 12:00', '03-05 13:00'),
    entry('03-05 08:00', '03-05 09:00'),
  ];
  expect(placeBars(entries, new Date(2026, 2, 2)).map(({ topCount }) => topCount)).toEqual([0, 0, 1, 2, 0]);
});

test.each([
  [2021, 2, 28, '2021-2-1'],
  [2015, 3, 42, '2015-2-23'],
  [2026, 10, 35, '2026-9-28'],
  [2027, 1, 35, '2026-12-28'],
])('%d, month %d, shows %d days from %s', (year, number, days, startdate) => {
  const month = new Date(year, number - 1);
  expect(queryOf(month)).toEqual({ days, startdate });
  // The hour is checked because steps of 24 hours would miss midnight once the clocks have
  // changed, as before 26 October 2026.
  expect(mondaysOf(month).every((day) => day.getDay() === 1 && day.getHours() === 0)).toBe(true);
});

test("the picker's months stay within their year", () => {
  expect(stepWithinYear(new Date(2026, 0), -1)).toEqual(new Date(2026, 11));
  expect(stepWithinYear(new Date(2026, 11), 1)).toEqual(new Date(2026, 0));
});
