import type { Drag } from '../../../ui';
import type { Grid } from '../grid.svelte';
import type { GridTable, ShownColumn } from '../table.svelte';

/** Of touch screens, whose type is larger. In `rem`, and not as `ch`: the head has a smaller font than the rows. */
const letterWidth = 0.6;
/** With the padding of a cell. */
const widthOf = (letters: number) => letters * letterWidth + 1.5;

const lettersOfCaption = ({ Caption }: ShownColumn) => (Caption?.length ?? 0) + 2; // with the arrow

/** Only the rows in view are drawn, so the browser cannot fit a column to its cells: their letters are counted. */
function naturalLetters(table: GridTable, column: ShownColumn): number {
  const sample = table.rows.slice(0, 20).map((_, index) => table.cellOf(index, column).text.length);
  return Math.min(Math.max(lettersOfCaption(column), ...sample, column.HasDynamicContent ? 12 : 0), 40);
}

/** So much of a text says what it is about. Half of a number or a date would say something else. */
const readableLetters = 16;

/**
 * The width of each shown column, as a track of a CSS grid. The saved widths may come from another window, or from
 * before a column was added. Where they don't fit, the columns give way as long as they can be read; then the table
 * scrolls. What is left over goes to the columns without a width or, if there are none, to all.
 */
export function tracksOf(table: GridTable): string[] {
  const { columns, draggedSizes, isAutoSized } = table;
  const sizes = draggedSizes ?? columns.map(({ Size }) => (isAutoSized ? 0 : (Size ?? 0)));
  const unit = sizes.some((size) => size <= 0) ? 'px' : 'fr';
  // The border stays where it was dropped, however long the texts are.
  if (draggedSizes)
    return sizes.map((size) => `minmax(${Math.abs(size)}px, ${size > 0 ? `${size}${unit}` : '1fr'})`);

  return columns.map((column, at) => {
    const size = sizes[at] ?? 0;
    const letters = naturalLetters(table, column);
    const canBeCut = !isAutoSized && (column.Format ?? 'text') === 'text';
    const least = canBeCut ? Math.min(letters, Math.max(readableLetters, lettersOfCaption(column))) : letters;
    return size > 0
      ? `minmax(${Math.min(widthOf(least), size / 16)}rem, ${size}${unit})`
      : `minmax(${widthOf(least)}rem, ${letters}fr)`;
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
