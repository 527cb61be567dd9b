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

/**
 * A date with the text that it was read from: a `Date` loses digits of its seconds, and can't hold an hour that the clocks
 * here skip. Whoever changes a date makes a new one, without the text.
 */
class ServerDate extends Date {
  constructor(
    moment: string,
    readonly text: string,
  ) {
    super(moment);
  }
}

/** A date as the server reads it, in bodies, paths and queries. One that nobody has changed goes back as it came. */
export function toWireDate(date: Date): string {
  const text = rules.wireTimeIsLocal ? toLocalText(date) : date.toISOString();
  const came = date instanceof ServerDate && /([\d-]{10}T[\d:]{8})(?:\.(\d+))?/.exec(date.text);
  if (!came) return text;
  const [, wallTime, digits = ''] = came;
  return `${rules.wireTimeIsLocal ? wallTime : text.slice(0, 19)}.${digits.padEnd(3, '0')}${text.slice(23)}`;
}

/**
 * A date text of the server; null for a missing or unreadable one. From 6.5 on it tells the clock on the wall,
 * even where it ends in a zone. A day alone is that day here, not its midnight in Greenwich.
 */
export function json2date(text: string | null | undefined): Date | null {
  const wallTime = text?.match(/\d{4}-\d\d-\d\d(?:T\d\d:\d\d(?::\d\d)?)?/)?.[0];
  if (!text || !wallTime) return null;
  const moment = rules.wireTimeIsLocal ? wallTime : text;
  const date = new ServerDate(wallTime.includes('T') ? moment : `${wallTime}T00:00`, text);
  return isNaN(date.getTime()) ? null : date;
}

/**
 * The ticks (tenths of a microsecond since the year 1) of the clock on the wall, without a zone. Exact for whole
 * days, which is what the server gets in this form.
 */
export function getTicks(date: Date): number {
  return Date.parse(`${toLocalText(date)}Z`) * 10_000 + 621_355_968_000_000_000;
}
