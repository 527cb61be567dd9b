import type { Component } from 'svelte';
import { textOrRethrow, type Reason } from '../../../core/server/failures';
import { layout } from '../../../core/layout.svelte';

/** What a tab's module exports. `Owner` is the open project or the open job. */
interface TabModule<Owner, Content> {
  /** Called at the first showing. The object stays as long as its owner, and its `load` is called at each showing. */
  create(owner: Owner): Content;
  /** For both layouts, and drawn only while it shows. */
  view: Component<{ content: Content }>;
  /** The content's dialogs, which stand outside of the layouts and so outlast a change of them. */
  panes?: Component<{ content: Content }>;
}

/** One line of a table of tabs. It shows in the layouts for which it has an element's id. */
export interface TabEntry<Owner> {
  id: string;
  tabId?: string;
  sectionId?: string;
  caption(): string;
  /** Without it everybody sees the tab. */
  isAllowed?(owner: Owner): boolean | undefined;
  /** What is there at once, or how to load it. */
  module: TabModule<Owner, object> | (() => Promise<TabModule<Owner, object>>);
}

/**
 * Checks at compile time that a module's object and components fit each other, and then hides the object's type, so
 * that one table can hold modules of all kinds.
 */
export const fitting = <Owner, Content extends object>(module: TabModule<Owner, Content>) =>
  module as unknown as TabModule<Owner, object>;

/** A tab of one opening of a project or job. */
export class Tab<Owner> {
  /** Missing until it is first shown. */
  loaded = $state.raw<Omit<TabModule<Owner, object>, 'create'> & { content: { load?(): unknown } }>();
  /** Why its code could not be loaded. */
  errorHandling = $state.raw<Reason>('');

  constructor(
    readonly entry: TabEntry<Owner>,
    readonly owner: Owner,
  ) {
    if (typeof entry.module !== 'function') this.#take(entry.module);
  }

  /** Makes the content without showing it. */
  async prepare(): Promise<object> {
    const { module } = this.entry;
    if (this.loaded || typeof module !== 'function') return this.loaded?.content ?? {};
    const arrived = await module();
    return this.#take(arrived);
  }

  async show(): Promise<void> {
    this.errorHandling = '';
    try {
      // No `await` if the tab is there already. Its list would be drawn first and, after a change of layout, load
      // twice.
      if (!this.loaded) await this.prepare();
    } catch (failure) {
      this.errorHandling = textOrRethrow(failure);
    }
    await this.loaded?.content.load?.();
  }

  #take({ create, view, panes }: TabModule<Owner, object>): object {
    this.loaded ??= { view, panes, content: create(this.owner) };
    return this.loaded.content;
  }
}

/** The tabs of a project or job, which are sections in the small layout. It begins on the first. */
export class TabSet<Owner> {
  readonly all: readonly Tab<Owner>[];
  /** Null while the user has closed every section. */
  #chosen: Tab<Owner> | null | undefined;
  /**
   * The tab that was open before the present one. It is the same tab if its section was only closed and opened again.
   */
  previous: Tab<Owner> | undefined;
  #last: Tab<Owner> | undefined;

  constructor(table: readonly TabEntry<Owner>[], owner: Owner) {
    this.all = table.map((entry) => new Tab(entry, owner));
    this.#chosen = $state.raw(this.all[0]);
  }

  get offered(): Tab<Owner>[] {
    return this.all.filter(
      ({ entry, owner }) =>
        (layout.isSmall ? entry.sectionId : entry.tabId) && (!entry.isAllowed || entry.isAllowed(owner)),
    );
  }

  /** The open tab. If the chosen one exists only in the other layout, it is the first. */
  get open(): Tab<Owner> | undefined {
    if (this.#chosen === null && layout.isSmall) return undefined;
    return this.offered.find((tab) => tab === this.#chosen) ?? this.offered[0];
  }

  find(id: string): Tab<Owner> | undefined {
    return this.all.find(({ entry }) => entry.id === id);
  }

  async show(id: string): Promise<void> {
    this.previous = this.#last;
    this.#chosen = this.#last = this.find(id);
    await this.#chosen?.show();
  }

  closeSection(): void {
    this.#chosen = null;
  }
}
