/**
 * Dates lie in the data as the server's local time, `2026-03-02T09:00:00`: such texts sort and compare as the
 * times that they mean. Up to 6.4 they travel in UTC.
 */
const dateText = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?Z?$/;

export function dateTextOf(date: Date): string {
  const two = (value: number): string => String(value).padStart(2, '0');
  const day = `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
  return `${day}T${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`;
}

/** The text in the data for one that the client has sent; any other value as it is. */
export function received(value: unknown): unknown {
  if (typeof value !== 'string' || !dateText.test(value)) return value;
  return value.endsWith('Z') ? dateTextOf(new Date(value)) : value.slice(0, 19);
}

export function toJson(answer: unknown, inUtc: boolean): string {
  const asUtc = (_key: string, value: unknown): unknown =>
    typeof value === 'string' && dateText.test(value) ? new Date(value).toISOString() : value;
  return JSON.stringify(answer ?? null, inUtc ? asUtc : undefined);
}

/** A day counted from today, at a time such as `9:30`. */
export function day(offset: number, time = '0:00'): string {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  const today = new Date();
  return dateTextOf(
    new Date(today.getFullYear(), today.getMonth(), today.getDate() + offset, hours, minutes),
  );
}

/** `minutes` may be negative. */
export const later = (moment: string, minutes: number): string =>
  dateTextOf(new Date(Date.parse(moment) + minutes * 60_000));
