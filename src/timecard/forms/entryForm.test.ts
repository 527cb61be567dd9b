/*
 * Opens the real dialog on mocked requests, changes the form as a user would and checks the body
 * that would be sent. `open` turns a source into a loaded form. The mocked choices depend on the
 * work type, so the cases can show what happens to a table and its object when the type changes.
 * The shown day is 6 March 2026 throughout, while several entries begin on the 5th.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { atTime } from '../../common/time/dates';
import { importAt } from '../../testing/setup';
import { getDataWait, RequestFailure, saveData } from '../../core/server/requests';
import { EntryDialog } from './entryForm.svelte';
import { presetOf, type EntrySource, type Template } from './entrySource';

// Only the two functions that send are replaced. The rest stays real, among it `RequestFailure`,
// which the last test needs.
vi.mock('../../core/server/requests', async (original) => ({
  ...(await original<object>()),
  getDataWait: vi.fn(),
  saveData: vi.fn(),
}));

const choices = (...ids: number[]) => ids.map((Id) => ({ Id, Caption: String(Id) }));
/**
 * Type 9 has tables but is not among the offered types 1 and 2, so only an entry that was stored
 * with it can carry it.
 */
const tablesByWorkType: Record<number, number[]> = { 1: [4, 3], 2: [4, 2], 9: [3] };
const template = (IdTimeCardWorkType: number, IdTable: number): Template => ({
  ...{ IdTimeCardWorkType, IdTable, IdObject: 70 },
  Caption: `${IdTimeCardWorkType} on ${IdTable}`,
  Comment: 'Of the template',
});
/**
 * Used by place: 0 fits its work type, 1 has no work type, and 2 names table 3, which type 2 does
 * not offer.
 */
const templates = [template(2, 2), template(0, 3), template(2, 3)] as const;

beforeEach(() => {
  // Calls are counted by each test, so those of the test before must go. The answers are set again
  // too, because the last test makes the requests fail.
  vi.mocked(saveData).mockClear();
  vi.mocked(getDataWait).mockImplementation(async (path, query) => {
    // Answers in a later task, so a save that follows a change at once meets a request still under
    // way.
    await new Promise((resolve) => setTimeout(resolve));
    if (path.endsWith('Templates')) return templates;
    // A query without a work type is answered as for type 1.
    const tables = tablesByWorkType[Number(query?.['worktype'] ?? 1)] ?? [];
    return { WorkTypes: choices(1, 2), Tables: choices(...tables) };
  });
});

async function open(source: EntrySource) {
  const options = { day: new Date(2026, 2, 6, 9), isStartFromTemplate: source.kind === 'liveTemplate' };
  const dialog = new EntryDialog({ ...options, preset: presetOf(source), onchanged: async () => {} });
  await dialog.loaded;
  if (!dialog.content) throw new Error('The form has not opened.');
  return dialog.content;
}

type Form = Awaited<ReturnType<typeof open>>;

const booked = (IdTimeCardWorkType: number, IdTable: number, IdObject?: number) => ({
  IdTimeCardWorkType,
  IdTable,
  IdObject,
});
/**
 * Crosses midnight and begins before the shown day, so a form that took the shown day would move
 * it by one.
 */
const night = { IdTimeCardWorkTrace: 5, TraceStart: '2026-03-05T22:00:00', TraceEnd: '2026-03-06T02:00:00' };
const trace = (booking: object): EntrySource => ({ kind: 'trace', entry: { ...night, ...booking } });

const allocation = (DateStart: string, DateEnd: string): EntrySource => ({
  kind: 'allocation',
  entry: { IdResourceAllocation: 7, DateStart, DateEnd },
});

/** Without waiting for its tables, as somebody who saves at once. */
const chooseWorkType = (id: number) => (form: Form) => {
  form.input.IdTimeCardWorkType = id;
  // Not awaited on purpose: the save itself has to wait for the new tables.
  void form.formData.load();
};

// The bodies name only what a case is about. `booked` without an object still lists `IdObject` as
// undefined, so a leftover id fails the case. In the case without a work type, table 4 is the
// first that type 1 offers; the template's table 3 and object 70 are both passed over.
test.each<[what: string, EntrySource, change: ((form: Form) => unknown) | null, body: object]>([
  [
    'a stored night keeps its day, and what is no longer offered',
    trace(booked(9, 4, 8)),
    null,
    {
      ...booked(9, 4, 8),
      IdTimeCardWorkTrace: 5,
      TraceStart: new Date(2026, 2, 5, 22),
      TraceEnd: new Date(2026, 2, 6, 2),
    },
  ],
  ['another work type keeps a table that it has', trace(booked(1, 4, 8)), chooseWorkType(2), booked(2, 4, 8)],
  ['another table drops the object', trace(booked(1, 3, 8)), (form) => form.setTableType(4), booked(1, 4)],
  [
    'a template brings all',
    { kind: 'trace' },
    (form) => form.chooseTemplate(0),
    { ...booked(2, 2, 70), Comment: 'Of the template' },
  ],
  [
    'one without a work type brings no foreign object',
    { kind: 'qualification' },
    (form) => form.chooseTemplate(1),
    booked(1, 4),
  ],
  [
    'nor does one whose table is not offered',
    { kind: 'qualificationTemplate', entry: templates[2] },
    null,
    booked(2, 4),
  ],
  [
    'an activity is the object of a new recording',
    { kind: 'activity', entry: { IdActivity: 12, StartDate: night.TraceStart, EndDate: night.TraceEnd } },
    null,
    { ...booked(1, 34, 12), IdTimeCardWorkTrace: undefined },
  ],
  [
    'a recording of last night’s shift begins last night',
    allocation(night.TraceStart, night.TraceEnd),
    null,
    { TraceStart: new Date(2026, 2, 5, 22), TraceEnd: new Date(2026, 2, 6, 2) },
  ],
  [
    'one of a job that lasts for days is of the shown day',
    allocation('2026-03-05T08:00:00', '2026-03-06T18:00:00'),
    null,
    { TraceStart: new Date(2026, 2, 6, 8), TraceEnd: new Date(2026, 2, 6, 18) },
  ],
  [
    'an end that is typed where there was none lies on the day of the start',
    { kind: 'activity', entry: { IdActivity: 12, StartDate: '2026-03-06T08:00:00', EndDate: null } },
    (form) => (form.times.end = atTime(new Date(), 10, 0)), // as the input does
    { TraceStart: new Date(2026, 2, 6, 8), TraceEnd: new Date(2026, 2, 6, 10) },
  ],
])('%s', async (_what, source, change, body) => {
  const form = await open(source);
  await change?.(form);
  await form.saveTimetrackingItem();
  // The outer list must match in length as well, so this also proves that exactly one request was
  // sent.
  expect(vi.mocked(saveData).mock.calls).toMatchObject([[expect.stringMatching(/^TimeCard\/Save/), body]]);
});

test('what the work type does not allow goes before the eyes of the user, and nothing is saved until then', async () => {
  const form = await open(trace(booked(1, 3, 8)));
  chooseWorkType(2)(form);
  // Type 2 offers tables 4 and 2, so table 3 gives way to the empty table 0 and object 8 is lost.
  // The first save stops there with the message; the second has no object left and sends table 0.
  await form.saveTimetrackingItem();
  expect([form.isOpen, form.object, form.errors.message?.kind]).toEqual([true, null, 'error']);
  expect(saveData).not.toHaveBeenCalled();
  await form.saveTimetrackingItem();
  expect(saveData).toHaveBeenCalledExactlyOnceWith(
    'TimeCard/SaveWorkTrace',
    expect.objectContaining(booked(2, 0)),
  );
});

test.each([
  ['6.4', 12],
  ['6.5', 0],
])('at %s the new day of a qualification is sent as of %i o’clock', async (version, hour) => {
  // Both modules come from the same import, so that the mocks set below are the ones that this
  // form calls.
  const modules = await importAt(version, async () => ({
    ...(await import('./entryForm.svelte')),
    ...(await import('../../core/server/requests')),
  }));
  // An empty list serves every request: as templates it holds none, and as form data it has
  // neither work types nor tables.
  vi.mocked(modules.getDataWait).mockResolvedValue([]);
  const options = { day: new Date(2026, 2, 6, 9), isStartFromTemplate: false, onchanged: async () => {} };
  const dialog = new modules.EntryDialog({ ...options, preset: presetOf({ kind: 'qualification' }) });
  await dialog.loaded;
  // Has to differ from the shown day, which would be sent with its own 9:00.
  if (dialog.content) dialog.content.input.WorkingDate = new Date(2026, 2, 9, 9);
  await dialog.content?.saveTimetrackingItem();
  expect(vi.mocked(modules.saveData).mock.lastCall?.[1]).toMatchObject({
    WorkingDay: new Date(2026, 2, 9, hour),
  });
});

test('a live template starts a recording without times', async () => {
  const form = await open({ kind: 'liveTemplate', entry: templates[0] });
  await form.saveTimetrackingItem();
  // The whole body is compared, so a date or time in it would fail the test, and so would the
  // template's comment.
  expect(saveData).toHaveBeenCalledExactlyOnceWith('TimeCard/StartWorkTrace', {
    ...booked(2, 2, 70),
    Comment: '',
  });
});

test('an object is searched for only where there is a table, and a failed search does not say that there is none', async () => {
  const form = await open({ kind: 'trace' });
  const isLocked = (IdTable: number) => {
    form.setTableType(IdTable);
    return form.isObjectLocked;
  };
  // 0 is no table, 20 and 34 are locked by the rules. The list ends on 3, so the search below runs
  // under a table that is open to it.
  expect([0, 4, 20, 34, 3].map(isLocked)).toEqual([true, false, true, true, false]);

  vi.mocked(getDataWait).mockRejectedValue(new RequestFailure(500, 'Internal Server Error'));
  // Undefined stands for a failed search; an empty list would claim that nothing was found.
  expect(await form.searchObject('tour', new AbortController().signal)).toBeUndefined();
  expect(form.errors.message?.kind).toBe('error');
});
