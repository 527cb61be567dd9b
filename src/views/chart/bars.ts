/** Where the bars of a chart stand, in pixels of its drawing. */
import { scaleBand, scaleLinear } from 'd3-scale';
import type { ChartTable } from './chartTable';
import { colorOf } from './legend';
import { bottom, describe, extentOf, numberTicks, plotOf, shorten, top, type Plot, type Tick } from './plot';

/** The width of the strip at the left of each group, which holds its caption. */
const strip = 15;
const narrowestBar = 5;

export interface Bars extends Plot {
  zero: number;
  /** The captions read upwards from here. */
  captionsAt: number;
  groups: {
    caption: Tick;
    bars: { x: number; y: number; width: number; height: number; color: string; text: string }[];
  }[];
}

/** Wider than `width` where the groups have no room in it. */
export function barsOf(table: ChartTable, width: number): Bars {
  const { rows, series } = table;
  const [least, most] = extentOf([0, ...rows.flatMap(({ values }) => values)]);
  const y = scaleLinear([least, least === most ? 1 : most], [bottom, top]);
  const ticks = numberTicks(y, 10);
  const { left, right } = plotOf(ticks, width);
  const lacking = Math.max(0, (rows.length * (strip + series.length * narrowestBar)) / 0.9 - (right - left));
  const plot = plotOf(ticks, Math.ceil(width + lacking));
  const band = scaleBand<number>(rows.keys(), [plot.left, plot.right]).padding(0.1);
  const barWidth = (band.bandwidth() - strip) / series.length;
  const zero = y(0);
  const captionsAt = zero < (top + bottom) / 2 ? bottom : zero;
  const groups = rows.map((row, place) => {
    const x = band(place) ?? 0;
    return {
      caption: { at: x + strip - 4, lines: [shorten(row.label, captionsAt - top)], text: row.label },
      bars: row.values.map((value, index) => ({
        x: x + strip + index * barWidth,
        y: Math.min(zero, y(value)),
        width: barWidth,
        height: Math.abs(y(value) - zero),
        color: colorOf(index),
        text: describe(row, table, index),
      })),
    };
  });
  return { ...plot, zero, captionsAt, groups };
}
