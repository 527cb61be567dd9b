import { formatNumber } from '../../core/language/culture';
import { texts } from '../../core/language/texts';
import { byVersion } from '../../core/versions';

const rules = byVersion({
  '6.0': { minuteDigits: 1, digits: 1 },
  '6.7': { minuteDigits: 0, digits: 2 },
});

const labels = texts({
  days: ['Tage', 'Days', 'Jours'],
  hoursShort: ['Std.', 'Hrs.', 'Std.'],
  hours: ['Stunden', 'Hours', 'Heures'],
  minutes: ['Min.'],
});

const withUnit = (value: number, unit: string, digits = rules.digits) =>
  `${formatNumber(value, { min: digits, max: digits })} ${unit}`;

/**
 * Minutes as a text with the unit that suits their size, or always in hours with `onlyHour`. With `onlyDay` the
 * value is a number of days already. A missing value gives an empty text.
 */
export function getNumberDurationString(
  value: number | null | undefined,
  { onlyDay = false, onlyHour = false } = {},
): string {
  if (value == null || !Number.isFinite(value)) return '';
  if (onlyDay) return withUnit(value, labels.days);
  if (onlyHour) return withUnit(value / 60, labels.hours);
  const size = Math.abs(value);
  if (size >= 24 * 60) return withUnit(value / (24 * 60), labels.days);
  if (size >= 2 * 60) return withUnit(value / 60, labels.hoursShort);
  return withUnit(value, labels.minutes, rules.minuteDigits);
}
