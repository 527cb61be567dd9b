import { App } from '../core/app.svelte';
import { getAjaxErrorText } from '../core/failures';
import { getData, RequestFailure } from '../core/requests';
import type { Screen, Visit } from '../core/router.svelte';
import { getLngText } from '../core/texts';
import { layout } from '../ui';
import { ActivityDialog } from './dialog.svelte';
import type { ActivityListEntry } from './records';

export { default as view } from './Activities.svelte';

/** Up to 6.4 the server calls the party `Regarding`. */
type Answer = ActivityListEntry & { Regarding?: string | null };

const toEntry = ({ Regarding, Address = Regarding, ...entry }: Answer): ActivityListEntry => ({
  ...entry,
  Address,
});

class ActivitiesController implements Screen {
  /** Missing until the first answer. */
  model = $state.raw<readonly ActivityListEntry[]>();
  /** Whether the rows are those for the small layout, which have other fields. */
  isCompact = $state(false);
  /** Why the last request failed; shows in place of the rows. */
  errorMessage = $state('');
  dialog = $state.raw<ActivityDialog>();
  #latest: { isCompact: boolean } | undefined;

  get title(): string {
    return getLngText('Aktivitäten', 'Activities', 'Activités');
  }

  get allowAddActivity(): boolean {
    return App.GlobalWebSettings?.AllowActivityEdit === true;
  }

  load(): Promise<void> {
    // Spelled as the server has always been asked when the screen opens, with the blank.
    return this.#loadList(layout.isSmall ? 'Compact ' : 'List');
  }

  reloadActivityList(): Promise<void> {
    return this.#loadList(layout.isSmall ? 'compact' : 'list');
  }

  /** The two layouts show different fields. */
  async followLayout(): Promise<void> {
    if (this.#latest?.isCompact !== layout.isSmall) await this.reloadActivityList();
  }

  async #loadList(style: string): Promise<void> {
    const request = (this.#latest = { isCompact: layout.isSmall });
    try {
      const answer = await getData<Answer[] | null>('Activities/List/', { style });
      if (this.#latest !== request) return;
      this.model = App.GlobalWebSettings?.AllowActivityView ? (answer ?? []).map(toEntry) : [];
      this.isCompact = request.isCompact;
      this.errorMessage = '';
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.#latest === request) this.errorMessage = getAjaxErrorText(failure);
    }
  }

  openActivity({ IdActivity }: Pick<ActivityListEntry, 'IdActivity'>): void {
    this.dialog = new ActivityDialog({ IdActivity, onsaved: () => this.reloadActivityList() });
  }

  showAddActivity(): void {
    this.dialog = new ActivityDialog({ onsaved: () => this.reloadActivityList() });
  }

  enter({ params: { activity_id: id = '' } }: Visit): void {
    const IdActivity = parseInt(id, 10);
    const isAllowed = App.GlobalWebSettings?.AllowActivityView === true;
    if (IdActivity > 0 && isAllowed && !this.errorMessage) this.openActivity({ IdActivity });
  }

  leave(): void {
    this.dialog = undefined;
  }
}

export const controller = new ActivitiesController();
