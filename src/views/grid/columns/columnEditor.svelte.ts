import type { Opening } from '../../../common/opening.svelte';
import { saveData } from '../../../core/server/requests';
import { FormState } from '../../../ui';
import type { Grid } from '../grid.svelte';
import type { GridColumn, GridTableData, GridView } from '../records';
import type { GridTable } from '../table.svelte';
import ColumnEditorFields from './ColumnEditorFields.svelte';

export interface ColumnEntry {
  name: string;
  caption: string;
  /** In tens of pixels. */
  size: number;
  isShown: boolean;
}

/** The shown columns in their order and as wide as they are drawn, then all others that a view can show. */
function entriesOf(table: GridTable, all: GridTableData, drawn: ReadonlyMap<string, number>): ColumnEntry[] {
  const offered = (all.Columns ?? [])
    .slice(all.CountIdColumns ?? 0)
    .filter(({ Name }) => Name !== table.settings.levelColumnName);
  const entryOf = ({ Name, Caption, Size }: GridColumn, isShown: boolean): ColumnEntry => {
    const size = Math.round((drawn.get(Name) ?? Size ?? 0) / 10);
    const caption = Caption || offered.find((column) => column.Name === Name)?.Caption || Name;
    return { name: Name, caption, size: size > 0 ? size : 10, isShown };
  };
  const hidden = offered.filter(({ Name }) => !table.columns.some((column) => column.Name === Name));
  return [
    ...table.columns.map((column) => entryOf(column, true)),
    ...hidden.map((column) => entryOf(column, false)),
  ];
}

/** Defines the grid's selected view anew, or a new one. */
export class ColumnEditor extends FormState {
  /** The component is reached through this object, so that it is loaded together with this module. */
  readonly Fields = ColumnEditorFields;
  readonly input;
  readonly entries: ColumnEntry[];
  readonly #view: GridView | undefined;

  constructor(
    opening: Opening,
    readonly grid: Grid,
    table: GridTable,
    all: GridTableData,
    addView: boolean,
  ) {
    super(opening);
    this.#view = addView ? undefined : grid.selectedView;
    this.input = $state({ Caption: this.#view?.Caption ?? '', AutoSizeCols: table.isAutoSized });
    this.entries = $state(entriesOf(table, all, grid.measureColumns()));
  }

  /** Views that the screen supplies itself can't be renamed or deleted. */
  get hasName(): boolean {
    return !this.grid.settings.views;
  }

  get canDelete(): boolean {
    return this.hasName && this.#view !== undefined;
  }

  widen(entry: ColumnEntry): void {
    entry.size += entry.size >= 20 ? 5 : 1;
  }

  narrow(entry: ColumnEntry): void {
    entry.size = Math.max(1, entry.size - (entry.size > 20 ? 5 : 1));
  }

  move(entry: ColumnEntry, position: number): void {
    if (position < 0 || position >= this.entries.length) return;
    this.entries.splice(this.entries.indexOf(entry), 1);
    this.entries.splice(position, 0, entry);
  }

  async save(): Promise<void> {
    const { grid, input } = this;
    let savedId: string | null | undefined;
    const isSaved = await this.send(async () => {
      const answer = await grid.saveView({
        // A view without a name is the server's standard, which is never overwritten.
        ViewID: this.#view?.Caption ? this.#view.ViewGuid : '',
        AutoSizeCols: grid.settings.allowOptimalColumnSize && input.AutoSizeCols,
        Caption: input.Caption,
        Columns: this.entries
          .filter(({ isShown }) => isShown)
          .map(({ name, size }) => ({ Name: name, Size: size * 10 })),
      });
      savedId = answer?.ViewID;
    });
    if (isSaved) await grid.refreshViews(savedId);
  }

  protected override reload(): Promise<void> {
    return this.grid.refreshViews();
  }

  async delete(): Promise<void> {
    const remove = () => saveData(this.grid.settings.viewdeleteurl, { ViewID: this.#view?.ViewGuid });
    if (await this.sendDelete(remove)) await this.grid.refreshViews();
  }
}
