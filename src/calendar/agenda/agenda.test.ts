/*
 * Checks which seven days a Week shows, and which rows the three lists colour or open, under the
 * rules of several versions. The tests load the module at a version, answer getData by hand and
 * hold the date at Wednesday, 18 March 2026, from which the expected days follow.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type * as Requests from '../../core/server/requests';
import { importAt } from '../../testing/setup';

const getData = vi.hoisted(() => vi.fn());
vi.mock('../../core/server/requests', async (original) => ({
  ...(await original<typeof Requests>()),
  getData,
}));

const march = (day: number) => new Date(2026, 2, day);
const from = (day: string) => ({ Id: 1, IdT: 3, StartDate: `2026-03-${day}T09:00:00` });

beforeEach(() => {
  // A Wednesday.
  vi.useFakeTimers({ now: new Date(2026, 2, 18, 15), toFake: ['Date'] });
  getData.mockReset().mockResolvedValue(null);
  // The stored weeks and their shared time stamp would otherwise carry over from one test to the
  // next.
  sessionStorage.clear();
});
afterEach(() => vi.useRealTimers());

async function weeksOf(version: string) {
  const { Week } = await importAt(version, () => import('./week.svelte'));
  return async (viewName?: string) => {
    const week = new Week(new AbortController().signal, viewName);
    await week.entries.whenAnswered();
    return week;
  };
}

// Entries can only move the week forward. In 6.3 the earliest is the 25th, which becomes the first
// day. In 6.4 the 2nd has passed, so today counts, and its Monday is the 16th.
test.each([
  ['6.2', [], 'dashboard/calendar/', 18],
  ['6.3', [from('27'), from('25')], 'dashboard/calendar', 25],
  ['6.4', [from('27'), from('02')], 'dashboard/calendar', 16],
  ['6.5', [from('29')], 'dashboard/calendar/', 23],
])(
  'the first week of %s with %j comes from %s and begins on March %d',
  async (version, entries, path, day) => {
    getData.mockResolvedValue(entries);
    const week = await (await weeksOf(version))();
    expect(getData).toHaveBeenCalledExactlyOnceWith(path, { days: 7 }, expect.anything());
    expect(week.firstDay).toEqual(march(day));
  },
);

test.each([
  ['6.6', 16, 'March 2026'],
  ['6.7', 30, 'March / April 2026'],
])(
  'two quick steps count both, and after a change %s shows the week of March %d',
  async (version, day, title) => {
    const week = await (await weeksOf(version))();
    // The second step starts before the first is answered, so it must go on from the 23rd asked
    // for, not from the 16th on screen.
    await Promise.all([week.step(1), week.step(1)]);
    expect(week.firstDay).toEqual(march(30));
    await week.reload();
    expect([week.firstDay, week.title]).toEqual([march(day), title]);
  },
);

test.each([
  [0, 23],
  [1, 23],
  [-1, 9],
])('a week that was paged by %i shows March %d after a change in the next week', async (steps, day) => {
  const week = await (await weeksOf('6.7'))();
  // Even step(0) would name the 16th in its request, and the week would then be kept like one that
  // was paged to.
  if (steps) await week.step(steps);
  vi.setSystemTime(march(24));
  await week.reload();
  expect(week.firstDay).toEqual(march(day));
});

test('each view remembers its week for a minute, and no older one takes the place of the week on screen', async () => {
  const open = await weeksOf('6.7');
  await (await open('Mine')).step(-1);
  expect(sessionStorage.getItem('dhcalMine_laststartdate')).toBe(String(march(9).getTime()));
  expect((await open('Other')).firstDay).toEqual(march(16));
  expect((await open('Mine')).firstDay).toEqual(march(9));

  // A full minute is already too late, as the age must be below 60,000. Opening the view now also
  // removes its stored 9th, so the new stamp further down can't bring that week back.
  vi.advanceTimersByTime(60_000);
  const later = await open('Mine');
  getData.mockResolvedValue([from('29')]);
  await later.reload();
  expect(later.firstDay).toEqual(march(16));

  // Another view's step begins the minute anew for all.
  getData.mockResolvedValue(null);
  await (await open('Other')).step(1);
  expect((await open('Mine')).firstDay).toEqual(march(16));
});

// Kind 20 shows the difference by list: in the wide layout of 6.2 it has no colour under today,
// but has one in the list from today on.
test.each([
  ['6.2', false, ['', '3 102 11', '3 20'], []],
  ['6.4', true, ['', '3 20 102 11', '3 20 102 11'], [1]],
  ['6.5', true, ['3 20', '3 20', '3 20'], [1, 2, 3]],
])(
  'in %s (small: %s) the lists colour %j, and open messages in %j',
  async (version, isSmall, colored, opening) => {
    const { hasColorIn, listTypes, opensIn } = await importAt(version, () => import('./list.svelte'));
    const types = Object.values(listTypes);
    const kinds = [3, 20, 34, 102, 11];
    expect(types.map((type) => kinds.filter((kind) => hasColorIn(type, kind, isSmall)).join(' '))).toEqual(
      colored,
    );
    expect(types.filter((type) => opensIn(type, 102))).toEqual(opening);
  },
);
