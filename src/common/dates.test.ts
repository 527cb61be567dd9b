/*
 * Pins down the date helpers with tables of cases: week numbers, steps along the calendar, and the
 * correction of a period whose end is not behind its start. The cases of a period are short texts,
 * which one helper turns into dates of May 2026, so inputs and expected results are built alike.
 * The last test imports the module as version 6.4, because the rule for a whole day depends on the
 * version.
 */
import { describe, expect, test } from 'vitest';
import { importAt } from '../testing/setup';
import { addDay, addMonth, correctDateTimepicker, getWeek, isSameDate, mergeTime } from './dates';

// 1 January 2021 is a Friday, so its week still belongs to 2020. Monday 30 December 2024 already
// opens week 1, a minute after the row before it.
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
  // Where the clocks go forward on 29 March 2026, adding 24 hours would give 11:00 instead of
  // 10:00.
  expect(addDay(beforeChange, 1)).toEqual(new Date(2026, 2, 29, 10));
  expect(beforeChange).toEqual(new Date(2026, 2, 28, 10));
  expect(addMonth(new Date(2023, 0, 31), 1)).toEqual(new Date(2023, 2, 3));
  expect(addMonth(new Date(2023, 10, 15), 3)).toEqual(new Date(2024, 1, 15));
  // The milliseconds stay those of the first date, hence 4 and not 6.
  expect(mergeTime(new Date(2026, 4, 5, 1, 2, 3, 4), new Date(2020, 0, 1, 9, 8, 7, 6))).toEqual(
    new Date(2026, 4, 5, 9, 8, 7, 4),
  );
  expect(isSameDate(new Date(2026, 4, 5), new Date(2026, 4, 5, 23))).toBe(true);
  expect(isSameDate(new Date(2026, 4, 5), new Date(2025, 4, 5))).toBe(false);
  expect(isSameDate(null, null)).toBe(false);
});

describe('a period whose end does not lie behind its start', () => {
  /** "5 10:00" is ten o'clock on the fifth. */
  const at = (text: string) => {
    const [day = 0, hours, minutes] = text.split(/[ :]/).map(Number);
    return new Date(2026, 4, day, hours, minutes);
  };
  const byStartDay = { triggeredByStartDatepicker: true };

  // An early end moves to an hour after the start, but from 23:30 only to 23:31, which is still
  // the same day. From 23:59 the start gives way instead, unless the end is midnight, which then
  // becomes that of the next day. With `oneDayOnly`, an end at 00:00 stands. After a change of the
  // start day, a start at midnight makes a whole day, and an end on an earlier day follows to the
  // new one, keeping its time if that is late enough.
  test.each([
    ['5 10:00', '5 09:00', {}, '5 10:00', '5 11:00'],
    ['5 10:00', '5 10:00', {}, '5 10:00', '5 11:00'],
    ['5 10:00', '5 10:00', { allowEquals: true }, '5 10:00', '5 10:00'],
    ['5 23:30', '5 10:00', {}, '5 23:30', '5 23:31'],
    ['5 23:59', '5 10:00', {}, '5 09:59', '5 10:00'],
    ['5 23:59', '5 00:00', {}, '5 23:59', '6 00:00'],
    ['5 10:00', '6 09:00', {}, '5 10:00', '6 09:00'],
    ['5 22:00', '5 00:00', { oneDayOnly: true }, '5 22:00', '5 00:00'],
    ['5 22:00', '5 21:00', { oneDayOnly: true }, '5 22:00', '5 23:00'],
    ['5 00:00', '5 08:00', byStartDay, '5 00:00', '6 00:00'],
    ['5 00:00', '5 08:00', {}, '5 00:00', '5 08:00'],
    ['7 10:00', '5 12:00', byStartDay, '7 10:00', '7 12:00'],
    ['7 10:00', '5 09:00', byStartDay, '7 10:00', '7 11:00'],
  ])('%s to %s, %o', (start, end, pairRules, expectedStart, expectedEnd) => {
    expect(correctDateTimepicker(at(start), at(end), pairRules)).toEqual([
      at(expectedStart),
      at(expectedEnd),
    ]);
  });

  test('without both dates there is nothing to correct', () => {
    expect(correctDateTimepicker(null, at('5 10:00'))).toEqual([null, at('5 10:00')]);
  });

  test('older versions know no whole day', async () => {
    const dates = await importAt('6.4', () => import('./dates'));
    // The same input gives midnight of the sixth in the table above.
    expect(dates.correctDateTimepicker(at('5 00:00'), at('5 08:00'), byStartDay)[1]).toEqual(at('5 08:00'));
  });
});
