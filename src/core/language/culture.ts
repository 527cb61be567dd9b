import { App } from '../app.svelte';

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
export function perCulture<Value>(key: string, make: (locale: string) => Value): Value {
  const locale = getLocale();
  const fullKey = `${locale} ${key}`;
  if (!kept.has(fullKey)) kept.set(fullKey, make(locale));
  return kept.get(fullKey) as Value;
}

/** Making the first formatters takes a phone a quarter of a second, so it is done while idle, not when a form opens. */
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
  const text = perCulture(style, (locale) => new Intl.DateTimeFormat(locale, styles[style])).format(date);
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

/** For the heading of a week: the month that its days lie in, or both. */
export function getMonthNames(days: readonly Date[]): string {
  return [...new Set(days.map((day) => write(day, 'MMMM')))].join(' / ');
}

export function usesTwelveHours(): boolean {
  return perCulture('12', (locale) =>
    Boolean(new Intl.DateTimeFormat(locale, styles.t).resolvedOptions().hour12),
  );
}

/** The marks of morning and afternoon, such as "AM" and "PM". */
export function getDayPeriods(): readonly [morning: string, afternoon: string] {
  return perCulture('day periods', (locale) => {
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
  return perCulture(`${min} to ${max}`, (locale) => new Intl.NumberFormat(locale, options)).format(value);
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

/** 15 stands for 15 %. The caller adds the percent sign. */
export function convertToPercentString(value: number | null | undefined): string {
  return formatNumber(value, { min: 2, max: 2 });
}
