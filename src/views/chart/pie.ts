/** Where the slices of a pie stand, in pixels of its drawing. */
import { arc, pie } from 'd3-shape';
import type { ChartRow, ChartTable } from './chartTable';
import { colorOf, type LegendEntry } from './legend';

export const pieRadius = 150;

interface Slice extends LegendEntry {
  value: string;
  isEmpty: boolean;
  path: string;
  /** While it shows its value, at `center`. */
  widePath: string;
  center: [x: number, y: number];
}

/** The largest first, clockwise from the top, around 0, 0. */
export function slicesOf({ rows }: ChartTable): Slice[] {
  const labels = [...new Set(rows.map(({ label }) => label))];
  const valueOf = (row: ChartRow) => row.values[0] ?? 0;
  const sorted = [...rows].sort((one, other) => valueOf(other) - valueOf(one));
  const angles = pie<ChartRow>().sort(null).value(valueOf)(sorted);
  return angles.map(({ data: row, startAngle, endAngle }) => {
    const band = (innerRadius: number, outerRadius: number) => ({
      startAngle,
      endAngle,
      innerRadius,
      outerRadius,
    });
    return {
      label: row.label,
      color: colorOf(labels.indexOf(row.label)),
      value: row.texts[0] ?? '',
      isEmpty: endAngle === startAngle,
      path: arc()(band(0, pieRadius - 10)) ?? '',
      widePath: arc()(band(0, pieRadius - 5)) ?? '',
      center: arc().centroid(band(0.2 * pieRadius, pieRadius)),
    };
  });
}
