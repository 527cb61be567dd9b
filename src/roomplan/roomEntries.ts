/*
 * Turns the answer for the room plan into timeline entries, in one of two views. Each view has a
 * table with a look for each kind, while an availability gets its look from its own count. What
 * `entryOf` keeps stays in the order of the answer, with an empty row before each further room.
 */
import { texts } from '../core/language/texts';
import { entryOf, spacer, type Look } from './planEntries';
import { roomKinds, type RoomCalendarEntry } from './records';
import type { Range } from './span.svelte';
import type { MultiTimelineEntry } from './timeline/entry';

const labels = texts({
  overbooked: ['Überbuchung', 'Overbooking', 'Sur affectation'],
  taken: ['Belegt', 'Taken', 'Documents'],
});

const grey = '#9c9c9d';
/**
 * With `spansRange` a room ignores its own dates and fills the whole range.
 */
const room: Look = { Level: 4, EntireRow: true, spansRange: true, BoldStyle: true, HideOverflowIcon: true };
const availability: Look = {
  Level: 2,
  HideOverflowIcon: true,
  HasEmbracingParent: true,
  AdditionalGapRight: 1,
};

/** Each booking has a row of its own, below its room. */
const jobView: Partial<Record<number, Look>> = {
  [roomKinds.room]: { ...room, Color: grey },
  [roomKinds.booking]: { Level: 4, EntireRow: true },
  [roomKinds.use]: { Level: 0, HasEmbracingParent: true },
};

/** The bookings lie inside their room. */
const roomView: Partial<Record<number, Look>> = {
  [roomKinds.room]: {
    ...room,
    Color: 'transparent',
    SidebarColor: grey,
    AdditionalMultiLine: { LineCount: 1, Color: grey },
  },
  [roomKinds.booking]: { Level: 3, EmbraceChilds: true, AdditionalGapRight: 1 },
  [roomKinds.use]: { Level: 1, HasEmbracingParent: true },
};

/**
 * The caption is a count: '3' gives a grey bar, '0' one that says taken, '-2' one that says
 * overbooked. Text that is no number fails both comparisons and counts as taken.
 */
function availabilityLook({ Caption }: RoomCalendarEntry): Look {
  const free = parseInt(Caption ?? '', 10);
  // The empty caption is needed: without it `entryOf` would show the count itself.
  if (free > 0) return { ...availability, Color: grey, Caption: '' };
  if (free < 0) return { ...availability, Color: '#ff241a', Caption: labels.overbooked };
  return { ...availability, Color: '#ffad28', Caption: labels.taken };
}

export function roomEntries(
  answer: readonly RoomCalendarEntry[] | null,
  range: Range,
  { isRoomView, showsBookings }: { isRoomView: boolean; showsBookings: boolean },
): MultiTimelineEntry[] {
  const looks = isRoomView ? roomView : jobView;
  const entries: MultiTimelineEntry[] = [];
  answer?.forEach((element, position) => {
    // Only the bookings go; their uses stay in the plan.
    if (element.IdT === roomKinds.booking && !showsBookings) return;
    const look = element.IdT === roomKinds.availability ? availabilityLook(element) : looks[element.IdT];
    const entry = look && entryOf(element, look, range);
    if (!entry) return;
    if (element.IdT === roomKinds.room && position > 0) entries.push(spacer(range));
    // Concerns the bookings of the job view: one from 12 to 20 May in a plan until 15 May ends on
    // the 15th and is marked as running on. In the room view bookings fill no entire row and keep
    // their end.
    const isCut = entry.EntireRow && entry.EndDate > range.end;
    entries.push(isCut ? { ...entry, EndDate: range.end, RightDateOverflow: true } : entry);
  });
  return entries;
}
