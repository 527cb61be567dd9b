import { SvelteSet } from 'svelte/reactivity';
import { NewestAnswer, type Key } from '../../common/answers/newestAnswer.svelte';
import { getAjaxErrorText, type Reason } from '../../core/server/failures';
import type { SaveResponse } from '../../core/records';
import { getDataWait, RequestFailure, saveData } from '../../core/server/requests';
import { ViewCatalog } from './catalog.svelte';
import type { AddViewRequest, LayoutAddress, LayoutContext, ViewLayout } from './records';
import type { Target } from './rowMenu';
import type { PlacedView } from './placedView.svelte';
import { getLayout, rules, type LayoutType } from './rules';

/** What a row or an entry of a view stands for. */
export interface ViewObject {
  IdT: number;
  Id: number;
}

/** A `RequestFailure` that one of the callbacks throws is shown above the layout. */
interface ViewsLayoutOptions {
  type: LayoutType;
  context?: LayoutContext;
  /** Whether the user may change the layout. True by default. */
  allowEdit?: boolean;
  /** Ends the layout's reads. */
  signal?: AbortSignal;
  /** A row or an entry of a list was chosen. */
  onopen: (IdT: number, Id: number) => unknown;
  /** An entry of a row's menu was chosen, or with "open" one of a timeline. */
  oncommand?: (command: string, object: ViewObject, target: Target) => unknown;
  /** A view has changed something on the server. Without it the layout alone loads anew. */
  onchanged?: (changed: Key) => unknown;
}

/** What is sent to the server. */
type Change = readonly [url: string, body: object];

/** The names of the sub-dashboards from the top down; empty for the main layout. */
type Path = readonly string[];

export interface ShownLayout {
  answer: ViewLayout;
  path: Path;
  address: LayoutAddress;
  /** Differs from one layout or sub-dashboard to the next. */
  key: string;
}

/** The views that a user has arranged for a screen, shown by `ViewsLayoutView`. It loads as soon as it is made. */
export class ViewsLayout {
  isEditMode = $state(false);
  catalog = $state.raw<ViewCatalog>();
  /** Counts the failures, so that the same message can be shown again for a new one. */
  failures = $state(0);
  /** The dashboard that could not be loaded, where that is the last failure. */
  failedPath = $state.raw<Path>();

  /** Those that show, from the first to the last. Each loads its data by itself. */
  readonly views = new SvelteSet<PlacedView>();
  readonly #layout: NewestAnswer<ShownLayout>;
  /**
   * The layout that the user has asked for last. A change that ends later reloads this one, not the one it began in.
   */
  #wanted: { code: string; path: Path };
  readonly #running = new SvelteSet<string>();

  constructor(readonly options: ViewsLayoutOptions) {
    this.#wanted = { code: getLayout(options.type), path: [] };
    this.#layout = new NewestAnswer((signal) => this.#ask(signal), options.signal);
    void this.#layout.load();
  }

  get allowEdit(): boolean {
    return this.options.allowEdit ?? true;
  }

  /** Missing until the layout for the window's size has come. */
  get shown(): ShownLayout | undefined {
    const { answer } = this.#layout;
    return answer?.address.Layout === getLayout(this.options.type) ? answer : undefined;
  }

  /** Why the user's last step failed. */
  get errorHandling(): Reason {
    return this.#layout.errorHandling;
  }

  /** Whether a view is still to grow: any, or one of those above this one. */
  isAwaited(below?: PlacedView): boolean {
    if (this.isEditMode || this.errorHandling) return false;
    for (const view of this.views) {
      if (view === below) return false;
      if (view.data?.isAwaited) return true;
    }
    return !this.shown;
  }

  get #path(): Path {
    return this.shown?.path ?? [];
  }

  #addressOf(path: Path): LayoutAddress {
    const Layout = getLayout(this.options.type);
    return rules.hasSubDashboards ? { Layout, SubDash: path.at(-1) ?? null } : { Layout };
  }

  async #ask(signal: AbortSignal): Promise<ShownLayout> {
    const { path } = this.#wanted;
    const address = this.#addressOf(path);
    const key = JSON.stringify(address);
    try {
      const query = { ...this.options.context, ...address };
      const answer = await getDataWait<ViewLayout | null>('Views/Layout', query, signal);
      return { answer: answer ?? {}, path, address, key };
    } catch (failure) {
      if (!signal.aborted) {
        this.#wanted.path = this.#path;
        this.failedPath = path;
        this.failures++;
      }
      throw failure;
    }
  }

  #load(path = this.#wanted.path): Promise<void> {
    const code = getLayout(this.options.type);
    const hasCrossed = code !== this.#wanted.code;
    // Dropped, because a window that is resized straight back would otherwise load the views of the old sub-dashboard.
    if (hasCrossed) this.#layout.answer = undefined;
    this.#wanted = { code, path: hasCrossed ? [] : path };
    return this.#layout.load();
  }

  /** Loads the layout that shows, and the data of all its views, anew. Gives true if none of them shows `changed`. */
  async reload(changed?: Key): Promise<boolean> {
    const reloads = [...this.views].map((view) => view.reload(changed));
    const [, ...isMissing] = await Promise.all([this.#load(), ...reloads]);
    return isMissing.every((answer) => answer !== false);
  }

  /** Where the window has crossed the width, the main layout of the other size takes over. */
  async fitWindow(): Promise<void> {
    if (this.#wanted.code === getLayout(this.options.type)) return;
    this.catalog?.close();
    await this.#load();
  }

  /** Repeats the load alone: a change before it has gone through, and its own button would make it twice. */
  loadFailedPath(): Promise<void> {
    return this.#load(this.failedPath);
  }

  toggleEditMode(): void {
    this.isEditMode = !this.isEditMode;
  }

  /**
   * Runs an action of the user, and gives false if it fails. Its failure shows above the layout, and its success clears
   * the previous failure.
   */
  async attempt(step: () => unknown): Promise<boolean> {
    const before = this.failures;
    try {
      await step();
      if (this.shown && this.failures === before) this.#layout.errorHandling = '';
      return true;
    } catch (failure) {
      if (!(failure instanceof RequestFailure) || this.options.signal?.aborted) throw failure;
      this.#layout.errorHandling = getAjaxErrorText(failure);
      this.failedPath = undefined;
      this.failures++;
      return false;
    }
  }

  /** Sends a change, once however often its button is pressed, and shows the layout that `pathAfter` names. */
  async #change<Answer>(change: Change, pathAfter?: (answer: Answer) => Path): Promise<boolean> {
    const [url, body] = change;
    const request = JSON.stringify(change);
    if (this.#running.has(request)) return true;
    this.#running.add(request);
    const { code } = this.#wanted;
    try {
      return await this.attempt(async () => {
        const answer = await saveData<Answer>(url, body);
        // Where the window has crossed the width meanwhile, the change belongs to a layout that shows no more.
        if (code === this.#wanted.code) await this.#load(pathAfter?.(answer));
      });
    } finally {
      this.#running.delete(request);
    }
  }

  async openCatalog(PlaceHolder: number, InsertAfterIndex: number): Promise<void> {
    const address = this.#addressOf(this.#path);
    this.catalog?.close();
    const catalog = new ViewCatalog(address.Layout, (ViewName) => {
      const request: AddViewRequest = { ...address, ViewName, PlaceHolder, InsertAfterIndex };
      return this.#change(['Views/AddView', request]);
    });
    this.catalog = catalog;
    await this.attempt(() => catalog.open());
  }

  #removalOf(Name: string): Change {
    return ['Views/RemoveView', { ...this.#addressOf(this.#path), Name }];
  }

  removeView(name: string): Promise<boolean> {
    return this.#change(this.#removalOf(name));
  }

  isRemoving(name: string): boolean {
    return this.#running.has(JSON.stringify(this.#removalOf(name)));
  }

  openChildDashboard(name: string): Promise<void> {
    return this.#load([...this.#path, name]);
  }

  openParentDashboard(): Promise<void> {
    return this.#load(this.#path.slice(0, -1));
  }

  createChildDashboard(): Promise<boolean> {
    const path = this.#path;
    const pathAfter = (answer: (SaveResponse & { Name?: string | null }) | null) =>
      answer?.Name ? [...path, answer.Name] : path;
    return this.#change(['Views/AddSubDashboard', this.#addressOf(path)], pathAfter);
  }

  renameDashboard({ address }: ShownLayout, Caption: string): Promise<boolean> {
    return this.#change(['Views/RenameSubDashboard', { ...address, Caption }]);
  }

  #deletionOf(name: string): Change {
    return ['Views/RemoveSubDashboard', this.#addressOf([name])];
  }

  deleteChildDashboard(name: string): Promise<boolean> {
    return this.#change(this.#deletionOf(name));
  }

  isDeleting(name: string): boolean {
    return this.#running.has(JSON.stringify(this.#deletionOf(name)));
  }
}
