/*
 * Replays short scripts of taps and group choices over five people and compares the ids that end
 * up selected. Each step gets the selection of the one before, beginning with an empty set. The
 * expected lists are in order of insertion, since the set is spread into an array.
 */
import { expect, test } from 'vitest';
import {
  buildTimeCardUsers2JobList,
  selectGroup,
  toggleUserSelection,
  unselectGroup,
  type Selection,
} from './selection';

/** Function 1 is mixed and stands in two places, all of function 2 have arrived. Each works from 8 to 18. */
const people = [
  [1, 11, 0],
  [1, 12, 5],
  [2, 21, 6],
  [2, 22, 7],
  [1, 13, null],
].map(([group, allocation, IdTimeCardWorkTrace]) => ({
  IdResourceFunctionAllocation: Number(group),
  IdResourceAllocation: Number(allocation),
  IdTimeCardWorkTrace,
  IdTimeCardUser: 1,
  ResourceFunction: null,
  Name: null,
  DateStart: '2026-03-05T08:00:00',
  DateEnd: '2026-03-05T18:00:00',
}));
/**
 * Only neighbours form a group, so place 0 holds 11 and 12, place 1 holds 21 and 22, place 2 holds
 * 13. `all 0` still reaches 13, because `selectGroup` goes by the function's id.
 */
const groups = buildTimeCardUsers2JobList(people);

/** `tap` names an allocation, `all` and `drop` the place of a group. */
function after(selection: Selection, step: string, hour: number): Selection {
  const [action, number] = step.split(' ');
  const person = people.find(({ IdResourceAllocation }) => IdResourceAllocation === Number(number));
  const group = groups[Number(number)];
  if (person) return toggleUserSelection(people, selection, person);
  if (!group) throw new Error(`There is nobody to ${step}.`);
  return action === 'all'
    ? selectGroup(people, selection, group, new Date(2026, 2, 5, hour))
    : unselectGroup(selection, group);
}

// At 13 both ends of the period are 5 hours away, and a tie selects those still to come. At 14 it
// is 6 hours against 4, so 12 is selected.
test.each([
  ['tap 12, tap 11, tap 21', 9, [12, 21]],
  ['tap 12, tap 12, tap 11', 9, [11]],
  ['all 1', 9, [21, 22]],
  ['all 0', 9, [11, 13]],
  ['all 0', 13, [11, 13]],
  ['all 0', 14, [12]],
  ['tap 21, all 0', 9, [21, 12]],
  ['tap 11, all 1', 17, [11]],
  ['all 0, drop 2', 9, [11]],
])('%s at %i o’clock selects %j', (steps, hour, expected) => {
  const selection = steps
    .split(', ')
    .reduce<Selection>((before, step) => after(before, step, hour), new Set());
  expect([...selection]).toEqual(expected);
});
