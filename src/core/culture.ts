import { App } from './app.svelte';

/** What `Intl` is asked for: Gregorian dates and plain digits everywhere, so that all that is written can be read. */
const locales = new Map<string, string>();

/** A name that `Intl` does not know falls back to its language, then to English. */
export function localeFor(name: string): string {
  const [language = ''] = name.split(/[-_]/);
  for (const candidate of [name, language]) {
    try {
      if (Intl.DateTimeFormat.supportedLocalesOf(candidate).length > 0) {
        return new Intl.Locale(candidate, { calendar: 'gregory', numberingSystem: 'latn' }).toString();
      }
    } catch {
      // Not a well-formed name: its language may be one.
    }
  }
  return localeFor('en');
}

/** The user's culture as `Intl` knows it. */
export function getLocale(): string {
  const name = App.GlobalWebSettings?.GlobalizeCulture || 'en';
  let locale = locales.get(name);
  if (!locale) locales.set(name, (locale = localeFor(name)));
  return locale;
}

const kept = new Map<string, unknown>();

/** Made once for each culture: making a formatter takes as long as hundreds of uses, and lists have thousands. */
function keep<Value>(key: string, make: (locale: string) => Value): Value {
  const locale = getLocale();
  const fullKey = `${locale} ${key}`;
  if (!kept.has(fullKey)) kept.set(fullKey, make(locale));
  return kept.get(fullKey) as Value;
}

/** A page's first formatters take a phone a quarter of a second: better beforehand than when a form opens. */
export function prepareFormatters(): void {
  getFormatedString(new Date(), 'g');
  formatNumber(0);
}

// ---- Dates and times, written

const styles = {
  shortDate: { dateStyle: 'short' },
  d: { dateStyle: 'medium' },
  D: { dateStyle: 'long' },
  full: { dateStyle: 'full' },
  t: { timeStyle: 'short' },
  Md: { month: 'numeric', day: 'numeric' },
  MMMd: { month: 'short', day: 'numeric' },
  E: { weekday: 'short' },
  EEEE: { weekday: 'long' },
  MMM: { month: 'short' },
  MMMM: { month: 'long' },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

type Style = keyof typeof styles;

function write(date: Date, style: Style): string {
  const text = keep(style, (locale) => new Intl.DateTimeFormat(locale, styles[style])).format(date);
  // Some platforms put a narrow blank before PM and others a plain one.
  return text.replace('\u202f', ' ');
}

function writeField(date: Date, field: string): string {
  const [letter = '', width] = [field[0], field.length];
  if (letter === 'E') return write(date, width > 3 ? 'EEEE' : 'E');
  if (letter === 'M' && width > 2) return write(date, width > 3 ? 'MMMM' : 'MMM');
  const values: Record<string, number> = {
    y: date.getFullYear(),
    // The year of the week would label the first of January with the year before.
    Y: date.getFullYear(),
    M: date.getMonth() + 1,
    d: date.getDate(),
    H: date.getHours(),
    m: date.getMinutes(),
  };
  const value = values[letter];
  if (value === undefined) return field;
  const digits = String(value).padStart(width, '0');
  return letter.toLowerCase() === 'y' && width === 2 ? digits.slice(-2) : digits;
}

/**
 * A date as the user's culture writes it: "g" short date and time, "d" medium date, "D" long date, "t" short time,
 * "full" long date with its weekday, "Md" and "MMMd" day and month in the culture's order. Anything else is a pattern
 * such as "EEEE, d. MMMM y", with plain text between single quotes. A missing date gives an empty text.
 */
export function getFormatedString(date: Date | null | undefined, format: string): string {
  if (!date || isNaN(date.getTime())) return '';
  if (format === 'g') return `${write(date, 'shortDate')} ${write(date, 't')}`;
  if (format in styles) return write(date, format as Style);
  return format.replace(/'([^']*)'|([A-Za-z])\2*/g, (field, quoted?: string) =>
    quoted === undefined ? writeField(date, field) : quoted || "'",
  );
}

/** A period as one text; within one day the date stands only once. */
export function getStringDateRange(start: Date | null | undefined, end: Date | null | undefined): string {
  if (!start || !end) return '';
  const isOneDay = start.toDateString() === end.toDateString();
  return `${getFormatedString(start, 'g')} - ${getFormatedString(end, isOneDay ? 't' : 'g')}`;
}

export function usesTwelveHours(): boolean {
  return keep('12', (locale) => Boolean(new Intl.DateTimeFormat(locale, styles.t).resolvedOptions().hour12));
}

/** The marks of morning and afternoon, such as "AM" and "PM". */
export function getDayPeriods(): readonly [morning: string, afternoon: string] {
  return keep('day periods', (locale) => {
    const formatter = new Intl.DateTimeFormat(locale, { hour: 'numeric', hour12: true });
    const markAt = (hour: number) =>
      formatter.formatToParts(new Date(2024, 0, 1, hour)).find((part) => part.type === 'dayPeriod')?.value;
    return [markAt(9) ?? 'AM', markAt(21) ?? 'PM'] as const;
  });
}

// ---- Numbers, written

/** A number in the user's culture; an empty text for a missing one. By itself up to three fraction digits. */
export function formatNumber(
  value: number | null | undefined,
  { min = 0, max = Math.max(min, 3) }: { min?: number; max?: number } = {},
): string {
  if (value == null || !Number.isFinite(value)) return '';
  const options = { minimumFractionDigits: min, maximumFractionDigits: max };
  return keep(`${min} to ${max}`, (locale) => new Intl.NumberFormat(locale, options)).format(value);
}

/** As many as the server keeps of an amount. A typed number is cut to them: what shows is what is saved. */
export const amountDigits = { min: 2, max: 4 };

/** With two fraction digits and without a symbol. */
export function convertToCurrencyString(value: number | null | undefined): string {
  return formatNumber(value, { min: 2, max: 2 });
}

export function convertToDecimalString(value: number | null | undefined): string {
  return formatNumber(value);
}

/** 15 stands for 15 %. The sign is the caller's. */
export function convertToPercentString(value: number | null | undefined): string {
  return formatNumber(value, { min: 2, max: 2 });
}

// ---- Typed texts, read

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
  const parts = new Intl.NumberFormat(locale, { minimumFractionDigits: 1 }).formatToParts(123456789);
  const decimal = parts.find((part) => part.type === 'decimal')?.value === ',' ? ',' : '.';
  // In India all groups but the last have two digits.
  const size = parts.filter((part) => part.type === 'integer').at(-2)?.value.length ?? 3;
  return [decimal, decimal === ',' ? '.' : ','].map((mark) => {
    const group = mark === ',' ? "[. ']" : "[, ']";
    const whole = `\\d*|[1-9]\\d{0,2}(?:${group}\\d{${size}})*${group}\\d{3}`;
    return { decimal: mark, pattern: new RegExp(`^[-+]?(?:${whole})(?:${escape(mark)}\\d*)?$`) };
  });
}

/**
 * A typed number. "1.234" is 1234 where the point groups digits, but "12.5" is 12.5 everywhere: many phones
 * offer only one of the two marks.
 */
export function parseNumber(text: string): number | undefined {
  const typed = simplify(text);
  if (!/\d/.test(typed)) return undefined;
  const form = keep('number forms', numberForms).find(({ pattern }) => pattern.test(typed));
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
  const order = new Intl.DateTimeFormat(locale, styles.shortDate)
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

/**
 * A typed day, at its local midnight: figures in the culture's order or year-month-day, or with the month's
 * name. Without a year it lies in this one. Words that name no month, such as the weekday, are skipped.
 */
export function parseDate(text: string): Date | undefined {
  const { order, months } = keep('date forms', dateForms);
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
  // Behind figures alone, cultures that begin with the year do not agree which of them is the month.
  else if (isYear(figures.at(-1)) && (named.length > 0 || order[0] !== 'year')) {
    fields = [...withoutYear, 'year'];
  }
  if (figures.length !== fields.length) return undefined;

  const read = (field: DateField) => figures[fields.indexOf(field)];
  const [month, day, year] = [named[0] ?? Number(read('month')), Number(read('day')), read('year')];
  if (year !== undefined && year.length !== 2 && year.length !== 4) return undefined;
  const dateIn = (fullYear: number) => {
    const date = new Date(fullYear, month - 1, day);
    return date.getMonth() === month - 1 && date.getDate() === day ? date : undefined;
  };
  if (year === undefined) {
    // The nearest: in December, "7.1." is next month's.
    const now = new Date();
    const distanceOf = (date: Date) => Math.abs(date.getTime() - now.getTime());
    return [-1, 0, 1]
      .flatMap((offset) => dateIn(now.getFullYear() + offset) ?? [])
      .sort((one, other) => distanceOf(one) - distanceOf(other))[0];
  }
  let fullYear = Number(year);
  if (year.length === 2) fullYear += fullYear + 2000 <= years.last ? 2000 : 1900;
  return fullYear < years.first || fullYear > years.last ? undefined : dateIn(fullYear);
}

/** A typed time of day: "9:05", "9.05", "905", "9", with or without a mark of morning or afternoon. */
export function parseTime(text: string): { hours: number; minutes: number } | undefined {
  const plain = (mark: string) => simplify(mark).replace(/[. ]/g, '');
  const [morning, afternoon] = getDayPeriods().map(plain);
  const typed = simplify(text);
  const figures = /(\d{1,2})(?: ?[:.h ] ?(\d{1,2})|(\d{2}))?(?!\d)/.exec(typed);
  if (!figures) return undefined;
  const mark = plain(typed.replace(figures[0], ''));
  const isAfternoon = mark === afternoon || mark === 'pm' || mark === 'p';
  const isMorning = mark === morning || mark === 'am' || mark === 'a';
  if (mark && !isAfternoon && !isMorning && mark !== 'h' && mark !== 'uhr') return undefined;

  let hours = Number(figures[1]);
  const minutes = Number(figures[2] ?? figures[3] ?? 0);
  if (isAfternoon || isMorning) {
    if (hours > 12) return undefined;
    hours = (hours % 12) + (isAfternoon ? 12 : 0);
  }
  return hours < 24 && minutes < 60 ? { hours, minutes } : undefined;
}
