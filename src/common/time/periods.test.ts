import { describe, expect, test } from 'vitest';
import { importAt } from '../../testing/setup';
import { correctDateTimepicker } from './periods';

describe('a period whose end does not lie behind its start', () => {
  /** "5 10:00" is ten o'clock on the fifth. */
  const at = (text: string) => {
    const [day = 0, hours, minutes] = text.split(/[ :]/).map(Number);
    return new Date(2026, 4, day, hours, minutes);
  };
  const byStartDay = { triggeredByStartDatepicker: true };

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
    const older = await importAt('6.4', () => import('./periods'));
    expect(older.correctDateTimepicker(at('5 00:00'), at('5 08:00'), byStartDay)[1]).toEqual(at('5 08:00'));
  });
});
