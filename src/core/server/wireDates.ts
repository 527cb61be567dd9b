/** Dates as the server writes and reads them. */
import { byVersion } from '../versions';

const rules = byVersion({
  '6.0': { wireTimeIsLocal: false },
  '6.5': { wireTimeIsLocal: true },
});

const pad = (value: number, length = 2) => String(value).padStart(length, '0');

/** The clock on the wall, without a zone. */
function toLocalText(date: Date): string {
  const day = [pad(date.getFullYear(), 4), pad(date.getMonth() + 1), pad(date.getDate())].join('-');
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map((value) => pad(value)).join(':');
  return `${day}T${time}.${pad(date.getMilliseconds(), 3)}`;
}

/** A date as the server reads it, in bodies, paths and queries. */
export function toWireDate(date: Date): string {
  return rules.wireTimeIsLocal ? toLocalText(date) : date.toISOString();
}

/**
 * A date text of the server; null for a missing or unreadable one. From 6.5 on it tells the clock on the wall,
 * even where it ends in a zone. A day alone is that day here, not its midnight in Greenwich.
 */
export function json2date(text: string | null | undefined): Date | null {
  const wallTime = text?.match(/\d{4}-\d\d-\d\d(?:T\d\d:\d\d(?::\d\d)?)?/)?.[0];
  if (!text || !wallTime) return null;
  const moment = rules.wireTimeIsLocal ? wallTime : text;
  const date = new Date(wallTime.includes('T') ? moment : `${wallTime}T00:00`);
  return isNaN(date.getTime()) ? null : date;
}

/**
 * The ticks (tenths of a microsecond since the year 1) of the clock on the wall, without a zone. Exact for whole
 * days, which is what the server gets in this form.
 */
export function getTicks(date: Date): number {
  return Date.parse(`${toLocalText(date)}Z`) * 10_000 + 621_355_968_000_000_000;
}
