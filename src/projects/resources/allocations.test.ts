/*
 * Runs Allocations against a simulated server that lists vehicles newest first, and checks that
 * two picks made without waiting for each other keep their own rows. assignTwo holds the server's
 * list, picks vans 10 and 11, and returns the rows as shown at once and after both requests have
 * settled.
 */
import { expect, test, vi } from 'vitest';
import { RequestFailure } from '../../core/server/requests';
import { Allocations } from './allocations.svelte';
import type { ResourceAllocation } from './records';

const { getDataWait, saveData } = vi.hoisted(() => ({ getDataWait: vi.fn(), saveData: vi.fn() }));
vi.mock('../../core/server/requests', async (load) => ({ ...(await load<object>()), getDataWait, saveData }));

/** Picks two vans at once. This becomes of the first, and the second is accepted. */
async function assignTwo(first: 'accepted' | 'refused' | 'accepted, but the answer is lost') {
  let listed: ResourceAllocation[] = [{ IdResourceAllocation: 1, Caption: 'Old van' }];
  // Type 2 is a vehicle, so assignNewAllocation opens a ResourcePicker; the picker's own list
  // request gets the empty array.
  getDataWait.mockImplementation(async (path: string) =>
    path.startsWith('Resources/') ? { IdResourceType: 2, AllocationList: [...listed] } : [],
  );
  saveData.mockImplementation(async (_path: string, { IdVehicle: id }: { IdVehicle: number }) => {
    const isFirst = id === 10;
    if (isFirst && first === 'refused')
      throw new RequestFailure(200, 'OK', { Success: false, Message: 'Taken' });
    // This server puts the newest first.
    listed = [{ IdResourceAllocation: id, Caption: `Van ${id}` }, ...listed];
    // With mayBeSaved set, the row stays awaited after the failure, so a later list can still put
    // Van 10 into it.
    if (isFirst && first !== 'accepted')
      throw Object.assign(new RequestFailure(0, 'error'), { mayBeSaved: true });
  });
  const allocations = new Allocations(3, new AbortController().signal);
  allocations.changes.watch();
  await allocations.details.load();
  for (const Id of [10, 11]) {
    allocations.assignNewAllocation();
    allocations.resourcePicker?.pick({ Id, Caption: `Picked ${Id}` });
  }
  // Failures are looked up by the row's present id, so one recorded under the temporary id -2 no
  // longer shows once the row has become Van 10.
  const shown = () =>
    allocations.rows.map(({ IdResourceAllocation: id, Caption, absence }) =>
      [Caption, absence, allocations.failures.get(id)?.lines[0]].filter(Boolean).join(', '),
    );
  const atOnce = shown();
  await vi.waitFor(() => expect(allocations.underway.size).toBe(0));
  return { atOnce, later: shown() };
}

test.each([
  ['accepted', 'Van 10'],
  ['refused', 'Picked 10, notAssigned, Taken'],
  ['accepted, but the answer is lost', 'Van 10'],
] as const)(
  'of two who are picked in quick succession each keeps the row; the first is %s',
  async (what, row) => {
    const { atOnce, later } = await assignTwo(what);
    expect(atOnce).toEqual(['Old van', 'Picked 10, notAssigned', 'Picked 11, notAssigned']);
    expect(later).toEqual(['Old van', row, 'Van 11']);
  },
);
