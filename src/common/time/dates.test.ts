/*
 * Checks the date helpers where plain arithmetic goes wrong: at the turn of the year, in short
 * months and when the clocks change.
 */
import { expect, test } from 'vitest';
import { addDay, addMonth, getWeek, isSameDate, mergeTime, toMinute } from './dates';

// For Friday 1 January 2021 the day becomes 1 + 3 - 4 = 0, which is Thursday 31 December 2020.
// That lies 365 days into its year, so the week is 1 + 52 = 53.
test.each([
  [new Date(2021, 0, 1), 53],
  [new Date(2024, 11, 29, 23, 59), 52],
  [new Date(2024, 11, 30), 1],
  [new Date(2026, 0, 4), 1],
  [new Date(2026, 9, 26), 44],
])('%s lies in week %d', (date, week) => {
  expect(getWeek(date)).toBe(week);
});

test('the calendar is followed, and the date given stays as it is', () => {
  const beforeChange = new Date(2026, 2, 28, 10);
  expect(addDay(beforeChange, 1)).toEqual(new Date(2026, 2, 29, 10));
  expect(beforeChange).toEqual(new Date(2026, 2, 28, 10));
  expect(addMonth(new Date(2023, 0, 31), 1)).toEqual(new Date(2023, 2, 3));
  expect(addMonth(new Date(2023, 10, 15), 3)).toEqual(new Date(2024, 1, 15));
  expect(mergeTime(new Date(2026, 4, 5, 1, 2, 3, 4), new Date(2020, 0, 1, 9, 8, 7, 6))).toEqual(
    new Date(2026, 4, 5, 9, 8, 7, 4),
  );
  expect(isSameDate(new Date(2026, 4, 5), new Date(2026, 4, 5, 23))).toBe(true);
  expect(isSameDate(new Date(2026, 4, 5), new Date(2025, 4, 5))).toBe(false);
  expect(isSameDate(null, null)).toBe(false);
});

test('without its seconds a moment stays in its hour, also in the second of two', () => {
  // In Central Europe 02:30 comes twice that night, and the offset +01:00 names the second one.
  expect(toMinute(new Date('2026-10-25T02:30:59.999+01:00'))).toEqual(new Date('2026-10-25T02:30+01:00'));
});
