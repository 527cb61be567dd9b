function changed(date: Date, change: (copy: Date) => void): Date {
  const copy = new Date(date);
  change(copy);
  return copy;
}

/** Calendar days: the time of day stays when the clocks change. `count` may be negative, here and below. */
export function addDay(date: Date, count: number): Date {
  return changed(date, (copy) => copy.setDate(copy.getDate() + count));
}

/** Days that the month lacks run on into the next: a month after the 31st of January is the 3rd of March. */
export function addMonth(date: Date, count: number): Date {
  return changed(date, (copy) => copy.setMonth(copy.getMonth() + count));
}

export function addHour(date: Date, count: number): Date {
  return changed(date, (copy) => copy.setHours(copy.getHours() + count));
}

export function addMinutes(date: Date, count: number): Date {
  return changed(date, (copy) => copy.setMinutes(copy.getMinutes() + count));
}

/** The day of the first date with the time of day of the second. */
export function mergeTime(date: Date, time: Date): Date {
  return changed(date, (copy) => copy.setHours(time.getHours(), time.getMinutes(), time.getSeconds()));
}

/** The day with these hours and minutes, and no seconds. */
export function atTime(day: Date, hours: number, minutes: number): Date {
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), hours, minutes);
}

/** The minutes since midnight as the clock shows them, also on a day when the clocks change. */
export function minutesOfDay(date: Date): number {
  return date.getHours() * 60 + date.getMinutes();
}

export function isSameDate(a: Date | null | undefined, b: Date | null | undefined): boolean {
  return a != null && b != null && a.toDateString() === b.toDateString();
}

/**
 * Drops the seconds, which no form shows. `setSeconds` would not do: of the hour that an October night has twice, it
 * takes the first.
 */
export function toMinute<Moment extends Date | null>(date: Moment): Moment {
  return (date && new Date(Math.floor(date.getTime() / 60_000) * 60_000)) as Moment;
}

/** The midnight with which the day begins. */
export function startOfDay(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate());
}

/** The midnight with which the week begins, on its Monday. */
export function startOfWeek(date: Date): Date {
  return startOfDay(addDay(date, -((date.getDay() + 6) % 7)));
}

/** Seven days in a row, each with the time of the first. */
export function sevenDaysFrom(first: Date): Date[] {
  return Array.from({ length: 7 }, (_, index) => addDay(first, index));
}

/** Calendar days from one date's day to the other's, whatever their times and however long the days are. */
export function daysBetween(from: Date, to: Date): number {
  return Math.round((startOfDay(to).getTime() - startOfDay(from).getTime()) / 86_400_000);
}

/** The ISO week, from Monday: it belongs to the year of its Thursday. */
export function getWeek(date: Date): number {
  const thursday = new Date(
    Date.UTC(date.getFullYear(), date.getMonth(), date.getDate() + 3 - ((date.getDay() + 6) % 7)),
  );
  return 1 + Math.floor((thursday.getTime() - Date.UTC(thursday.getUTCFullYear(), 0, 1)) / (7 * 86_400_000));
}
