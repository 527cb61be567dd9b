export type { ChartSettings, StatisticChartData } from './chart/records';
export { default as StatisticsChart } from './chart/StatisticsChart.svelte';
export type { StatusItemNotification, StatusItemViewSettings } from './statusItems/records';
export { statusGroups, type StatusItemGroup, type StatusRow } from './statusItems/statusGroups';
export { default as StatusItems } from './statusItems/StatusItems.svelte';
export { default as StatusItemsPlaceholder } from './statusItems/StatusItemsPlaceholder.svelte';
