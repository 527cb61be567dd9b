import type { GridColumn, GridContextMenuEvent, GridRow, GridView } from './records';

export const GridType = { Grid: 0, Tree: 1, Indent: 2 } as const;

/** The settings that have a standard. */
export const standardSettings = {
  viewlisturl: 'GridView/_list',
  viewsaveurl: 'GridView/_save',
  viewdeleteurl: 'GridView/_delete',
  gridType: GridType.Grid as number,
  /** Offers a page size that fits into a dialog. */
  isInDialog: false,
  levelColumnName: 'level',
  /** Until an answer's `AllowSort` says otherwise. */
  allowSorting: true,
  allowColumnResize: true,
  /** The column editor offers widths. */
  allowColumnResizeViewModal: false,
  /** The column editor offers another order. */
  allowColumnSort: true,
  allowOptimalColumnSize: true,
  allowMultiSelect: false,
  /** The views are loaded anew when the window crosses the width of the layouts. */
  allowSentSizeChanges: true,
  /** Without pages the rows scroll. */
  allowPagination: true,
  maxRowOnPage: 15,
  showTableHeader: true,
  fixedColumnHeader: false,
  showViewChooser: false,
  /** For amounts in a table without a column "idcur". */
  idCurrency: -1,
};

/** A row of another grid, as it was dropped on this one. */
export interface DroppedRow {
  row: GridRow;
  columns: readonly GridColumn[];
  /** The row of this grid behind the place; none at the end. */
  nextRow: GridRow | undefined;
}

/** Sent with every request for data. */
export interface GridParameters {
  /** Also names the grid's views. */
  GridName?: string;
  [name: string]: unknown;
}

/** The optional features of a grid. Each is switched on by giving its path or callback. */
interface Features {
  listUrl: string;
  parameters?: GridParameters;
  /** Ends the grid's reads. */
  signal?: AbortSignal;
  /** The host's own views; the server is then asked for none. */
  views?: readonly GridView[];
  /** Behind the grid's name, in place of "_s" or "_l". */
  suffixGridSize?: string;
  additionalViewSaveProps?: object;
  /** Rows can be edited, and are saved here. */
  saveUrl?: string;
  /** Rows can be moved, and their order is saved here. They can then not be chosen. */
  saveOrderUrl?: string;
  indentLevelColumnName?: string;
  indentColumnName?: string;
  /** Columns whose value lists a format, or an alignment, for each cell of its row. */
  rowFormatColumnName?: string;
  rowAlignColumnName?: string;
  /** With `false` the row is not selected. */
  onopenrow?: (row: GridRow, index: number, event?: MouseEvent) => unknown;
  /** A choice opens the `rowView` of `DataGrid` under the row, unless this gives `false`. */
  onopenrowview?: (row: GridRow) => unknown;
  oncloserowview?: (row: GridRow) => unknown;
  /** Gets the first of the rows that were added to the selection. */
  onselect?: (row: GridRow) => unknown;
  oncontextmenu?: (event: GridContextMenuEvent) => unknown;
  /** Which rows can be dragged into other grids. */
  canDragRow?: (row: GridRow, columns: readonly GridColumn[]) => boolean;
  ondroprow?: (dropped: DroppedRow) => unknown;
}

export type GridSettings = typeof standardSettings & Features;
export type GridOptions = Partial<typeof standardSettings> & Features;
