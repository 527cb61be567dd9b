import { expect, test } from 'vitest';
import { importAt } from '../../testing/setup';

const [english, german, french] = [
  { LNG: 1, GlobalizeCulture: 'en' },
  { LNG: 0, GlobalizeCulture: 'de' },
  { LNG: 2, GlobalizeCulture: 'fr' },
];

test.each([
  ['6.7', english, 0, {}, '0 Min.'],
  ['6.7', english, 119.6, {}, '120 Min.'],
  ['6.7', english, 120, {}, '2.00 Hrs.'],
  ['6.7', german, 120, {}, '2,00 Std.'],
  ['6.7', english, 1439, {}, '23.98 Hrs.'],
  ['6.7', english, 1440, {}, '1.00 Days'],
  ['6.7', english, -2880, {}, '-2.00 Days'],
  ['6.7', french, 150, {}, '2,50 Std.'],
  ['6.7', french, 150, { onlyHour: true }, '2,50 Heures'],
  ['6.7', english, 1.5, { onlyDay: true, onlyHour: true }, '1.50 Days'],
  ['6.7', english, null, {}, ''],
  ['6.5', english, 90, {}, '90.0 Min.'],
  ['6.5', german, -150, {}, '-2,5 Std.'],
  ['6.5', english, 30, { onlyHour: true }, '0.5 Hours'],
])('%s %o: %s minutes %o read "%s"', async (version, settings, minutes, options, text) => {
  await importAt(version, async () => {
    const { App } = await import('../../core/app.svelte');
    App.GlobalWebSettings = settings;
    const { getNumberDurationString } = await import('./durations');
    expect(getNumberDurationString(minutes, options)).toBe(text);
  });
});
