/** The branches of rows that come in the order of a tree, each row by its index. */
export interface Tree {
  /** -1 for a row at the top. */
  parents: Int32Array;
  /** The first row behind a row's descendants. */
  ends: Int32Array;
  /** How many rows stand in the longest line from the top to a leaf. */
  height: number;
}

/** The levels count down: a row's descendants are the rows of lower levels that follow it. */
export function treeOf(levels: readonly number[]): Tree {
  const parents = new Int32Array(levels.length);
  const ends = new Int32Array(levels.length).fill(levels.length);
  const line: { index: number; level: number }[] = [];
  let height = 0;
  levels.forEach((level, index) => {
    for (let last = line.at(-1); last && last.level <= level; last = line.at(-1)) {
      ends[last.index] = index;
      line.pop();
    }
    parents[index] = line.at(-1)?.index ?? -1;
    height = Math.max(height, line.push({ index, level }));
  });
  return { parents, ends, height };
}

export const endOf = (tree: Tree | undefined, index: number): number => tree?.ends[index] ?? index + 1;

export const hasChildren = (tree: Tree | undefined, index: number): boolean => endOf(tree, index) > index + 1;

/** How many steps the first column needs for the rows of the open branches. */
export function openHeight(tree: Tree, open: ReadonlySet<number>): number {
  let height = 1;
  for (const index of open) height = Math.max(height, ancestorsOf(tree, index).length + 2);
  return height;
}

export function visibleRows(tree: Tree, open: ReadonlySet<number>): number[] {
  const rows: number[] = [];
  for (let index = 0; index < tree.ends.length; index = open.has(index) ? index + 1 : endOf(tree, index)) {
    rows.push(index);
  }
  return rows;
}

/** From the top down. */
export function ancestorsOf(tree: Tree, index: number): number[] {
  const parent = tree.parents[index] ?? -1;
  return parent < 0 ? [] : [...ancestorsOf(tree, parent), parent];
}

/** For each step from the top down to a row: whether the line of that step goes on below the row. */
export function linesOf(tree: Tree, index: number): boolean[] {
  const hasNextSibling = (row: number) => tree.parents[endOf(tree, row)] === tree.parents[row];
  return [...ancestorsOf(tree, index), index].slice(1).map(hasNextSibling);
}
