/*
 * Checks how flat rows become a tree and how a lazy category fetches its items. `rowsOf` grows
 * short tuples into full rows, `treeOf` builds nodes from them, and `written` turns those into one
 * line of text to compare. The last test goes through `ItemTree` instead, whose visible rows
 * change as a branch opens and closes.
 */
import { expect, test } from 'vitest';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import type { ItemTreeRow } from '../records';
import { ItemTree } from './itemTree.svelte';
import { treeOf, type Branch, type TreeNode } from './tree';

/**
 * The last entry decides the kind of row. 5 gives category id 5 and no `IdStockType`; 'x' gives
 * category id 0, because `Number('x')` is NaN, and an `IdStockType` one above the row's index.
 */
type Short = [parent: string | null | undefined, category: string | null, idOrItem: number | string];

/** With a number the row is a category of that id, with a text an item. */
const rowsOf = (rows: Short[]): ItemTreeRow[] =>
  rows.map(([CategoryParent, Category, own], index) => ({
    ...{ CategoryParent, Category, IdStockTypeCategoryParent: 1, IdStockTypeCategory: Number(own) || 0 },
    ...(typeof own === 'string' && { IdStockType: index + 1, Caption: own }),
  }));

/**
 * The id appears only on lazy branches, so `A1(B2())` is a lazy A with id 1 around an empty lazy B
 * with id 2.
 */
const written = (nodes: TreeNode[]): string =>
  nodes
    .map((node) =>
      'children' in node
        ? `${node.caption}${node.lazy?.IdCategory ?? ''}(${written(node.children)})`
        : node.caption,
    )
    .join(' ');

// prettier-ignore
test.each<[string, Short[], string]>([
  ['neighbours share their levels', [['P', 'A\\B', 'x'], ['P', 'A\\C', 'y'], ['P', 'A', 'z']], 'P(A(B(x) C(y) z))'],
  ['another parent shares none', [['P', 'A', 'x'], ['Q', 'A', 'y'], ['P', 'A', 'z']], 'P(A(x)) Q(A(y)) P(A(z))'],
  ['what is missing makes no level', [[undefined, 'A', 'x'], ['A', null, 'y'], [null, '', 'z']], 'A(x) A(y) z'],
  ['an item first makes nothing lazy', [['P', 'A', 'x'], ['P', 'B', 5]], 'P(A(x) B())'],
  ['a category before its sub-level is lazy', [['P', 'A', 1], ['P', 'A\\B', 2]], 'P(A1(B2()))'],
  ['and so is one behind it', [['P', 'A\\B', 2], ['P', 'A', 1]], 'P(A1(B2()))'],
  ['a parent stands for its nameless category', [['P', null, 1], ['P', 'A', 2]], 'P1(A2())'],
  ['two categories of one name stay two', [['P', 'A', 1], ['P', 'A', 2]], 'P(A1() A2())'],
])('in the tree %s', (_name, rows, expected) => {
  expect(written(treeOf(rowsOf(rows), true))).toBe(expected);
});

test('a backslash can belong to a name', () => {
  expect(written(treeOf(rowsOf([['P', 'A\\B', 'x']]), false))).toBe('P(A\\B(x))');
});

test('a lazy node asks at each opening, and keeps its sub-levels', async () => {
  // `push` returns the new length, so each caption counts the requests: 'item 1', then 'item 2'.
  const asked: number[] = [];
  const categories = rowsOf([
    [null, 'A', 1],
    [null, 'A\\B', 2],
  ]);
  const tree = new ItemTree(
    categories,
    ({ IdCategory }) =>
      new NewestAnswer(async () => rowsOf([[null, null, `item ${asked.push(IdCategory)}`]])),
  );
  const captions = () => tree.rows.map((row) => ('caption' in row ? row.caption : '…'));
  const branch = tree.rows[0] as Branch;

  // Not awaited yet, so that the gap can be seen while the answer is on its way.
  const opening = tree.toggle(branch);
  expect(captions()).toEqual(['A', 'B', '…']);
  await opening;
  expect(captions()).toEqual(['A', 'B', 'item 1']);
  await tree.toggle(branch);
  expect(captions()).toEqual(['A']);
  // Closing dropped the first answer, so this opening has to ask for category 1 again.
  await tree.toggle(branch);
  expect([captions(), asked]).toEqual([
    ['A', 'B', 'item 2'],
    [1, 1],
  ]);
});
