/*
 * Checks how the two buttons step a count within 1 to 99, and which count stands once a scan hands
 * its own back.
 */
import { expect, test } from 'vitest';
import { barcodeIntAdder, Counter } from './counter.svelte';

test.each([
  [8, 1, 9],
  [9, 1, 1],
  [19, 1, 10],
  [99, 1, 90],
  [5, 10, 10],
  [15, 10, 20],
  [95, 10, 1],
] as const)('%i and the button %i give %i', (count, step, next) => {
  expect(barcodeIntAdder(count, step)).toBe(next);
});

test.each([
  ['nothing', () => undefined, 10],
  ['another scan', (counter: Counter) => counter.take(), 1],
  ['a new count', (counter: Counter) => counter.add(1), 2],
])('a count that is given back after %s leaves the right one', (_name, follow, value) => {
  const counter = new Counter();
  // The tens button drops the ones, so the initial 1 becomes 10 and not 11.
  counter.add(10);
  const count = counter.take();
  expect([count.Quantity, counter.value]).toEqual([10, 1]);
  follow(counter);
  counter.giveBack(count);
  expect(counter.value).toBe(value);
});
