import { expect, test } from 'vitest';
import { importAt } from '../testing/setup';
import { compareVersions } from './versions';

test('versions compare part by part', () => {
  expect(compareVersions('6.10', '6.9')).toBeGreaterThan(0);
  expect(compareVersions('6.3', '6.7')).toBeLessThan(0);
  expect(compareVersions('6', '6.0')).toBe(0);
});

test('a rule holds from its version on until a later one changes it', async () => {
  const rulesAt = async (version: string) => {
    const { byVersion } = await importAt(version, () => import('./versions'));
    return byVersion({ '6.0': { body: false, lead: false }, '6.5': { lead: true }, '6.4': { body: true } });
  };
  expect(await rulesAt('6.3')).toEqual({ body: false, lead: false });
  expect(await rulesAt('6.4')).toEqual({ body: true, lead: false });
  expect(await rulesAt('6.7')).toEqual({ body: true, lead: true });
});
