/** The server's dates as the user reads them. The formats are those of `getFormatedString`. */
import { getFormatedString } from '../../core/language/culture';
import { json2date } from '../../core/server/wireDates';

type WireDate = string | null | undefined;

/** With its time, unless the format says otherwise. Empty for a missing or unreadable one. */
export const dateText = (date: WireDate, format = 'g'): string => getFormatedString(json2date(date), format);

/** The dash stays behind a start without an end, which shows that something still runs. */
export const periodText = (start: WireDate, end: WireDate, format = 'g'): string =>
  `${dateText(start, format)} - ${dateText(end, format)}`;
