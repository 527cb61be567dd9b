import { expect, test } from 'vitest';
import { correctPeriod, endOf, periodOf } from './period';

const at = (day: number, hour = 0) => new Date(2027, 2, day, hour);
const days = (first: number, last: number) => ({
  ...periodOf(null, null),
  DayTimeOut: at(first),
  DayTimeIn: at(last),
});

test('a stored moment stays as it came, also in the hour that October has twice', () => {
  const secondTime = new Date('2026-10-25T02:30:00+01:00');
  expect(endOf(periodOf(at(10), secondTime))).toEqual(secondTime);
});

test.each([
  ['on the day of the end, without times', days(10, 10), at(10)],
  ['behind the end, without times', days(12, 10), at(12)],
  ['behind the end', periodOf(at(12, 9), at(10, 8)), at(12, 10)],
  ['at midnight on the day of the end', periodOf(at(10), at(10, 8)), at(11)],
])('a start day is picked %s', (_name, period, end) => {
  correctPeriod(period, true);
  expect(endOf(period)).toEqual(end);
});
