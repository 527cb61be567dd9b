import { lastSave, savedEntry, scrolledAtSave } from '../fields/formState.svelte';

/** Gives the same for a row before and after a change. */
type Key<Row> = (row: Row) => string | number;

/** In milliseconds. On a slow line the list comes seconds after the save; the mark fades in `theme.css`. */
const times = { patience: 10_000, mark: 2000 };
/** If more are new, the list was asked for something else. */
const mostRows = 3;
/** In pixels. Rows that come or go above what is read scroll the page that far by themselves. */
const longestShift = 150;

/** Of several lists that show the new row, the first to come scrolls to it. */
let lastShown = 0;

/** The rows that a form has just added or changed, by which the user sees that it has worked. */
export class SavedRows<Row> {
  #marked = $state.raw<readonly Row[]>([]);
  /** The save after which this list has come again. */
  #seen = 0;

  has(row: Row): boolean {
    return this.#marked.includes(row);
  }

  /** The list has come again. Gives the place of the row that is to be scrolled to, or -1. */
  find(before: readonly Row[] | undefined, rows: readonly Row[], key?: Key<Row>): number {
    if (!before || performance.now() - lastSave > times.patience) return -1;
    // Rows that stay were not asked for again: a branch of a tree was opened, or a group.
    const old = new Set(before);
    if (rows.some((row) => old.has(row))) return -1;
    const saved = this.#savedAmong(rows, before);
    this.#seen = lastSave;
    const [first] = saved;
    if (!first || saved.length > mostRows) return -1;
    this.#marked = saved;
    setTimeout(() => this.#marked === saved && (this.#marked = []), times.mark);
    if (lastShown === lastSave) return -1;
    lastShown = lastSave;
    // On a slow line the user has gone on reading elsewhere.
    if (Math.abs(scrollY - scrolledAtSave) > longestShift) return -1;
    return isWorthTheWay(first, rows, before, key) ? rows.indexOf(first) : -1;
  }

  #savedAmong(rows: readonly Row[], before: readonly Row[]): readonly Row[] {
    const known = new Set(before.map(contentOf));
    const changed = rows.filter((row) => !known.has(contentOf(row)));
    if (changed.length > 0 || this.#seen === lastSave) return changed;
    // The row shows nothing of what was changed, such as an activity's text.
    const entry = contentOf(savedEntry);
    return rows.filter((row) => contentOf(row) === entry);
  }
}

/** By this rows are known again, since not every list has keys, and a changed row keeps its key. */
const contentOf = (row: unknown) => JSON.stringify(row);

/** Entries of the dashboard, a calendar or a day say which record they stand for, whichever list they are in. */
function recordOf(row: unknown): string | undefined {
  const { IdT, Id } = (row ?? {}) as Partial<Record<'IdT' | 'Id', number>>;
  return IdT && Id ? `${IdT} ${Id}` : undefined;
}

/** Undefined where nothing was opened, or in a list whose rows can't be compared with these. */
function isOpenedEntry<Row>(saved: Row, before: readonly Row[], key?: Key<Row>): boolean | undefined {
  const record = recordOf(savedEntry);
  if (record && recordOf(saved)) return recordOf(saved) === record;
  const entry = contentOf(savedEntry);
  const opened = before.find((row) => contentOf(row) === entry);
  return opened && key !== undefined && key(opened) === key(saved);
}

/** Whether the page may jump to the saved row. It need not where the user has it in view, and must not where it misleads. */
function isWorthTheWay<Row>(
  saved: Row,
  rows: readonly Row[],
  before: readonly Row[],
  key?: Key<Row>,
): boolean {
  // It may be another one that has come with the change, such as a question about what is done.
  if (isOpenedEntry(saved, before, key) === false) return false;
  if (rows.length !== before.length) return true;
  const place = rows.indexOf(saved);
  const formerThere = contentOf(before[place]);
  const placeOfFormer = rows.findIndex((row) => contentOf(row) === formerThere);
  return placeOfFormer >= 0 && placeOfFormer !== place;
}
