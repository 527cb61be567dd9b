import { addDay, getWeek, mergeTime, startOfWeek } from '../../common/time/dates';
import { getMonthNames } from '../../core/language/culture';

/** The week of a date, from its Monday. Each day has the date's time. */
export function makeWeekView(date: Date) {
  const days = Array.from({ length: 7 }, (_, index) => mergeTime(addDay(startOfWeek(date), index), date));
  return { days, weekNumber: getWeek(date), weekMonth: getMonthNames(days) };
}
