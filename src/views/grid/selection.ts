/** What the choice of a row does: it selects, opens, or shows the row's view. */
import type { GridTable } from './table.svelte';

/**
 * A new set, because the table's sets are raw state: only assigning them anew is noticed, not a
 * change inside.
 */
const without = (rows: ReadonlySet<number>, index: number) =>
  new Set([...rows].filter((row) => row !== index));

/**
 * Adds to the selection and tells onselect of the first of the rows alone, even for a range. With
 * no rows, no callback runs.
 */
function select(table: GridTable, rows: readonly number[]): void {
  table.selected = new Set([...table.selected, ...rows]);
  if (rows[0] !== undefined) table.settings.onselect?.(table.rowAt(rows[0]));
}

function selectRange(table: GridTable, from: number | undefined, to: number): void {
  if (from === undefined) return;
  const [first, last] = [Math.min(from, to), Math.max(from, to)];
  // Rows on other pages or in closed branches are left out, though their index may lie between.
  // From 4 to 2 gives 2, 3, 4.
  const range = table.visible.filter((row) => row >= first && row <= last);
  select(table, range);
}

function toggleRowView(table: GridTable, index: number): void {
  const { onopenrowview, oncloserowview } = table.settings;
  if (table.viewed.has(index)) {
    table.viewed = without(table.viewed, index);
    oncloserowview?.(table.rowAt(index));
  } else if (onopenrowview?.(table.rowAt(index)) !== false) {
    table.viewed = new Set([...table.viewed, index]);
  }
}

function selectAlone(table: GridTable, index: number, event: MouseEvent | undefined): void {
  const { onopenrow, onopenrowview } = table.settings;
  // Must be read before the selection is emptied, so that a second click on the only selected row
  // clears it.
  const wasTheOnlyOne = table.selected.size === 1 && table.selected.has(index);
  table.selected = new Set();
  if (onopenrow) {
    if (onopenrow(table.rowAt(index), index, event) !== false) select(table, [index]);
  } else if (onopenrowview) toggleRowView(table, index);
  else if (!wasTheOnlyOne) select(table, [index]);
}

export function selectRow(table: GridTable, index: number, event?: MouseEvent): void {
  const { allowMultiSelect, saveOrderUrl } = table.settings;
  if (saveOrderUrl) return;
  // On a Mac, Ctrl with a click asks for the menu.
  const isAdding = allowMultiSelect && (event?.ctrlKey || event?.metaKey);
  // Shift goes before Ctrl, so with both keys the range is added.
  if (allowMultiSelect && event?.shiftKey) selectRange(table, table.lastMarkedRow, index);
  else if (!isAdding) selectAlone(table, index, event);
  else if (table.selected.has(index)) table.selected = without(table.selected, index);
  else select(table, [index]);
  // Set even when the row was deselected or refused, so the next range starts here.
  table.lastMarkedRow = index;
}

/** False for a row that is on another page or in a closed branch. */
export function selectRowByDataIndex(table: GridTable, index: number, suppressOpen: boolean): boolean {
  if (!table.visible.includes(index)) return false;
  table.selected = new Set();
  select(table, [index]);
  // Here onselect has already run when onopenrow refuses; selectAlone asks onopenrow first.
  if (!suppressOpen && table.settings.onopenrow?.(table.rowAt(index), index) === false)
    table.selected = new Set();
  return true;
}
