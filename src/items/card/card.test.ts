/*
 * Checks three helpers of the item card with partial items. Two of them read
 * `App.GlobalWebSettings`, so their tests sign in first.
 */
import { expect, test } from 'vitest';
import { App } from '../../core/app.svelte';
import type { GlobalWebSettings } from '../../core/records';
import type { ItemDetails } from '../records';
import { conditionOf, mayViewAvailability, technicalRowsOf } from './card';

const item = (fields: { [Field in keyof ItemDetails]?: unknown }) => fields as ItemDetails;

/**
 * Replaces the settings as a whole, so that no right granted in an earlier test carries over.
 */
function signIn(settings: Partial<GlobalWebSettings>): void {
  App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'de', WeightUnit: 'kg', LengthUnit: 'cm', ...settings };
}

test('measures get their units, a 0 too; what is missing stays empty', () => {
  signIn({ AllowItemNetValuesView: true });
  const rows = technicalRowsOf(
    item({ Weight: 12.5, Width: 60, Depth: 30, ApparentPower: null, RealPower: 0 }),
  );
  // The third value is the net size: its row shows, but none of its measures is known. In the
  // second only the height is missing, hence the dash.
  expect(rows.map(({ value }) => value)).toEqual(['12.5 kg', '60 x – x 30 cm', '', '', '0 W']);
});

test.each([
  [true, undefined, true],
  [true, false, false],
  [false, true, true],
  [false, undefined, false],
])('with the right %s and the flag %s, availability shows: %s', (right, flag, shows) => {
  signIn({ AllowAvailabiltyView: right });
  expect(mayViewAvailability(item({ AllowAvailabilityView: flag }))).toBe(shows);
});

test('a condition is one of four levels, or none', () => {
  // 1.5 lies between two levels and gives none, while 9 is capped at 4.
  const levels = [null, -1, 0, 1, 1.5, 3, 4, 9].map((Condition) => conditionOf(item({ Condition })) ?? '-');
  expect(levels.join(' ')).toBe('- - - 1 - 3 4 4');
});
