import { mergeTime } from '../../../common/time/dates';
import { dateText } from '../../../common/time/dateTexts';
import { parseDate } from '../../../core/language/typedTexts';
import { RequestFailure, saveData } from '../../../core/server/requests';
import { json2date, toWireDate } from '../../../core/server/wireDates';
import { formatOf } from '../formats';
import type { Grid } from '../grid.svelte';
import type { GridRow, GridRowSaveRequest, GridRowSaveResponse } from '../records';
import type { GridTable, ShownColumn } from '../table.svelte';
import CellEditor from './CellEditor.svelte';

const kinds = ['text', 'number', 'date', 'select'] as const;

/** The input of one cell. Only a text that differs from the one at its opening is a change. */
export class CellInput {
  readonly startText: string;
  text: string;
  readonly #value: unknown;

  constructor(
    readonly kind: (typeof kinds)[number],
    readonly column: ShownColumn,
    table: GridTable,
    index: number,
  ) {
    const { value, text } = table.cellOf(index, column);
    this.#value = value;
    this.startText = text;
    if (kind === 'number' && column.Format === 'currency')
      this.startText = text && formatOf('n2').write(value);
    if (this.#picksDayOfMoment) this.startText = dateText(String(value), 'd');
    this.text = $state(this.startText);
  }

  get #picksDayOfMoment(): boolean {
    return this.kind === 'date' && this.column.Format === 'datetime';
  }

  get isChanged(): boolean {
    return this.text !== this.startText;
  }

  /** The new value; undefined where the cell stays as it is. */
  read(): unknown {
    if (!this.isChanged) return undefined;
    if (this.#picksDayOfMoment) {
      const day = parseDate(this.text);
      return day && toWireDate(mergeTime(day, json2date(String(this.#value)) ?? day));
    }
    const value = formatOf(this.column.Format || 'text').read?.(this.text, this.#value);
    const isNumber = String(value).trim() !== '' && Number.isFinite(Number(value));
    return this.kind === 'number' && !isNumber ? undefined : value;
  }
}

function inputsOf(table: GridTable, index: number): CellInput[] {
  return table.columns.flatMap((column) => {
    const kind = kinds.find((name) => name === column.Editor?.EditorName);
    return kind ? new CellInput(kind, column, table, index) : [];
  });
}

interface EditedRow {
  table: GridTable;
  index: number;
  inputs: readonly CellInput[];
}

/** Edits one row of a grid at a time, and saves it when it is left. */
export class RowEditor {
  /** The component is reached through this object, so that it is loaded together with this module. */
  readonly Cell = CellEditor;
  row = $state.raw<EditedRow>();
  /** The name of the column whose input is to have the focus. */
  focused = $state<string>();
  /** How many reloads after a save are on their way. */
  #reloads = 0;

  constructor(readonly grid: Grid) {}

  inputAt(index: number, column: ShownColumn): CellInput | undefined {
    return this.row?.index === index ? this.row.inputs.find((input) => input.column === column) : undefined;
  }

  open(index: number, columnName?: string): void {
    if (this.row?.index === index) return;
    this.close();
    const { table } = this.grid;
    const inputs = table ? inputsOf(table, index) : [];
    if (!table || inputs.length === 0) return;
    this.row = { table, index, inputs };
    this.focused = (inputs.find(({ column }) => column.Name === columnName) ?? inputs[0])?.column.Name;
  }

  /** To the input beside this one; at the row's ends the focus stays. */
  moveAlong(from: CellInput, step: number): void {
    const inputs = this.row?.inputs ?? [];
    this.focused = (inputs[inputs.indexOf(from) + step] ?? from).column.Name;
  }

  /** To the row above or below; behind the first and the last one the editing ends. */
  moveToRow(step: number): void {
    if (!this.row) return;
    const { visible } = this.row.table;
    const next = visible[visible.indexOf(this.row.index) + step];
    if (next === undefined) this.close();
    else this.open(next, this.focused);
  }

  /** Whichever way a row is left, its changes are saved. */
  close(): void {
    if (!this.row) return;
    const { table, index, inputs } = this.row;
    this.row = undefined;
    const changes = inputs.map((input) => [input.column.index, input.read()] as const);
    const changed = new Map(changes.filter(([, value]) => value !== undefined));
    if (changed.size === 0) return;
    const values = table.rowAt(index).map((value, at) => (changed.has(at) ? changed.get(at) : value));
    table.rows = table.rows.map((row, at) => (at === index ? values : row));
    void this.#save(table, index, values);
  }

  async #save(table: GridTable, index: number, TableRowValues: GridRow): Promise<void> {
    const { grid } = this;
    const request: GridRowSaveRequest = {
      TableColumns: table.allColumns.map(({ Name }) => Name),
      TableRowValues,
    };
    // A reload that is already running brings this row's old values, which its next save would write back. So load
    // again.
    const isOvertaken = this.#reloads > 0;
    grid.errorHandling = '';
    try {
      const answer = await saveData<GridRowSaveResponse | null>(table.settings.saveUrl ?? '', request);
      if (!answer?.NeedTableRefresh && !isOvertaken) return;
    } catch (failure) {
      grid.showFailure(failure);
      // What the server has refused gives way to its own values; what never got there stays.
      if (!(failure instanceof RequestFailure && failure.answer)) return;
    }
    this.#reloads++;
    await grid.answer.load().finally(() => this.#reloads--);
    grid.table?.expandOnIndex(grid.table.find(table.idsOf(index), index));
  }

  /** A reload has come: the editor goes on in the same record's row, with what was typed. Gives the table to show. */
  carryOver(loaded: GridTable): GridTable {
    if (!this.row) return loaded;
    const old = this.row;
    const ids = old.table.idsOf(old.index);
    const found = loaded.find(ids, old.index);
    const isNew = found < 0 && ids.every((id) => id === 0);
    if (found < 0 && !isNew) {
      this.close();
      return loaded;
    }
    const table = isNew ? loaded.withRows([old.table.rowAt(old.index), ...loaded.rows]) : loaded;
    const index = Math.max(found, 0);
    const inputs = inputsOf(table, index);
    for (const input of inputs) {
      const typed = old.inputs.find(
        ({ column, isChanged }) => isChanged && column.Name === input.column.Name,
      );
      if (typed) input.text = typed.text;
    }
    table.reveal(index);
    this.row = { table, index, inputs };
    return table;
  }
}
