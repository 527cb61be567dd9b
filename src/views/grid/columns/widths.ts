import type { Drag } from '../../../ui';
import type { Grid } from '../grid.svelte';
import type { GridTable, ShownColumn } from '../table.svelte';

/** In `rem`, and not as `ch`: the head has a smaller font than the rows. */
const letterWidth = 0.5625;

const lettersOfCaption = ({ Caption }: ShownColumn) => (Caption?.length ?? 0) + 2; // with the arrow

/** Only the rows in view are drawn, so the browser cannot fit a column to its cells: their letters are counted. */
function naturalWidth(table: GridTable, column: ShownColumn): number {
  const sample = table.rows.slice(0, 100).map((_, index) => table.cellOf(index, column).text.length);
  return Math.min(Math.max(lettersOfCaption(column), ...sample, column.HasDynamicContent ? 12 : 0), 40);
}

/** A column that takes what is left can get narrow: on a phone, its texts would push all figures out of view. */
function leastWidth(table: GridTable, column: ShownColumn, natural: number): number {
  const canBeCut = column.Size === -1 && !table.isAutoSized;
  return canBeCut ? Math.min(natural, Math.max(16, lettersOfCaption(column))) : natural;
}

const sizeOf = (table: GridTable, position: number) =>
  table.draggedSizes?.[position] ?? (table.isAutoSized ? 0 : (table.columns[position]?.Size ?? 0));

/** Whether a column takes the room that the others leave. */
export const hasFillColumn = (table: GridTable): boolean =>
  table.columns.some((_, position) => sizeOf(table, position) <= 0);

/** The width of each shown column, as a track of a CSS grid. */
export function tracksOf(table: GridTable): string[] {
  return table.columns.map((column, position) => {
    const size = sizeOf(table, position);
    if (size > 0) return `${size}px`;
    // The border stays where it was dropped, however long the fill column's texts are.
    if (table.draggedSizes) return `minmax(${-size}px, 1fr)`;
    const letters = naturalWidth(table, column);
    const least = leastWidth(table, column, letters);
    return `minmax(calc(${least * letterWidth}rem + 2 * var(--space-3)), ${letters}fr)`;
  });
}

async function saveWidths(grid: Grid, table: GridTable): Promise<void> {
  const view = grid.selectedView;
  if (!view) return;
  const fillColumns = table.columns.filter(({ Size }) => Size === -1).map(({ Name }) => Name);
  const Columns = [...grid.measureColumns()].map(([Name, width]) => ({
    Name,
    Size: fillColumns.includes(Name) ? -1 : Math.round(width),
  }));
  grid.errorHandling = '';
  await grid.saveView({ ViewID: view.ViewGuid, AutoSizeCols: false, Caption: view.Caption ?? '', Columns });
}

/** Dragging the border behind a shown column: the neighbour gives way. `least` holds both columns' narrowest widths. */
export function dragBorder(grid: Grid, table: GridTable, position: number, least: [number, number]): Drag {
  const before = table.draggedSizes;
  const drawn = grid.measureColumns();
  const widths = table.columns.map(({ Name }) => drawn.get(Name) ?? 0);
  const [left = 0, right = 0] = widths.slice(position);
  const cancel = () => (table.draggedSizes = before);
  return {
    move({ dx }) {
      // A column that is too narrow already may stay so.
      const shift = Math.min(Math.max(dx, Math.min(0, least[0] - left)), Math.max(0, right - least[1]));
      const moved = [...widths];
      moved.splice(position, 2, left + shift, right - shift);
      table.draggedSizes = moved;
    },
    async drop() {
      const saving = saveWidths(grid, table);
      const dropped = table.draggedSizes?.map((width, at) =>
        table.columns[at]?.Size === -1 ? -width : width,
      );
      table.draggedSizes = dropped;
      try {
        await saving;
      } catch (failure) {
        if (table.draggedSizes === dropped) cancel();
        grid.showFailure(failure);
      }
    },
    cancel,
  };
}
