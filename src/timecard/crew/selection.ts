/** A job's crew, and who of it is selected: always people of one state, so that one step fits them all. */
import { json2date } from '../../core/server/wireDates';
import type { TimeCardUser2Job } from '../records';

export type Person = TimeCardUser2Job;

/** The people of one planned function. */
export interface Group {
  id: number;
  Caption: string;
  startDate: Date | null;
  endDate: Date | null;
  people: Person[];
}

/** By the ids of their allocations, since one person can stand in two groups. */
export type Selection = ReadonlySet<number>;

/** The person has arrived, so the next step is the departure. */
export const isCheckOut = ({ IdTimeCardWorkTrace }: Person): boolean => (IdTimeCardWorkTrace ?? 0) > 0;

export function buildTimeCardUsers2JobList(people: readonly Person[]): Group[] {
  const groups: Group[] = [];
  for (const person of people) {
    const { IdResourceFunctionAllocation: id, ResourceFunction, DateStart, DateEnd } = person;
    const group = groups.at(-1);
    if (group?.id === id) group.people.push(person);
    else {
      const period = { startDate: json2date(DateStart), endDate: json2date(DateEnd) };
      groups.push({ id, Caption: ResourceFunction ?? '', ...period, people: [person] });
    }
  }
  return groups;
}

export const selectionOf = (people: readonly Person[]): Selection =>
  new Set(people.map(({ IdResourceAllocation }) => IdResourceAllocation));

export const selectedOf = (people: readonly Person[], selection: Selection): Person[] =>
  people.filter(({ IdResourceAllocation }) => selection.has(IdResourceAllocation));

/** Those of a selection who are in this state, perhaps no longer all of them. */
export const ofState = (people: readonly Person[], selection: Selection, state: boolean | undefined) =>
  selectedOf(people, selection).filter((person) => isCheckOut(person) === state);

/** Whether the selected have arrived; nothing while nobody is selected. */
export function stateOf(people: readonly Person[], selection: Selection): boolean | undefined {
  const [first] = selectedOf(people, selection);
  return first && isCheckOut(first);
}

/** Anybody can be selected first; after that only people of the same state. */
export const fitsState = (state: boolean | undefined, person: Person): boolean =>
  state === undefined || state === isCheckOut(person);

/** Gives the same selection for somebody of the other state. */
export function toggleUserSelection(
  people: readonly Person[],
  selection: Selection,
  person: Person,
): Selection {
  if (!fitsState(stateOf(people, selection), person)) return selection;
  const next = new Set(selection);
  if (!next.delete(person.IdResourceAllocation)) next.add(person.IdResourceAllocation);
  return next;
}

/** Near the end of its period a mixed group is about to leave, otherwise the rest of it is about to come. */
function stateToSelect(members: Person[], { startDate, endDate }: Group, now: Date): boolean {
  if (members.every(isCheckOut)) return true;
  if (!members.some(isCheckOut) || !startDate || !endDate) return false;
  const distanceOf = (date: Date) => Math.abs(date.getTime() - now.getTime());
  return distanceOf(startDate) > distanceOf(endDate);
}

export function selectGroup(
  people: readonly Person[],
  selection: Selection,
  group: Group,
  now: Date,
): Selection {
  const members = people.filter(
    ({ IdResourceFunctionAllocation }) => IdResourceFunctionAllocation === group.id,
  );
  const state = stateOf(people, selection) ?? stateToSelect(members, group, now);
  return new Set([...selection, ...selectionOf(members.filter((person) => isCheckOut(person) === state))]);
}

export function unselectGroup(selection: Selection, group: Group): Selection {
  const dropped = selectionOf(group.people);
  return new Set([...selection].filter((id) => !dropped.has(id)));
}
