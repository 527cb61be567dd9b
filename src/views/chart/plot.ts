/** The frame and axes that lines and bars share, in pixels of their drawing. */
import type { ScaleLinear } from 'd3-scale';
import { formatNumber } from '../../core/language/culture';
import { writeDigits, type ChartRow, type ChartTable } from './chartTable';

export const top = 12;
export const bottom = 262;
/** The estimated width of a letter in the axes' texts, so that nothing has to be measured on the page. */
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

export const tickAt = (at: number, text: string): Tick => ({ at, lines: [text], text });

export function shorten(text: string, width: number): string {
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

export const extentOf = (values: number[]): [number, number] => [
  values.reduce((least, value) => Math.min(least, value), values[0] ?? 0),
  values.reduce((most, value) => Math.max(most, value), values[0] ?? 0),
];

/** Whole numbers, unless the range is too small for two of them: rounded, its ticks would all read the same. */
export function numberTicks(scale: ScaleLinear<number, number>, count: number, write = writeDigits): Tick[] {
  const all = scale.ticks(count);
  const whole = all.filter(Number.isInteger);
  if (whole.length > 1 || whole.length === all.length) return whole.map((at) => tickAt(scale(at), write(at)));
  return all.map((at) => tickAt(scale(at), formatNumber(at)));
}

export function plotOf(valueTicks: Tick[], width: number): Plot {
  const letters = Math.max(1, ...valueTicks.map(({ text }) => text.length));
  const left = Math.round(12 + letters * letterWidth);
  return { width, height: bottom + 12, left, right: width - 24, top, bottom, valueTicks };
}

/** What a point or a bar stands for. */
export const describe = (row: ChartRow, { series }: ChartTable, index: number) =>
  `${[row.label, series[index]].filter(Boolean).join(', ')}: ${row.texts[index]}`;
