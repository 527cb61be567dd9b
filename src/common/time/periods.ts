import { byVersion } from '../../core/versions';
import {
  addDay,
  addHour,
  addMinutes,
  daysBetween,
  isSameDate,
  mergeTime,
  minutesOfDay,
  toMinute,
} from './dates';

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

interface Pair {
  start: Date | null;
  end: Date | null;
}

interface EntryRules {
  /** The end goes along with every start. Otherwise only one that passes it takes it along. */
  goesAlong: boolean;
  /** The end is so long after the start. Any other keeps its time of day behind the start. */
  keepsLength?: boolean;
  /** The end may be the moment of the start. */
  allowEquals?: boolean;
}

/** What tells which half of the day an end means. Whole days begin with midnight, so that one says nothing. */
export const tellingStart = (start: Date | null): Date | null =>
  start && minutesOfDay(start) > 0 ? start : null;

/**
 * The end of a period that is being entered. It belongs to the start until the user sets it. It is reckoned from the two
 * that were there at first, so that it comes back when a slip is corrected, and after each digit of a start.
 */
export class EndOfStart {
  #set: 'time' | 'day' | undefined;

  constructor(
    public first: Pair,
    private readonly rules: EntryRules,
  ) {}

  /** The user has set the end, or only its time: that stays, but its day still belongs to that of the start. */
  set(part: 'time' | 'day', now: Pair): void {
    this.first = now;
    if (this.#set !== 'day') this.#set = part;
  }

  at(start: Date | null): Date | null {
    const { goesAlong, keepsLength, allowEquals = false } = this.rules;
    const { start: first, end } = this.first;
    if (!start || !first || !end || this.#set === 'day' || start.getTime() === first.getTime()) return end;
    const isPassed = allowEquals ? end < start : end <= start;
    if (!goesAlong && !isPassed) return end;
    const moved = addDay(end, daysBetween(first, start));
    if (this.#set === 'time') return moved;
    if (keepsLength) return toMinute(addMinutes(moved, minutesOfDay(start) - minutesOfDay(first)));
    return correctDateTimepicker(start, moved, { allowEquals })[1];
  }
}
