import { addDay, daysBetween, startOfWeek } from '../../common/time/dates';

/** A month is represented by its first day. Stepping on from the 31st could skip a month. */
export const monthOf = (date: Date): Date => new Date(date.getFullYear(), date.getMonth());

/** The Mondays of the four to six weeks that the month touches. */
export function mondaysOf(month: Date): Date[] {
  const first = startOfWeek(month);
  const days = daysBetween(first, new Date(month.getFullYear(), month.getMonth() + 1));
  return Array.from({ length: Math.ceil(days / 7) }, (_, week) => addDay(first, 7 * week));
}

/** The query for all days on display. This request takes the first day without a time and without leading zeros. */
export function queryOf(month: Date): { days: number; startdate: string } {
  const first = startOfWeek(month);
  const startdate = `${first.getFullYear()}-${first.getMonth() + 1}-${first.getDate()}`;
  return { days: 7 * mondaysOf(month).length, startdate };
}

/** After December comes the January of the same year. */
export const stepWithinYear = (month: Date, step: number): Date =>
  new Date(month.getFullYear(), (month.getMonth() + step + 12) % 12);
