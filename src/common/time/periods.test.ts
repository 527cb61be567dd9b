import { describe, expect, test } from 'vitest';
import { importAt } from '../../testing/setup';
import { correctDateTimepicker, EndOfStart } from './periods';

/** "5 10:00" is ten o'clock on the fifth. */
const at = (text: string) => {
  const [day = 0, hours, minutes] = text.split(/[ :]/).map(Number);
  return new Date(2026, 4, day, hours, minutes);
};

describe('a period whose end does not lie behind its start', () => {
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

describe('the end of a period that is being entered', () => {
  test.each([
    [
      'an appointment',
      { goesAlong: true, keepsLength: true },
      '5 17:43 to 5 18:43',
      '',
      '5 01:00, 5 09:00, 7 09:00, 4 17:43',
      '5 02:00, 5 10:00, 7 10:00, 4 18:43',
    ],
    [
      'a stored work time',
      { goesAlong: false, keepsLength: true },
      '5 13:00 to 5 14:30',
      '',
      '5 01:00, 5 16:00, 7 09:00',
      '5 14:30, 5 17:30, 7 10:30',
    ],
    [
      'a new job',
      { goesAlong: true },
      '5 08:00 to 5 18:00',
      '',
      '20 08:00, 20 14:00, 20 20:00, 20 08:00',
      '20 18:00, 20 18:00, 20 21:00, 20 18:00',
    ],
    [
      'a stored job of some days',
      { goesAlong: false },
      '5 08:00 to 7 17:00',
      '',
      '6 08:00, 9 08:00, 5 08:00',
      '7 17:00, 11 17:00, 7 17:00',
    ],
    [
      'an appointment, with its time set',
      { goesAlong: true, keepsLength: true },
      '5 17:43 to 5 18:43',
      'time 5 12:00',
      '5 18:00, 5 09:00, 7 09:00',
      '5 12:00, 5 12:00, 7 12:00',
    ],
    [
      'a stored job, with its time set',
      { goesAlong: false },
      '5 08:00 to 5 17:00',
      'time 5 12:00',
      '5 18:00, 7 09:00',
      '5 12:00, 7 12:00',
    ],
    [
      'a new job, with its day set',
      { goesAlong: true },
      '5 17:43 to 5 18:43',
      'day 6 12:00',
      '5 09:00, 7 09:00',
      '6 12:00, 6 12:00',
    ],
  ])('%s', (_name, entryRules, first, set, starts, ends) => {
    const [start = '', end = ''] = first.split(' to ');
    const endOfStart = new EndOfStart({ start: at(start), end: at(end) }, entryRules);
    const [, part, setEnd = ''] = /^(time|day) (.+)$/.exec(set) ?? [];
    if (part) endOfStart.set(part as 'time' | 'day', { start: at(start), end: at(setEnd) });
    expect(starts.split(', ').map((text) => endOfStart.at(at(text)))).toEqual(ends.split(', ').map(at));
  });
});
