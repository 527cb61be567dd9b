import type { Reason } from '../../core/server/failures';
import { App } from '../../core/app.svelte';
import { store } from '../../core/session/loginData';
import { getDataWait } from '../../core/server/requests';
import { texts } from '../../core/language/texts';
import { byVersion } from '../../core/versions';
import { NewestAnswer } from './newestAnswer.svelte';

const rules = byVersion({
  '6.0': { hasUserFilters: false },
  '6.7': { hasUserFilters: true },
});

const labels = texts({ deactivate: ['Deaktivieren', 'Deactivate', 'Désactiver'] });

/** A filter that is saved on the server, the user's own or a group's. */
export interface UserFilterRecord {
  IdUserFilter: number;
  Caption: string;
  IsGroupFilter: boolean;
}

/**
 * The saved filters of a list screen and the one that the user has chosen, which is kept beyond the visit.
 * The list's request sends its `IdUserFilter`; the button is a `UserFilterButton`.
 */
export class UserFilter {
  readonly #offered = new NewestAnswer((signal) =>
    getDataWait<UserFilterRecord[] | null>('UserFilter/List', { table: this.#table }, signal),
  );
  readonly #filters = $derived(this.#offered.answer ?? []);
  /** 0 for none. */
  selectedUserFilter = $state(0);
  readonly userFilterActive = $derived(this.selectedUserFilter > 0);
  /** The value for the list's request. It is left out for a server that has no saved filters. */
  readonly IdUserFilter = $derived(rules.hasUserFilters ? this.selectedUserFilter : undefined);
  /** Whether the screen shows its filter button. */
  readonly allowUserFilter = $derived(this.userFilterActive || this.#filters.length > 0);

  /** The entries of the button's menu. */
  readonly items = $derived([
    ...(this.userFilterActive ? [{ caption: labels.deactivate, onselect: () => this.#choose(0) }] : []),
    ...this.#filters.map(({ IdUserFilter, Caption, IsGroupFilter }, index) => ({
      caption: Caption,
      checked: IdUserFilter === this.selectedUserFilter,
      closes: true,
      startsGroup: IsGroupFilter !== this.#filters[index - 1]?.IsGroupFilter,
      onselect: () => this.#choose(IdUserFilter),
    })),
  ]);

  readonly #table: number;
  readonly #screen: { readonly list: NewestAnswer<unknown> };

  /** `screen` has the list that each choice loads anew. */
  constructor(table: number, screen: { readonly list: NewestAnswer<unknown> }) {
    this.#table = table;
    this.#screen = screen;
  }

  get #key(): string {
    return `UserFilter_${this.#table}`;
  }

  /** The choice of earlier visits, 0 for none. The server may no longer have it. */
  get storedUserFilter(): number {
    return parseInt(App.readLocal(this.#key), 10) || 0;
  }

  /** Why there are no filters to choose from. */
  get errorHandling(): Reason {
    return this.#offered.answer === undefined ? this.#offered.errorHandling : '';
  }

  /** Why the menu still has its former entries. */
  get menuError(): Reason {
    return this.#offered.errorHandling;
  }

  /** At the beginning of a visit, before the list is loaded. When it fails, no filter is applied. */
  async load(visit?: AbortSignal): Promise<void> {
    if (visit) this.#offered.endWith(visit);
    this.#offered.answer = undefined;
    this.selectedUserFilter = 0;
    const settings = App.GlobalWebSettings;
    if (!rules.hasUserFilters || !settings?.IszvUser || settings.UserFilterEnabled !== true) return;
    await this.#offered.load();
    const stored = this.storedUserFilter;
    if (this.#filters.some(({ IdUserFilter }) => IdUserFilter === stored)) this.selectedUserFilter = stored;
  }

  /** Called whenever the menu opens, since colleagues may have saved or deleted filters meanwhile. */
  refresh(): Promise<void> {
    return this.#offered.load();
  }

  #choose(id: number): void {
    this.selectedUserFilter = id;
    store(this.#key, id);
    void this.#screen.list.load();
  }
}
