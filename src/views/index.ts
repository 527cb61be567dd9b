/** What other features use of the server's views. */
export type { ChartSettings, StatisticChartData } from './chart/records';
export { default as StatisticsChart } from './chart/StatisticsChart.svelte';
export type { StatusItemNotification, StatusItemViewSettings } from './statusItems/records';
export { statusGroups, type StatusItemGroup, type StatusRow } from './statusItems/statusGroups';
export { default as StatusItems } from './statusItems/StatusItems.svelte';
export { default as StatusItemsPlaceholder } from './statusItems/StatusItemsPlaceholder.svelte';
export { default as GenericMenuView } from './GenericMenuView.svelte';
export { getCellValueByColumnName, getColumnIndexByColumnName, zoGridInNewWindowByEvent } from './grid/cells';
export { default as DataGrid } from './grid/DataGrid.svelte';
export { Grid } from './grid/grid.svelte';
export { GridType, type GridOptions } from './grid/options';
export type { GridColumn, GridContextMenuEvent, GridRow, GridTableData, GridView } from './grid/records';
export { e_MenuType, GenericMenu, placeOf, type GenericMenuNode } from './menuTree.svelte';
export type { LayoutContext } from './layout/records';
export { ViewsLayout, type ViewObject } from './layout/viewsLayout.svelte';
export { default as ViewsLayoutView } from './layout/ViewsLayoutView.svelte';
