import type { GridColumn, GridRow } from './records';

type Columns = readonly (GridColumn | null)[] | null | undefined;

/** -1 when there is no such column. Case counts. */
export function getColumnIndexByColumnName(columns: Columns, name: string | undefined): number {
  return name && columns ? columns.findIndex((column) => column?.Name === name) : -1;
}

export function getCellValueByColumnName(
  columns: Columns,
  row: GridRow | null | undefined,
  name: string,
): unknown {
  if (!columns || !row) return undefined;
  if (columns.length !== row.length) {
    throw new Error('Error in getValueByColumnName(): count(tableColumns) != count(tableRow)');
  }
  return row[getColumnIndexByColumnName(columns, name)];
}

/** Whether the click that chose a row asks for a new window. */
export function zoGridInNewWindowByEvent(event?: Pick<MouseEvent, 'ctrlKey' | 'button'> | null): boolean {
  return event?.ctrlKey === true || event?.button === 1;
}
