/*
 * Checks which entries a chronology shows and what stands above them, and how a calendar groups,
 * words and opens its entries. The arithmetic is tested with plain lists, newest first, and needs
 * no component. Only the last test mounts one, for the clicks and the icon.
 */
import { flushSync, mount, unmount } from 'svelte';
import { expect, test, vi } from 'vitest';
import { firstWindow, marksAbove, pagedWindow } from './chronology';
import TimelineCalendar from './TimelineCalendar.svelte';
import { timeTextOf, toDays } from './timelineDays';

/**
 * `Date` takes months from 0, so 2 is March, and day 0 is the last of February.
 */
const march = (...days: number[]) => days.map((day) => ({ date: new Date(2026, 2, day, 9) }));
const from = (startIndex: number, endIndex: number) => ({ startIndex, endIndex });

// With 13 entries and the past at 8, the window would start at 8 - 4 = 4, but ten entries fit only
// from 3 on. With 20 and no past at all, 20 - 4 = 16 is cut to 10 in the same way.
test.each([
  [3, 1, from(0, 2)],
  [13, 8, from(3, 12)],
  [20, 6, from(2, 11)],
  [20, 0, from(0, 9)],
  [20, 20, from(10, 19)],
])('of %d entries whose past begins at %d the chronology shows %o', (length, firstPast, window) => {
  // This morning is not the past yet.
  const entries = march(...Array.from({ length }, (_, index) => (index < firstPast ? 15 : 14)));
  expect(firstWindow(entries, new Date(2026, 2, 15, 18))).toEqual(window);
});

// From 9 to 18 only one entry is left before the last index, 19, so a step of 2 moves by 1.
// Widening shifts just the end that the step points to.
test.each([
  [from(6, 15), 2, false, from(8, 17)],
  [from(9, 18), 2, false, from(10, 19)],
  [from(1, 10), -2, false, from(0, 9)],
  [from(6, 15), 2, true, from(6, 17)],
  [from(1, 10), -2, true, from(0, 10)],
])('%o of 20, paged by %d (widening: %s), is %o', (window, step, widens, paged) => {
  expect(pagedWindow(window, 20, step, widens)).toEqual(paged);
});

test('days get captions, and what is left out a mark, also where the clocks or the month change', () => {
  // From the 30th to the 29th is one day, though in Central Europe the clocks change on 29 March
  // 2026. So is the step from 1 March to day 0, while 29 to 5 and 5 to 1 leave days out.
  const entries = march(30, 30, 30, 29, 5, 1, 0);
  const marks = [1, 2, 3, 4, 5, 6].map((index) => marksAbove(entries, index, from(1, 6)).join());
  expect(marks).toEqual(['day,skip', '', 'day', 'skip,day', 'skip,day', 'day']);
});

test('only neighbours share the box of their day', () => {
  const days = toDays(['02', '02', '03', '02'].map((day) => ({ dat: `2026-03-${day}T09:00:00` })));
  expect(days.map(({ entries }) => entries.length)).toEqual([2, 1, 1]);
});

test.each([
  ['', '9:00 AM'],
  ['2026-03-02T17:30:00', '9:00 AM - 5:30 PM'],
  ['2026-03-03T17:30:00', '9:00 AM - Mar 3, 2026 5:30 PM'],
])('an entry that ends "%s" reads %s', (dat2, text) => {
  expect(timeTextOf({ dat: '2026-03-02T09:00:00', dat2 })).toBe(text);
});

test('an entry reports its object if it has one, and its icon stays inside the folder', async () => {
  const onopen = vi.fn();
  const entries = [
    { dat: '2026-03-02T09:00:00', cap: 'Without a kind', Id: 4 },
    { dat: null, cap: null, IdT: 34, Id: 5, icon: '../../a.png' },
  ];
  const component = mount(TimelineCalendar, { target: document.body, props: { entries, onopen } });
  flushSync();
  for (const button of document.querySelectorAll('button')) button.click();
  expect(onopen.mock.calls).toEqual([[34, 5]]);

  const picture = document.querySelector('img');
  // The slashes must arrive encoded, or the browser would resolve the `..` and leave the folder.
  expect(picture?.src).toMatch(/\/img\/timeline\/\.\.%2F\.\.%2Fa\.png$/);
  // Sent by hand, so that the test need not wait for a real picture to fail.
  picture?.dispatchEvent(new Event('error'));
  flushSync();
  expect(document.querySelector('button')?.textContent.trim()).toBe('A');
  await unmount(component);
});
