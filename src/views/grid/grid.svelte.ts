import { Dialog } from '../../common/dialog.svelte';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { getAjaxErrorText, type Reason } from '../../core/server/failures';
import { layout } from '../../core/layout.svelte';
import { RequestFailure, saveData } from '../../core/server/requests';
import type { ColumnEditor } from './columns/columnEditor.svelte';
import { standardSettings, type GridOptions, type GridParameters, type GridSettings } from './options';
import type { GridTableData, GridView, GridViewSaveRequest, GridViewSaveResponse } from './records';
import type { RowEditor } from './rows/rowEditor.svelte';
import { rules } from './rules';
import { selectRow, selectRowByDataIndex } from './selection';
import { GridTable } from './table.svelte';

const sizeOfWindow = () => (layout.isSmall ? 's' : 'l');

/** A table whose columns and rows the server defines, shown by `DataGrid`. It loads as soon as it is made. */
export class Grid {
  settings: GridSettings;
  /** Its failure shows above the rows, which stay as they were. */
  readonly answer: NewestAnswer<GridTable>;
  /** Why the user's last change failed. */
  errorHandling = $state.raw<Reason>('');
  views = $state.raw<readonly GridView[]>([]);
  /** Infinity for all. */
  maxRowOnPage: number;
  columnEditor = $state.raw<Dialog<ColumnEditor>>();
  rowEditor = $state.raw<RowEditor>();
  /** The header cells as they are drawn, in pixels by their columns' names. `DataGrid` knows them. */
  measureColumns = (): ReadonlyMap<string, number> => new Map();

  readonly #parameters: GridParameters;
  #allowSorting: boolean;
  #nextDirection: 'asc' | 'desc' = 'asc';
  /** The next load begins with the views, and prefers this one. */
  #wantedViews: { ViewID?: string | null | undefined } | undefined = {};

  constructor(options: GridOptions) {
    this.settings = $state.raw({ ...standardSettings, ...options });
    this.maxRowOnPage = $state(this.settings.maxRowOnPage);
    this.#allowSorting = $state(this.settings.allowSorting);
    this.#parameters = { ...options.parameters, GridSize: sizeOfWindow() };
    this.answer = new NewestAnswer((signal) => this.#ask(signal), options.signal);
    void this.answer.load();
  }

  get table(): GridTable | undefined {
    return this.answer.answer;
  }

  get allowSorting(): boolean {
    return this.#allowSorting;
  }

  /** The view of the rows that show. */
  get selectedView(): GridView | undefined {
    return this.views.find(({ ViewGuid }) => ViewGuid === this.table?.parameters['ViewID']);
  }

  /** The first value of the row that was selected last. */
  get selectedId(): unknown {
    const index = [...(this.table?.selected ?? [])].at(-1);
    return index === undefined ? undefined : this.table?.rowAt(index)[0];
  }

  /** The server keeps views for small and for large windows apart. */
  get #gridName(): string | undefined {
    const { GridName } = this.#parameters;
    const { suffixGridSize = `_${sizeOfWindow()}` } = this.settings;
    return GridName && GridName + suffixGridSize;
  }

  async #ask(signal: AbortSignal): Promise<GridTable> {
    if (this.settings.suffixGridSize === undefined) this.#parameters['GridSize'] = sizeOfWindow();
    if (this.#wantedViews) await this.#loadViews(this.#wantedViews.ViewID, signal);
    const parameters = { ...this.#parameters };
    const data = (await rules.read<GridTableData | null>(this.settings.listUrl, parameters, signal)) ?? {};
    this.#allowSorting = data.AllowSort ?? this.#allowSorting;
    const table = new GridTable(data, this.settings, parameters, () => this.maxRowOnPage);
    return this.rowEditor?.carryOver(table) ?? table;
  }

  async #loadViews(preferred: string | null | undefined, signal: AbortSignal): Promise<void> {
    const { views: own, viewlisturl } = this.settings;
    const query = { gridname: this.#gridName ?? '' };
    const views = own ?? (await rules.read<GridView[] | null>(viewlisturl, query, signal)) ?? [];
    const view = views.find(({ ViewGuid }) => ViewGuid === preferred) ?? views[0];
    if (view) this.#parameters['ViewID'] = view.ViewGuid;
    this.views = views;
    this.#wantedViews = undefined;
  }

  /** Loads the data anew. Of several loads the one that was asked for last stays. */
  refresh(): Promise<void> {
    this.errorHandling = '';
    return this.answer.load();
  }

  /** Shows the data that are there from their beginning, without a request. */
  rebuild(): void {
    this.rowEditor?.close();
    this.answer.answer = this.table?.withRows(this.table.rows, this.settings);
  }

  /** They count from the next `refresh` on. */
  setParameters(parameters: GridParameters): void {
    Object.assign(this.#parameters, parameters);
  }

  /** A page size shows at once, the others with the next `refresh` or `rebuild`. */
  setTableSettings(settings: Partial<GridSettings>): void {
    this.settings = { ...this.settings, ...settings };
    this.#allowSorting = settings.allowSorting ?? this.#allowSorting;
    if (settings.maxRowOnPage) this.setPageSize(settings.maxRowOnPage);
  }

  /** The direction alternates from one sort to the next, whatever the column. */
  sortBy(columnName: string): Promise<void> {
    this.setParameters({ sort: `${columnName} ${this.#nextDirection}` });
    this.#nextDirection = this.#nextDirection === 'asc' ? 'desc' : 'asc';
    return this.refresh();
  }

  setPageSize(size: number): void {
    this.maxRowOnPage = size;
    this.table?.showPage(1);
  }

  chooseView({ ViewGuid }: GridView): Promise<void> {
    this.setParameters({ ViewID: ViewGuid });
    return this.refresh();
  }

  refreshViews(ViewID?: string | null): Promise<void> {
    this.#wantedViews = { ViewID };
    return this.refresh();
  }

  /** The window has crossed the width of the layouts. */
  async changeSize(): Promise<void> {
    if (!this.settings.allowSentSizeChanges || this.settings.suffixGridSize !== undefined) return;
    this.columnEditor?.close();
    await this.refreshViews();
  }

  saveView(view: Omit<GridViewSaveRequest, 'GridName'>): Promise<GridViewSaveResponse | null> {
    const { viewsaveurl, additionalViewSaveProps } = this.settings;
    const additional = rules.savesAdditionalProps ? additionalViewSaveProps : {};
    return saveData(viewsaveurl, { GridName: this.#gridName, ...view, ...additional });
  }

  openEditColumnsEditor(): Promise<void> {
    return this.#openColumnEditor(false);
  }

  openAddColumnsEditor(): Promise<void> {
    return this.#openColumnEditor(true);
  }

  async #openColumnEditor(addView: boolean): Promise<void> {
    const { table } = this;
    this.errorHandling = table ? '' : 'TableData not defined';
    if (!table?.data.Columns) return;
    this.columnEditor = new Dialog(
      async (opening) => {
        const query = { ...this.#parameters, DesignMode: true };
        const [{ ColumnEditor }, all] = await Promise.all([
          import('./columns/columnEditor.svelte'),
          rules.read<GridTableData | null>(this.settings.listUrl, query, opening.signal),
        ]);
        return new ColumnEditor(opening, this, this.table ?? table, all ?? {}, addView);
      },
      { onfail: (failure) => this.showFailure(failure) },
    );
    await this.columnEditor.loaded;
  }

  expandAll(): void {
    this.table?.expand([...this.table.rows.keys()]);
  }

  expandOnIndex(index: number): void {
    this.table?.expandOnIndex(index);
  }

  /** False for a row that is on another page or in a closed branch. */
  selectRowByDataIndex(index: number, suppressOpen = false): boolean {
    return this.table !== undefined && selectRowByDataIndex(this.table, index, suppressOpen);
  }

  /** Opens the row editor, with the focus in this column if it has an input. */
  async editRow(index: number, columnName?: string): Promise<void> {
    if (!this.settings.saveUrl) return;
    const { RowEditor } = await import('./rows/rowEditor.svelte');
    this.rowEditor ??= new RowEditor(this);
    this.rowEditor.open(index, columnName);
  }

  /** An empty row at the front, which reaches the server once something has been entered. */
  async createNewLine(): Promise<void> {
    this.rowEditor?.close();
    const { table } = this;
    if (!table) return;
    const row = table.allColumns.map((_, index) => (index < table.countIdColumns ? 0 : ''));
    this.answer.answer = table.withRows([row, ...table.rows]);
    await this.editRow(0);
  }

  /** As `createNewLine`, and the row is chosen as by a click. */
  async createNewViewLine(): Promise<void> {
    await this.createNewLine();
    if (this.table) selectRow(this.table, 0);
  }

  /** Shows why a change has failed. Other errors, and all errors once the grid is gone, are thrown on to the page. */
  showFailure(failure: unknown): void {
    if (!(failure instanceof RequestFailure) || this.settings.signal?.aborted) throw failure;
    this.errorHandling = getAjaxErrorText(failure);
  }
}
