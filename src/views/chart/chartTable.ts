import { dateText } from '../../common/time/dateTexts';
import { formatNumber } from '../../core/language/culture';
import { json2date } from '../../core/server/wireDates';
import type { ChartValue, StatisticChartData } from './records';

export interface ChartRow {
  label: string;
  /** The label as a place on an axis, a date by its milliseconds; not a number where it has none. */
  position: number;
  values: number[];
  /** The values as the user reads them. */
  texts: string[];
}

export interface ChartTable {
  labelType: string;
  /** The captions of the value columns. */
  series: string[];
  rows: ChartRow[];
}

/** Without fraction digits. */
export const writeDigits = (value: number) => formatNumber(value, { max: 0 });

function toNumber(value: ChartValue | undefined, type: string): number {
  if (value == null) return NaN;
  return type === 'datetime' ? (json2date(String(value))?.getTime() ?? NaN) : Number(value);
}

function write(value: ChartValue | undefined, type: string): string {
  if (value == null) return '';
  if (type === 'datetime') return dateText(String(value));
  if (type === 'decimal') return formatNumber(Number(value));
  return type === 'integer' ? writeDigits(Number(value)) : String(value);
}

/** Nothing where the table has no row. */
export function readTable(data: StatisticChartData | null | undefined): ChartTable | undefined {
  const [types, captions, ...rest] = Array.isArray(data) ? (data as StatisticChartData) : [];
  const rows = rest.filter((row) => row !== null);
  if (!rows[0]) return undefined;
  const typeOf = (column: number) => String(types?.[column] ?? '');
  const columns = rows[0].slice(1).map((_, index) => index + 1);
  const labelType = typeOf(0);
  return {
    labelType,
    series: columns.map((column) => String(captions?.[column] ?? '')),
    rows: rows.map((row) => ({
      // A number among the labels is a year or an id: its digits are not grouped.
      label: write(row[0], labelType === 'datetime' ? labelType : 'string'),
      position: toNumber(row[0], labelType),
      values: columns.map((column) => toNumber(row[column], typeOf(column)) || 0),
      texts: columns.map((column) => write(row[column] ?? 0, typeOf(column))),
    })),
  };
}
