/*
 * Checks the arithmetic and the request bodies behind booking, changing and deleting a line of a
 * job. The cases share one job, one booked line of 4 pieces and one set of inputs, and each
 * overrides only the fields it is about.
 */
import { expect, test } from 'vitest';
import { App } from '../../core/app.svelte';
import { bookingOf, deletionOf, discountOf, markOf, priceOf, updateOf } from './booking';
import type { LineItemDetails } from './records';

const job = { IdJob: 7, AllowPriceView: true };
const groups = [{ Id: 3, Caption: 'Hall' }];
const ids = { IdJob: 7, IdStockType: 2 };
const line: LineItemDetails = {
  ...{ ...ids, IdStockType2Job: 40, IdStockType2JobType: 12, IdStockType2JobGroup: 5, Quantity: 4 },
  ...{ TimeFactor: 1, Price: 50, AllowTimeFactorEdit: true, AllowPriceEdit: true },
};
const input = { IdStockType2JobGroup: 3, Quantity: 6, TimeFactor: 2.5, Price: 1234.5 };

// A new line sends its 6 pieces as text, a booked one the number 6 - 4 = 2. The booked line also
// keeps its group 5, although the input says 3.
test.each([
  ['a new line', { isNew: true }, {}, { IdStockType2JobGroup: '3', Quantity: '6' }],
  ['a booked line', {}, {}, { IdStockType2JobGroup: 5, Quantity: 2 }],
  ['a line as it was', {}, { Quantity: 4 }, { IdStockType2JobGroup: 5, Quantity: 0 }],
  [
    'a job without groups',
    { isNew: true, groups: [] },
    { IdStockType2JobGroup: null },
    { IdStockType2JobGroup: null, Quantity: '6' },
  ],
  [
    'a group without an id',
    { isNew: true },
    { IdStockType2JobGroup: null },
    { IdStockType2JobGroup: '', Quantity: '6' },
  ],
])('%s is booked as the server reads it', (_name, opened, typed, expected) => {
  // Days and price are formatted in the current culture, so it must be set before bookingOf runs;
  // "de" gives the decimal comma.
  App.GlobalWebSettings = { LNG: 0, GlobalizeCulture: 'de' };
  const booking = bookingOf({ job, line, groups, isNew: false, ...opened }, { ...input, ...typed });
  expect(booking).toEqual({
    ...expected,
    TimeFactor: '2,50',
    Price: '1.234,50',
    ...ids,
    IdStockType2JobType: 1,
  });
});

test('a delete takes the whole quantity from that very line', () => {
  // The type 12 comes from the line itself, whereas bookingOf always sends the type of an item, 1.
  expect(deletionOf(line)).toEqual({
    ...{ ...ids, IdStockType2JobType: 12, IdStockType2JobGroup: 5, IdStockType2Job: 40, Quantity: -4 },
  });
});

// A line whose TimeFactor is null leaves the days out, even though AllowTimeFactorEdit is true.
test.each([
  ['both rights', true, {}, { TimeFactor: 2.5, Price: 1234.5 }],
  ['no days', true, { TimeFactor: null }, { Price: 1234.5 }],
  ['no right to the price', true, { AllowPriceEdit: false }, { TimeFactor: 2.5 }],
  ['no prices in the job', false, {}, { TimeFactor: 2.5 }],
  ['neither right', false, { AllowTimeFactorEdit: false }, undefined],
])('days and price are sent with %s', (_name, AllowPriceView, own, expected) => {
  const update = updateOf({ ...job, AllowPriceView }, { ...line, ...own }, input);
  expect(update).toEqual(expected && { IdStockType2Job: 40, ...expected });
});

test('price and discount follow each other over the base price', () => {
  // 40 of 50 leaves 20 % off, and 55 lies 10 % above. Without a base price there is nothing to
  // divide by, so the discount is 0.
  expect([discountOf(40, 50), discountOf(55, 50), discountOf(10, 30), discountOf(5, null)]).toEqual([
    20, -10, 66.6667, 0,
  ]);
  expect([priceOf(10, 50), priceOf(-10, 50), priceOf(10, 0.7)]).toEqual([45, 55, 0.63]);
  // 0.1 + 0.2 is slightly more than 0.3, and rounding has to remove that. toBe also tells 0 from
  // -0.
  expect(discountOf(0.1 + 0.2, 0.3)).toBe(0);
});

test.each([
  [2, 0, [5, 3, 4], undefined],
  [3, 0, [5, 3, 4], 'warning'],
  [4, 0, [5, 3, 4], 'error'],
  [7, 40, [5, 3, 4], 'warning'],
  [4, 40, [-1], 'error'],
  [9, 0, [], undefined],
])('%i on line %i, with %j free, is marked: %s', (quantity, IdStockType2Job, free, expected) => {
  const days = free.map((Inventory) => ({ CalcDay: null, Inventory }));
  expect(markOf(quantity, { ...line, IdStockType2Job }, days)).toBe(expected);
});
