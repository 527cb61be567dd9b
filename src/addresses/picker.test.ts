/*
 * Checks which requests the address picker sends and what it hands to `onpick`. A mock takes the
 * place of `getDataWait` and records its calls. `openPicker` creates a picker at a given version,
 * which sends the first list request at once; the tests then search, pick or close, and compare
 * calls and results.
 */
import { expect, test, vi } from 'vitest';
import { importAt } from '../testing/setup';
import type { AddressListEntry } from './records';

/** Stands in for the server: what was asked, and how each request is answered. */
const getDataWait = vi.hoisted(() => vi.fn<(path: string, query?: object) => Promise<unknown>>());
// Vitest lifts this call above the imports, which is why the mock is made with `vi.hoisted`. The
// other exports stay real, as the picker needs `RequestFailure` for its `instanceof`.
vi.mock('../core/server/requests', async (load) => ({ ...(await load<object>()), getDataWait }));

async function openPicker(version: string, options: { showleads?: boolean; showcontacts?: boolean } = {}) {
  // The picker evaluates its version rules while its module loads, so the import has to happen for
  // the version under test.
  const { AddressPicker } = await importAt(version, () => import('./picker.svelte'));
  // Must come before the constructor, which already sends a request. After the reset that request
  // is the first call on record.
  getDataWait.mockReset().mockResolvedValue([]);
  const onpick = vi.fn();
  return { onpick, picker: new AddressPicker({ ...options, onpick }) };
}

/**
 * `JSON.stringify` drops members that are undefined, so the expected texts show just the
 * parameters that carry a value.
 */
const queries = () => getDataWait.mock.calls.map(([path, query]) => `${path} ${JSON.stringify(query)}`);

// Leads are offered from 6.5 on, so 6.4 leaves `showleads` out though the screen asks for it.
// `showcontacts: true` is missing from the first request and appears as "1" in the search, while
// false is sent as "0" in both.
test.each([
  ['6.7', {}, '{"style":2}', '{"searchtext":"berg","style":2}'],
  [
    '6.7',
    { showleads: true },
    '{"style":2,"showleads":"1"}',
    '{"searchtext":"berg","style":2,"showleads":"1"}',
  ],
  ['6.4', { showleads: true }, '{"style":2}', '{"searchtext":"berg","style":2}'],
  [
    '6.7',
    { showleads: false, showcontacts: true },
    '{"style":2,"showleads":"0"}',
    '{"searchtext":"berg","style":2,"showleads":"0","showcontacts":"1"}',
  ],
  [
    '6.7',
    { showcontacts: false },
    '{"style":2,"showcontacts":"0"}',
    '{"searchtext":"berg","style":2,"showcontacts":"0"}',
  ],
])('at %s a screen that says %o gets its lists', async (version, options, first, search) => {
  const { picker } = await openPicker(version, options);
  picker.adressBuchSearchValue = 'berg';
  await picker.list.load();
  // The first list is asked for with a slash at the end of its path, a search without one.
  expect(queries()).toEqual([`addresses/list/ ${first}`, `addresses/list ${search}`]);
});

// `IdT` is 1 for an address, 12 for a contact and 103 for a lead. A contact is fetched through its
// address: 5 goes into the path and 9 into `Idcontact`. The first of the returned contacts is
// taken, and an answer without contacts gives null.
test.each<[entry: AddressListEntry, request: unknown[], answer: object, party: object]>([
  [{ IdT: 1, Id: 5 }, ['Addresses/Details/5', {}], { IdAddress: 5 }, { Address: { IdAddress: 5 } }],
  [
    { IdT: 12, Id: 9, IdAddress: 5 },
    ['Addresses/Details/5', { Idcontact: 9 }],
    { Contacts: [{ IdContact: 9 }, { IdContact: 8 }] },
    { Contact: { IdContact: 9 } },
  ],
  [{ IdT: 12, Id: 9, IdAddress: 5 }, ['Addresses/Details/5', { Idcontact: 9 }], {}, { Contact: null }],
  [{ IdT: 103, Id: 7 }, ['Leads/Details/7', {}], { IdLead: 7 }, { Address: null, Lead: { IdLead: 7 } }],
])('a choice of %o hands over its records', async (entry, request, answer, party) => {
  const { picker, onpick } = await openPicker('6.7', { showleads: true });
  getDataWait.mockResolvedValue(answer);
  // The second call finds `picked` already set and returns, so one request and one `onpick` are
  // expected in spite of two calls.
  await Promise.all([picker.pick(entry), picker.pick(entry)]);
  // Skips the list request of the constructor.
  expect(getDataWait.mock.calls.slice(1)).toEqual([[...request, picker.signal]]);
  expect(onpick).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(party));
  expect(picker.isOpen).toBe(false);
});

test('a choice whose records come after the pane was closed changes nothing', async () => {
  const { picker, onpick } = await openPicker('6.7');
  getDataWait.mockResolvedValue({ IdAddress: 5 });
  const picked = picker.pick({ IdT: 1, Id: 5 });
  // The mock answers in spite of the closing, so what holds `onpick` back here is the picker's
  // look at `isOpen` after the wait.
  picker.close();
  await picked;
  expect(onpick).not.toHaveBeenCalled();
});

// Without `showleads` the picker asks for no record of the lead and has no party to hand over, yet
// it still closes.
test('a lead changes nothing on a screen that has no use for leads', async () => {
  const { picker, onpick } = await openPicker('6.7');
  await picker.pick({ IdT: 103, Id: 7 });
  expect(picker.isOpen).toBe(false);
  expect(onpick).not.toHaveBeenCalled();
});
