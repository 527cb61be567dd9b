/*
 * Plays a leader's steps on a Crew under a fake clock, with a server that refuses every clocking.
 * The tests check that the moment on show is the one that gets sent, and how long a refusal stays
 * with its person. Each step sets the clock, acts on the crew and lets the answers arrive before
 * the next one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { RequestFailure } from '../../core/server/requests';
import { onDay } from '../times';
import { Crew } from './crew.svelte';
import type { Person } from './selection';

const { getData, saveData } = vi.hoisted(() => ({ getData: vi.fn(), saveData: vi.fn() }));
// Vitest moves this call above the imports, so the two mocks have to come from vi.hoisted. The
// rest of the module, such as RequestFailure, stays real.
vi.mock('../../core/server/requests', async (load) => ({ ...(await load<object>()), getData, saveData }));

beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

const write = (moment: Date) => moment.toLocaleString('sv').slice(8, 16);

/** Tom and Eva are to come, Nina is to go. The server refuses each of them, and names the time of the try as its reason. */
function openCrew() {
  const people = ['Tom', 'Eva', 'Nina'].map((Name, id): Person => ({
    ...{ Name, IdTimeCardUser: id, IdResourceAllocation: id, IdTimeCardWorkTrace: Number(Name === 'Nina') },
    ...{ IdResourceFunctionAllocation: 1, ResourceFunction: null, DateStart: null, DateEnd: null },
  }));
  // Each load needs a new array: the crew takes an unchanged answer for a failed load and would
  // keep its presses under way.
  getData.mockImplementation(async () => [...people]);
  const sent: string[] = [];
  saveData.mockImplementation(async (_path: string, { StartDate }: { StartDate?: Date }) => {
    // Only an arrival has its moment in the body; a departure carries it in the path.
    if (StartDate) sent.push(write(StartDate));
    throw new RequestFailure(200, 'OK', { Success: false, Message: write(new Date()) });
  });
  const crew = new Crew(1, people, undefined);
  /** Such as "5 15:10 tick Tom" on the fifth, which also unticks. */
  const take = async (step: string) => {
    const [day, time, action, what] = step.split(' ');
    vi.setSystemTime(new Date(`2026-03-0${day}T${time}`));
    if (action === 'enter') crew.enter({ time: new Date(`2026-03-01T${what}`) });
    if (action === 'press') crew.saveResourceAllocationsItems();
    for (const person of people) if (person.Name === what) crew.toggleUserSelection(person);
    // Lets the refusal and the reload after it finish, or the person could not be ticked again.
    await vi.advanceTimersByTimeAsync(0);
  };
  return { crew, people, sent, take };
}

const refused = '5 15:10 tick Tom, 5 15:10 enter 15:00, 5 15:10 press';
/**
 * Eva's second tick clears the selection but keeps 15:00 for a minute. At 15:11 exactly 60 seconds
 * have passed, which still counts; at 15:12 the present replaces it.
 */
const unticked = '5 15:10 tick Eva, 5 15:10 enter 15:00, 5 15:10 tick Eva';

test.each([
  ['the present', '5 18:30 tick Tom', '05 18:30'],
  ['the time that was entered for a failed try', `${refused}, 5 18:30 tick Tom`, '05 15:00'],
  ['the same for a third try', `${refused}, 5 16:00 tick Tom, 5 16:00 press, 5 18:30 tick Tom`, '05 15:00'],
  ['the present beside who comes now', `${refused}, 5 18:30 tick Tom, 5 18:30 tick Eva`, '05 18:30'],
  ['the present, which nobody had entered', '5 15:00 tick Tom, 5 15:00 press, 5 18:30 tick Tom', '05 18:30'],
  [
    'what is entered after all',
    `${refused}, 5 18:30 tick Tom, 5 18:30 enter 18:15, 5 18:30 tick Eva`,
    '05 18:15',
  ],
  ['the present for the next one', `${refused}, 5 15:10 tick Eva`, '05 15:10'],
  ['what was entered for the wrong person', `${unticked}, 5 15:11 tick Tom`, '05 15:00'],
  ['the present long after that', `${unticked}, 5 15:12 tick Tom`, '05 15:12'],
  [
    'the present for another step',
    '5 15:10 tick Nina, 5 15:10 enter 15:00, 5 15:10 tick Nina, 5 15:10 tick Tom',
    '05 15:10',
  ],
])('whoever is selected is clocked at the time that shows: %s', async (_what, steps, expected) => {
  const { crew, sent, take } = openCrew();
  for (const step of steps.split(', ')) await take(step);
  expect(write(onDay(crew.input.day, crew.input.time))).toBe(expected);
  // Drops the refused tries of the steps, so that just the last press is compared.
  sent.length = 0;
  crew.saveResourceAllocationsItems();
  await vi.advanceTimersByTimeAsync(0);
  expect([...new Set(sent)]).toEqual([expected]);
});

test('what fails again after midnight shows, for half a day', async () => {
  const { crew, people, take } = openCrew();
  // The second refusal replaces the first, so the half day runs from 00:01.
  for (const now of ['5 23:57', '6 00:01'])
    for (const step of ['tick Nina', 'press']) await take(`${now} ${step}`);
  const reasons = ['6 00:01', '6 12:00', '6 12:01'].map((now) => {
    vi.setSystemTime(new Date(`2026-03-0${now.replace(' ', 'T')}`));
    // Whoever has no failure adds nothing to the text. At 12:00 the failure is 11:59 hours old and
    // shows; at 12:01 it reaches twelve hours and is gone.
    return people.map((person) => crew.failureOf(person)?.reason).join('');
  });
  expect(reasons).toEqual(['06 00:01', '06 00:01', '']);
});
