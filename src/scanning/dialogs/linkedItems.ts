/** The table of the items that are linked to a parent: how scans count in it, and what is booked from it. */
import { e_ActivityFlagInfo, e_TransactionStatus } from '../../core/enumerations';
import type { LoadTransaction, LoadTransactionResponse, ScanChildRow } from '../records';

type Refusal = 'parentIsNoDevice' | 'notLinked' | 'complete' | 'alreadyCounted';

/** What is booked of an item: all that it needs, or what was scanned. */
export type Completion = 'load' | 'unload' | 'quickUnload';

const isDevice = ({ IdStockItem }: Pick<LoadTransaction, 'IdStockItem'>): boolean => (IdStockItem ?? 0) > 0;
const needed = ({ Quantity }: ScanChildRow): number => Quantity ?? 0;

export const isComplete = (rows: readonly ScanChildRow[]): boolean =>
  rows.every((row) => isDevice(row) || row.Processed >= needed(row));

/** The table after the scan of what the server has identified, or why that does not count. */
export function countScan(
  rows: readonly ScanChildRow[],
  parent: LoadTransaction,
  scanned: LoadTransactionResponse,
): readonly ScanChildRow[] | Refusal {
  if (isDevice(scanned) && !isDevice(parent)) return 'parentIsNoDevice';
  const item = rows.find((row) => !isDevice(row) && row.IdStockType === scanned.IdStockType);
  if (!item) return 'notLinked';
  if (item.Processed >= needed(item)) return 'complete';
  const changed = (change: Partial<ScanChildRow>) =>
    rows.map((row) => (row === item ? { ...item, ...change } : row));
  if (!isDevice(scanned)) {
    return changed({ Processed: Math.min(item.Processed + (scanned.Quantity ?? 0), needed(item)) });
  }

  if (rows.some(({ IdStockItem }) => IdStockItem === scanned.IdStockItem)) return 'alreadyCounted';
  const device: ScanChildRow = {
    IdStockType2Job: item.IdStockType2Job,
    IdStockType: item.IdStockType,
    IdStockItem: scanned.IdStockItem ?? 0,
    Caption: scanned.StockItemCaption ?? null,
    MainOrder: 1,
    Quantity: null,
    Processed: 1,
    CountItems: 0,
  };
  return [...changed({ Processed: item.Processed + 1, CountItems: item.CountItems + 1 }), device].sort(
    (one, other) => one.IdStockType - other.IdStockType || one.MainOrder - other.MainOrder,
  );
}

/** The parent once more, marked as answered. */
export function transactionOfParent(parent: LoadTransaction): LoadTransaction {
  const { IdStockType, IdStockType2Job, IdStockItem, Quantity } = parent;
  return {
    eTransactionStatus: e_TransactionStatus.ChildsMustBeScanned,
    IdStockType,
    IdStockType2Job,
    ...(isDevice(parent) ? { IdStockItem, Quantity: 1 } : { Quantity }),
  };
}

/** What follows the parent: the devices, then the rest of each item. */
export function rowsToBook(
  rows: readonly ScanChildRow[],
  parent: LoadTransaction,
  completion: Completion,
): { caption: string | null; transaction: LoadTransaction }[] {
  // The server loads them by itself with a parent that is counted by quantity.
  if (completion === 'load' && !isDevice(parent)) return [];
  const toBook = (row: ScanChildRow, rest: LoadTransaction) => ({
    caption: row.Caption,
    transaction: {
      IdStockType2JobParent: parent.IdStockType2Job,
      IdStockItem2JobParent: parent.IdStockItem2Job,
      eTransactionStatus: e_TransactionStatus.Ok,
      IdStockType2Job: row.IdStockType2Job,
      IdStockType: row.IdStockType,
      IdStockItem: row.IdStockItem ?? 0,
      IdStockItem2Job: 0,
      ...rest,
    },
  });
  const restOf = (row: ScanChildRow) =>
    (completion === 'unload' ? row.Processed : needed(row)) - row.CountItems;
  const flag = completion === 'quickUnload' && { eActivityFlag: e_ActivityFlagInfo.FastLoad };
  const items = rows.filter((row) => !isDevice(row) && restOf(row) > 0);
  return [
    ...rows.filter(isDevice).map((row) => toBook(row, { Quantity: 1 })),
    ...items.map((row) => toBook(row, { Quantity: restOf(row), ...flag })),
  ];
}
