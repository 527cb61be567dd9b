/** Which colour stands for what. */
import type { ChartTable } from './chartTable';

const palette = [
  ...['#1f77b4', '#ff7f0e', '#2ca02c', '#d62728', '#9467bd'],
  ...['#8c564b', '#e377c2', '#7f7f7f', '#bcbd22', '#17becf'],
];
export const colorOf = (index: number) => palette[index % palette.length] as string;

export interface LegendEntry {
  label: string;
  color: string;
}

/** The legend. A chart with a single series has none. */
export const legendOf = ({ series }: ChartTable): LegendEntry[] =>
  series.length > 1 ? series.map((label, index) => ({ label, color: colorOf(index) })) : [];
