/**
 * A form keeps its times apart from its day: on the day on which the clocks go forward there is no 02:30, but a
 * night shift that begins then ends at that time. The day that a time lies on says nothing: an input that was empty
 * puts it on today, `timeOf` on another.
 */
import {
  addDay,
  addHour,
  addMinutes,
  atTime,
  daysBetween,
  isSameDate,
  minutesOfDay,
  startOfDay,
} from '../common/time/dates';
import { correctDateTimepicker } from '../common/time/periods';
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

const anHourFrom = (start: Date): Period => timesOf({ start, end: addHour(start, 1) });

function ordered(times: Period, pair: Parameters<typeof correctDateTimepicker>[2]): Period {
  const { start, end } = timesOf(times);
  const [orderedStart, orderedEnd] = correctDateTimepicker(start, end, pair);
  return timesOf({ start: orderedStart, end: orderedEnd });
}

/** What was given, unless its day or its time was changed: an October night has one of its hours twice. */
const unlessChanged = (moment: Date, given: Date | undefined): Date =>
  given && isSameDate(given, moment) && minutesOfDay(given) === minutesOfDay(moment) ? given : moment;

const placed = (day: Date, { start, end }: Period, daysToEnd: number, given: Period | undefined): Period => ({
  start: unlessChanged(onDay(day, start), given?.start),
  end: unlessChanged(onDay(day, end, daysToEnd), given?.end),
});

/** While a stored entry's times stay, its end stays as many days after its start. */
function storedDaysToEnd({ start, end }: Period, stored: Period | undefined): number | undefined {
  const isUnchanged =
    stored &&
    minutesOfDay(start) === minutesOfDay(stored.start) &&
    minutesOfDay(end) === minutesOfDay(stored.end);
  return isUnchanged ? daysBetween(stored.start, stored.end) : undefined;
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

/** The times of a recording after one of them was picked. `isNew` is false if the form opened with times. */
export function afterTracePick(times: Period, picked: Picked, isNew: boolean): Period {
  if (rules.tracePick === 'keepsOrder') return ordered(times, { oneDayOnly: true });
  const movesEnd = picked === 'start' && (isNew || rules.tracePick === 'movesEnd');
  return movesEnd ? anHourFrom(times.start) : times;
}

/**
 * The period of a recording on this day; undefined for times that this version can't save. A new one may have its times
 * from what was planned, such as an allocation.
 */
export function periodOfTrace(
  day: Date,
  times: Period,
  stored?: Period,
  planned?: Period,
): Period | undefined {
  const { traceEnds } = rules;
  const endsNextDay =
    traceEnds === 'nextDay' ? minutesBetween(times) < 0 : traceEnds === 'atMidnight' && isMidnight(times.end);
  const daysToEnd = storedDaysToEnd(times, stored) ?? Number(endsNextDay);
  const period = placed(day, times, daysToEnd, stored ?? planned);
  return traceEnds === 'nextDay' || period.start < period.end ? period : undefined;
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
  const daysToEnd = () => {
    if (!rules.workTimeHasOwnRules) return Number(minutesBetween(times) < 0);
    if (stored && !runsPastMidnight(stored)) return Number(isMidnight(times.end));
    return storedDaysToEnd(times, stored) ?? Number(minutesBetween(times) <= 0);
  };
  return placed(day, times, daysToEnd(), stored);
}

/**
 * The day of a corrected end. If that is more than 24 hours after the start, it becomes the first day that has this
 * time.
 */
export function dayWithin24Hours(workStart: Date, day: Date, time: Date): Date {
  if (onDay(day, time).getTime() - workStart.getTime() <= dayLength) return day;
  return onDay(workStart, time, Number(minutesOfDay(time) < minutesOfDay(workStart)));
}
