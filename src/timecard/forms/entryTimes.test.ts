/*
 * Replays what a user does to the two times of an entry's form and checks the end after each step.
 * A row names the version, whether the entry is new, the opening times, the steps and the expected
 * ends, one for each step. The steps of a row act in turn on one `EntryTimes`, so an end set early
 * on still counts when a later start comes.
 */
import { expect, test } from 'vitest';
import { atTime } from '../../common/time/dates';
import { importAt } from '../../testing/setup';

/** As an input gives it that was empty: on today. */
const at = (text: string) => {
  const [hours = 0, minutes = 0] = text.split(':').map(Number);
  return atTime(new Date(), hours, minutes);
};
const write = (time: Date | null) => time?.toTimeString().slice(0, 5);

// "start 8:00" is typed, "start! 8:00" is picked.
test.each([
  ['6.7', 'new', '00:00 to 00:01', 'start 1:00, start 18:00, start! 23:30', '02:00, 19:00, 00:30'],
  ['6.7', 'new', '00:00 to 01:00', 'end 16:00, start 8:00, start! 17:00', '16:00, 16:00, 16:00'],
  [
    '6.7',
    'new',
    '00:00 to 01:00',
    'start 8:00, end 9:30, start 10:00, start 8:00',
    '09:00, 09:30, 11:30, 09:30',
  ],
  ['6.7', 'new', '00:00 to 01:00', 'start! 18:00, end! 02:00, start! 19:00', '19:00, 02:00, 02:00'],
  ['6.7', 'stored', '09:30 to 10:30', 'start 1:00, start 14:00, start 14:30', '10:30, 15:00, 15:30'],
  ['6.7', 'stored', '08:00 to 17:00', 'start! 20:00, start! 8:00, start! 9:00', '05:00, 17:00, 17:00'],
  ['6.7', 'stored', '08:00 to 17:00', 'end 16:00, start! 17:00', '16:00, 01:00'],
  ['6.7', 'stored', '18:00 to 23:00', 'end! 01:30, start 19:00', '01:30, 01:30'],
  ['6.7', 'stored', '22:00 to 02:00', 'start 3:00, start! 23:00', '02:00, 02:00'],
  ['6.7', 'stored', '00:30 to 01:30', 'start! 23:30, start! 12:30', '01:30, 13:30'],
  ['6.7', 'stored', '07:00 to 08:00', 'start 21:00', '22:00'],
  ['6.7', 'stored', '08:00 to 20:00', 'end 8:00, start 20:00', '08:00, 08:00'],
  ['6.7', 'new', '00:00 to 01:00', 'start 1:00, end 5:00, start 22:00', '02:00, 05:00, 05:00'],
  ['6.4', 'stored', '08:00 to 17:00', 'start! 20:00, start! 8:00, start! 9:00', '05:00, 17:00, 17:00'],
  ['6.2', 'stored', '08:00 to 17:00', 'start! 20:00, start! 8:00, end! 00:00', '21:00, 17:00, 00:00'],
  ['6.1', 'stored', '08:00 to 17:00', 'end! 07:00, start! 10:00, start! 8:00', '09:00, 11:00, 09:00'],
  ['6.1', 'new', '00:00 to 00:00', 'start! 23:30, end! 10:00', '23:31, 23:31'],
])('%s, %s from %s: after %s it ends at %s', async (version, kind, shown, steps, ends) => {
  // The rules are chosen when their module loads, so the class is imported under the version of
  // the row and not at the top.
  const { EntryTimes, timesOf, traceDaysToEnd } = await importAt(version, async () => ({
    ...(await import('./entryTimes.svelte')),
    ...(await import('../times')),
  }));
  const [start = '', end = ''] = shown.split(' to ');
  // No stored period is passed, even for a stored entry; `isNew` alone sets the two kinds apart.
  const options = { isNew: kind === 'new', stored: undefined, tell: traceDaysToEnd };
  const times = new EntryTimes(timesOf({ start: at(start), end: at(end) }), options);
  const seen = steps.split(', ').map((step) => {
    const [, part, isPicked, time = ''] = /^(start|end)(!?) (.+)$/.exec(step) ?? [];
    const picked = part === 'start' ? 'start' : 'end';
    // The setter comes first, as `correct` works on the times that it leaves. At 6.1, with 08:00
    // to 17:00, a picked end of 07:00 is set as it is, and the correction then makes it 09:00.
    times[picked] = at(time);
    if (isPicked) times.correct(picked);
    return write(times.end);
  });
  expect(seen.join(', ')).toBe(ends);
});
