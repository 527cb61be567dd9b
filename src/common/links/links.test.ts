/*
 * Checks which screen address a table id and an object id lead to, and how that changes with the
 * version.
 */
import { expect, test } from 'vitest';
import { importAt } from '../../testing/setup';
import { buildRedirectLinkByTableId } from './links';

test.each([
  [1, 7, undefined, '#/address/7'],
  [2, 7, undefined, '#/items/7'],
  [3, 0, undefined, '#/project/0'],
  [4, 230, { IdProject: 17 }, '#/project/17/job/230'],
  [4, 230, undefined, null],
  [10, 88, { IdStockType: 5 }, '#/items/5/device/88'],
  [10, 88, { IdProject: 5 }, null],
  [34, 7, undefined, '#/activity/7'],
  [102, 7, undefined, '#/dashboard/workflowtrigger/7'],
  [12, 7, undefined, null],
  [3, null, undefined, null],
  [null, 7, undefined, null],
])('table %s, id %s, %o leads to %s', (table, id, extras, link) => {
  expect(buildRedirectLinkByTableId(table, id, extras)).toBe(link);
});

test('older versions have fewer screens to lead to', async () => {
  // The table of links is chosen once, while the module loads, so another version needs a new
  // import.
  const linksAt = async (version: string) => {
    const module = await importAt(version, () => import('./links'));
    return [1, 34, 102].map((table) => module.buildRedirectLinkByTableId(table, 7));
  };
  // At 6.1 only the entries of 6.0 apply. 6.2 replaces the address link, 6.6 adds table 102, and
  // 34 follows with 6.7.
  expect(await linksAt('6.1')).toEqual(['#/adress/7', null, null]);
  expect(await linksAt('6.6')).toEqual(['#/address/7', null, '#/dashboard/workflowtrigger/7']);
});
