/*
 * Types times and days into an EndCorrection and checks the end that comes out. Each test loads
 * the modules through importAt for one version and builds the form from a start and a proposed
 * end.
 */
import { expect, test } from 'vitest';
import { importAt } from '../../testing/setup';

async function open(version: string, WorkStart: string, WorkEnd: string) {
  const [{ EndCorrection }, { Opening }, { json2date }, { timeOf }] = await importAt(version, () =>
    Promise.all([
      import('./endCorrection.svelte'),
      import('../../common/opening.svelte'),
      import('../../core/server/wireDates'),
      import('../times'),
    ]),
  );
  const form = new EndCorrection(new Opening(), { Success: false, WorkStart, WorkEnd });
  const type = (time: string) => {
    form.time = timeOf(new Date(`2026-01-01T${time}`));
    return form.end?.toLocaleString('sv').slice(8, 16);
  };
  return { form, type, proposed: json2date(WorkEnd) };
}

// Hours and minutes alone cannot restore either proposal: 23:59 lacks the 59 seconds, and in
// Central Europe 02:30 comes twice in that night.
test.each([
  ['6.4', '2026-10-24T16:00:00Z', '2026-10-25T01:30:00Z'],
  ['6.7', '2026-10-24T18:00:00', '2026-10-24T23:59:59'],
])('%s: an end that nobody changes, or changes back, is the proposed one', async (...own) => {
  const { form, type, proposed } = await open(...own);
  expect(form.end).toEqual(proposed);
  type('04:00');
  type(proposed?.toTimeString().slice(0, 5) ?? '');
  expect(form.end).toEqual(proposed);
});

test('while a time is typed, the day that shows is that of the running shift', async () => {
  const { form, type } = await open('6.7', '2026-03-25T18:00:00', '2026-03-26T02:00:00');
  // On the 26th, 23:00 would be 29 hours after the start, so the 25th shows.
  expect(['02:00', '23:00', '23:30', '03:00'].map(type)).toEqual([
    '26 02:00',
    '25 23:00',
    '25 23:30',
    '26 03:00',
  ]);
  // A chosen day stays, though this end is 33 hours after the start.
  form.day = new Date(2026, 2, 27);
  expect(form.end).toEqual(new Date(2026, 2, 27, 3));
});
