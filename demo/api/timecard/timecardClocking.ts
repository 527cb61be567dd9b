/*
 * Clocks people in and out, starts and ends their recordings and lists a job's crew with what each
 * member is recording. Requests change the periods on a time card, where an end of null marks one
 * that is still running. Starting a recording also starts the work time if none is open, and
 * closing the work time ends the running recording with it. Acting on somebody else's card first
 * needs the leader's right on a job. Refusals come before the changes, so a refused request leaves
 * the card as it was.
 */
import type {
  CloseWorkTimeResponse,
  TimeCardUser2Job,
  WorkTraceStartRequest,
} from '../../../src/timecard/records';
import type { Job } from '../../data/projects';
import { addressOf, allocationStates } from '../../data/staff/resources';
import { bookingTables } from '../../data/staff/timeCardChoices';
import { allocationsOf, minutesBetween, type Period, type TimeCard } from '../../data/staff/timeCards';
import { later } from '../../dates';
import { Failure, found, saved, type Feature } from '../../feature';
import { say } from '../../texts';
import type { User } from '../../users';
import { rightsOfJob, visibleJob } from '../projects/projectRights';
import { bookingOf } from './timecardEntries';
import { cardOf, momentOf, now, workTypeOf } from './timecardRecords';

const refusals = {
  hasArrived: say(
    'Die Arbeitszeit läuft bereits.',
    'The work time is already running.',
    'Le temps de travail est déjà en cours.',
  ),
  hasNotArrived: say(
    'Es läuft keine Arbeitszeit.',
    'No work time is running.',
    'Aucun temps de travail n’est en cours.',
  ),
  overlaps: say(
    'Zu dieser Zeit ist schon Arbeitszeit erfasst.',
    'Work time is already recorded for that time.',
    'Un temps de travail est déjà saisi à cette heure.',
  ),
  isAhead: say('Die Zeit liegt in der Zukunft.', 'The time is in the future.', 'L’heure est dans le futur.'),
  endsBeforeStart: say(
    'Das Ende liegt vor dem Beginn.',
    'The end is before the start.',
    'La fin précède le début.',
  ),
  isTooLong: say(
    'Die Arbeitszeit läuft seit über 24 Stunden. Wann sind Sie gegangen?',
    'The work time has been running for more than 24 hours. When did you leave?',
    'Le temps de travail dure depuis plus de 24 heures. Quand êtes-vous parti ?',
  ),
  hasEnded: say(
    'Die Aufzeichnung läuft nicht.',
    'The recording is not running.',
    'L’enregistrement n’est pas en cours.',
  ),
  noWorkType: say('Die Tätigkeitsart fehlt.', 'The work type is missing.', 'Le type d’affectation manque.'),
};

/** A typed time has no seconds, so within one minute neither comes first. */
const isBefore = (one: string, other: string): boolean => one.slice(0, 16) < other.slice(0, 16);

/** A device's clock may be a little ahead. */
const isAhead = (moment: string): boolean => minutesBetween(now(), moment) > 1;

/**
 * Does nothing without a period, so callers can pass whatever is running. The end is not let fall
 * before the start: a recording begun at 10:30 and closed with 10:00 ends at 10:30 and has no
 * length.
 */
function close(period: Period | undefined, end: string): void {
  if (period) period.end = end < period.start ? period.start : end;
}

/**
 * An arrival may not lie before the end of closed work time that has already begun. With 08:00 to
 * 12:00 recorded, 11:00 is refused and so is 07:00, while 12:00 passes because the same minute is
 * not before. Open work time is skipped here, so callers have to deal with it themselves.
 */
function refusalOfArrival(card: TimeCard, moment: string): string | undefined {
  if (isAhead(moment)) return refusals.isAhead;
  const overlaps = ({ start, end }: Period) => end !== null && isBefore(moment, end) && start <= now();
  return card.workTimes.some(overlaps) ? refusals.overlaps : undefined;
}

/** Arrival and departure, the start and the end of a recording, and a leader's list of the crew. */
export const timecardClocking: Feature = ({ get, post, data }) => {
  // The right on one of the jobs is enough. An empty list throws as well, so nobody can clock a
  // person who has no allocation unless it is their own card.
  function checkLeader(user: User, jobs: Job[]): void {
    if (jobs.some((job) => rightsOfJob(data, job, user).AllowStaffTimeRecoring)) return;
    throw new Failure(
      403,
      say(
        'Sie dürfen für diese Crew nicht stempeln.',
        'You may not clock this crew.',
        'Vous ne pouvez pas pointer cette équipe.',
      ),
    );
  }

  /** A leader reads several refusals at once. */
  const about = (card: TimeCard, user: User, text: string): string =>
    card.user === user ? text : `${card.user.UserDisplayName}: ${text}`;

  post('TimeCard/StartWorkTime', ({ query, user, refuse }) => {
    const card = cardOf(data, user);
    const start = momentOf(query);
    // Open work time is checked first, because refusalOfArrival does not look at it.
    const refusal = card.openWorkTime ? refusals.hasArrived : refusalOfArrival(card, start);
    return refusal ? refuse(refusal) : saved(card.add(card.workTimes, { start, end: null }).id);
  });

  post('TimeCard/CloseWorkTime', ({ query, user, refuse }): CloseWorkTimeResponse => {
    // With idtcu the request is about the card of that user, otherwise about the caller's own.
    const card = query.has('idtcu')
      ? found(data.timeCards.of(Number(query.get('idtcu'))))
      : cardOf(data, user);
    // For another person's card, the caller must lead at least one of the jobs that this person is
    // allocated to.
    if (card.user !== user) {
      checkLeader(
        user,
        allocationsOf(data, card.user).map(({ Planned }) => Planned.Job),
      );
    }
    const { openWorkTime: workTime } = card;
    const end = momentOf(query);
    // Comes before the comparisons below, which need the start of an open work time.
    if (!workTime) return refuse(about(card, user, refusals.hasNotArrived));
    if (isAhead(end)) return refuse(about(card, user, refusals.isAhead));
    if (isBefore(end, workTime.start)) return refuse(about(card, user, refusals.endsBeforeStart));
    // More than 1440 minutes looks like a forgotten departure, so nothing is closed yet. The
    // answer suggests an end 8 hours after the start, 16:00 for an arrival at 08:00. A request
    // with force skips this question.
    if (!query.has('force') && minutesBetween(workTime.start, end) > 24 * 60) {
      const WorkEnd = later(workTime.start, 8 * 60);
      return { ...refuse(refusals.isTooLong), DoEndDateCorrection: true, WorkStart: workTime.start, WorkEnd };
    }
    // Both get the same end, so that no recording runs on after the departure. close moves it up
    // to the start where a recording began later.
    close(card.runningTrace, end);
    close(workTime, end);
    return saved(workTime.id);
  });

  post<WorkTraceStartRequest<string>>(
    'TimeCard/StartWorkTrace',
    ({ body, user, refuse }) => {
      // Holds the allocation's id rather than true, so that it can go straight into the lookup; an
      // id of 0 counts as no allocation.
      const isOnAllocation = body.IdTable === bookingTables.allocation.Id && body.IdObject;
      const allocation = isOnAllocation ? found(data.allocations.get(isOnAllocation)) : undefined;
      // A recording on an allocation goes to the card of the allocated person, who need not be the
      // caller. This is how a leader starts it for the crew.
      const card = allocation
        ? found(data.timeCards.of(addressOf(allocation)?.IdAddress))
        : cardOf(data, user);
      if (allocation && card.user !== user) checkLeader(user, [allocation.Planned.Job]);
      if (!workTypeOf(body.IdTimeCardWorkType)) return refuse(refusals.noWorkType);

      const start = body.StartDate ?? now();
      // Applies even while work time is open, so a recording cannot start before the end of
      // earlier work time either.
      const refusal = refusalOfArrival(card, start);
      if (refusal) return refuse(about(card, user, refusal));
      // Recording implies being at work, so a missing arrival is added with the same start.
      if (!card.openWorkTime) card.add(card.workTimes, { start, end: null });
      // The running recording ends where the new one begins. It has to be closed before the new
      // one is added, so that the two are not open together.
      close(card.runningTrace, start);
      // The start and the end come after the spread and so win over fields of the same name in the
      // booking.
      return saved(card.add(card.traces, { ...bookingOf(body), start, end: null }).id);
    },
    'user',
    '6.3',
  );

  post(
    'TimeCard/CloseWorkTrace',
    ({ query, user, refuse }) => {
      const trace = cardOf(data, user).runningTrace;
      // The id must be that of the running recording. A client with an outdated view is refused
      // instead of ending a recording that was started since, and so is a request while none is
      // running.
      if (trace?.id !== Number(query.get('id'))) return refuse(refusals.hasEnded);
      close(trace, now());
      return saved(trace.id);
    },
    'user',
    '6.3',
  );

  get(
    'TimeCard/TimeCardUsers2JobList/:id',
    ({ id, user }): TimeCardUser2Job[] => {
      const job = visibleJob(data, id, user);
      checkLeader(user, [job]);
      // Those who declined are left out. Sorting by the id of the planned function keeps the
      // people of one function together.
      return [...data.allocations.values()]
        .filter(({ Planned, State }) => Planned.Job === job && State !== allocationStates.declined)
        .sort(
          (one, other) =>
            one.Planned.IdResourceFunctionAllocation - other.Planned.IdResourceFunctionAllocation,
        )
        .flatMap((allocation) => {
          const { Planned, IdResourceAllocation } = allocation;
          const card = data.timeCards.of(addressOf(allocation)?.IdAddress);
          // flatMap drops an empty array, so an allocated person without a time card does not
          // appear.
          if (!card) return [];
          const trace = card.runningTrace;
          // A person may be recording something else, so the running recording counts only if it
          // is booked on this very allocation. Otherwise the list gives 0 as the recording's id.
          const isHere =
            trace?.IdTable === bookingTables.allocation.Id && trace.IdObject === IdResourceAllocation;
          return {
            IdResourceFunctionAllocation: Planned.IdResourceFunctionAllocation,
            ResourceFunction: Planned.Function.Caption,
            DateStart: Planned.DateStart,
            DateEnd: Planned.DateEnd,
            IdResourceAllocation,
            IdTimeCardUser: card.user.IdUser,
            IdTimeCardWorkTrace: isHere ? trace.id : 0,
            IdShortCutDefaultPicture: card.user.IdShortCutUserImage,
            Name: card.user.UserDisplayName,
          };
        });
    },
    'user',
    '6.3',
  );
};
