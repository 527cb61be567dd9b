import { isSameDate } from '../../common/time/dates';
import { getFormatedString } from '../../core/language/culture';
import { json2date } from '../../core/server/wireDates';

/** One row of the data of a timeline view. */
export interface TimelineCalendarEntry {
  dat?: string | null;
  /** The end, if it has one. */
  dat2?: string | null;
  /** The name of a file in `img/timeline/`. */
  icon?: string | null;
  cap?: string | null;
  Id?: number | null;
  IdT?: number | null;
}

interface Day {
  date: Date | null;
  entries: TimelineCalendarEntry[];
}

/** Nothing is sorted: a day that comes again after another one stands there again. */
export function toDays(entries: readonly TimelineCalendarEntry[]): Day[] {
  const days: Day[] = [];
  for (const entry of entries) {
    const [date, last] = [json2date(entry.dat), days.at(-1)];
    if (last && isSameDate(last.date, date)) last.entries.push(entry);
    else days.push({ date, entries: [entry] });
  }
  return days;
}

export function timeTextOf({ dat, dat2 }: TimelineCalendarEntry): string {
  const [start, end] = [json2date(dat), json2date(dat2)];
  const from = getFormatedString(start, 't');
  if (!end) return from;
  const day = isSameDate(start, end) ? '' : `${getFormatedString(end, 'd')} `;
  return `${from} - ${day}${getFormatedString(end, 't')}`;
}
