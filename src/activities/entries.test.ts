/*
 * Checks that the party's name ends up in `Address`, whether the server sent it as `Regarding` or
 * as `Address`.
 */
import { expect, test } from 'vitest';
import { toEntries } from './entries';

test.each([
  ['6.4', { Regarding: 'Sommer Events' }],
  ['6.5', { Address: 'Sommer Events' }],
])('an activity of a %s server has its party', async (_version, party) => {
  const answer = Promise.resolve([{ IdActivity: 1, ...party }]);
  expect(await toEntries(answer)).toEqual([{ IdActivity: 1, Address: 'Sommer Events' }]);
});
