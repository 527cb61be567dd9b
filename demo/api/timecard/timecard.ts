/*
 * Reports a person's day on the time card, books the rest of a day's work and lists the times
 * recorded for a project. Minutes are worked out afresh from the card's periods on each request,
 * with open periods counted up to now. The day's details are joined from two builders, one for the
 * day and one for what is running, and newer clients get more fields. Setting up this feature also
 * sets up the clocking and the entries on the same server.
 */
import type { ProjectTimeRecordEntry } from '../../../src/projects/records';
import type { TimeCardDetails, TimeClock } from '../../../src/timecard/records';
import type { Data } from '../../data';
import {
  bookingTables,
  qualificationTemplates,
  traceTemplates,
  workTypes,
} from '../../data/staff/timeCardChoices';
import {
  allocationsOf,
  dayOf,
  daysOfHistory,
  minutesBetween,
  plannedMinutesOf,
  type Period,
  type TimeCard,
  type Trace,
} from '../../data/staff/timeCards';
import { day } from '../../dates';
import { Failure, saved, type Feature } from '../../feature';
import { say } from '../../texts';
import { rightsOfProject, visibleProject } from '../projects/projectRights';
import { timecardClocking } from './timecardClocking';
import { editableCardOf, timecardEntries } from './timecardEntries';
import * as records from './timecardRecords';

const sum = (values: number[]): number => values.reduce((total, value) => total + value, 0);

/**
 * A period belongs wholly to the day on which it starts, even if it runs past midnight. The filter
 * makes a new array, so sorting it leaves the order on the card alone. Starts are compared as
 * text.
 */
const onDay = <Entry extends Period>(periods: Entry[], midnight: string): Entry[] =>
  periods
    .filter(({ start }) => dayOf(start) === midnight)
    .sort((one, other) => one.start.localeCompare(other.start));

/** What was left open for more than a day counts only once its end is known. */
function minutesOf({ start, end }: Period): number {
  // A start ahead of the clock counts as 0, not as negative time. Open for 1500 minutes also gives
  // 0, as that is more than 1440, while a closed period of 1500 minutes counts in full.
  const minutes = Math.max(0, minutesBetween(start, end ?? records.now()));
  return end === null && minutes > 24 * 60 ? 0 : minutes;
}

const workedOn = (card: TimeCard, midnight: string): number =>
  sum(onDay(card.workTimes, midnight).map(minutesOf));

/**
 * Qualifications carry their day and minutes directly, so nothing has to be derived from a start
 * and an end.
 */
const qualifiedOn = (card: TimeCard, midnight: string): number =>
  sum(card.qualifications.filter(({ day }) => day === midnight).map(({ minutes }) => minutes));

/**
 * Runs from the oldest day to the latest and leaves out offset 0: a length of 3 would ask for -3,
 * -2 and -1.
 */
const history = (): string[] =>
  Array.from({ length: daysOfHistory }, (_, index) => day(index - daysOfHistory));

/**
 * Tells what is running and what comes next. An allocation that has already begun still counts as
 * next until its end has passed, and at most two are given.
 */
function clockOf(data: Data, card: TimeCard): TimeClock {
  const { openWorkTime, runningTrace } = card;
  const trace = runningTrace && records.toTrace(data, runningTrace);
  return {
    AllowStartEndWorkTime: true,
    AllowWorkTraceStartEnd: true,
    CurrentWorkTime: openWorkTime ? records.toWorkTime(openWorkTime) : null,
    CurrentWorkTrace: trace ? { ...trace, TraceObject: trace.Caption } : null,
    NextResourceAllocation: allocationsOf(data, card.user)
      .filter(({ Planned }) => Planned.DateEnd > records.now())
      .slice(0, 2)
      .map((allocation) => records.toAllocation(data, allocation)),
  };
}

/** What every version tells of a day. */
function basicsOf(data: Data, card: TimeCard, midnight: string): TimeCardDetails {
  const carriedOver = 1500;
  // The total starts from the carried-over minutes and adds worked less planned for each past day.
  // If the past days came to 40 minutes above plan, it would be 1540. Today is not in it, since
  // history leaves it out. Holidays vary by user id: 9 % 7 is 2, which gives 14.5.
  return {
    WorkMinutes: workedOn(card, midnight),
    WorkMinutesPlaned: plannedMinutesOf(midnight),
    QualifiedMinutes: qualifiedOn(card, midnight),
    TotalWorkMinutes:
      carriedOver + sum(history().map((past) => workedOn(card, past) - plannedMinutesOf(past))),
    Holidays: 10.5 + (card.user.IdUser % 7) * 2,
    WorkTimes: onDay(card.workTimes, midnight).map(records.toWorkTime),
    WorkTraces: onDay(card.traces, midnight).map((trace) => records.toTrace(data, trace)),
    WorkQualifications: card.qualifications
      .filter(({ day }) => day === midnight)
      .map((qualification) => records.toQualification(data, qualification)),
    ResourceAllocations: allocationsOf(data, card.user)
      .filter(({ Planned }) => dayOf(Planned.DateStart) <= midnight && Planned.DateEnd > midnight)
      .map((allocation) => records.toAllocation(data, allocation)),
    AllowWorkTraceEdit: card.mayEdit,
    AllowWorkQualificationEdit: card.mayEdit,
  };
}

/** A person's days, and the times that a project has taken. */
export const timecard: Feature = (server) => {
  const { get, post, data } = server;
  timecardClocking(server);
  timecardEntries(server);

  get('TimeCard/Details', ({ query, user, since }): TimeCardDetails => {
    const card = records.cardOf(data, user);
    // The light answer leaves before the day is read from the query, as it tells just what is
    // running and what comes next.
    if (since('6.5') && query.get('light') === 'true') return clockOf(data, card);
    const midnight = dayOf(records.momentOf(query));
    // Clients before 6.3 get neither the templates nor the clock's fields. Where a version check
    // fails, the spread of false adds no property.
    if (!since('6.3')) {
      return {
        ...basicsOf(data, card, midnight),
        CurrentWorkTimeIsOpen: card.openWorkTime !== undefined,
        ShowWorkTraces: true,
        ShowWorkQualifications: true,
        ...(since('6.2') && { AllowStartEndWorkTime: true }),
      };
    }
    // Pending are past days with more work than qualified minutes: 480 worked and 300 qualified
    // lists the day, equal sums do not. The fields for 6.5 and 6.7 are added by spreading, so
    // older clients do not see the names at all.
    return {
      ...basicsOf(data, card, midnight),
      ...clockOf(data, card),
      Date: midnight,
      IdTimeCardUser: user.IdUser,
      WorkTraceTemplates: traceTemplates.map((template) => records.toTemplate(data, template)),
      WorkQualificationTemplates: qualificationTemplates.map((template) =>
        records.toTemplate(data, template),
      ),
      PendingQualifications: history()
        .filter((past) => workedOn(card, past) > qualifiedOn(card, past))
        .map((Date) => ({ Date })),
      AllowWorkTimeEdit: card.mayEdit,
      AllowViewSummary: true,
      ...(since('6.5') && {
        AllowExpensesEdit: card.mayEdit,
        Expenses: card.expenses
          .filter(({ day }) => day === midnight)
          .map((expense) => records.toExpense(data, expense, since('6.6'))),
      }),
      ...(since('6.7') && {
        Activities: [...data.activities.values()]
          .filter(({ IdUser, StartDate }) => IdUser === user.IdUser && dayOf(StartDate ?? '') === midnight)
          .map(records.toActivity),
      }),
    };
  });

  // What is left of the day's work goes to what was recorded last.
  post(
    'TimeCard/QualifyDay',
    ({ query, user, refuse }) => {
      const card = editableCardOf(data, user);
      const midnight = dayOf(records.momentOf(query));
      // With 480 minutes worked and 300 qualified, 180 are left to book. Zero or less is refused,
      // so no empty qualification is added.
      const minutes = workedOn(card, midnight) - qualifiedOn(card, midnight);
      if (minutes <= 0) {
        return refuse(
          say(
            'An diesem Tag ist nichts zu qualifizieren.',
            'There is nothing to qualify on this day.',
            'Il n’y a rien à qualifier ce jour-là.',
          ),
        );
      }
      // onDay sorts by start, so the last element is the recording that began latest. A day
      // without recordings falls back to 0 for both ids.
      const { IdTable = 0, IdObject = 0 } = onDay(card.traces, midnight).at(-1) ?? {};
      const booking = { IdTimeCardWorkType: workTypes.setUp.Id, IdTable, IdObject, Comment: '' };
      return saved(card.add(card.qualifications, { ...booking, day: midnight, minutes }).id);
    },
    'user',
    '6.3',
  );

  get('TimeCard/List2Object/:id', ({ id, user }): ProjectTimeRecordEntry[] => {
    // Checked before the times are gathered, because the list shows the records of everybody, not
    // just those of the user who asks.
    if (!rightsOfProject(visibleProject(data, id, user), user).AllowTimeCardView) {
      throw new Failure(
        403,
        say('Keine Einsicht in Zeiten.', 'No access to times.', 'Pas d’accès aux temps.'),
      );
    }
    // A recording counts for a project if it is booked on it directly or on a job of it. One that
    // leads to no job gives undefined, which equals no id.
    const projectIdOf = (trace: Trace) =>
      trace.IdTable === bookingTables.project.Id
        ? trace.IdObject
        : records.jobOf(data, trace)?.Project.IdProject;
    // Pairs each recording with the owner of its card, as the recording alone is not enough to
    // give the name. The inner user hides the one who asks. The swapped comparison puts the newest
    // first.
    return data.timeCards
      .all()
      .flatMap(({ traces, user }) =>
        traces.filter((trace) => projectIdOf(trace) === id).map((trace) => ({ trace, user })),
      )
      .sort((one, other) => other.trace.start.localeCompare(one.trace.start))
      .map(({ trace, user }) => {
        // 135 minutes read 2:15, and 65 read 1:05 thanks to the padding. A recording left open for
        // more than a day shows 0:00.
        const minutes = minutesOf(trace);
        return {
          WorkingDate: dayOf(trace.start),
          Duration: `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`,
          Name: user.UserDisplayName,
          WorkType: records.workTypeOf(trace.IdTimeCardWorkType)?.Caption,
          Comment: trace.Comment,
        };
      });
  });
};
