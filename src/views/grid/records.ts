import type { SaveResponse } from '../../core/records';

export interface GridColumn {
  Name: string;
  Caption?: string | null;
  /** One of those in `formats.ts`; "text" when empty. */
  Format?: string | null;
  /** In pixels; -1 for the column that takes what is left. */
  Size?: number | null;
  Editor?: { EditorName: string; Options?: string[] | null } | null;
  /** The host draws its cells. */
  HasDynamicContent?: boolean;
}

/** One value for each column, in their order. */
export type GridRow = readonly unknown[];

export interface GridTableData {
  Columns?: GridColumn[] | null;
  /** In a tree a row is followed by its descendants, and the levels count down. */
  Data?: GridRow[] | null;
  /** So many columns at the front never show. */
  CountIdColumns?: number | null;
  AllowSort?: boolean | null;
  AutoSizeCols?: boolean | null;
}

/** A saved choice of columns. */
export interface GridView {
  ViewGuid: string;
  Caption: string | null;
}

interface ColumnSize {
  Name: string;
  Size: number;
}

export interface GridViewSaveRequest {
  GridName: string | undefined;
  /** Empty for a new view. */
  ViewID: string;
  AutoSizeCols: boolean;
  Caption: string;
  Columns: ColumnSize[];
}

export interface GridViewSaveResponse extends SaveResponse {
  ViewID?: string | null;
}

export interface GridRowSaveRequest {
  TableColumns: string[];
  TableRowValues: GridRow;
}

export interface GridRowSaveResponse extends SaveResponse {
  NeedTableRefresh?: boolean;
}

/** Each row by the values of its id columns. */
export interface GridRowOrderRequest {
  insertedItem: GridRow;
  /** Null makes it the last of all rows. */
  nextItem: GridRow | null;
}

export interface GridContextMenuEvent {
  actionBtn: HTMLElement | null;
  data: GridRow;
  elementEvent: MouseEvent;
  columns: readonly GridColumn[];
  countIdColumns: number;
}
