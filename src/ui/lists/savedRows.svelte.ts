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
  find(before: readonly Row[] | undefined, rows: readonly Row[]): number {
    if (!before || performance.now() - lastSave > times.patience) return -1;
    // Rows that stay were not asked for again: a branch of a tree was opened, or a group.
    const old = new Set(before);
    if (rows.some((row) => old.has(row))) return -1;
    // By their content, since not every list has keys.
    const known = new Set(before.map((row) => JSON.stringify(row)));
    let saved = rows.filter((row) => !known.has(JSON.stringify(row)));
    if (saved.length === 0 && this.#seen !== lastSave) {
      // Its row shows nothing of what was changed, such as an activity's text.
      const entry = JSON.stringify(savedEntry);
      saved = rows.filter((row) => JSON.stringify(row) === entry);
    }
    this.#seen = lastSave;
    const [first] = saved;
    if (!first || saved.length > mostRows) return -1;
    this.#marked = saved;
    setTimeout(() => this.#marked === saved && (this.#marked = []), times.mark);
    if (lastShown === lastSave) return -1;
    lastShown = lastSave;
    return rows.indexOf(first);
  }
}
