/*
 * Checks how the end of a job follows its start while a period is picked or typed. Some cases call
 * correctPeriod, the others send single inputs through a PeriodEntry; both change the period
 * object in place, and endOf then joins day and time for the comparison.
 */
import { expect, test } from 'vitest';
import { correctPeriod, endOf, PeriodEntry, periodOf } from './period';

const at = (day: number, hour = 0) => new Date(2027, 2, day, hour);
const days = (first: number, last: number) => ({
  ...periodOf(null, null),
  DayTimeOut: at(first),
  DayTimeIn: at(last),
});

test('a stored moment stays as it came, also in the hour that October has twice', () => {
  // The offset +01:00 marks the second 02:30 of that night. Joined anew from day and clock time,
  // it could turn into the first one.
  const secondTime = new Date('2026-10-25T02:30:00+01:00');
  expect(endOf(periodOf(at(10), secondTime))).toEqual(secondTime);
});

// With both times set, a start on the 12th at 9:00 moves the end to 10:00. Without times the end
// moves only if it lies before the start, and then onto it.
test.each([
  ['on the day of the end, without times', days(10, 10), at(10)],
  ['behind the end, without times', days(12, 10), at(12)],
  ['behind the end', periodOf(at(12, 9), at(10, 8)), at(12, 10)],
  ['at midnight on the day of the end', periodOf(at(10), at(10, 8)), at(11)],
])('a start day is picked %s', (_name, period, end) => {
  correctPeriod(period, true);
  expect(endOf(period)).toEqual(end);
});

// While its time is open the end counts as 23:59, so a start at 9:00 does not push it to the next
// day.
test('an end whose time is left open stays on the day on which it starts', () => {
  const period = { ...days(10, 10), DayTimeOutTime: at(10, 8) };
  new PeriodEntry(period, false).enter('DayTimeOutTime', at(10, 9));
  expect([period.DayTimeIn?.getDate(), period.DayTimeInTime]).toEqual([10, null]);
});

test('a job that is moved into the evening ends on that evening', () => {
  const period = periodOf(at(10, 8), at(10, 18));
  const entry = new PeriodEntry(period, false);
  entry.enter('DayTimeOutTime', at(10, 20));
  expect(endOf(period)).toEqual(at(10, 21));
  entry.enter('DayTimeInTime', at(10, 23));
  expect(endOf(period)).toEqual(at(10, 23));
});

test.each([
  ['a new one with times', true, periodOf(at(10, 8), at(11, 18)), at(21, 18)],
  ['a new one without', true, days(10, 12), at(22)],
  ['a stored one that is passed', false, periodOf(at(10, 8), at(11, 18)), at(21, 18)],
  ['a stored one that is not', false, periodOf(at(10, 8), at(25, 18)), at(25, 18)],
])('a start day is typed, and the end goes along: %s', (_name, isNew, period, end) => {
  const entry = new PeriodEntry(period, isNew);
  // Typing 20 passes through 2, and that interim day must not spoil the distance between start and
  // end.
  for (const day of [2, 20]) entry.enter('DayTimeOut', at(day, 8));
  expect([endOf(period), period.DayTimeInTime === null]).toEqual([end, period.DayTimeOutTime === null]);
  entry.enter('DayTimeIn', at(23, 8));
  // Once the end's day has been entered by hand, a later start no longer moves it, so enter alone
  // can leave the end before the start.
  entry.enter('DayTimeOut', at(24, 8));
  expect(period.DayTimeIn?.getDate()).toBe(23);
});
