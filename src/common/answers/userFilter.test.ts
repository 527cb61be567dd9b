/*
 * Checks how a list screen's saved filters are offered, chosen, remembered and reloaded. Each call
 * of `visit` builds a new list and a new `UserFilter`, so that only the local storage carries a
 * choice from one visit to the next. Settings, storage and the mocked request are shared by the
 * tests and therefore set anew before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { App } from '../../core/app.svelte';
import { getDataWait, RequestFailure } from '../../core/server/requests';
import { NewestAnswer } from './newestAnswer.svelte';
import { UserFilter } from './userFilter.svelte';

// Only `getDataWait` is replaced. The error classes stay the real ones, since `NewestAnswer` tells
// failures apart with `instanceof`.
vi.mock('../../core/server/requests', async (load) => ({ ...(await load<object>()), getDataWait: vi.fn() }));

const filters = [
  { IdUserFilter: 5, Caption: 'Mine', IsGroupFilter: false },
  { IdUserFilter: 6, Caption: 'Also mine', IsGroupFilter: false },
  { IdUserFilter: 7, Caption: 'Warehouse', IsGroupFilter: true },
];

beforeEach(() => {
  App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: null, IszvUser: true, UserFilterEnabled: true };
  App.GeneratedLocalStorage.removeItem('UserFilter_3');
  // The reset also drops the calls counted so far, on which the check for no request depends, and
  // a rejection set by another test.
  vi.mocked(getDataWait).mockReset().mockResolvedValue(filters);
});

async function visit() {
  const list = new NewestAnswer(() => Promise.resolve());
  // The spy still calls the real `load`. It is new for each visit, so it counts only the reloads
  // of that visit.
  const reload = vi.spyOn(list, 'load');
  const filter = new UserFilter(3, { list });
  await filter.load();
  // A caption that is not in the menu does nothing here, so a test has to check the effect of its
  // choice.
  const choose = (caption: string) => filter.items.find((item) => item.caption === caption)?.onselect();
  return { filter, list, reload, choose };
}

test('a choice is applied, kept for the next visit, and taken back', async () => {
  const { filter, reload, choose } = await visit();
  expect(getDataWait).toHaveBeenCalledWith('UserFilter/List', { table: 3 }, expect.any(AbortSignal));
  expect(filter.items.map((item) => item.caption)).toEqual(['Mine', 'Also mine', 'Warehouse']);
  // A group starts where `IsGroupFilter` differs from the entry before. The first has none before
  // it, and undefined differs from false.
  expect(filter.items.map((item) => 'startsGroup' in item && item.startsGroup)).toEqual([true, false, true]);

  choose('Warehouse');
  expect([filter.selectedUserFilter, filter.userFilterActive]).toEqual([7, true]);
  expect(reload).toHaveBeenCalledOnce();

  const next = await visit();
  expect(next.filter.selectedUserFilter).toBe(7);
  expect(next.filter.items[0]?.caption).toBe('Deactivate');
  next.choose('Deactivate');
  expect(next.filter.userFilterActive).toBe(false);
  // Taking the choice back stores 0 and keeps the key; the next visit reads that as no filter.
  expect(App.readLocal('UserFilter_3')).toBe('0');
});

test('a stored filter that the server no longer has is not applied', async () => {
  App.GeneratedLocalStorage.setItem('UserFilter_3', '99');
  const { filter } = await visit();
  // 99 is not among the offered ids, so 0 stays selected. The button remains, because there are
  // filters to choose from.
  expect([filter.selectedUserFilter, filter.allowUserFilter]).toEqual([0, true]);
});

test('users without saved filters get no button, and no request', async () => {
  // `UserFilterEnabled` is left out: only an explicit true lets `load` send its request.
  App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: null, IszvUser: true };
  const { filter } = await visit();
  expect(filter.allowUserFilter).toBe(false);
  expect(getDataWait).not.toHaveBeenCalled();
});

test('a menu that can not be loaded again says why, and changes neither list nor choice', async () => {
  App.GeneratedLocalStorage.setItem('UserFilter_3', '5');
  const { filter, list } = await visit();
  vi.mocked(getDataWait).mockRejectedValue(new RequestFailure(503, 'Busy'));
  await filter.refresh();
  expect(String(filter.menuError)).toContain('Busy');
  // The three filters of the earlier answer and "Deactivate", which is there because 5 is still
  // selected.
  expect(filter.items).toHaveLength(4);
  expect([filter.errorHandling, list.errorHandling, filter.selectedUserFilter]).toEqual(['', '', 5]);
});
