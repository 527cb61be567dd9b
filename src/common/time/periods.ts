import { byVersion } from '../../core/versions';
import { addDay, addHour, addMinutes, isSameDate, mergeTime, minutesOfDay, toMinute } from './dates';

const rules = byVersion({
  '6.0': { dayMayEndAtMidnight: false, midnightStartsWholeDay: false },
  '6.2': { dayMayEndAtMidnight: true },
  '6.5': { midnightStartsWholeDay: true },
});

interface PairRules {
  /** The end may be the moment of the start. */
  allowEquals?: boolean;
  /** Both lie in one day, and an end of midnight is the end of that day. */
  oneDayOnly?: boolean;
  /** The user has just picked the day of the start. */
  triggeredByStartDatepicker?: boolean;
}

/**
 * Keeps the end of a period behind its start, after each pick of one of the two:
 * `[job.StartDate, job.EndDate] = correctDateTimepicker(job.StartDate, job.EndDate, { … })`.
 */
export function correctDateTimepicker<Moment extends Date | null>(
  start: Moment,
  end: Moment,
  { allowEquals = false, oneDayOnly = false, triggeredByStartDatepicker = false }: PairRules = {},
): [start: Moment, end: Moment] {
  const corrected = (newStart: Date, newEnd: Date) => [newStart, newEnd] as [Moment, Moment];
  if (!start || !end) return [start, end];
  // The day of the start takes an earlier end along.
  const endNow = triggeredByStartDatepicker && end < start ? mergeTime(start, end) : end;
  if (!isSameDate(start, endNow)) return [start, end];

  const [startMinutes, endMinutes] = [minutesOfDay(start), minutesOfDay(endNow)];
  const isWholeDay = rules.midnightStartsWholeDay && triggeredByStartDatepicker && !oneDayOnly;
  if (isWholeDay && startMinutes === 0) return corrected(start, addDay(toMinute(start), 1));

  const isOrdered = allowEquals ? startMinutes <= endMinutes : startMinutes < endMinutes;
  const endsWithDay = oneDayOnly && rules.dayMayEndAtMidnight && endMinutes === 0;
  if (isOrdered || endsWithDay) return corrected(start, endNow);

  if (startMinutes < 23 * 60) return corrected(start, addHour(toMinute(start), 1));
  if (startMinutes < 23 * 60 + 59) return corrected(start, addMinutes(toMinute(start), 1));
  // A minute before midnight no later end is left in this day.
  if (endMinutes === 0) return corrected(start, addDay(endNow, 1));
  return corrected(addMinutes(endNow, -1), endNow);
}
