/** Dragging a row by pointer or keys: to another place of its grid, or into another grid. */
import { tick } from 'svelte';
import type { Attachment } from 'svelte/attachments';
import { on } from 'svelte/events';
import { draggable, rowIndexOf, type Drag, type DragPoint } from '../../../ui';
import type { Grid } from '../grid.svelte';
import type { GridTable } from '../table.svelte';
import { branchToOpen, isAllowed, moveRow, rowBehind } from './rowOrder';

const openingTime = 600;

/** Every grid that takes part, by the element around its rows. */
const grids = new WeakMap<Element, Grid>();

interface Place {
  grid: Grid;
  table: GridTable;
  gap: number;
}

function placeAt({ x, y }: DragPoint): Place | undefined {
  const element = document.elementFromPoint(x, y);
  const frame = element?.closest('[data-grid]');
  const grid = frame && grids.get(frame);
  const table = grid?.table;
  if (!element || !grid || !table) return undefined;
  const row = element.closest('[data-row]');
  if (!row) return { grid, table, gap: element.closest('[role=row]') ? 0 : table.visible.length };
  // Near an edge of the window this moves the rows on.
  row.scrollIntoView({ block: 'nearest' });
  const { top, height } = row.getBoundingClientRect();
  return { grid, table, gap: rowIndexOf(row) + (y > top + height / 2 ? 1 : 0) };
}

function dragRow(grid: Grid, table: GridTable, index: number, canMove: boolean, canLeave: boolean): Drag {
  let place: Place | undefined;
  let opening: ReturnType<typeof setTimeout> | undefined;

  function goTo(next: Place | undefined): void {
    if (next?.table === place?.table && next?.gap === place?.gap) return;
    clearTimeout(opening);
    if (place) place.table.dropMark = undefined;
    place = next;
    if (!next) return;
    const isOwn = next.table === table;
    const mark = () =>
      (next.table.dropMark = { gap: next.gap, isAllowed: !isOwn || isAllowed(table, index, next.gap) });
    mark();
    const branch = isOwn ? branchToOpen(table, index, next.gap) : undefined;
    if (branch === undefined) return;
    opening = setTimeout(() => {
      table.expand([branch]);
      mark();
    }, openingTime);
  }

  function end(): void {
    goTo(undefined);
    table.draggedRow = undefined;
  }

  const takes = (target: Place) =>
    target.grid === grid ? canMove && target.table === table : canLeave && target.grid.settings.ondroprow;

  return {
    start: () => (table.draggedRow = index),
    move(point) {
      const next = placeAt(point);
      goTo(next && takes(next) ? next : undefined);
    },
    async drop() {
      const target = place?.table.dropMark?.isAllowed ? place : undefined;
      end();
      // A reload may have come meanwhile.
      if (!target || target.grid.table !== target.table) return;
      if (target.grid === grid) return void (await moveRow(grid, table, index, target.gap));
      const nextRow = target.table.rows[rowBehind(target.table, target.gap)];
      await target.grid.settings.ondroprow?.({ row: table.rowAt(index), columns: table.allColumns, nextRow });
    },
    cancel: end,
  };
}

function take(grid: Grid, { target, pointerType }: PointerEvent): Drag | undefined {
  const { table, settings } = grid;
  const index = table?.visible[rowIndexOf(target)];
  if (!table || index === undefined || grid.rowEditor?.row) return undefined;
  const isAtGrip = (target as Element).closest('[data-grip]') !== null;
  const canMove = isAtGrip && Boolean(settings.saveOrderUrl);
  // Anywhere else a finger scrolls.
  const canLeave =
    (isAtGrip || pointerType === 'mouse') && settings.canDragRow?.(table.rowAt(index), table.allColumns);
  return canMove || canLeave ? dragRow(grid, table, index, canMove, canLeave === true) : undefined;
}

/** Up and Down at a row's grip move it to the nearest place that it may have. */
async function moveByKey(grid: Grid, frame: HTMLElement, event: KeyboardEvent): Promise<void> {
  const { table } = grid;
  const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
  if (!table || !step || !grid.settings.saveOrderUrl || !(event.target as Element).closest('[data-grip]'))
    return;
  event.preventDefault();
  const position = rowIndexOf(event.target);
  const index = table.visible[position] ?? 0;
  table.collapse(index);
  let gap = step < 0 ? position - 1 : position + 2;
  const isInside = () => gap >= 0 && gap <= table.visible.length;
  while (isInside() && !isAllowed(table, index, gap)) gap += step;
  if (!isInside()) return;
  const moved = await moveRow(grid, table, index, gap);
  if (moved >= 0) grid.table?.reveal(moved);
  await tick();
  const row = frame.querySelector(`[data-row="${grid.table?.visible.indexOf(moved)}"]`);
  row?.querySelector<HTMLElement>('[data-grip] button')?.focus();
}

/** For the element around a grid's rows, which has `data-grid`. */
export function draggableRows(grid: Grid): Attachment<HTMLElement> {
  return (frame) => {
    grids.set(frame, grid);
    const stopDragging = draggable((press) => take(grid, press))(frame);
    const stopKeys = on(frame, 'keydown', (event) => void moveByKey(grid, frame, event), { capture: true });
    return () => {
      stopDragging?.();
      stopKeys();
    };
  };
}
