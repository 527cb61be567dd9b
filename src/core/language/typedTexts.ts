/** Numbers, dates and times as users type them in their culture. */
import { App } from '../app.svelte';
import { getDayPeriods, perCulture, usesTwelveHours } from './culture';

/** Without case, accents and the special blanks and signs of the locale data. */
const simplify = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\p{M}\p{Cf}]/gu, '')
    .replace(/\s+/g, ' ')
    .replace(/\u2212/g, '-')
    .replace(/\u2019/g, "'")
    .trim()
    .toLowerCase();

const escape = (character: string) => character.replace(/[.*+?^${}()|[\]\\-]/g, '\\$&');

/** How a culture writes a number, for reading: its own way first, then with point and comma exchanged. */
function numberForms(locale: string): { pattern: RegExp; decimal: string }[] {
  const write = (options: Intl.NumberFormatOptions) =>
    new Intl.NumberFormat(locale, { minimumFractionDigits: 1, ...options }).formatToParts(123456789);
  const parts = write({});
  const decimal = parts.find((part) => part.type === 'decimal')?.value === ',' ? ',' : '.';
  // In India all groups but the last have two digits.
  const size = parts.filter((part) => part.type === 'integer').at(-2)?.value.length ?? 3;
  // Austria groups with blanks, but its amounts with points.
  const groups = [...parts, ...write({ style: 'currency', currency: 'EUR' })]
    .filter((part) => part.type === 'group')
    .map((part) => part.value);
  // In French "1.234" may be an English fraction or a German thousand, so it is neither.
  const strange = ['.', ','].filter((mark) => mark !== decimal && !groups.includes(mark)).join('');
  const isEither = `[-+]?[1-9]\\d{0,2}[${strange}]\\d{3}$`;
  return [decimal, decimal === ',' ? '.' : ','].map((mark) => {
    const group = mark === ',' ? "[. ']" : "[, ']";
    const whole = `\\d*|[1-9]\\d{0,2}(?:${group}\\d{${size}})*${group}\\d{3}`;
    return {
      decimal: mark,
      pattern: new RegExp(`^(?!${isEither})[-+]?(?:${whole})(?:${escape(mark)}\\d*)?$`),
    };
  });
}

/** Finds the unit of a number before or behind it: a currency, whichever it is, or this one. */
function unitPattern(unit: string): RegExp {
  const symbols = [...App.CurrenciesPlotter.values()].map(({ Symbol }) => Symbol);
  const names = [unit, ...symbols].filter(Boolean).map((name) => escape(simplify(name)));
  const any = ['[$\\u00a2-\\u00a5\\u20a0-\\u20cf]', 'eur(?:os?)?', ...names].join('|');
  return new RegExp(`^([-+]?) ?(?:${any}) ?| ?(?:${any})$`);
}

/**
 * A typed number. "1.234" is 1234 where the point groups digits, but "12.5" is 12.5 everywhere: many phones
 * offer only one of the two marks. What was copied from a list may have its unit beside it.
 */
export function parseNumber(text: string, unit = ''): number | undefined {
  const typed = simplify(text)
    .replace(unitPattern(unit), '$1')
    .replace(/(\d)[.,][-\u2013\u2014]{1,2}$/, '$1'); // "25,-"
  if (!/\d/.test(typed)) return undefined;
  const form = perCulture('number forms', numberForms).find(({ pattern }) => pattern.test(typed));
  if (!form) return undefined;
  return Number(
    typed
      .replace(form.decimal, '_')
      .replace(/[., ']/g, '')
      .replace('_', '.'),
  );
}

/** The years that the calendar of a date input offers, and that a typed date may have. */
export const years = { first: 1900, last: 2077 };

type DateField = 'year' | 'month' | 'day';

function dateForms(locale: string): { order: DateField[]; months: string[][] } {
  const order = new Intl.DateTimeFormat(locale, { dateStyle: 'short' })
    .formatToParts(new Date(2024, 0, 1))
    .map((part) => part.type)
    .filter((type): type is DateField => ['year', 'month', 'day'].includes(type));
  // Beside a day, a month's name has another form in many languages.
  const formatters = (['long', 'short'] as const).flatMap((month) => [
    new Intl.DateTimeFormat(locale, { month }),
    new Intl.DateTimeFormat(locale, { month, day: 'numeric', year: 'numeric' }),
  ]);
  const months = Array.from({ length: 12 }, (_, month) =>
    formatters
      .map((formatter) => formatter.formatToParts(new Date(2024, month, 1)))
      .map((parts) => simplify(parts.find((part) => part.type === 'month')?.value ?? '').replace(/\.$/, ''))
      .filter((name) => /^\p{L}+$/u.test(name)),
  );
  return { order, months };
}

/** The months that a typed word may mean, from 1: a whole name, or the beginning of one. */
function monthsNamed(word: string, months: string[][]): number[] {
  const matching = (fits: (name: string) => boolean) =>
    months.flatMap((names, index) => (names.some(fits) ? [index + 1] : []));
  const exact = matching((name) => name === word);
  return exact.length > 0 || word.length < 3 ? exact : matching((name) => name.startsWith(word));
}

const midnightOf = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate());

/** Up to 31 calendar days, with the hour by which the clocks may have changed. */
const isWithinMonth = (one: Date, other: Date) =>
  Math.abs(one.getTime() - other.getTime()) < 31.5 * 86_400_000;

/**
 * A typed day, at its local midnight: figures in the culture's order or year-month-day, or with the month's
 * name. Without a year it corrects the date that it replaces, or today, if it lies within a month of that. Any other is
 * the next one from today on or, with `looksBack`, the last. Words that name no month, such as the weekday, are skipped.
 */
export function parseDate(text: string, before?: Date | null, looksBack = false): Date | undefined {
  const { order, months } = perCulture('date forms', dateForms);
  const typed = simplify(text);
  const named = (typed.match(/\p{L}+/gu) ?? []).flatMap((word) => monthsNamed(word, months));
  if (named.length > 1) return undefined;
  const figures = typed.match(/\d+/g) ?? [];
  const isYear = (figure: string | undefined) => figure?.length === 4;

  const yearFirst: DateField[] = ['year', 'month', 'day'];
  let fields = isYear(figures[0]) ? yearFirst : order;
  if (named.length > 0) fields = fields.filter((field) => field !== 'month');
  const withoutYear = fields.filter((field) => field !== 'year');
  if (figures.length === withoutYear.length) fields = withoutYear;
  // A year may also come last, except after plain figures in cultures that put it first: there the order of day and
  // month would be a guess.
  else if (isYear(figures.at(-1)) && (named.length > 0 || order[0] !== 'year')) {
    fields = [...withoutYear, 'year'];
  }
  if (figures.length !== fields.length) return undefined;

  const read = (field: DateField) => figures[fields.indexOf(field)];
  const [month, day, year] = [named[0] ?? Number(read('month')), Number(read('day')), read('year')];
  if (year !== undefined && year.length !== 2 && year.length !== 4) return undefined;
  const dateIn = (fullYear: number) => {
    const date = new Date(fullYear, month - 1, day);
    const isThere = date.getMonth() === month - 1 && date.getDate() === day;
    return isThere && fullYear >= years.first && fullYear <= years.last ? date : undefined;
  };
  if (year === undefined) {
    const today = midnightOf(new Date());
    const old = before ? midnightOf(before) : today;
    const inYears = (around: Date) =>
      [-1, 0, 1].flatMap((offset) => dateIn(around.getFullYear() + offset) ?? []);
    const correction = inYears(old).find((date) => isWithinMonth(date, old));
    if (correction) return correction;
    return looksBack
      ? inYears(today).findLast((date) => date <= today)
      : inYears(today).find((date) => date >= today);
  }
  let fullYear = Number(year);
  if (year.length === 2) fullYear += fullYear + 2000 <= years.last ? 2000 : 1900;
  return dateIn(fullYear);
}

const hour = 60;
const minutesOf = (time: Date | null | undefined) => (time ? time.getHours() * hour + time.getMinutes() : 0);

/** Of two times of day, round the clock. */
function distance(one: number, other: number): number {
  const between = Math.abs(one - other) % (24 * hour);
  return Math.min(between, 24 * hour - between);
}

/** What a field knows of its times. On a 12-hour clock it tells what one without a mark means. */
export interface TimeContext {
  /** The time is the end of a period that begins here. Left out where nobody has entered that. */
  start?: Date | null | undefined;
  /** The calendar days from the period's start to its end. */
  daysToEnd?: number | undefined;
  /** Work begins at this time. */
  beginsWork?: boolean | undefined;
  /** Nobody has entered this time, such as the present: where it still stands, it says nothing. */
  proposed?: Date | null | undefined;
  /** Stands in for the time that is replaced. */
  planned?: Date | null | undefined;
}

/**
 * On a 12-hour clock a time without a mark stands for two, of which the one nearer to this is meant. Where midnight stood
 * it says nothing, since new entries and whole days begin with it.
 */
function likelyMinutes(
  morningTime: number,
  before: Date | null | undefined,
  { start, daysToEnd = 0, beginsWork, proposed, planned }: TimeContext,
): number {
  const stood = minutesOf(planned === undefined ? before : planned);
  const old = stood === minutesOf(proposed) ? 0 : stood;
  const started = minutesOf(start);
  // The end of a night lies on the next day, but its start is no longer ago than half a day.
  const isNear = daysToEnd === 0 || (daysToEnd === 1 && morningTime + 12 * hour <= started);
  const times = [morningTime, morningTime + 12 * hour];
  if (!start || !isNear) {
    const isEvening = old >= 18 * hour;
    // The start of a night lies between noon and 11:59 PM, and this is halfway.
    if (isEvening && beginsWork && daysToEnd === 1) return 18 * hour - 0.5;
    const corrects = old > 0 && times.some((time) => distance(time, old) < 3 * hour);
    // What lies in the evening is often moved to later in it.
    const isLater = isEvening && morningTime + 12 * hour > old;
    return corrects || isLater ? old : beginsWork ? 10.5 * hour : 13 * hour;
  }
  // An end from before this start belonged to another one, and its length is below 0.
  const length = old - started;
  // An end at its very start would be none.
  const lengthTo = (time: number) => (time - started + 24 * hour) % (24 * hour) || 24 * hour;
  if (length > 0 && times.some((time) => Math.abs(lengthTo(time) - length) < 3 * hour)) return old;
  // A working day is longer than its half, but hardly lasts fifteen hours.
  return started + Math.max(6 * hour + 1, Math.min(length, 9 * hour) - 1);
}

/**
 * A typed time of day: "9:05", "9.05", "905", "9", with or without a mark of morning or afternoon. On a 12-hour clock
 * one without a mark depends on the time that it replaces and on what its field knows.
 */
export function parseTime(
  text: string,
  before?: Date | null,
  context: TimeContext = {},
): { hours: number; minutes: number } | undefined {
  const plain = (mark: string) => simplify(mark).replace(/[. ]/g, '');
  const [morning, afternoon] = getDayPeriods().map(plain);
  const typed = simplify(text);
  const figures = /(\d{1,2})(?: ?[:.h ] ?(\d{1,2})|(\d{2}))?(?!\d)/.exec(typed);
  if (!figures) return undefined;
  let hours = Number(figures[1]);
  const minutes = Number(figures[2] ?? figures[3] ?? 0);
  let mark = plain(typed.replace(figures[0], ''));
  if (!mark && usesTwelveHours() && hours >= 1 && hours <= 12) {
    const morningTime = (hours % 12) * hour + minutes;
    const likely = likelyMinutes(morningTime, before, context);
    mark = distance(morningTime, likely) <= distance(morningTime + 12 * hour, likely) ? 'am' : 'pm';
  }
  const isAfternoon = mark === afternoon || mark === 'pm' || mark === 'p';
  const isMorning = mark === morning || mark === 'am' || mark === 'a';
  if (mark && !isAfternoon && !isMorning && mark !== 'h' && mark !== 'uhr') return undefined;

  if (isAfternoon || isMorning) {
    if (hours > 12) return undefined;
    hours = (hours % 12) + (isAfternoon ? 12 : 0);
  }
  return hours < 24 && minutes < 60 ? { hours, minutes } : undefined;
}
