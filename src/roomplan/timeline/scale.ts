/**
 * The timeline measures in days from its start, by the clock on the wall: noon is the middle of its column, also on
 * a day of 23 or 25 hours.
 */
import { getFormatedString } from '../../core/language/culture';
import { rules } from '../rules';

const minutesADay = 1440;

export const wallDayOf = (date: Date): number =>
  (date.getTime() / 60_000 - date.getTimezoneOffset()) / minutesADay;

/** To the minute. */
export function dateAt(start: Date, days: number): Date {
  const date = new Date(start);
  date.setMinutes(date.getMinutes() + Math.round(days * minutesADay));
  return date;
}

export const narrowestDay = 24;

/** Until the user chooses a width. */
export const sharedDayWidth = (room: number, days: number): number => Math.max(60, room / days);

/** What moves snap to, in days: a round time that is a few pixels wide. */
export function snapStep(dayWidth: number): number {
  const minutes = [15, 30, 60, 120].find((step) => (step / minutesADay) * dayWidth >= 4) ?? 240;
  return minutes / minutesADay;
}

export const isWeekend = (day: Date): boolean => day.getDay() % 6 === 0;

export function dayTexts(day: Date, dayWidth: number): { text: string; title?: string } {
  const full = `${getFormatedString(day, 'E')}, ${getFormatedString(day, 'd')}`;
  if (!rules.dayTextsFollowWidth) return { text: full };
  return { text: dayWidth > 130 ? full : getFormatedString(day, dayWidth > 90 ? 'd' : 'Md'), title: full };
}

/** The cells of one size that a window shows, with some beyond each edge: from the first to before the last. */
export function cellsInView(offset: number, room: number, size: number, count: number): [number, number] {
  const spare = 90;
  return [
    Math.max(0, Math.floor((offset - spare) / size)),
    Math.min(count, Math.ceil((offset + room + spare) / size)),
  ];
}
