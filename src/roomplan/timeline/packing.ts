/** From a list of entries to the rows of a timeline. */
import { addDay, startOfDay } from '../../common/time/dates';
import { json2date } from '../../core/server/wireDates';
import { rules } from '../rules';
import type { MultiTimelineEntry } from './entry';
import { wallDayOf } from './scale';

export interface Bar {
  readonly entry: MultiTimelineEntry;
  /** The entry's position in the list: ids repeat. */
  readonly index: number;
  /** The entry's own dates. */
  readonly start: Date;
  readonly end: Date;
  /** In days from the start of the range. Only a whole-row entry reaches beyond that. */
  readonly from: number;
  readonly to: number;
  readonly isCutLeft: boolean;
  readonly isCutRight: boolean;
  children: Bar[];
  /** With all below it. */
  NeededRows: number;
  row: number;
  /** Of its children and theirs. */
  lastRow: number;
}

export interface Packed {
  start: Date;
  days: number;
  /** In the order of the list. */
  bars: Bar[];
  /** What each row shows: the bars in it, and those above whose frame or band reaches it. */
  rows: Bar[][];
}

export interface PackSettings {
  /** Without them the range is that of the entries. */
  limitStartDate?: Date | undefined;
  limitEndDate?: Date | undefined;
  /** The children of a whole-row entry then begin in its own row. */
  hasSideContainer?: boolean;
}

const isSpaceless = ({ entry }: Bar) => entry.RowNeedSpace === false && rules.hasSpacelessEntries;
const overlap = (one: Bar, other: Bar) => one.from < other.to && other.from < one.to;

/** Bars that don't overlap, by their time: one look tells whether another fits in. */
class Lane {
  readonly bars: Bar[] = [];

  hasRoomFor(bar: Bar): boolean {
    const next = this.bars[this.#placeOf(bar)];
    return !next || !overlap(bar, next);
  }

  add(bar: Bar): void {
    this.bars.splice(this.#placeOf(bar), 0, bar);
  }

  /** The position of the first bar that ends after this one's start, found by binary search. */
  #placeOf({ from }: Bar): number {
    let [low, high] = [0, this.bars.length];
    while (low < high) {
      const middle = (low + high) >> 1;
      if ((this.bars[middle] as Bar).to > from) high = middle;
      else low = middle + 1;
    }
    return low;
  }
}

class Row {
  readonly #lane = new Lane();
  /** Those that others may lie over. */
  readonly #grounds: Bar[] = [];

  add(bar: Bar): void {
    if (bar.entry.EntireRow || isSpaceless(bar)) this.#grounds.push(bar);
    else this.#lane.add(bar);
  }

  blocks(bar: Bar, parent: Bar | undefined): boolean {
    const { EntireRow, Level } = bar.entry;
    const isInTheWay = (ground: Bar) => {
      if (ground === parent && ground.entry.EntireRow) return false;
      if (isSpaceless(ground) && ground.entry.Level > Level) return false;
      return EntireRow || ground.entry.EntireRow || overlap(bar, ground);
    };
    if (EntireRow ? this.#lane.bars.length > 0 : !this.#lane.hasRoomFor(bar)) return true;
    return this.#grounds.some(isInTheWay);
  }
}

/** Siblings that fit beside each other are placed one after the other, before those that need a further row. */
function inPlacingOrder(siblings: readonly Bar[]): Bar[] {
  const localRows: Bar[][] = [];
  const open: { lane: Lane; members: Bar[] }[] = [];
  for (const bar of siblings) {
    let localRow = open.find(({ lane }) => lane.hasRoomFor(bar));
    if (!localRow) {
      open.push((localRow = { lane: new Lane(), members: [] }));
      localRows.push(localRow.members);
    }
    localRow.lane.add(bar);
    localRow.members.push(bar);
    if (bar.entry.EntireRow) open.splice(open.indexOf(localRow), 1);
  }
  return localRows.flat();
}

class Grid {
  readonly rows: Row[] = [];

  constructor(readonly hasSideContainer: boolean) {}

  /** Places siblings from a row on, each with all below it. Gives the last row that they take. */
  place(siblings: readonly Bar[], parent: Bar | undefined, startRow: number): number {
    let lastRow = -1;
    // Rows that blocked one whole-row entry also block the next of its level, so the search goes on from where it
    // ended.
    let blocked = { level: NaN, before: startRow };
    for (const bar of siblings) {
      const { EntireRow, Level } = bar.entry;
      let row = startRow;
      if (EntireRow && bar.NeededRows > 0) {
        if (blocked.level !== Level) blocked = { level: Level, before: startRow };
        row = blocked.before = this.#firstFree(bar, parent, blocked.before, 1);
      }
      bar.row = this.#firstFree(bar, parent, row, bar.NeededRows);
      (this.rows[bar.row] ??= new Row()).add(bar);
      const sharesRow = (this.hasSideContainer && EntireRow) || isSpaceless(bar);
      bar.lastRow = Math.max(bar.row, this.place(bar.children, bar, sharesRow ? bar.row : bar.row + 1));
      lastRow = Math.max(lastRow, bar.lastRow);
    }
    return lastRow;
  }

  /** The first of so many rows in which nothing blocks the bar. */
  #firstFree(bar: Bar, parent: Bar | undefined, startRow: number, count: number): number {
    let first = startRow;
    for (let row = first; row < first + count && row < this.rows.length; row++) {
      if (this.rows[row]?.blocks(bar, parent)) first = row + 1;
    }
    return first;
  }
}

/** Gives the top-level bars. */
function nest(bars: readonly Bar[]): Bar[] {
  const top: Bar[] = [];
  const ancestors: Bar[] = [];
  for (const bar of bars) {
    while ((ancestors.at(-1)?.entry.Level ?? Infinity) <= bar.entry.Level) ancestors.pop();
    (ancestors.at(-1)?.children ?? top).push(bar);
    ancestors.push(bar);
  }
  return top;
}

function toDate(value: Date | string | number): Date | null {
  if (value instanceof Date) return value;
  return typeof value === 'string' ? json2date(value) : new Date(value);
}

type Dated = Pick<Bar, 'entry' | 'start' | 'end'>;

function rangeOf(dated: readonly Dated[], { limitStartDate, limitEndDate }: PackSettings): [Date, Date] {
  if (limitStartDate && limitEndDate) return [limitStartDate, limitEndDate];
  const counting = dated.filter(({ entry }) => !entry.EntireRow);
  const today = startOfDay(new Date());
  if (counting.length === 0) return [limitStartDate ?? today, limitEndDate ?? addDay(today, 3)];
  const earliest = counting.reduce((one, other) => (other.start < one.start ? other : one)).start;
  const latest = counting.reduce((one, other) => (other.end > one.end ? other : one)).end;
  return [limitStartDate ?? startOfDay(earliest), limitEndDate ?? addDay(startOfDay(latest), 1)];
}

/** Whether it has a band in the side column. */
export const hasBand = ({ entry }: Bar): boolean => Boolean(entry.EntireRow || entry.ShowInSidebar);

function lastRowShowing(bar: Bar): number {
  const lastOfLines = bar.row + (bar.entry.AdditionalMultiLine?.LineCount ?? 1) - 1;
  return Math.max(lastOfLines, hasBand(bar) || bar.entry.EmbraceChilds ? bar.lastRow : bar.row);
}

export function pack(entries: readonly MultiTimelineEntry[], settings: PackSettings): Packed {
  const dated: Dated[] = [];
  for (const entry of entries) {
    const [start, end] = [toDate(entry.StartDate), toDate(entry.EndDate)];
    if (start && end) dated.push({ entry, start, end });
  }
  const [first, last] = rangeOf(dated, settings);
  const origin = wallDayOf(first);
  const length = wallDayOf(last) - origin;
  const bars = dated.map(({ entry, start, end }, index): Bar => {
    const [begins, ends] = [wallDayOf(start) - origin, wallDayOf(end) - origin];
    const from = entry.EntireRow ? begins : Math.max(0, begins);
    const to = Math.max(from, entry.EntireRow ? ends : Math.min(length, ends));
    const isCutLeft = begins < 0;
    const isCutRight = ends > length || entry.RightDateOverflow === true;
    return {
      entry,
      index,
      start,
      end,
      from,
      to,
      isCutLeft,
      isCutRight,
      children: [],
      NeededRows: 0,
      row: 0,
      lastRow: 0,
    };
  });

  const { hasSideContainer = false } = settings;
  const top = nest(bars);
  // Children before their parents, whose rows are found by a trial with them.
  for (const bar of [...bars].reverse()) {
    bar.NeededRows = isSpaceless(bar) ? 0 : 1;
    if (bar.children.length === 0) continue;
    bar.children = inPlacingOrder(bar.children);
    bar.NeededRows += new Grid(hasSideContainer).place(bar.children, bar, 0) + 1;
  }
  const rowCount = new Grid(hasSideContainer).place(inPlacingOrder(top), undefined, 0) + 1;

  const rows = Array.from({ length: rowCount }, (): Bar[] => []);
  for (const bar of bars) {
    for (let row = lastRowShowing(bar); row >= bar.row; row--) rows[row]?.push(bar);
  }
  return { start: first, days: Math.max(1, Math.ceil(length)), bars, rows };
}
