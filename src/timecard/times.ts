/**
 * A form keeps its times apart from its day: on the day on which the clocks go forward there is no 02:30, but a
 * night shift that begins then ends at that time.
 */
import {
  addDay,
  addHour,
  addMinutes,
  atTime,
  daysBetween,
  minutesOfDay,
  startOfDay,
} from '../common/time/dates';
import { correctDateTimepicker } from '../common/time/periods';
import { rules } from './rules';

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

/** What a new entry begins with. */
export function fromMidnight(minutes: number): Period {
  const start = timeOf(new Date(2001, 0, 10));
  return { start, end: addMinutes(start, minutes) };
}

const anHourFrom = (start: Date): Period => timesOf({ start, end: addHour(start, 1) });

function ordered({ start, end }: Period, pair: Parameters<typeof correctDateTimepicker>[2]): Period {
  const [orderedStart, orderedEnd] = correctDateTimepicker(start, end, pair);
  return timesOf({ start: orderedStart, end: orderedEnd });
}

const placed = (day: Date, { start, end }: Period, daysToEnd: number): Period => ({
  start: onDay(day, start),
  end: onDay(day, end, daysToEnd),
});

/** While a stored entry's times stay, its end stays as many days after its start. */
function storedDaysToEnd({ start, end }: Period, stored: Period | undefined): number | undefined {
  const isUnchanged =
    stored &&
    minutesOfDay(start) === minutesOfDay(stored.start) &&
    minutesOfDay(end) === minutesOfDay(stored.end);
  return isUnchanged ? daysBetween(stored.start, stored.end) : undefined;
}

/** The times of a recording after one of them was picked or typed. `isNew` is false if the form opened with times. */
export function afterTracePick(times: Period, picked: Picked, isNew: boolean): Period {
  if (rules.tracePick === 'keepsOrder') return ordered(times, { oneDayOnly: true });
  const movesEnd = picked === 'start' && (isNew || rules.tracePick === 'movesEnd');
  return movesEnd ? anHourFrom(times.start) : times;
}

/** The period of a recording on this day; undefined for times that this version can't save. */
export function periodOfTrace(day: Date, times: Period, stored?: Period): Period | undefined {
  const { start, end } = times;
  const { traceEnds } = rules;
  const endsNextDay = traceEnds === 'nextDay' ? end < start : traceEnds === 'atMidnight' && isMidnight(end);
  const daysToEnd = storedDaysToEnd(times, stored) ?? Number(endsNextDay);
  if (traceEnds !== 'nextDay' && daysToEnd === 0 && end <= start) return undefined;
  return placed(day, times, daysToEnd);
}

/** An end at the very midnight is the end of the day before. */
const runsPastMidnight = (stored: Period | undefined): boolean =>
  stored !== undefined && daysBetween(stored.start, stored.end) > Number(isMidnight(stored.end));

export function afterWorkTimePick(times: Period, picked: Picked, stored?: Period): Period {
  if (!rules.workTimeHasOwnRules) return picked === 'start' ? anHourFrom(times.start) : times;
  // The end of a new one may lie in the next morning.
  if (runsPastMidnight(stored) || (!stored && picked === 'end')) return times;
  return ordered(times, { allowEquals: true, oneDayOnly: stored !== undefined });
}

export function periodOfWorkTime(day: Date, times: Period, stored?: Period): Period {
  const { start, end } = times;
  if (!rules.workTimeHasOwnRules) return placed(day, times, Number(end < start));
  if (stored && !runsPastMidnight(stored)) return placed(day, times, Number(isMidnight(end)));
  return placed(day, times, storedDaysToEnd(times, stored) ?? Number(end <= start));
}

/**
 * The day of a corrected end. If that is more than 24 hours after the start, it becomes the first day that has this
 * time.
 */
export function dayWithin24Hours(workStart: Date, day: Date, time: Date): Date {
  if (onDay(day, time).getTime() - workStart.getTime() <= 24 * 3_600_000) return day;
  return onDay(workStart, time, Number(minutesOfDay(time) < minutesOfDay(workStart)));
}
