/** The server's dates as the user reads them. The formats are those of `getFormatedString`. */
import { getFormatedString } from '../../core/language/culture';
import { json2date } from '../../core/server/wireDates';

type WireDate = string | null | undefined;

/** A date with its time, unless the format says otherwise. A missing or unreadable date gives an empty text. */
export const dateText = (date: WireDate, format = 'g'): string => getFormatedString(json2date(date), format);

/** For a moment in a text that may wrap: its day and its time stay on one line. */
export const unbroken = (moment: string): string => moment.replaceAll(' ', '\u00a0');

/** Start and end with a dash between them. The dash stays if there is no end, to show that something still runs. */
export const periodText = (start: WireDate, end: WireDate, format = 'g'): string =>
  [start, end].map((moment) => unbroken(dateText(moment, format))).join(' - ');
