/** What a user's calendar and dashboard are made of: that user's part of the other tables. */
import type { DashboardCalendarEntry } from '../../src/calendar/records';
import { e_Table } from '../../src/core/enumerations';
import { day } from '../dates';
import type { User } from '../users';
import type { Data } from '.';
import type { Activity } from './activities';
import { projectStates, stocks, type Project } from './projects';
import { addressOf, allocationStates, type Allocation } from './staff/resources';
import type { ResourceState } from './staff/resourceStates';

/**
 * Both dates are required strings because `between` compares and sorts them as text, without
 * parsing them. A source whose dates can be missing has to fill them in first, as `activityEntry`
 * does.
 */
export type Entry = DashboardCalendarEntry & { StartDate: string; EndDate: string };

/** Those that somebody arranges at the main site, and the tour, which concerns the whole office. A customer has hers. */
export function projectsOf(data: Data, user: User): Project[] {
  // Staff match by display name rather than by id, and the tour and the main site are compared as
  // objects, so a copy of either would not match. A customer matches by address id.
  const isOwn = (project: Project): boolean =>
    user.IszvUser
      ? project === data.tour ||
        (project.Arranger?.DisplayName === user.UserDisplayName && project.Stock === stocks[0])
      : project.Address_Customer?.IdAddress === user.IdAddress;
  // Without this permission the list is empty for staff and customers alike, the tour included.
  if (!user.AllowProjectView) return [];
  return [...data.projects.values()].filter(
    (project) => isOwn(project) && project.ProjectState !== projectStates.cancelled,
  );
}

/**
 * When `addressOf` finds no address, the comparison is with undefined, so the allocation belongs
 * to no user who has an address id.
 */
export const isAllocated = (allocation: Allocation, { IdAddress }: User): boolean =>
  addressOf(allocation)?.IdAddress === IdAddress;

/**
 * Declined ones are recognised by the identity of the shared state object, so a record must hold
 * that very object and not a copy.
 */
export const allocationsOf = (data: Data, user: User): Allocation[] =>
  [...data.allocations.values()].filter(
    (allocation) => isAllocated(allocation, user) && allocation.State !== allocationStates.declined,
  );

/**
 * Matched by user id, unlike allocations and absences, which go by address id. Without the
 * permission the filter rejects every activity.
 */
export const activitiesOf = (data: Data, { IdUser, AllowActivityView }: User): Activity[] =>
  [...data.activities.values()].filter((activity) => AllowActivityView && activity.IdUser === IdUser);

export const statesOf = (data: Data, { IdAddress }: User): ResourceState[] =>
  [...data.resourceStates.values()].filter((state) => state.IdAddress === IdAddress);

/**
 * `Id` comes from the project's own table, so an entry is identified only together with `IdT`.
 */
export const projectEntry = ({
  IdProject,
  Caption,
  Number,
  ProjectState,
  StartDate,
  EndDate,
}: Project): Entry => ({
  Id: IdProject,
  IdT: e_Table.TableProject,
  StartDate,
  EndDate,
  Color: ProjectState.Color,
  Caption,
  PreCaption: '',
  PostCaption: Number,
});

/**
 * The period comes from `Planned`, while the colour follows the allocation's state.
 */
export const allocationEntry = ({ IdResourceAllocation, Planned, State }: Allocation): Entry => ({
  Id: IdResourceAllocation,
  IdT: e_Table.TableResourceAllocation,
  StartDate: Planned.DateStart,
  EndDate: Planned.DateEnd,
  Color: State.Color,
  Caption: Planned.Function.Caption,
  PreCaption: '',
  PostCaption: `${Planned.Job.Caption}, ${State.Caption}`,
});

/**
 * A missing date becomes '', which sorts before any other text. With a non-empty `from`, `between`
 * therefore drops an activity that has neither date, but keeps one with only a start if that start
 * lies within the period. The lead's company is used only if the address has none, that is null or
 * undefined; an empty name stays.
 */
export const activityEntry = ({
  IdActivity,
  Caption,
  StartDate,
  EndDate,
  Address,
  Lead,
  Finalized,
}: Activity): Entry => ({
  Id: IdActivity,
  IdT: e_Table.TableActivity,
  StartDate: StartDate ?? '',
  EndDate: EndDate ?? '',
  Caption,
  PreCaption: Finalized ? '✓' : '',
  PostCaption: Address?.Company ?? Lead?.Company,
  Color: '#fbe3c4',
});

/**
 * Caption and colour come from the type; what was noted on the single absence shows only in
 * `PostCaption`.
 */
export const stateEntry = ({
  IdResourceState,
  Type,
  StartDate,
  EndDate,
  Description,
}: ResourceState): Entry => ({
  Id: IdResourceState,
  IdT: e_Table.TableResourceState,
  StartDate,
  EndDate,
  Color: Type.Color,
  Caption: Type.Caption,
  PreCaption: null,
  PostCaption: Description,
});

/** Of a kind that the client can only show. */
export function noticesFor({ IszvUser }: User): Entry[] {
  // Both ids are literals here, not taken from a record in `Data`.
  const inspection = { Id: 2, IdT: 11, Caption: 'Vehicle inspection', PostCaption: 'Yard', Color: '#d3d8de' };
  // The dates are worked out anew on each call, and users who are not staff get an empty list.
  return IszvUser ? [{ ...inspection, StartDate: day(0, '7:00'), EndDate: day(0, '9:00') }] : [];
}

/** Those that have to do with the time from one moment to before the other, the earliest first. */
export const between = (entries: Entry[], from: string, before: string): Entry[] =>
  entries
    .filter(({ StartDate, EndDate }) => StartDate < before && (EndDate > from || StartDate >= from))
    .sort((one, other) => one.StartDate.localeCompare(other.StartDate));
