import type { ItemTreeRow } from '../records';

/** How the server knows a category. */
export interface CategoryIds {
  IdCategoryParent: number;
  IdCategory: number;
}

export interface Branch {
  key: number;
  /** 0 in the root. */
  depth: number;
  caption: string;
  children: TreeNode[];
  /** Its items are asked for when it is opened. */
  lazy?: CategoryIds;
}

interface Leaf {
  key: number | string;
  depth: number;
  caption: string;
  IdStockType: number;
}

export type TreeNode = Branch | Leaf;

/** A list of categories alone: all of it starts closed, and a category's items come when it is opened. */
export const isCollapsed = (rows: readonly ItemTreeRow[]): boolean =>
  rows.length > 0 && rows[0]?.IdStockType == null;

/** The nodes in the order of the rows: only neighbours share a branch. A missing name makes no level. */
export function treeOf(rows: readonly ItemTreeRow[], splitsCategories: boolean): TreeNode[] {
  const root: TreeNode[] = [];
  const hasLazyNodes = isCollapsed(rows);
  /** The branches that lead to the last row. */
  const path: Branch[] = [];
  let last: ItemTreeRow | undefined;
  let key = 0;

  const add = (node: TreeNode) => (path.at(-1)?.children ?? root).push(node);

  function goTo(captions: string[], row: ItemTreeRow): void {
    const ids = { IdCategoryParent: row.IdStockTypeCategoryParent, IdCategory: row.IdStockTypeCategory };
    let shared = 0;
    if (row.CategoryParent === last?.CategoryParent) {
      while (shared < captions.length && path[shared]?.caption === captions[shared]) shared++;
    }
    // Two categories of the same name each have items of their own.
    const taken = path[captions.length - 1]?.lazy;
    if (shared === captions.length && taken && !isSame(taken, ids)) shared--;
    path.length = shared;
    for (const caption of captions.slice(shared)) {
      const branch = { key: key++, depth: path.length, caption, children: [] };
      add(branch);
      path.push(branch);
    }
    const own = path.at(-1);
    if (own && hasLazyNodes) own.lazy = ids;
  }

  for (const row of rows) {
    const { CategoryParent, Category, IdStockType, Caption } = row;
    if (!last || hasLazyNodes || CategoryParent !== last.CategoryParent || Category !== last.Category) {
      const levels = splitsCategories ? (Category ?? '').split('\\') : [Category];
      const captions = [CategoryParent, ...levels].flatMap((caption) => caption || []);
      goTo(captions, row);
    }
    if (IdStockType != null) add({ key: key++, depth: path.length, caption: Caption ?? '', IdStockType });
    last = row;
  }
  return root;
}

const isSame = (one: CategoryIds, other: CategoryIds): boolean =>
  one.IdCategoryParent === other.IdCategoryParent && one.IdCategory === other.IdCategory;
