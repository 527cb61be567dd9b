import { getWeek, mergeTime, sevenDaysFrom, startOfWeek } from '../../common/time/dates';
import { getMonthNames } from '../../core/language/culture';

/** The week of a date, from its Monday. Each day has the date's time. */
export function makeWeekView(date: Date) {
  const days = sevenDaysFrom(startOfWeek(date)).map((day) => mergeTime(day, date));
  return { days, weekNumber: getWeek(date), weekMonth: getMonthNames(days) };
}
