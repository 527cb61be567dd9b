/*
 * Turns the flat answer for the OBU screen into timeline entries in a single pass. The kind of an
 * element picks its look, and `entryOf` joins the two or drops what lies outside the range.
 * Headers and empty rows are pushed in between, so the order of the answer is also that of the
 * entries.
 */
import { entryOf, spacer, type Look } from './planEntries';
import { obuKinds, type ObuCalendarEntry } from './records';
import type { Range } from './span.svelte';
import type { MultiTimelineEntry } from './timeline/entry';

const header: Look = {
  Level: 4,
  EntireRow: true,
  spansRange: true,
  ShowInSidebar: true,
  SidebarColor: '#e1e3e8',
  Color: 'transparent',
  EmbraceChilds: true,
  BoldStyle: true,
  HideOverflowIcon: true,
};

/**
 * A kind that is missing here gets no entry.
 */
const looks: Partial<Record<number, Look>> = {
  [obuKinds.group]: header,
  [obuKinds.calendar]: { Level: 3, HasEmbracingParent: true },
  [obuKinds.appointment]: {
    Level: 3,
    HasEmbracingParent: true,
    EmbraceChilds: true,
    HideEmbraceBackground: true,
  },
  // No more than a frame around its entries.
  [obuKinds.job]: {
    Level: 2,
    HasEmbracingParent: true,
    EmbraceChilds: true,
    RowNeedSpace: false,
    HideOverflowIcon: true,
    Color: 'transparent',
    Caption: '',
  },
  [obuKinds.jobEntry]: { Level: 1, HasEmbracingParent: true },
};

/** `eventsCaption` heads the event calendars. */
export function obuEntries(
  answer: readonly ObuCalendarEntry[],
  range: Range,
  { showsJobs, eventsCaption }: { showsJobs: boolean; eventsCaption: string },
): MultiTimelineEntry[] {
  // Searched in the whole answer, so the header appears even if this calendar itself lies outside
  // the range.
  const firstCalendar = answer.find(({ IdT }) => IdT === obuKinds.calendar);
  const entries: MultiTimelineEntry[] = [];
  answer.forEach((element, position) => {
    // Has to stand before the checks below, which may leave this element out.
    if (element === firstCalendar)
      entries.push({ ...spacer(range), ...header, EntireRowCaption: eventsCaption });
    // Drops only the frame; the entries of the job still follow.
    if (element.IdT === obuKinds.job && !showsJobs) return;
    const look = looks[element.IdT];
    const entry = look && entryOf(element, look, range);
    if (!entry) return;
    // A group that opens the answer needs no gap above it.
    if (element.IdT === obuKinds.group && position > 0) entries.push({ ...spacer(range), EntireRow: true });
    entries.push({ ...entry, IdJob: element.IdJob });
  });
  return entries;
}
