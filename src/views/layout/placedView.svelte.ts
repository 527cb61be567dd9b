import type { Key } from '../../common/answers/newestAnswer.svelte';
import { parseJson } from '../../common/json';
import { Opening } from '../../common/opening.svelte';
import { Sequence } from '../../common/sequence';
import { e_ViewType } from '../../core/enumerations';
import { textOrRethrow, type Reason } from '../../core/server/failures';
import type { SaveResponse } from '../../core/records';
import { getDataWait, saveData } from '../../core/server/requests';
import type { Grid } from '../grid/grid.svelte';
import { GenericMenu, placeOf, type GenericMenuNode } from '../menuTree.svelte';
import { contentOf, grid, type Content } from './contents/table';
import type { ExecuteFilterRequest, LayoutAddress, ViewParameters, ViewUserSetting } from './records';
import { loadRowMenu, readCommand } from './rowMenu';
import type { ViewObject, ViewsLayout } from './viewsLayout.svelte';

/** The object that a row stands for. Sums and headings have none: their ids are missing or 0. */
function toObject(table: unknown, id: unknown): ViewObject | undefined {
  const [IdT, Id] = [Number(table), Number(id)];
  return IdT > 0 && Id > 0 ? { IdT, Id } : undefined;
}

/** A view for as long as it stands in the page: what its content asks with, and how that reaches the screen. */
export class PlacedView extends Opening {
  readonly content: Content;
  readonly parameters: ViewParameters;
  /**
   * Set by the content. What shows stays until the new data are there, or the screen would jump. Gives false if
   * `changed` may be among them.
   */
  reload: (changed?: Key) => unknown = () => undefined;
  menu = $state.raw<GenericMenu>();
  /** Why a row's menu did not open. */
  errorHandling = $state.raw<Reason>('');
  /** A content that is a grid leaves it here, for the button in the heading. */
  grid = $state.raw<Grid>();
  /** What the content has asked for. Missing if the view has its full height before that comes. */
  data = $state.raw<{ readonly isAwaited: boolean } | undefined>({ isAwaited: true });
  /** What a content of status items has counted, for the heading. */
  counts = $state.raw<{ CountWarnings: number; CountInformations: number }>();
  #menuRequest: AbortController | undefined;
  /** A press on an entry of the menu also leaves its text box, whose text must not reach the server behind it. */
  readonly #filters = new Sequence();

  constructor(
    readonly layout: ViewsLayout,
    readonly setting: ViewUserSetting,
    address: LayoutAddress,
  ) {
    super();
    this.content = contentOf(setting);
    if (!this.content) this.data = undefined;
    const { Name } = setting;
    const gridName = this.content === grid && { GridName: Name };
    this.parameters = { ...layout.options.context, ...address, ViewName: Name, ...gridName };
    layout.views.add(this);
  }

  get allowFilter(): boolean {
    return this.layout.isEditMode && this.setting.ViewType !== e_ViewType.WebApp;
  }

  get allowChangeView(): boolean {
    return this.layout.allowEdit && this.content === grid && this.setting.ViewType !== e_ViewType.WebApp;
  }

  /** Its `GridSettings`. Unreadable ones count as none, so that the view can still be removed. */
  readSettings<Settings>(): Settings | null {
    return (parseJson(this.setting.GridSettings) ?? null) as Settings | null;
  }

  override close(): void {
    super.close();
    this.layout.views.delete(this);
    this.#menuRequest?.abort();
  }

  /** For a row or an entry that was chosen. Without ids nothing opens. */
  async open(table: unknown, id: unknown): Promise<void> {
    const object = toObject(table, id);
    if (object) await this.layout.attempt(() => this.layout.options.onopen(object.IdT, object.Id));
  }

  /** `name` is that of a menu's entry. */
  async carryOut(name: string, row: { IdT?: unknown; Id?: unknown }): Promise<void> {
    const object = toObject(row.IdT, row.Id);
    const { command, target } = readCommand(name);
    if (object) await this.layout.attempt(() => this.layout.options.oncommand?.(command, object, target));
  }

  /** The menu that was asked for last is the one that opens. */
  #nextMenuSignal(): AbortSignal {
    this.#menuRequest?.abort();
    return (this.#menuRequest = new AbortController()).signal;
  }

  /** `row` has the row's values by their names. */
  async openRowMenu(event: MouseEvent, row: object): Promise<void> {
    const place = placeOf(event);
    try {
      const tree = await loadRowMenu(this.parameters, row, this.#nextMenuSignal());
      this.errorHandling = '';
      this.menu =
        tree &&
        new GenericMenu(tree, place, (name) => {
          this.menu?.close();
          return this.carryOut(name, row);
        });
    } catch (failure) {
      this.errorHandling = textOrRethrow(failure);
    }
  }

  openFilterMenu(event: MouseEvent): Promise<unknown> {
    const place = placeOf(event);
    return this.layout.attempt(async () => {
      const signal = this.#nextMenuSignal();
      const tree = await getDataWait<GenericMenuNode | null>(
        'Views/FilterMenu',
        { ...this.parameters },
        signal,
      );
      if (!tree) return;
      const menu: GenericMenu = new GenericMenu(tree, place, (MenuItemName, Parameter) =>
        this.layout.attempt(() =>
          this.#filters.run(() => this.#filter(menu, { ...this.parameters, MenuItemName, Parameter })),
        ),
      );
      this.menu = menu;
    });
  }

  async #filter(menu: GenericMenu, request: ExecuteFilterRequest): Promise<void> {
    const answer = await saveData<SaveResponse | null>('Views/ExecuteFilterMenu', request);
    this.reload();
    this.errorHandling = '';
    const staysOpen = answer?.ID === 1;
    if (!staysOpen) menu.close();
  }
}
