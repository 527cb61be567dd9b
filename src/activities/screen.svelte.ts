/*
 * Lists the activities and opens the dialog in which one is shown or added. `load` ties the list
 * to the visit and fills it; `enter` can then open the activity that the location names. Both
 * queries for the list pass through `visibleEntries`, so the right to view applies to either
 * answer. A saved dialog hands its id back to the list, which loads again.
 */
import { NewestAnswer, type Key } from '../common/answers/newestAnswer.svelte';
import { screenTitles } from '../common/screenTitles';
import { App } from '../core/app.svelte';
import { keptOverLogin } from '../core/session/interruption.svelte';
import { getData, getDataWait } from '../core/server/requests';
import type { Screen, Visit } from '../core/routing/router.svelte';
import { layout } from '../core/layout.svelte';
import { ActivityDialog } from './dialog.svelte';
import { toEntries } from './entries';
import type { ActivityListEntry } from './records';

export { default as view } from './Activities.svelte';

async function visibleEntries(answer: Promise<ActivityListEntry[] | null>): Promise<ActivityListEntry[]> {
  const entries = await toEntries(answer);
  // The right is read after the answer has come, so a change during the request counts. Without
  // the right the list is empty, not failed.
  return App.GlobalWebSettings?.AllowActivityView ? entries : [];
}

export class Controller implements Screen {
  readonly list = new NewestAnswer((signal) =>
    visibleEntries(getDataWait('Activities/List/', { style: layout.isSmall ? 'compact' : 'list' }, signal)),
  );
  dialog = $state.raw<ActivityDialog>();
  readonly drafts = keptOverLogin(this, 'dialog');

  get title(): string {
    return screenTitles.activities;
  }

  get allowAddActivity(): boolean {
    return App.GlobalWebSettings?.AllowActivityEdit === true && !this.list.errorHandling;
  }

  load(visit: Visit): Promise<void> {
    this.list.endWith(visit.signal);
    // The capitals and the trailing blank are intended: servers expect a visit's first request in this spelling.
    const query = { style: layout.isSmall ? 'Compact ' : 'List' };
    return this.list.load((signal) => visibleEntries(getData('Activities/List/', query, signal)));
  }

  reloadActivityList(saved?: Key): Promise<boolean> {
    return this.list.loadAfterSave(saved, (rows) => rows.map(({ IdActivity }) => IdActivity));
  }

  openActivity({ IdActivity }: Pick<ActivityListEntry, 'IdActivity'>): Promise<void> {
    return this.#openDialog(IdActivity);
  }

  showAddActivity(): Promise<void> {
    return this.#openDialog();
  }

  #openDialog(IdActivity?: number): Promise<void> {
    this.dialog = new ActivityDialog({ IdActivity, onsaved: (id) => this.reloadActivityList(id) });
    return this.dialog.loaded;
  }

  enter({ params: { activity_id: id = '' } }: Visit): void {
    // A dialog that the controller already holds wins over the id in the location.
    if (this.dialog) return;
    // A missing id becomes NaN, which is not greater than 0, so nothing opens; '12' opens activity
    // 12.
    const IdActivity = parseInt(id, 10);
    const isAllowed = App.GlobalWebSettings?.AllowActivityView === true;
    if (IdActivity > 0 && isAllowed && !this.list.errorHandling) void this.openActivity({ IdActivity });
  }
}
