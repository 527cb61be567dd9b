export type ChartValue = string | number | boolean | null;

/**
 * The table of a statistics view: the types of its columns ("datetime", "decimal", "integer", "string" or another),
 * their captions, and then the rows. The first column holds the labels, each further one a series.
 */
export type StatisticChartData = readonly (readonly ChartValue[] | null)[];

/** What a chart reads of its view's `GridSettings`. */
export interface ChartSettings {
  /** 0 pie, 1 lines, 2 bars; any other draws nothing. */
  Type?: number | null;
}
