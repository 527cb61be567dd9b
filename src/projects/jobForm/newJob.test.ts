/*
 * Checks which start and end a new job is given, by calling proposedPeriod with the clock set to
 * noon on 15 March 2027. Each case pairs a proposal of the server with the days of a project, or
 * with none.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { proposedPeriod } from './newJob.svelte';

/**
 * Months count from 0, so 2 is March.
 */
const at = (day: number, hour: number) => new Date(2027, 2, day, hour);
const text = (day: number, hour: number) => `2027-03-${day}T${hour}:00:00`;
const later = { StartDate: text(20, 10), EndDate: text(25, 18) };
const half = { DefaultStartDate: text(16, 11) };

test.each([
  ['the proposal', { ...half, DefaultEndDate: text(17, 19) }, later, at(16, 11), at(17, 19), true],
  ["the project's days for half a proposal", half, later, at(20, 10), at(25, 18), false],
  [
    'a day from now once the project has begun',
    {},
    { ...later, StartDate: text(15, 11) },
    at(15, 12),
    at(16, 12),
    false,
  ],
  [
    "the project's days when it begins later today",
    {},
    { ...later, StartDate: text(15, 13) },
    at(15, 13),
    at(25, 18),
    false,
  ],
  ['half a proposal for a new project', half, undefined, at(16, 11), at(17, 11), false],
])('a new job gets %s', (_name, formData, project, start, end, hasTimes) => {
  // The project's start is compared with this moment, not with the day: 11:00 has begun, 13:00 has
  // not.
  vi.setSystemTime(at(15, 12));
  // Registered before the check, so the real clock returns even if that fails.
  onTestFinished(() => void vi.useRealTimers());
  expect(proposedPeriod(formData, project)).toEqual({
    DayTimeOut: start,
    DayTimeIn: end,
    DayTimeOutTime: hasTimes ? start : null,
    DayTimeInTime: hasTimes ? end : null,
  });
});
