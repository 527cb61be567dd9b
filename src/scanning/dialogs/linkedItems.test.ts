/*
 * Checks how scans count in the table of linked items and what is booked from it. The shared table
 * is itself made by `countScan`, from the scan of a device, so the later cases build on that
 * function. No server or dialog is involved.
 */
import { expect, test } from 'vitest';
import type { ScanChildRow } from '../records';
import { countScan, rowsToBook } from './linkedItems';

/**
 * `IdStockItem` 0 marks a row that is counted by quantity; a device row has an id above 0.
 */
const item = (IdStockType: number, Quantity: number, Processed = 0): ScanChildRow => ({
  ...{ IdStockType2Job: IdStockType * 10, IdStockType, IdStockItem: 0, MainOrder: 0 },
  ...{ Quantity, Processed, Caption: null, CountItems: 0 },
});
const scanned = (IdStockType: number, IdStockItem = 0, Quantity = 1) => ({
  ...{ eTransactionStatus: 0, IdStockType, IdStockItem, Quantity },
});
/**
 * The two parents differ in their device id alone, which decides whether devices may be linked and
 * what a load books.
 */
const device = { IdStockItem: 5, IdStockType2Job: 1 };
const counted = { IdStockItem: 0, IdStockType2Job: 1 };

/** Of five of item 1, two pieces and the device 11 are scanned; of two of item 2, none. */
const table = countScan([item(2, 2), item(1, 5, 2)], device, scanned(1, 11, 10)) as ScanChildRow[];

// The device was scanned with quantity 10 but raised item 1 only from 2 to 3. The ten pieces of
// item 2 stop at the 2 that are needed. Item 2 came first in the input, so the expected order also
// proves the sorting.
test('a device counts as one and stands behind its item; pieces count up to what is needed', () => {
  const rows = countScan(table, device, scanned(2, 0, 10)) as ScanChildRow[];
  expect(rows.map((row) => [row.IdStockType, row.IdStockItem, row.Processed, row.CountItems])).toEqual([
    [1, 0, 3, 1],
    [1, 11, 1, 0],
    [2, 0, 2, 0],
  ]);
});

// The third case would fit two refusals, as the item is full and device 11 already listed. It
// fixes that 'complete' is tested before 'alreadyCounted'.
test.each([
  ['parentIsNoDevice', table, counted, scanned(9, 12)],
  ['notLinked', table, device, scanned(9)],
  ['complete', [item(1, 1, 1), { ...item(1, 0, 1), IdStockItem: 11 }], device, scanned(1, 11)],
  ['alreadyCounted', table, device, scanned(1, 11)],
])('a scan is refused as %s', (refusal, rows, parent, scan) => {
  expect(countScan(rows, parent, scan)).toBe(refusal);
});

// Item 1 needs 5, and the device covers one, so a load books 4 more; item 2 needs 2. An unload
// goes by the 3 processed, which leaves 2 after the device, and drops item 2 with its 0. A load
// with a counted parent books no rows.
test.each([
  ['load', device, '11: 1, 0: 4, 0: 2'],
  ['load', counted, ''],
  ['unload', counted, '11: 1, 0: 2'],
  ['quickUnload', device, '11: 1, 0: 4 quick, 0: 2 quick'],
] as const)('%s with the parent %o books %s', (completion, parent, expected) => {
  const booked = rowsToBook(table, parent, completion).map(
    ({ transaction: row }) => `${row.IdStockItem}: ${row.Quantity}${row.eActivityFlag === 1 ? ' quick' : ''}`,
  );
  expect(booked.join(', ')).toBe(expected);
});
