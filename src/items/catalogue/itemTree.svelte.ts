import { SvelteMap, SvelteSet } from 'svelte/reactivity';
import type { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { App } from '../../core/app.svelte';
import type { ItemTreeRow } from '../records';
import { rules } from '../rules';
import { isCollapsed, treeOf, type Branch, type CategoryIds, type TreeNode } from './tree';

export type TreeAnswer = ItemTreeRow[] | null;

/** Stands for a lazy node's items while they are on their way, have failed, or are none. */
export interface Gap {
  key: string;
  depth: number;
  items: NewestAnswer<TreeAnswer>;
}

/** One answer of the catalogue, with what the user has opened and closed in it. */
export class ItemTree {
  readonly #nodes: TreeNode[];
  readonly startsOpen: boolean;
  /** Those that are not as they started. */
  readonly #toggled = new SvelteSet<Branch>();
  /** Of the lazy nodes that are open. */
  readonly #loaded = new SvelteMap<Branch, NewestAnswer<TreeAnswer>>();
  readonly #itemsOf: (category: CategoryIds) => NewestAnswer<TreeAnswer>;

  /** What can be seen, from top to bottom. */
  readonly rows: (TreeNode | Gap)[] = $derived.by(() => {
    const rows: (TreeNode | Gap)[] = [];
    this.#collect(this.#nodes, rows);
    return rows;
  });

  constructor(
    readonly answer: readonly ItemTreeRow[],
    itemsOf: (category: CategoryIds) => NewestAnswer<TreeAnswer>,
  ) {
    const keepsBackslashes =
      rules.heedsBackslashMode && App.GlobalWebSettings?.CategoryBackslashMode === false;
    this.#nodes = treeOf(answer, !keepsBackslashes);
    this.startsOpen = !isCollapsed(answer);
    this.#itemsOf = itemsOf;
  }

  isOpen(branch: Branch): boolean {
    return this.#toggled.has(branch) !== this.startsOpen;
  }

  async toggle(branch: Branch): Promise<void> {
    if (!this.#toggled.delete(branch)) this.#toggled.add(branch);
    this.#loaded.get(branch)?.abort();
    this.#loaded.delete(branch);
    if (!branch.lazy || !this.isOpen(branch)) return;
    const items = this.#itemsOf(branch.lazy);
    this.#loaded.set(branch, items);
    await items.load();
  }

  #collect(nodes: TreeNode[], rows: (TreeNode | Gap)[]): void {
    for (const node of nodes) {
      rows.push(node);
      if (!('children' in node) || !this.isOpen(node)) continue;
      const items = this.#loaded.get(node);
      // What has been loaded takes the place of the items that came with the categories.
      this.#collect(items ? node.children.filter((child) => 'children' in child) : node.children, rows);
      if (items) collectLoaded(node, items, rows);
    }
  }
}

function collectLoaded(branch: Branch, items: NewestAnswer<TreeAnswer>, rows: (TreeNode | Gap)[]): void {
  const depth = branch.depth + 1;
  const before = rows.length;
  items.answer?.forEach(({ IdStockType, Caption }, index) => {
    if (IdStockType == null) return;
    rows.push({ key: `${branch.key}.${index}`, depth, caption: Caption ?? '', IdStockType });
  });
  const hasSubLevelsOnly = items.answer !== undefined && branch.children.some((child) => 'children' in child);
  if (rows.length === before && !hasSubLevelsOnly) rows.push({ key: `${branch.key}.gap`, depth, items });
}
