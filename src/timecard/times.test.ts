/*
 * Checks which period is saved for times typed into a form, under the rules of several versions.
 * Short texts go in and come out: `day`, `times` and `stored` turn a table row into dates, the
 * module loaded by `at` counts the days to the end and places the period, and `written` makes text
 * of the result. The last two tests cover the doubled hour in October and a corrected end.
 */
import { describe, expect, test } from 'vitest';
import { importAt } from '../testing/setup';
import type { Period } from './times';

const at = (version: string) => importAt(version, () => import('./times'));

/** `03-05 22:00` lies in 2026, when the clocks change on 03-29 and 10-25. */
const moment = (text: string) => new Date(`2026-${text.replace(' ', 'T')}`);
const day = (text: string) => moment(`${text} 00:00`);
/**
 * Swedish dates read `2026-03-05 22:00:00`, of which this keeps `03-05 22:00`. The year and the
 * seconds are not compared.
 */
const write = (date: Date) => date.toLocaleString('sv').slice(5, 16);

function periodOf(text: string, read: (part: string) => Date): Period {
  const [start = '', end = ''] = text.split(' to ');
  return { start: read(start), end: read(end) };
}
const times = (text: string) => periodOf(text, (time) => new Date(`2001-01-10T${time}`));
/**
 * An empty text means a new entry, with nothing stored.
 */
const stored = (text: string) => (text ? periodOf(text, moment) : undefined);
const written = (period: Period | undefined) => period && `${write(period.start)} to ${write(period.end)}`;

describe('a recording', () => {
  test.each([
    ['6.7', '03-05', '22:00 to 02:00', '', '03-05 22:00 to 03-06 02:00'],
    ['6.7', '03-05', '08:00 to 08:00', '', '03-05 08:00 to 03-05 08:00'],
    ['6.7', '03-29', '22:00 to 02:30', '', '03-29 22:00 to 03-30 02:30'],
    ['6.7', '10-24', '22:00 to 06:00', '', '10-24 22:00 to 10-25 06:00'],
    ['6.7', '12-31', '22:00 to 00:00', '', '12-31 22:00 to 01-01 00:00'],
    ['6.7', '03-07', '08:00 to 09:00', '03-05 08:00:30 to 03-06 09:00:10', '03-07 08:00 to 03-08 09:00'],
    ['6.7', '03-05', '08:15 to 10:00', '03-05 08:00 to 03-06 10:00', '03-05 08:15 to 03-06 10:00'],
    ['6.7', '03-05', '22:00 to 23:30', '03-05 22:00 to 03-06 06:00', '03-05 22:00 to 03-05 23:30'],
    ['6.2', '03-05', '22:00 to 00:00', '', '03-05 22:00 to 03-06 00:00'],
    ['6.2', '03-05', '22:00 to 02:00', '', undefined],
    ['6.1', '03-05', '22:00 to 00:00', '', undefined],
    ['6.1', '03-05', '08:00 to 08:00', '', undefined],
    ['6.1', '03-05', '22:00 to 02:00', '03-05 22:00 to 03-06 02:00', '03-05 22:00 to 03-06 02:00'],
  ])('%s on %s from %s, stored as "%s", is saved as %s', async (version, date, typed, before, expected) => {
    const { periodOfTrace, traceDaysToEnd, untoldDaysToEnd } = await at(version);
    const period = stored(before);
    // Times of 08:00 to 09:00 tell 0 days, but the stored dates 03-05 and 03-06 are 1 apart, so 1
    // is kept and a move to 03-07 ends on 03-08. Where both agree this is undefined, and the
    // default parameter counts from the typed times instead.
    const days = untoldDaysToEnd(period, traceDaysToEnd);
    expect(written(periodOfTrace(day(date), times(typed), period, days))).toBe(expected);
  });
});

describe('a work time', () => {
  const dayShift = '03-05 08:00 to 03-05 17:00';
  const nightShift = '03-28 22:00 to 03-29 06:00';

  test.each([
    ['6.7', '03-05', '22:00 to 06:00', '', '03-05 22:00 to 03-06 06:00'],
    ['6.4', '10-25', '08:00 to 08:00', '', '10-25 08:00 to 10-26 08:00'],
    ['6.3', '03-05', '08:00 to 08:00', '', '03-05 08:00 to 03-05 08:00'],
    ['6.3', '03-05', '22:00 to 06:00', dayShift, '03-05 22:00 to 03-06 06:00'],
    ['6.7', '03-05', '08:00 to 00:00', dayShift, '03-05 08:00 to 03-06 00:00'],
    ['6.7', '03-05', '18:00 to 01:30', dayShift, '03-05 18:00 to 03-06 01:30'],
    ['6.7', '03-05', '08:00 to 08:00', dayShift, '03-05 08:00 to 03-05 08:00'],
    ['6.7', '03-05', '09:00 to 09:00', '03-05 08:00 to 03-05 08:00', '03-05 09:00 to 03-05 09:00'],
    ['6.7', '03-28', '22:00 to 06:00', nightShift, '03-28 22:00 to 03-29 06:00'],
    ['6.4', '03-29', '22:00 to 02:30', nightShift, '03-29 22:00 to 03-30 02:30'],
    ['6.7', '03-28', '22:00 to 23:00', nightShift, '03-28 22:00 to 03-28 23:00'],
    ['6.7', '03-05', '08:15 to 09:00', '03-05 08:00 to 03-07 09:00', '03-05 08:15 to 03-07 09:00'],
    ['6.7', '03-05', '07:45 to 08:00', '03-05 08:00 to 03-06 08:00', '03-05 07:45 to 03-06 08:00'],
    ['6.3', '01-12', '08:00 to 10:00', '01-12 08:00 to 01-13 10:00', '01-12 08:00 to 01-13 10:00'],
  ])('%s on %s from %s, stored as "%s", is saved as %s', async (version, date, typed, before, expected) => {
    const { periodOfWorkTime, untoldDaysToEnd, workTimeDaysToEnd } = await at(version);
    const period = stored(before);
    // Stored from 08:00 to 08:00 of the next day, an entry keeps its 1 day when the start becomes
    // 07:45, since equal times of a stored entry tell 0.
    const days = untoldDaysToEnd(period, workTimeDaysToEnd);
    expect(written(periodOfWorkTime(day(date), times(typed), period, days))).toBe(expected);
  });
});

test('a night that ends in the hour that October has twice goes back as it came', async () => {
  const { periodOfTrace, periodOfWorkTime, timesOf } = await at('6.4');
  // The offset picks the second 02:30 of that night. Without one, JavaScript takes a local time to
  // be the first, an hour earlier, so the stored end has to come back unchanged.
  const night = { start: moment('10-24 22:00'), end: new Date('2026-10-25T02:30:00+01:00') };
  for (const periodOf of [periodOfTrace, periodOfWorkTime]) {
    expect(periodOf(day('10-24'), timesOf(night), night)).toEqual(night);
  }
});

test.each([
  ['03-03 22:00', '03-05 06:30', '03-04'],
  ['03-03 08:00', '03-04 08:00', '03-04'],
  ['03-03 08:00', '03-04 08:30', '03-03'],
  ['03-03 08:00', '03-01 07:00', '03-01'],
  ['03-28 08:00', '03-29 08:30', '03-29'],
  ['10-24 08:00', '10-27 07:00', '10-25'],
])('work from %s with the corrected end %s ends on %s', async (start, end, expected) => {
  const { dayWithin24Hours, timeOf } = await at('6.7');
  // From 03-03 22:00 to 03-05 06:30 are 32.5 hours, so the end moves to 03-04, the first 06:30
  // after the start. Exactly 24 hours are still allowed, and an end before the start keeps its
  // day.
  const corrected = dayWithin24Hours(moment(start), day(end.slice(0, 5)), timeOf(moment(end)));
  expect(write(corrected).slice(0, 5)).toBe(expected);
});
