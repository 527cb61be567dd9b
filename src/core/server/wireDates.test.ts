/*
 * Sends dates out and reads them back on both sides of 6.5, where the wire changes from UTC to the
 * clock on the wall. The zone belongs to the whole process, so the hook after each test puts `TZ`
 * back.
 */
import { afterEach, expect, test } from 'vitest';
import { importAt } from '../../testing/setup';
import { getTicks, json2date, toWireDate } from './wireDates';

/**
 * `wireDates` picks its rules once, while it loads, so another version needs its own import.
 */
const datesAt = (version: string) => importAt(version, () => import('./wireDates'));

const homeZone = process.env['TZ'];
afterEach(() => void (process.env['TZ'] = homeZone));

test.each([
  ['Europe/Berlin', '6.7', '2024-03-05T14:30:00.000', '2024-03-05T00:00:00.000'],
  ['Europe/Berlin', '6.5', '2024-03-05T14:30:00.000', '2024-03-05T00:00:00.000'],
  ['Europe/Berlin', '6.4', '2024-03-05T13:30:00.000Z', '2024-03-04T23:00:00.000Z'],
  ['Asia/Kathmandu', '6.7', '2024-03-05T14:30:00.000', '2024-03-05T00:00:00.000'],
])('a date goes from %s to a %s server', async (zone, version, moment, day) => {
  process.env['TZ'] = zone;
  const dates = await datesAt(version);
  expect(dates.toWireDate(new Date(2024, 2, 5, 14, 30))).toBe(moment);
  expect(dates.toWireDate(new Date(2024, 2, 5))).toBe(day);
});

test('a newer server tells the clock on the wall, whatever stands behind the seconds', () => {
  for (const end of ['', 'Z', '.123Z', '+05:00']) {
    expect(json2date(`2024-03-05T14:30:00${end}`)).toEqual(new Date(2024, 2, 5, 14, 30));
  }
  expect(json2date(toWireDate(new Date(2024, 9, 27, 2, 30)))).toEqual(new Date(2024, 9, 27, 2, 30));
});

test('an older server may name a zone', async () => {
  const dates = await datesAt('6.4');
  // Holds where the home zone is an hour ahead of UTC in March: 13:30 UTC is 14:30 here.
  expect(dates.json2date('2024-03-05T13:30:00Z')).toEqual(new Date(2024, 2, 5, 14, 30));
  expect(dates.json2date('2024-03-05T14:30:00')).toEqual(new Date(2024, 2, 5, 14, 30));
});

test.each([
  ['6.7', '2027-03-28T01:30:59', '2027-03-28T01:30:59.000'],
  ['6.7', '2027-03-28T01:30:59.9999999Z', '2027-03-28T01:30:59.9999999'],
  ['6.7', '2027-03-28', '2027-03-28T00:00:00.000'],
  ['6.4', '2027-03-28T01:30:59.9999999Z', '2027-03-28T01:30:59.9999999Z'],
  ['6.4', '2027-07-01T01:30:59', '2027-07-01T00:30:59.000Z'],
])('at %s %s goes back as it came, whatever the clocks here do', async (version, came, sent) => {
  process.env['TZ'] = 'Europe/London';
  const dates = await datesAt(version);
  // London skips 01:00 to 02:00 on that March day, so at 6.7 the `Date` cannot hold 01:30:59 and
  // only the kept text brings it back. In July 01:30:59 is summer time, hence 00:30:59 in UTC.
  expect(dates.toWireDate(dates.json2date(came) ?? new Date())).toBe(sent);
});

test.each(['6.4', '6.7'])('at %s a day alone is a day here, and a missing date is none', async (version) => {
  process.env['TZ'] = 'America/New_York';
  const dates = await datesAt(version);
  // Parsed bare, the text would mean midnight UTC, which is still 19:00 on 4 March in New York.
  expect(dates.json2date('2024-03-05')).toEqual(new Date(2024, 2, 5));
  expect([null, undefined, '', 'soon'].map(dates.json2date)).toEqual([null, null, null, null]);
});

test('ticks count the clock on the wall', () => {
  for (const zone of ['America/New_York', 'Asia/Kolkata']) {
    process.env['TZ'] = zone;
    // One day adds 864,000,000,000 ticks to those of 1970. Doubles of this size are 128 apart, and
    // whole days fall on such multiples.
    expect(JSON.stringify(getTicks(new Date(1970, 0, 2)))).toBe('621356832000000000');
    expect(getTicks(new Date(2026, 6, 1)) % 864_000_000_000).toBe(0);
  }
});
