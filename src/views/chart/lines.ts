/** Where the lines of a chart and their labels stand, in pixels of its drawing. */
import { scaleLinear, scaleTime } from 'd3-scale';
import { line } from 'd3-shape';
import { startOfDay } from '../../common/time/dates';
import { getFormatedString } from '../../core/language/culture';
import type { ChartRow, ChartTable } from './chartTable';
import { colorOf } from './legend';
import {
  bottom,
  describe,
  extentOf,
  lineHeight,
  numberTicks,
  plotOf,
  tickAt,
  top,
  wrapAxisChartText,
  type Plot,
  type Tick,
} from './plot';

export function dateTickTexts(ticks: Date[]): string[] {
  const isMidnight = (date: Date) => date.getTime() === startOfDay(date).getTime();
  const isSunday = (date: Date) => isMidnight(date) && date.getDay() === 0;
  // When all ticks are Sundays the weekday would read the same on each, so they get dates instead.
  const isWeekly = ticks.every(isSunday);
  return ticks.map((date) => {
    // Tested before Sunday: Sunday 1 March reads as the month. January has month 0 and so shows
    // the year.
    if (isMidnight(date) && date.getDate() === 1)
      return getFormatedString(date, date.getMonth() ? 'MMM' : 'YYYY');
    return getFormatedString(date, isSunday(date) && !isWeekly ? 'EEEE' : 'shortDate');
  });
}

/** The room that a label below the plot gets at least. */
const labelWidth = 76;

interface LabelAxis {
  xOf: (row: ChartRow, index: number) => number;
  ticks: Tick[];
}

/**
 * Spaces the rows evenly by their order. With 12 rows on 300 pixels a step is 25, so every second
 * label stands, wrapped to 46 pixels.
 */
function textAxis(rows: ChartRow[], { left, right }: Plot): LabelAxis {
  const step = (right - left) / rows.length;
  const xOf = (_row: ChartRow, index: number) => left + (index + 0.5) * step;
  // Where there is no room for all labels, every second or third one stands.
  const every = Math.ceil(labelWidth / 2 / step);
  const ticks = rows.flatMap((row, index) =>
    index % every
      ? []
      : { at: xOf(row, index), lines: wrapAxisChartText(row.label, every * step - 4), text: row.label },
  );
  return { xOf, ticks };
}

/**
 * Places rows by their position, so gaps between numbers or dates stay true to scale. The
 * positions must be finite, which linesOf sees to.
 */
function measuredAxis(rows: ChartRow[], { left, right }: Plot, isOfDates: boolean): LabelAxis {
  const domain = extentOf(rows.map(({ position }) => position));
  const x = scaleLinear(domain, [left, right]);
  const xOf = ({ position }: ChartRow) => x(position);
  if (!isOfDates) return { xOf, ticks: numberTicks(x, (right - left) / labelWidth, String) };
  // Ten ticks are asked for and then thinned out. Asked for fewer, the scale gives six weeks only a single tick.
  const many = scaleTime(domain, [left, right]).ticks(10);
  // The added label width counts the half labels that overhang both ends. Ten ticks on 300 pixels
  // give 760 / 376, rounded up to 3, which keeps ticks 0, 3, 6 and 9.
  const every = Math.ceil((many.length * labelWidth) / (right - left + labelWidth));
  const dates = many.filter((_date, index) => index % every === 0);
  // Written after the thinning, because whether a Sunday is named depends on the ticks that
  // remain.
  const texts = dateTickTexts(dates);
  // Ticks within one day have one text.
  const ticks = dates.flatMap((date, index) =>
    texts[index] === texts[index - 1] ? [] : tickAt(x(date), texts[index] ?? ''),
  );
  return { xOf, ticks };
}

export interface Lines extends Plot {
  labelTicks: Tick[];
  lines: { color: string; path: string; points: { x: number; y: number; text: string }[] }[];
}

export function linesOf(table: ChartTable, width: number): Lines {
  const { labelType, series } = table;
  // Text labels are placed by order and need no position. Other rows without one are dropped, as
  // they have no place on the axis.
  const rows = table.rows.filter(({ position }) => labelType === 'string' || Number.isFinite(position));
  // The range runs from bottom to top because pixels count downwards. Unlike for bars, zero is not
  // forced into the domain.
  const y = scaleLinear(extentOf(rows.flatMap(({ values }) => values)), [bottom, top]);
  const plot = plotOf(numberTicks(y, 5), width);
  const { xOf, ticks } =
    labelType === 'string' ? textAxis(rows, plot) : measuredAxis(rows, plot, labelType === 'datetime');
  const lines = series.map((_, index) => {
    const points = rows.map((row, place) => ({
      x: xOf(row, place),
      y: y(row.values[index] ?? 0),
      text: describe(row, table, index),
    }));
    // Without points the path is null, which becomes an empty string.
    return { color: colorOf(index), points, path: line()(points.map(({ x, y }) => [x, y])) ?? '' };
  });
  // Makes room for the label with the most lines, and for one line even when there are no ticks.
  const height = plot.height + lineHeight * Math.max(1, ...ticks.map(({ lines }) => lines.length));
  return { ...plot, height, labelTicks: ticks, lines };
}
