/** A card's entries as the client gets them, and whose card a request may touch. */
import type {
  TimeCardActivity,
  TimeCardExpense,
  TimeCardResourceAllocation,
  TimeCardWorkQualification,
  TimeCardWorkTime,
  TimeCardWorkTrace,
  TimeCardWorkTraceTemplate,
} from '../../../src/timecard/records';
import type { Data } from '../../data';
import type { Activity } from '../../data/activities';
import type { Job } from '../../data/projects';
import type { Allocation } from '../../data/staff/resources';
import { bookingTables, expenseTypes, workTypes, type WorkType } from '../../data/staff/timeCardChoices';
import {
  onAllocation,
  type Booking,
  type Expense,
  type Period,
  type Qualification,
  type TimeCard,
  type Trace,
} from '../../data/staff/timeCards';
import { dateTextOf, received } from '../../dates';
import { Failure } from '../../feature';
import { numbered, say } from '../../texts';
import type { User } from '../../users';

/**
 * The overlap check compares this text with the start of a work time, so it must sort together
 * with the stored moments.
 */
export const now = (): string => dateTextOf(new Date());

/** The moment that a request names as `d`; without one, the present. */
export const momentOf = (query: URLSearchParams): string => String(received(query.get('d') ?? now()));

/**
 * The card is looked up by the id of the user who asks, not by anything in the request, which
 * keeps the callers to that user's own entries.
 */
export function cardOf(data: Data, { IdUser }: User): TimeCard {
  const card = data.timeCards.of(IdUser);
  if (card) return card;
  throw new Failure(
    403,
    say('Sie haben keine Zeitkarte.', 'You have no time card.', 'Vous n’avez pas de carte.'),
  );
}

/**
 * Retired types are found too, though the form no longer offers them, so entries booked on one
 * keep their caption and can still be saved. An id that no type has gives undefined, which
 * `errorsOf` turns into a refusal.
 */
export const workTypeOf = (id: number | null | undefined): WorkType | undefined =>
  Object.values<WorkType>(workTypes).find(({ Id }) => Id === id);

/**
 * Loose enough for bookings, for templates and for a pair of ids put together on the spot.
 */
type Target = { IdTable?: number | null; IdObject?: number | null };

/**
 * An allocation leads to the job it is planned for, a job to itself. Other tables give undefined,
 * which `captionOf` needs in order to go on to its remaining cases.
 */
export function jobOf(data: Data, { IdTable, IdObject }: Target): Job | undefined {
  if (IdTable === bookingTables.allocation.Id) return data.allocations.get(IdObject ?? 0)?.Planned.Job;
  return IdTable === bookingTables.job.Id ? data.jobs.get(IdObject ?? 0) : undefined;
}

/** Empty for an entry that is booked on nothing, or on something that does not exist. */
export function captionOf(data: Data, target: Target): string {
  // The id means nothing without its table: the same number may exist as a project, an item and an
  // address, so each lookup below is tied to one table.
  const id = target.IdObject ?? 0;
  const { project, item, address, activity } = bookingTables;
  // Projects and jobs share one form of caption. An allocation gets that of its job, through
  // `jobOf`.
  const work = target.IdTable === project.Id ? data.projects.get(id) : jobOf(data, target);
  if (work) return numbered(work);
  if (target.IdTable === item.Id) return data.items.get(id)?.Caption ?? '';
  if (target.IdTable === activity.Id) return data.activities.get(id)?.Caption ?? '';
  // An address shows its company, or else the surname of its primary contact. `||` rather than
  // `??` makes an empty company fall through as well.
  const party = target.IdTable === address.Id ? data.addresses.get(id) : undefined;
  return party?.Company || party?.PrimaryContact?.Surname || '';
}

/**
 * Picks the booking's fields one by one, so that internal ones such as `id`, `start` or `minutes`
 * do not reach the client when the result is spread. The callers add those under the client's
 * names.
 */
const described = (data: Data, { IdTimeCardWorkType, IdTable, IdObject, Comment }: Booking) => ({
  IdTimeCardWorkType,
  IdTable,
  IdObject,
  Comment,
  Caption: captionOf(data, { IdTable, IdObject }),
  Type: workTypeOf(IdTimeCardWorkType)?.Caption,
});

/**
 * An open period keeps its missing end here; only the overlap check puts the present in its place.
 */
export const toWorkTime = ({ id, start, end }: Period): TimeCardWorkTime => ({
  IdTimeCardWorkTime: id,
  WorkStart: start,
  WorkEnd: end,
});

export const toTrace = (data: Data, trace: Trace): TimeCardWorkTrace => ({
  ...described(data, trace),
  IdTimeCardWorkTrace: trace.id,
  TraceStart: trace.start,
  TraceEnd: trace.end,
});

export const toQualification = (data: Data, qualification: Qualification): TimeCardWorkQualification => ({
  ...described(data, qualification),
  IdTimeCardWorkQualification: qualification.id,
  WorkingMinutes: qualification.minutes,
});

/**
 * `Type` must come after the spread: it replaces the work type's caption with that of the planned
 * function.
 */
export const toAllocation = (data: Data, allocation: Allocation): TimeCardResourceAllocation => ({
  ...described(data, onAllocation(allocation)),
  IdResourceAllocation: allocation.IdResourceAllocation,
  Type: allocation.Planned.Function.Caption,
  DateStart: allocation.Planned.DateStart,
  DateEnd: allocation.Planned.DateEnd,
  Color: allocation.State.Color,
});

/**
 * Activities are all reported under the office work type. Missing dates are sent as null, since
 * JSON would drop an undefined field.
 */
export const toActivity = (activity: Activity): TimeCardActivity => ({
  IdActivity: activity.IdActivity,
  IdTimeCardWorkType: workTypes.office.Id,
  Caption: activity.Caption,
  Type: activity.ActivityType,
  StartDate: activity.StartDate ?? null,
  EndDate: activity.EndDate ?? null,
});

/**
 * Returns a copy, so the shared template stays as it is. The type parameter keeps whatever further
 * fields a kind of template has.
 */
export const toTemplate = <Template extends TimeCardWorkTraceTemplate>(
  data: Data,
  template: Template,
): Template => ({
  ...template,
  ObjectCaption: captionOf(data, template),
});

/**
 * An expense stores just a project id, so the project table is supplied here to let `captionOf`
 * resolve it. Without `withDistance` the field is undefined and is left out of the JSON.
 */
export const toExpense = (data: Data, expense: Expense, withDistance: boolean): TimeCardExpense => ({
  IdTimeCardExpense: expense.id,
  IdTimeCardExpenseType: expense.IdTimeCardExpenseType,
  Type: Object.values(expenseTypes).find(({ Id }) => Id === expense.IdTimeCardExpenseType)?.Caption,
  Caption: captionOf(data, { IdTable: bookingTables.project.Id, IdObject: expense.IdProject }),
  IdObject: expense.IdProject,
  Comment: expense.Comment,
  Costs: expense.Costs,
  Distance: withDistance ? expense.Distance : undefined,
});
