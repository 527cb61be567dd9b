import { daysBetween } from '../common/time/dates';
import { json2date } from '../core/server/wireDates';
import type { DashboardCalendarEntry } from './records';

/** What lies of one entry in one week. */
export interface WeekBar {
  entry: DashboardCalendarEntry;
  /** The first of its columns, from 0. */
  startDay: number;
  widthCount: number;
  /** Its line, from 0. */
  topCount: number;
  hasLeftArrow: boolean;
  hasRightArrow: boolean;
}

/**
 * The entry's first and last day, counted from `firstDay`. The end is exclusive: an entry until midnight ends the day
 * before.
 */
function daysOf(entry: DashboardCalendarEntry, firstDay: Date): [number, number] | undefined {
  const end = json2date(entry.EndDate);
  if (!end) return undefined;
  const first = daysBetween(firstDay, json2date(entry.StartDate) ?? end);
  return [first, Math.max(first, daysBetween(firstDay, new Date(end.getTime() - 1)))];
}

/** The bars of the seven days from `firstDay`: in the order of the entries, each on the lowest line that is free. */
export function placeBars(entries: readonly DashboardCalendarEntry[], firstDay: Date): WeekBar[] {
  const bars: WeekBar[] = [];
  const takenLines = Array.from({ length: 7 }, () => new Set<number>());
  for (const entry of entries) {
    const days = daysOf(entry, firstDay);
    if (!days || days[0] > 6 || days[1] < 0) continue;
    const [first, last] = days;
    const startDay = Math.max(first, 0);
    const columns = takenLines.slice(startDay, last + 1);
    let topCount = 0;
    while (columns.some((taken) => taken.has(topCount))) topCount++;
    for (const taken of columns) taken.add(topCount);
    const arrows = { hasLeftArrow: first < 0, hasRightArrow: last > 6 };
    bars.push({ entry, startDay, widthCount: columns.length, topCount, ...arrows });
  }
  return bars;
}
