/** Dragging a row by pointer or keys: to another place of its grid, or into another grid. */
import { tick } from 'svelte';
import type { Attachment } from 'svelte/attachments';
import { draggable, rowIndexOf, type Drag } from '../../../ui';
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

/** Above or below the row of an element, by the pointer's height; without a pointer above it. */
function placeAt(element: Element | null, y = -Infinity): Place | undefined {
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

/** A row on its way, whether a pointer holds it or not. */
function moveOf(grid: Grid, table: GridTable, index: number, canMove: boolean, canLeave: boolean) {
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
    holdOver: (next: Place | undefined) => goTo(next && takes(next) ? next : undefined),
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
  if (!canMove && !canLeave) return undefined;
  const move = moveOf(grid, table, index, canMove, canLeave === true);
  return { ...move, move: ({ x, y }) => move.holdOver(placeAt(document.elementFromPoint(x, y), y)) };
}

/** Into another grid without a drag: a press of its grip picks a row up, and it goes above the row pressed next. */
function carry(grid: Grid, { target }: MouseEvent, gone: AbortSignal): void {
  const { table, settings } = grid;
  const index = table?.visible[rowIndexOf(target)];
  if (!table || index === undefined || !(target as Element).closest('[data-grip]')) return;
  if (!settings.canDragRow?.(table.rowAt(index), table.allColumns)) return;

  const move = moveOf(grid, table, index, false, true);
  const carried = new AbortController();
  const options = { signal: carried.signal, capture: true };
  const holdOver = (event: Event) => move.holdOver(placeAt(event.target as Element));

  function putDown(event: MouseEvent): void {
    // It neither opens that row nor picks one up.
    if ((event.target as Element).closest('[data-grid]')) event.stopPropagation();
    holdOver(event);
    void move.drop();
    carried.abort();
  }

  move.start();
  carried.signal.addEventListener('abort', move.cancel);
  gone.addEventListener('abort', () => carried.abort(), options);
  window.addEventListener('focusin', holdOver, options);
  window.addEventListener('click', putDown, options);
  window.addEventListener('keydown', ({ key }) => key === 'Escape' && carried.abort(), options);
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
    const attached = new AbortController();
    const { signal } = attached;
    frame.addEventListener('keydown', (event) => void moveByKey(grid, frame, event), {
      signal,
      capture: true,
    });
    frame.addEventListener('click', (event) => carry(grid, event, signal), { signal });
    return () => {
      stopDragging?.();
      attached.abort();
    };
  };
}
