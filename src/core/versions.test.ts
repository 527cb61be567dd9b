/*
 * Loads the rules at three versions to check how `byVersion` merges its table, whose entries stand
 * out of order on purpose.
 */
import { expect, test } from 'vitest';
import { importAt } from '../testing/setup';

test('a rule holds from its version on until a later one changes it', async () => {
  const rulesAt = async (version: string) => {
    const { byVersion } = await importAt(version, () => import('./versions'));
    return byVersion({ '6.0': { body: false, lead: false }, '6.5': { lead: true }, '6.4': { body: true } });
  };
  expect(await rulesAt('6.3')).toEqual({ body: false, lead: false });
  expect(await rulesAt('6.4')).toEqual({ body: true, lead: false });
  // No entry names 6.7, so it keeps what 6.4 and 6.5 set.
  expect(await rulesAt('6.7')).toEqual({ body: true, lead: true });
});
