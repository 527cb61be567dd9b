/**
 * A form keeps its times apart from its day: on the day on which the clocks go forward there is no 02:30, but a
 * night shift that begins then ends at that time. The day that a time lies on says nothing: an input that was empty
 * puts it on today, `timeOf` on another.
 */
import {
  addDay,
  addMinutes,
  atTime,
  daysBetween,
  isSameDate,
  minutesOfDay,
  startOfDay,
} from '../common/time/dates';
import { rules } from './rules';

const dayLength = 24 * 3_600_000;

/** Moments, or times of day as `timeOf` makes them. */
export interface Period {
  start: Date;
  end: Date;
}

export type Picked = keyof Period;

/** The hours and minutes of a moment, on a day on which no clock is changed. */
export const timeOf = (moment: Date): Date => new Date(2001, 0, 10, moment.getHours(), moment.getMinutes());

export const timesOf = ({ start, end }: Period): Period => ({ start: timeOf(start), end: timeOf(end) });

export const onDay = (day: Date, time: Date, daysLater = 0): Date =>
  atTime(addDay(startOfDay(day), daysLater), time.getHours(), time.getMinutes());

const isMidnight = (time: Date) => minutesOfDay(time) === 0;

/** Above 0 if the end is the later time of day. */
const minutesBetween = ({ start, end }: Period) => minutesOfDay(end) - minutesOfDay(start);

/** What a new entry begins with. */
export function fromMidnight(minutes: number): Period {
  const start = timeOf(new Date(2001, 0, 10));
  return { start, end: addMinutes(start, minutes) };
}

/**
 * What was given, unless its day or its time was changed. It may have seconds, and an October night has one of its hours
 * twice.
 */
export const unlessChanged = (moment: Date, given: Date | null | undefined): Date =>
  given && isSameDate(given, moment) && minutesOfDay(given) === minutesOfDay(moment) ? given : moment;

const placed = (day: Date, { start, end }: Period, daysToEnd: number, given: Period | undefined): Period => ({
  start: unlessChanged(onDay(day, start), given?.start),
  end: unlessChanged(onDay(day, end, daysToEnd), given?.end),
});

/** The calendar days from an entry's start to its end, as its times tell them. */
export type DaysToEnd = (times: Period, stored?: Period) => number;

/**
 * Those of a stored entry whose times don't tell them, as when it lasts longer than a day. Its form shows the date of the
 * end.
 */
export function untoldDaysToEnd(stored: Period | undefined, tell: DaysToEnd): number | undefined {
  if (!stored) return undefined;
  const days = daysBetween(stored.start, stored.end);
  return days === tell(timesOf(stored), stored) ? undefined : days;
}

/**
 * The day of a new recording from an allocation or activity. A shift of last night is still among the rows of today, but
 * of one that lasts for days the shown day is recorded.
 */
export function dayOfTrace(day: Date, { start, end }: Partial<Record<Picked, Date | null>>): Date {
  const isNight =
    start && end && daysBetween(start, day) === 1 && end.getTime() - start.getTime() < dayLength;
  return isNight ? start : day;
}

export function traceDaysToEnd(times: Period): number {
  if (rules.traceEnds === 'nextDay') return Number(minutesBetween(times) < 0);
  return Number(rules.traceEnds === 'atMidnight' && isMidnight(times.end));
}

/**
 * The period of a recording on this day; undefined for times that this version can't save. `given` is what the form has
 * opened with: the stored period, or a planned one.
 */
export function periodOfTrace(
  day: Date,
  times: Period,
  given?: Period,
  daysToEnd = traceDaysToEnd(times),
): Period | undefined {
  const period = placed(day, times, daysToEnd, given);
  return rules.traceEnds === 'nextDay' || period.start < period.end ? period : undefined;
}

export function workTimeDaysToEnd(times: Period, stored?: Period): number {
  const minutes = minutesBetween(times);
  // A stored one may have 0 minutes, but not at midnight.
  const mayLastADay = rules.workTimeMayLastADay && (!stored || isMidnight(times.end));
  return Number(mayLastADay ? minutes <= 0 : minutes < 0);
}

export const periodOfWorkTime = (
  day: Date,
  times: Period,
  stored?: Period,
  daysToEnd = workTimeDaysToEnd(times, stored),
): Period => placed(day, times, daysToEnd, stored);

/**
 * The day of a corrected end. If that is more than 24 hours after the start, it becomes the first day that has this
 * time.
 */
export function dayWithin24Hours(workStart: Date, day: Date, time: Date): Date {
  if (onDay(day, time).getTime() - workStart.getTime() <= dayLength) return day;
  return onDay(workStart, time, Number(minutesOfDay(time) < minutesOfDay(workStart)));
}
