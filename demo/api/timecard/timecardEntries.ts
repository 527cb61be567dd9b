/*
 * Serves the forms of a user's time card: the choices and templates they offer, and the saving and
 * deleting of what they enter. A save fetches the caller's own card, checks the sent values, and
 * then either refuses them with a message or passes them to `store`, which updates an entry or
 * adds one. The entries live in arrays on the card, and saves and deletes change these arrays in
 * place. The client's version, asked through `since`, decides what is offered and which id field
 * is read.
 */
import type {
  Booking as SentBooking,
  TimeCardExpenseSaveRequest,
  TimeCardExpenseType,
  TimeCardFormData,
  WorkQualificationSaveRequest,
  WorkTimeSaveRequest,
  WorkTraceSaveRequest,
} from '../../../src/timecard/records';
import type { Data } from '../../data';
import {
  bookingTables,
  expenseTypes,
  qualificationTemplates,
  traceTemplates,
  workTypes,
  type WorkType,
} from '../../data/staff/timeCardChoices';
import { dayOf, type Booking, type TimeCard } from '../../data/staff/timeCards';
import { chosen, Failure, found, saved, type Feature } from '../../feature';
import { say } from '../../texts';
import type { User } from '../../users';
import { captionOf, cardOf, now, toTemplate, workTypeOf } from './timecardRecords';

const refusals = {
  choose: say('Bitte auswählen.', 'Make a choice.', 'Faites un choix.'),
  wrongObject: say(
    'Der Vorgang passt nicht zum Typ.',
    'The activity is not of this type.',
    'Le processus n’est pas de ce type.',
  ),
  endNotAfterStart: say(
    'Das Ende muss nach dem Beginn liegen.',
    'The end must be after the start.',
    'La fin doit suivre le début.',
  ),
  overlaps: say(
    'Die Arbeitszeit überschneidet sich mit einer anderen.',
    'The work time overlaps another one.',
    'Le temps de travail en chevauche un autre.',
  ),
  minutes: say('Zwischen 1 und 1440 Minuten.', 'Between 1 and 1440 minutes.', 'Entre 1 et 1440 minutes.'),
  costs: say('Zwischen 0 und 5000 €.', 'Between 0 and 5000 €.', 'Entre 0 et 5000 €.'),
};

/**
 * Saves and deletes get their card here, so they fail with 403 before anything changes, either in
 * `cardOf` for a user without a card or here for one who may not edit. Reading the form data needs
 * `cardOf` alone.
 */
export function editableCardOf(data: Data, user: User): TimeCard {
  const card = cardOf(data, user);
  if (card.mayEdit) return card;
  throw new Failure(
    403,
    say('Sie dürfen nur stempeln.', 'You may only clock.', 'Vous ne pouvez que pointer.'),
  );
}

/**
 * Missing or null ids become 0, which `errorsOf` takes as "booked on no object".
 */
export const bookingOf = ({ IdTimeCardWorkType, IdTable, IdObject, Comment }: SentBooking): Booking => ({
  IdTimeCardWorkType: IdTimeCardWorkType ?? 0,
  IdTable: IdTable ?? 0,
  IdObject: IdObject ?? 0,
  Comment: Comment ?? '',
});

/** Another person's entry is not found. */
const entryOf = <Entry extends { id: number }>(entries: Entry[], id: number): Entry =>
  found(entries.find((entry) => entry.id === id));

/**
 * An undefined or 0 id adds an entry. Any other id must be among `entries`, or `entryOf` fails
 * before a field is written. `Object.assign` keeps the entry's id and its place in the array.
 */
function store<Entry extends { id: number }>(
  card: TimeCard,
  entries: Entry[],
  id: number | undefined,
  values: Omit<Entry, 'id'>,
) {
  return saved((id ? Object.assign(entryOf(entries, id), values) : card.add(entries, values)).id);
}

/** The forms of a time card, with their saves and deletes. */
export const timecardEntries: Feature = ({ get, post, data }) => {
  // The work type is required, the object is optional. With an object, the caption serves as the
  // proof that it exists in the named table: an empty caption means refusal.
  function errorsOf(booking: Booking): Record<string, string> | undefined {
    if (!workTypeOf(booking.IdTimeCardWorkType)) return { IdTimeCardWorkType: refusals.choose };
    return booking.IdObject && !captionOf(data, booking) ? { IdTable: refusals.wrongObject } : undefined;
  }

  get('TimeCard/GetFormData', ({ query, user, since }): TimeCardFormData => {
    // Called only for its failure: a user without a card gets 403 instead of the choices.
    cardOf(data, user);
    if (since('6.5') && query.has('expensemode')) {
      const types = Object.values<TimeCardExpenseType>(expenseTypes);
      // Clients before 6.6 are not offered the travel expenses.
      return { ExpenseTypes: since('6.6') ? types : types.filter(({ IsTravelExpense }) => !IsTravelExpense) };
    }
    const offered = Object.values<WorkType>(workTypes).filter(({ isRetired }) => !isRetired);
    // Older clients open every entry with the tables of no work type in particular.
    const fallback = since('6.3') ? workTypes.setUp.tables : Object.values(bookingTables);
    // An absent `worktype` becomes 0 through `Number(null)`. If no work type has the id, the
    // fallback applies.
    const tables = workTypeOf(Number(query.get('worktype')))?.tables ?? fallback;
    return {
      WorkTypes: offered.map(({ Id, Caption }) => ({ Id, Caption })),
      Tables: tables.filter((table) => since('6.7') || table !== bookingTables.activity),
    };
  });

  // Captions are looked up at each request, so they follow the current data.
  get('TimeCard/GetWorkTraceTemplates', () => traceTemplates.map((template) => toTemplate(data, template)));
  get('TimeCard/GetWorkQualificationTemplates', () =>
    qualificationTemplates.map((template) => toTemplate(data, template)),
  );

  post<WorkTraceSaveRequest<string>>('TimeCard/SaveWorkTrace', ({ body, user, since, refuse }) => {
    const card = editableCardOf(data, user);
    const { TraceStart: start, TraceEnd: end } = body;
    const booking = bookingOf(body);
    // The moments are texts, so `>` is right only while both have the same sortable format. Equal
    // moments are refused. The booking is checked only once the period holds, so a request wrong
    // in both reports `TraceEnd` alone.
    const errors = end > start ? errorsOf(booking) : { TraceEnd: refusals.endNotAfterStart };
    if (errors) return refuse(errors);
    // The id's field name depends on the client's version. Reading the wrong one would give
    // undefined, and `store` would add a second trace instead of changing the first.
    return store(card, card.traces, since('6.3') ? body.IdTimeCardWorkTrace : body.ID, {
      ...booking,
      start,
      end,
    });
  });

  post<WorkQualificationSaveRequest<string>>('TimeCard/SaveWorkQualification', ({ body, user, refuse }) => {
    const card = editableCardOf(data, user);
    const minutes = body.WorkingMinutes ?? 0;
    const booking = bookingOf(body);
    // 1 and 1440 pass, 0 and 1441 do not. Missing minutes count as 0 and are refused.
    const errors =
      minutes >= 1 && minutes <= 24 * 60 ? errorsOf(booking) : { WorkingMinutes: refusals.minutes };
    if (errors) return refuse(errors);
    return store(card, card.qualifications, body.ID, { ...booking, day: dayOf(body.WorkingDay), minutes });
  });

  post<WorkTimeSaveRequest<string>>(
    'TimeCard/SaveWorkTime',
    ({ body, user, refuse }) => {
      const card = editableCardOf(data, user);
      const { IdTimeCardWorkTime: id, WorkStart: start, WorkEnd: end } = body;
      if (end <= start) return refuse(refusals.endNotAfterStart);
      // Without this the entry being changed would overlap its own old period.
      const others = card.workTimes.filter((other) => other.id !== id);
      // Touching periods are allowed: beside 08:00 to 12:00, a start at 12:00 passes because 12:00
      // < 12:00 is false, while 11:59 is refused. An entry that has no end yet counts as lasting
      // until now.
      if (others.some((other) => other.start < end && start < (other.end ?? now())))
        return refuse(refusals.overlaps);
      return store(card, card.workTimes, id, { start, end });
    },
    'user',
    '6.3',
  );

  post<TimeCardExpenseSaveRequest<string>>(
    'TimeCard/SaveExpense',
    ({ body, user, refuse }) => {
      const card = editableCardOf(data, user);
      const type = Object.values<TimeCardExpenseType>(expenseTypes).find(
        ({ Id }) => Id === body.IdTimeCardExpenseType,
      );
      if (!type) return refuse({ IdTimeCardExpenseType: refusals.choose });
      const Distance = body.Distance ?? null;
      // A sent distance overrides sent costs: 100 at a default cost of 0.5 gives 50. A distance of
      // 0 still counts as one; only a missing or null distance lets `Costs` through.
      const Costs = Distance === null ? (body.Costs ?? 0) : Distance * (type.DefaultCost ?? 0);
      // The message goes to the field that the amount came from.
      if (Costs < 0 || Costs > 5000)
        return refuse({ [Distance === null ? 'Costs' : 'Distance']: refusals.costs });
      return store(card, card.expenses, body.IdTimeCardExpense, {
        day: dayOf(body.WorkingDay),
        IdTimeCardExpenseType: type.Id,
        IdProject: chosen(data.projects, body.IdProject)?.IdProject ?? 0,
        Costs,
        Distance,
        Comment: body.Comment,
      });
    },
    'user',
    '6.5',
  );

  // Each row holds the end of the path, the card's list and the client version handed to `post`.
  // `as const` keeps the list names literal, so that they can index a `TimeCard`.
  const deletes = [
    ['WorkTrace', 'traces', undefined],
    ['WorkQualification', 'qualifications', undefined],
    ['WorkTime', 'workTimes', '6.3'],
    ['Expense', 'expenses', '6.5'],
  ] as const;
  for (const [kind, list, since] of deletes) {
    post(
      `TimeCard/Delete${kind}/:id`,
      ({ id, user }) => {
        const entries: { id: number }[] = editableCardOf(data, user)[list];
        // `entryOf` has to fail for an unknown id: `indexOf` would give -1, and `splice` would
        // then remove the last entry.
        entries.splice(entries.indexOf(entryOf(entries, id)), 1);
        return saved(id);
      },
      'user',
      since,
    );
  }
};
