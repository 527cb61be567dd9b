/** Moving a row to another place. A place is a gap among the visible rows: 0 lies above the first of them. */
import { saveData } from '../../../core/server/requests';
import type { Grid } from '../grid.svelte';
import type { GridRowOrderRequest } from '../records';
import type { GridTable } from '../table.svelte';
import { endOf } from '../tree';

/** The index of the row behind a gap, which may stand on the next page; the number of rows behind the last of all. */
export function rowBehind({ visible, tree }: GridTable, gap: number): number {
  const last = visible.at(-1);
  return visible[gap] ?? (last === undefined ? 0 : endOf(tree, last));
}

/** A row of a tree keeps its level: it goes behind a closed row of that level, or to the front of an open parent. */
export function isAllowed(table: GridTable, index: number, gap: number): boolean {
  const behind = rowBehind(table, gap);
  const end = endOf(table.tree, index);
  if (!table.tree || behind === index || behind === end) return true;
  const above = table.visible[gap - 1];
  if (above === undefined || (behind > index && behind < end)) return false;
  return table.levelOf(above) === table.levelOf(index) + (table.open.has(above) ? 1 : 0);
}

/** The closed row above a gap, into whose branch a row may be on its way. */
export function branchToOpen(table: GridTable, index: number, gap: number): number | undefined {
  const above = table.visible[gap - 1];
  if (!table.tree || above === undefined || table.open.has(above)) return undefined;
  return table.levelOf(above) > table.levelOf(index) ? above : undefined;
}

/** Shows the row with its branch at the new place at once, and takes it back if the server does not follow. */
export async function moveRow(grid: Grid, table: GridTable, index: number, gap: number): Promise<number> {
  const end = endOf(table.tree, index);
  const behind = rowBehind(table, gap);
  const next = behind === index ? end : behind;
  const order = [...table.rows.keys()];
  const branch = order.splice(index, end - index);
  const newIndex = next > index ? next - branch.length : next;
  order.splice(newIndex, 0, ...branch);

  const moved = table.withRows(order.map((from) => table.rowAt(from)));
  moved.expand(order.flatMap((from, to) => (table.open.has(from) ? to : [])));
  moved.page = table.page;
  grid.answer.answer = moved;
  grid.errorHandling = '';
  const request: GridRowOrderRequest = {
    insertedItem: table.idsOf(index),
    nextItem: next < table.rows.length ? table.idsOf(next) : null,
  };
  try {
    await saveData(grid.settings.saveOrderUrl ?? '', request);
  } catch (failure) {
    if (grid.table === moved) grid.answer.answer = table;
    grid.showFailure(failure);
    return index;
  }
  await grid.refresh();
  const found = grid.table?.find(request.insertedItem, newIndex) ?? -1;
  grid.table?.expandOnIndex(found);
  return found;
}
