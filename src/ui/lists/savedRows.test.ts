/*
 * Sends forms through `FormState`, then hands `SavedRows` a list as it was before and as it has
 * come again. It checks which rows are marked and which index is given for scrolling. The last
 * save and the last one scrolled to outlive a test, so the fake clock must move on between saves:
 * far enough for an old save to expire, or by a millisecond to tell two apart.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { FormState } from '../fields/formState.svelte';
import { SavedRows } from './savedRows.svelte';
import { markTapped } from './tapped.svelte';

type Row = { Caption: string };

/**
 * Shared objects: the case of the opened branch needs the same `bolt` before and after, by which
 * `find` sees that the rows were not asked for again.
 */
const bolt = { Caption: 'Bolt' };
const clamp = { Caption: 'Clamp' };
/**
 * Makes new objects at each call, as a new answer does. Equal captions are then equal in content
 * only.
 */
const answer = (...captions: string[]) => captions.map((Caption) => ({ Caption }));

beforeAll(() => void vi.useFakeTimers());
afterAll(() => void vi.useRealTimers());

// The last case spreads `'abcd'` into four new rows, one more than the three that still pass for
// the result of a save.
test.each([
  { what: 'a new row', before: answer('Bolt'), rows: answer('Bolt', 'Clamp'), marked: ['Clamp'] },
  { what: 'a changed row', before: answer('Bolt', 'Nut'), rows: answer('Clamp', 'Nut'), marked: ['Clamp'] },
  { what: 'the first row', before: [], rows: answer('Clamp'), marked: ['Clamp'] },
  {
    what: 'nothing of a list that has just been drawn',
    before: undefined,
    rows: answer('Clamp'),
    marked: [],
  },
  { what: 'nothing of a branch that was opened', before: [bolt], rows: [bolt, clamp], marked: [] },
  { what: 'nothing of another search', before: answer('Bolt'), rows: answer(...'abcd'), marked: [] },
])('after a save $what is marked', async ({ before, rows, marked }) => {
  const saved = new SavedRows<{ Caption: string }>();
  saved.find(before, rows);
  expect(rows.filter((row) => saved.has(row))).toEqual([]);

  await new FormState().send(() => Promise.resolve());
  saved.find(before, rows);
  expect(rows.filter((row) => saved.has(row)).map(({ Caption }) => Caption)).toEqual(marked);
  vi.advanceTimersByTime(2000);
  expect(rows.some((row) => saved.has(row))).toBe(false);
  // With the 2 seconds above this makes 12, past the 10 for which a save counts, so the next case
  // starts without one.
  vi.advanceTimersByTime(10_000);
});

test('a deletion marks nothing, however soon it follows a save', async () => {
  const saved = new SavedRows<{ Caption: string }>();
  await new FormState().send(() => Promise.resolve());
  await new FormState().sendDelete(() => Promise.resolve());
  // This caption is in neither old row, so it would be marked if the save still counted.
  const rows = answer('Clamp, now first');
  saved.find(answer('Bolt', 'Clamp'), rows);
  expect(rows.some((row) => saved.has(row))).toBe(false);
});

test('a save that no row shows marks the row that was opened, and a later reload nothing', async () => {
  const saved = new SavedRows<Row>();
  // Three answers equal in content, so that no row counts as changed and only the opened one can
  // be marked.
  const [before, rows, later] = [1, 2, 3].map(() => answer('Bolt', 'Nut')) as [Row[], Row[], Row[]];
  const marked = (shown: Row[]) => shown.filter((row) => saved.has(row)).map(({ Caption }) => Caption);
  void markTapped(before[1]);
  const form = new FormState();
  await vi.advanceTimersByTimeAsync(100);
  await form.send(() => Promise.resolve());
  saved.find(before, rows);
  expect(marked(rows)).toEqual(['Nut']);
  // The same save has been seen by this list, so the opened row is not looked for again.
  saved.find(rows, later);
  expect(marked(later)).toEqual([]);

  // Such as a question that has come by itself.
  vi.advanceTimersByTime(2000);
  // The earlier marks must have faded by now, since the same `rows` are handed over again.
  await new FormState().send(() => Promise.resolve());
  saved.find(later, rows);
  expect(marked(rows)).toEqual([]);
  vi.advanceTimersByTime(10_000);
});

// In the second case `Nut` has moved from 1 to 0, so the changed row at 1 is worth scrolling to.
// In the third no row equals the old `Nut`, so the new one counts as changed in its place.
test.each([
  { what: 'a new row is scrolled to', rows: answer('Bolt', 'Nut', 'Clamp'), place: 2 },
  { what: 'one that has moved too', rows: answer('Nut', 'Bolt, long'), place: 1 },
  { what: 'one in its old place is not', rows: answer('Bolt', 'Nut, wide'), place: -1 },
])('after a save $what', async ({ rows, place }) => {
  // Two saves at the same time would pass for one, and `find` scrolls only once for each.
  vi.advanceTimersByTime(1);
  await new FormState().send(() => Promise.resolve());
  expect(new SavedRows<Row>().find(answer('Bolt', 'Nut'), rows)).toBe(place);
});

test('who has scrolled on since the save is not taken away', async () => {
  vi.advanceTimersByTime(1);
  await new FormState().send(() => Promise.resolve());
  // Set after the save: 400 pixels are more than the 150 that a list may shift by itself. The row
  // is still marked.
  vi.stubGlobal('scrollY', 400);
  const saved = new SavedRows<Row>();
  const rows = answer('Bolt', 'Nut', 'Clamp');
  expect(saved.find(answer('Bolt', 'Nut'), rows)).toBe(-1);
  expect(rows.filter((row) => saved.has(row))).toHaveLength(1);
  vi.unstubAllGlobals();
});

test('the row that was opened is followed to its new place, but not what has come in its stead', async () => {
  const opened = { id: 1, day: 1 };
  const other = { id: 2, day: 2 };
  void markTapped(opened);
  const form = new FormState();
  await vi.advanceTimersByTimeAsync(100);
  const placeOf = async (rows: (typeof other)[]) => {
    vi.advanceTimersByTime(1);
    await form.send(() => Promise.resolve(), { staysOpen: true });
    return new SavedRows<typeof other>().find([opened, other], rows, ({ id }) => id);
  };
  // The copy of `other` keeps `find` from taking it for a row that stayed. The key 1 leads to the
  // opened row despite its new day, while the key 3 below is another row.
  expect(await placeOf([{ ...other }, { id: 1, day: 3 }])).toBe(1);
  expect(await placeOf([{ ...other }, { id: 3, day: 3 }])).toBe(-1);
});

test('an entry that was opened is followed into another list, but nothing else that has come there', async () => {
  // Both have the `Id` 1, so only `IdT` tells them apart.
  const [done, question] = [
    { IdT: 5, Id: 1 },
    { IdT: 9, Id: 1 },
  ];
  // The caption makes the content differ from the list's row, so the match must come from `IdT`
  // and `Id`.
  void markTapped({ ...done, Caption: 'Call' });
  const form = new FormState();
  await vi.advanceTimersByTimeAsync(100);
  const placeOf = async (row: typeof done) => {
    vi.advanceTimersByTime(1);
    await form.send(() => Promise.resolve(), { staysOpen: true });
    return new SavedRows<typeof done>().find([], [row]);
  };
  expect(await placeOf(done)).toBe(0);
  expect(await placeOf(question)).toBe(-1);
});
