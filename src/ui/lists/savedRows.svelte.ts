import { lastSave, savedEntry } from '../fields/formState.svelte';

/** In milliseconds. On a slow line the list comes seconds after the save; the mark fades in `theme.css`. */
const times = { patience: 10_000, mark: 2000 };
/** If more are new, the list was asked for something else. */
const mostRows = 3;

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
  find(
    before: readonly Row[] | undefined,
    rows: readonly Row[],
    key?: (row: Row) => string | number,
  ): number {
    if (!before || performance.now() - lastSave > times.patience) return -1;
    // Rows that stay were not asked for again: a branch of a tree was opened, or a group.
    const old = new Set(before);
    if (rows.some((row) => old.has(row))) return -1;
    // By their content, since not every list has keys.
    const known = new Set(before.map((row) => JSON.stringify(row)));
    const contents = rows.map((row) => JSON.stringify(row));
    const entry = JSON.stringify(savedEntry);
    let saved = rows.filter((_, index) => !known.has(contents[index] ?? ''));
    if (saved.length === 0 && this.#seen !== lastSave) {
      // Its row shows nothing of what was changed, such as an activity's text.
      saved = rows.filter((_, index) => contents[index] === entry);
    }
    this.#seen = lastSave;
    const [first] = saved;
    if (!first || saved.length > mostRows) return -1;
    this.#marked = saved;
    setTimeout(() => this.#marked === saved && (this.#marked = []), times.mark);
    if (lastShown === lastSave) return -1;
    lastShown = lastSave;
    // Another row that has come with the change, such as a question about what is done, leads nobody away.
    const opened = before.find((row) => JSON.stringify(row) === entry);
    if (opened && !(key && key(opened) === key(first))) return -1;
    const index = rows.indexOf(first);
    // Where it has kept its place, it is in view already, or was saved from elsewhere on the screen: nothing shall jump.
    const next = contents.indexOf(JSON.stringify(before[index]));
    return rows.length === before.length && (next < 0 || next === index) ? -1 : index;
  }
}
