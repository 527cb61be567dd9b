import type { BillOfItemsRow } from '../records';
import { rules } from '../rules';

/** A row as it is drawn: a line, or without one the heading of a group. */
export interface BillRow {
  /** Stays the same when the bill is loaded again. */
  key: string;
  caption: string;
  line?: BillOfItemsRow & { IdST2J: number };
  /** Only where it changes. */
  category?: string;
}

const isLine = (row: BillOfItemsRow): row is NonNullable<BillRow['line']> => row.IdST2J != null;

/** The server's rows in their order, with a heading wherever the group changes. */
export function billRowsOf(bill: readonly BillOfItemsRow[], byId: boolean): BillRow[] {
  const rows: BillRow[] = [];
  const keys = new Set<string>();
  /** A group may come up twice. */
  const unique = (key: string): string => {
    if (keys.has(key)) return `${key} at ${rows.length}`;
    keys.add(key);
    return key;
  };
  let lastGroup: number | string | undefined;
  let lastCategory = '';
  for (const row of bill) {
    const group = (byId ? row.IdST2JG : row.Group) ?? undefined;
    if (group !== lastGroup) {
      rows.push({ key: unique(`group ${group}`), caption: row.Group ?? '' });
      lastGroup = group;
      if (byId) lastCategory = '';
    }
    const category = row.Category ?? '';
    if (isLine(row)) {
      rows.push({
        key: unique(`line ${row.IdST2J}`),
        caption: row.Caption ?? '',
        line: row,
        category: category === lastCategory ? '' : category,
      });
    }
    lastCategory = category;
  }
  return rows;
}

export type LineKind = 'item' | 'freeLine';

/** Which editor a line opens, if any. */
export function kindOf({ IdST2JT }: BillOfItemsRow, isCompact: boolean): LineKind | undefined {
  return isCompact && rules.everyLineIsItem ? 'item' : rules.lineKinds[IdST2JT ?? 0];
}
