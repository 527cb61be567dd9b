/*
 * Checks the way from an object's id to its screen, with the server's answers mocked and the
 * location's hash as the result. Both the paths asked for and the final hash are compared.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { getDataWait, RequestFailure } from '../../core/server/requests';
import { openObjectByTableId } from './links';

vi.mock(import('../../core/server/requests'), async (original) => ({
  ...(await original()),
  getDataWait: vi.fn(),
}));

const server = vi.mocked(getDataWait);

beforeEach(() => {
  // One answer serves both look-ups, as a job reads only `Project` and a device only `StockType`.
  server.mockReset().mockResolvedValue({ Project: { IdProject: 17 }, StockType: { IdStockType: 5 } });
  location.hash = '/dashboard';
});

// Table 3 needs no look-up, and 12 has no link, so the hash stays where `beforeEach` put it.
test.each([
  [4, '', ['Jobs/Details/8'], '#/project/17/job/8'],
  [4, '/items', ['Jobs/Details/8'], '#/project/17/job/8/items'],
  [10, '', ['Devices/Details/8'], '#/items/5/device/8'],
  [3, '', [], '#/project/8'],
  [12, '', [], '#/dashboard'],
])('table %s%s asks for %j and leads to %s', async (table, below, paths, hash) => {
  await openObjectByTableId(table, 8, below);
  expect([server.mock.calls.map(([path]) => path), location.hash]).toEqual([paths, hash]);
});

test('a look-up that fails, or that the user has not waited for, leads nowhere', async () => {
  server.mockRejectedValueOnce(new RequestFailure(404, 'Not Found'));
  await expect(openObjectByTableId(4, 8)).rejects.toThrow(RequestFailure);
  expect(location.hash).toBe('#/dashboard');

  const late = openObjectByTableId(4, 8);
  // The location changes while the answer is pending, so the late link is dropped.
  location.hash = '/calendar';
  await late;
  expect(location.hash).toBe('#/calendar');

  // The second call aborts the first, so only id 9 may lead anywhere.
  await Promise.all([openObjectByTableId(4, 8), openObjectByTableId(4, 9)]);
  expect(location.hash).toBe('#/project/17/job/9');
});
