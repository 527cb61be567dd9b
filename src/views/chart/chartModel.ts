/** Where everything of a chart stands, in pixels of its drawing. */
import { scaleBand, scaleLinear, scaleTime, type ScaleLinear } from 'd3-scale';
import { arc, line, pie } from 'd3-shape';
import { formatNumber, getFormatedString } from '../../core/culture';
import { writeDigits, type ChartRow, type ChartTable } from './chartTable';

const palette = [
  ...['#1f77b4', '#ff7f0e', '#2ca02c', '#d62728', '#9467bd'],
  ...['#8c564b', '#e377c2', '#7f7f7f', '#bcbd22', '#17becf'],
];
const colorOf = (index: number) => palette[index % palette.length] as string;

export interface LegendEntry {
  label: string;
  color: string;
}

/** A single series needs none. */
export const legendOf = ({ series }: ChartTable): LegendEntry[] =>
  series.length > 1 ? series.map((label, index) => ({ label, color: colorOf(index) })) : [];

// ---- Pie

export const pieRadius = 150;

export interface Slice extends LegendEntry {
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

// ---- Axes

const top = 12;
const bottom = 262;
/** Of the axes' texts. An estimate, so that the model needs no page to measure in. */
const letterWidth = 6.5;
export const lineHeight = 13;

export interface Tick {
  at: number;
  lines: string[];
  /** All of it, where the lines are cut short. */
  text: string;
}

/** What lines and bars stand in. */
export interface Plot {
  width: number;
  height: number;
  left: number;
  right: number;
  top: number;
  bottom: number;
  valueTicks: Tick[];
}

const tickAt = (at: number, text: string): Tick => ({ at, lines: [text], text });

function shorten(text: string, width: number): string {
  const letters = Math.max(2, Math.floor(width / letterWidth));
  return text.length > letters ? `${text.slice(0, letters - 1).trimEnd()}…` : text;
}

/** Word by word into lines of this width, three at most. */
export function wrapAxisChartText(text: string, width: number): string[] {
  const lines: string[] = [];
  for (const word of text.match(/\S+/g) ?? []) {
    const longer = `${lines.at(-1)} ${word}`;
    const joins = lines.length === 3 || (lines.length > 0 && longer.length * letterWidth <= width);
    if (joins) lines[lines.length - 1] = longer;
    else lines.push(word);
  }
  return lines.map((words) => shorten(words, width));
}

const extentOf = (values: number[]): [number, number] => [
  values.reduce((least, value) => Math.min(least, value), values[0] ?? 0),
  values.reduce((most, value) => Math.max(most, value), values[0] ?? 0),
];

/** Whole numbers, unless the range is too small for two of them: rounded, its ticks would all read the same. */
function numberTicks(scale: ScaleLinear<number, number>, count: number, write = writeDigits): Tick[] {
  const all = scale.ticks(count);
  const whole = all.filter(Number.isInteger);
  if (whole.length > 1 || whole.length === all.length) return whole.map((at) => tickAt(scale(at), write(at)));
  return all.map((at) => tickAt(scale(at), formatNumber(at)));
}

function plotOf(valueTicks: Tick[], width: number): Plot {
  const letters = Math.max(1, ...valueTicks.map(({ text }) => text.length));
  const left = Math.round(12 + letters * letterWidth);
  return { width, height: bottom + 12, left, right: width - 24, top, bottom, valueTicks };
}

export function dateTickTexts(ticks: Date[]): string[] {
  const isMidnight = (date: Date) => date.getTime() === new Date(date).setHours(0, 0, 0, 0);
  const isSunday = (date: Date) => isMidnight(date) && date.getDay() === 0;
  const isWeekly = ticks.every(isSunday);
  return ticks.map((date) => {
    if (isMidnight(date) && date.getDate() === 1)
      return getFormatedString(date, date.getMonth() ? 'MMM' : 'YYYY');
    return getFormatedString(date, isSunday(date) && !isWeekly ? 'EEEE' : 'shortDate');
  });
}

// ---- Lines

/** The room that a label below the plot gets at least. */
const labelWidth = 76;

interface LabelAxis {
  xOf: (row: ChartRow, index: number) => number;
  ticks: Tick[];
}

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

function measuredAxis(rows: ChartRow[], { left, right }: Plot, isOfDates: boolean): LabelAxis {
  const domain = extentOf(rows.map(({ position }) => position));
  const x = scaleLinear(domain, [left, right]);
  const xOf = ({ position }: ChartRow) => x(position);
  if (!isOfDates) return { xOf, ticks: numberTicks(x, (right - left) / labelWidth, String) };
  // Asked for a few, the scale would give a month and a half a single one.
  const many = scaleTime(domain, [left, right]).ticks(10);
  const every = Math.ceil((many.length * labelWidth) / (right - left + labelWidth));
  const dates = many.filter((_date, index) => index % every === 0);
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

/** What a point or a bar stands for. */
const describe = (row: ChartRow, { series }: ChartTable, index: number) =>
  `${[row.label, series[index]].filter(Boolean).join(', ')}: ${row.texts[index]}`;

export function linesOf(table: ChartTable, width: number): Lines {
  const { labelType, series } = table;
  const rows = table.rows.filter(({ position }) => labelType === 'string' || Number.isFinite(position));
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
    return { color: colorOf(index), points, path: line()(points.map(({ x, y }) => [x, y])) ?? '' };
  });
  const height = plot.height + lineHeight * Math.max(1, ...ticks.map(({ lines }) => lines.length));
  return { ...plot, height, labelTicks: ticks, lines };
}

// ---- Bars

/** At each group's left, for its caption. */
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
