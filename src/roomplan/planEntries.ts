/** What the room plan and the OBU screen share in making a timeline's entries of an answer. */
import { toColor } from '../common/colors';
import { isNullString } from '../common/values';
import { json2date } from '../core/server/wireDates';
import type { RoomCalendarEntry } from './records';
import type { Range } from './span.svelte';
import type { MultiTimelineEntry } from './timeline/entry';

/** The entries with the range that they were asked for. After a failed load the date fields show another range. */
export interface Plan extends Range {
  entries: MultiTimelineEntry[];
}

/** How the entries of one kind are drawn. `Caption` and `Color`, if given, replace those of the server. */
export type Look = Pick<MultiTimelineEntry, 'Level'> &
  Partial<Omit<MultiTimelineEntry, 'StartDate' | 'EndDate'>> & { spansRange?: true };

type DatedEntry = MultiTimelineEntry & { StartDate: Date; EndDate: Date };

/** Returns undefined for an element that lies outside the range. */
export function entryOf(
  element: RoomCalendarEntry,
  look: Look,
  { start, end }: Range,
): DatedEntry | undefined {
  const StartDate = look.spansRange ? start : json2date(element.StartDate);
  const EndDate = look.spansRange ? end : json2date(element.EndDate);
  if (!StartDate || !EndDate) return undefined;
  if (StartDate.getTime() >= end.getTime() || EndDate.getTime() <= start.getTime()) return undefined;
  const Tooltip = look.Caption ?? (isNullString(element.Caption) ? '' : String(element.Caption));
  const lineEnd = Tooltip.search(/[\r\n]/);
  const firstLine = lineEnd < 0 ? Tooltip : Tooltip.slice(0, lineEnd);
  const entry = {
    IdObject: element.Id,
    IdTable: element.IdT,
    StartDate,
    EndDate,
    Tooltip,
    Color: toColor(element.Color) ?? '#FFFFFF',
    EntireRowCaption: look.EntireRow ? firstLine : '',
  };
  // A year has 10,000 entries, and a spread in the midst of an object is slow.
  return Object.assign(entry, look, { Caption: look.EntireRow ? '' : firstLine });
}

/** An empty row. */
export const spacer = ({ start, end }: Range): MultiTimelineEntry => ({
  IdObject: 0,
  IdTable: 0,
  Level: 4,
  Color: 'transparent',
  StartDate: start,
  EndDate: end,
  HideOverflowIcon: true,
});
