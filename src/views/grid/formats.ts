/*
 * Turns the values of grid cells into texts and typed texts back into values, by the name of a
 * column's format. `formatOf` looks the name up in one fixed table, whose entries pair a writer
 * with a reader that undoes it where there is one. Numbers, percents and dates go through the
 * language's own parsers, so a text that cannot be read comes back as undefined.
 */
import { roundTo } from '../../common/numbers';
import { atTime } from '../../common/time/dates';
import { dateText } from '../../common/time/dateTexts';
import { App } from '../../core/app.svelte';
import { convertToCurrencyString, convertToPercentString, formatNumber } from '../../core/language/culture';
import { parseDate, parseNumber, parseTime } from '../../core/language/typedTexts';
import { json2date, toWireDate } from '../../core/server/wireDates';

export type Alignment = 'left' | 'center' | 'right';

export interface Format {
  align: Alignment;
  /** The text of a value that is there. */
  write(value: unknown, idCurrency?: number): string;
  /** A typed text as the data hold it; undefined for one that cannot be read. `before` is the value that it replaces. */
  read?(text: string, before?: unknown): unknown;
  /** What shows in place of a text. */
  element?: 'checkbox' | 'picture' | 'color';
}

const toNumber = (value: unknown) => (typeof value === 'number' ? value : parseNumber(String(value)));

/** Without the currency's symbol, which the cell shows behind it. */
function readNumber(text: string, digits: number): number | undefined {
  // Cuts a space and whatever follows it without a digit, so "12.50 CHF" is parsed as "12.50".
  const number = parseNumber(text.replace(/ \D+$/, ''));
  return number === undefined ? undefined : roundTo(number, digits);
}

const number = (digits: number): Format => ({
  align: 'right',
  write: (value) => formatNumber(toNumber(value), { min: digits, max: digits }),
  read: (text) => readNumber(text, digits),
});

/**
 * A cell without a currency id falls back to 1. An empty amount stays empty and gets no symbol.
 */
function writeAmount(value: unknown, idCurrency = 1): string {
  const amount = convertToCurrencyString(toNumber(value));
  return amount && `${amount} ${App.CurrenciesPlotter.get(idCurrency)?.Symbol ?? ''}`;
}

/**
 * Two digits of the percent are four of the stored fraction: "12.34" becomes 0.1234.
 */
function readPercent(text: string): number | undefined {
  const percent = readNumber(text, 2);
  return percent === undefined ? undefined : roundTo(percent / 100, 4);
}

function readDate(text: string, before?: unknown): string | undefined {
  const date = parseDate(text, json2date(String(before)));
  return date && toWireDate(date);
}

function readDateTime(text: string, before?: unknown): string | undefined {
  // Splits "3.5.2024 14:30" into day and time. Without a time the text is read as a date alone; a
  // time that cannot be read makes the whole undefined.
  const [, dayText, timeText] = /^(.+?)[\s,]+(\d\d?:\d\d.*)$/.exec(text.trim()) ?? [];
  if (!dayText || !timeText) return readDate(text, before);
  const old = json2date(String(before));
  const [day, time] = [parseDate(dayText, old), parseTime(timeText, old)];
  return day && time && toWireDate(atTime(day, time.hours, time.minutes));
}

const writeDate = (style: string) => (value: unknown) => dateText(String(value), style);
const nothing = () => '';

/**
 * A Map, so that a name such as "constructor" finds nothing, as it would in a plain object.
 * Formats with an `element` write no text.
 */
const formats = new Map<unknown, Format>(
  Object.entries<Format>({
    text: { align: 'left', write: String, read: (text) => text },
    n0: number(0),
    n1: number(1),
    n2: number(2),
    n3: number(3),
    C: number(2),
    P0: number(2),
    percent: {
      align: 'right',
      write: (value) => convertToPercentString((toNumber(value) ?? NaN) * 100),
      read: readPercent,
    },
    currency: { ...number(2), write: writeAmount },
    date: { align: 'left', write: writeDate('d'), read: readDate },
    datetime: { align: 'left', write: writeDate('g'), read: readDateTime },
    g: { align: 'left', write: nothing, read: readDate },
    checkbox: { align: 'center', write: nothing, element: 'checkbox' },
    picture: { align: 'left', write: nothing, element: 'picture' },
    color: { align: 'left', write: nothing, element: 'color' },
  }),
);

const unknownFormat: Format = { align: 'left', write: nothing };

/**
 * An empty name isn't taken for "text" here: it gets the unknown format, which writes nothing.
 */
export const formatOf = (name: unknown): Format => formats.get(name) ?? unknownFormat;

export const toAlignment = (name: unknown): Alignment | undefined =>
  name === 'left' || name === 'center' || name === 'right' ? name : undefined;

/** The address of a picture cell, which may lie on the server; undefined for what is no picture's. */
export function toPictureAddress(value: unknown): string | undefined {
  const address = String(value).trim();
  // Must come before the next test, which refuses every scheme, "https:" too.
  if (/^(https?:|data:image\/)/i.test(address)) return address;
  if (!address || /^[a-z][a-z\d+.-]*:/i.test(address)) return undefined;
  // Leading slashes go, so "/a.png" and "a.png" give the same address.
  return `${App.AccessServer ?? ''}/${address.replace(/^\/+/, '')}`;
}
