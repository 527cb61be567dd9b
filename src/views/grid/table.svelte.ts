import { getColumnIndexByColumnName } from './cells';
import { formatOf, toAlignment, type Alignment, type Format } from './formats';
import { GridType, type GridSettings } from './options';
import type { GridColumn, GridRow, GridTableData } from './records';
import { ancestorsOf, endOf, hasChildren, treeOf, visibleRows, type Tree } from './tree';

export interface ShownColumn extends GridColumn {
  /** Where its value stands in a row. */
  index: number;
}

export interface Cell {
  column: ShownColumn;
  value: unknown;
  format: Format;
  text: string;
  align: Alignment;
  /** By how many steps it is set in. */
  indent: number;
}

/**
 * One answer of the server as it shows, with its page, open branches and selection. The next answer gets a new one.
 * Ids repeat, so a row goes by its index in the data.
 */
export class GridTable {
  readonly allColumns: readonly GridColumn[];
  readonly countIdColumns: number;
  readonly columns: readonly ShownColumn[];
  readonly tree: Tree | undefined;
  rows: readonly GridRow[];

  /** From 1. */
  page = $state(1);
  open = $state.raw<ReadonlySet<number>>(new Set());
  selected = $state.raw<ReadonlySet<number>>(new Set());
  /** The rows under which their view is open. */
  viewed = $state.raw<ReadonlySet<number>>(new Set());
  /** Where a choice with Shift begins. */
  lastMarkedRow: number | undefined;
  /** Once a border has been dragged: the pixels of each shown column, negative for one that also takes what is left. */
  draggedSizes = $state.raw<readonly number[]>();

  draggedRow = $state<number>();
  /** The gap among the visible rows over which a row is being dragged. */
  dropMark = $state.raw<{ gap: number; isAllowed: boolean }>();

  readonly #indexes;
  readonly #pageSize: () => number;

  constructor(
    readonly data: GridTableData,
    readonly settings: GridSettings,
    /** What the data were asked with. */
    readonly parameters: Readonly<Record<string, unknown>>,
    pageSize: () => number,
  ) {
    const rows = data.Data ?? [];
    const indexOf = (name: string | undefined) => getColumnIndexByColumnName(data.Columns, name);
    const level = indexOf(settings.levelColumnName);
    const isTree = Number(rows[0]?.[level]) > 0;
    this.rows = $state.raw(rows);
    this.#pageSize = pageSize;
    this.#indexes = {
      level,
      currency: indexOf('idcur'),
      format: indexOf(settings.rowFormatColumnName),
      align: indexOf(settings.rowAlignColumnName),
      indentLevel: settings.gridType === GridType.Indent ? indexOf(settings.indentLevelColumnName) : -1,
      indent: indexOf(settings.indentColumnName),
    };
    this.allColumns = data.Columns ?? [];
    this.countIdColumns = data.CountIdColumns ?? 0;
    this.columns = this.allColumns
      .map((column, index) => ({ ...column, index }))
      .filter(({ index }) => index >= this.countIdColumns && !(isTree && index === level));
    this.tree = isTree ? treeOf(rows.map((_, index) => this.levelOf(index))) : undefined;
  }

  get hasPages(): boolean {
    return this.settings.allowPagination && !this.tree;
  }

  get #rowsOnPage(): number {
    return Math.min(this.hasPages ? this.#pageSize() : Infinity, this.rows.length) || 1;
  }

  get pageCount(): number {
    return Math.ceil(this.rows.length / this.#rowsOnPage);
  }

  /** The rows of the page, or of the open branches. */
  readonly visible: readonly number[] = $derived.by(() => {
    if (this.tree) return visibleRows(this.tree, this.open);
    const first = (this.page - 1) * this.#rowsOnPage;
    const length = Math.min(this.#rowsOnPage, this.rows.length - first);
    return Array.from({ length }, (_, offset) => first + offset);
  });

  get isAutoSized(): boolean {
    return this.data.AutoSizeCols === true && !this.draggedSizes;
  }

  rowAt(index: number): GridRow {
    return this.rows[index] ?? [];
  }

  levelOf(index: number): number {
    return Number(this.rowAt(index)[this.#indexes.level]) || 0;
  }

  idsOf(index: number): GridRow {
    return this.rowAt(index).slice(0, this.countIdColumns);
  }

  /** Where the row with these ids is now, -1 if nowhere. Of several, the nearest to where it was. */
  find(ids: GridRow, formerIndex: number): number {
    const distance = (index: number) => Math.abs(index - formerIndex);
    const matches = this.rows.flatMap((row, index) => (ids.every((id, at) => id === row[at]) ? index : []));
    return matches.sort((one, other) => distance(one) - distance(other))[0] ?? -1;
  }

  cellOf(index: number, column: ShownColumn): Cell {
    const row = this.rowAt(index);
    const { currency, format: formatIndex, align: alignIndex } = this.#indexes;
    const [formats, aligns] = [row[formatIndex], row[alignIndex]];
    const position = column.index - this.countIdColumns;
    const format = formatOf(Array.isArray(formats) ? formats[position] : column.Format || 'text');
    const align = toAlignment(Array.isArray(aligns) ? aligns[position] : undefined) ?? format.align;
    const standardCurrency = this.settings.idCurrency > -1 ? this.settings.idCurrency : 1;
    const idCurrency = currency < 0 ? standardCurrency : Number(row[currency]);
    const value = row[column.index];
    const text = value == null ? '' : format.write(value, idCurrency);
    return { column, value, format, text, align, indent: this.#indentOf(index, column) };
  }

  #indentOf(index: number, column: ShownColumn): number {
    const { indent, indentLevel } = this.#indexes;
    return column.index === indent ? Number(this.rowAt(index)[indentLevel]) || 0 : 0;
  }

  /** The same answer with other rows, at its beginning. */
  withRows(rows: readonly GridRow[], settings = this.settings): GridTable {
    const table = new GridTable({ ...this.data, Data: [...rows] }, settings, this.parameters, this.#pageSize);
    table.draggedSizes = this.draggedSizes;
    return table;
  }

  showPage(page: number): void {
    this.page = page;
    this.selected = new Set();
    this.viewed = new Set();
    this.lastMarkedRow = undefined;
  }

  expand(rows: readonly number[]): void {
    this.open = new Set([...this.open, ...rows.filter((index) => hasChildren(this.tree, index))]);
  }

  /** What was open or chosen below the row is forgotten. */
  collapse(index: number): void {
    const end = endOf(this.tree, index);
    const outside = (rows: ReadonlySet<number>, first: number) =>
      new Set([...rows].filter((row) => row < first || row >= end));
    this.open = outside(this.open, index);
    this.viewed = outside(this.viewed, index);
    this.selected = outside(this.selected, index + 1);
  }

  /** Opens the branches above a row. */
  expandOnIndex(index: number): void {
    if (this.tree) this.expand(ancestorsOf(this.tree, index));
  }

  /** Brings a row among the visible ones, on whatever page or in whatever branch it is. */
  reveal(index: number): void {
    this.expandOnIndex(index);
    this.page = Math.floor(index / this.#rowsOnPage) + 1;
  }
}
