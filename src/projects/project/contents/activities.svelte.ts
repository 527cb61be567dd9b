/*
 * Lists the activities of one project or one job and opens the dialogs that show or add one. The
 * record given at construction fixes the table and id, which both the list request and the
 * reference of a new activity use. A save in a dialog comes back through `load` with the saved
 * key, and a failed dialog shows its text in the list, unless a caller of `activityDetails`
 * replaces these two.
 */
import { ActivityDialog, toEntries, type ActivityListEntry } from '../../../activities';
import { NewestAnswer, type Key } from '../../../common/answers/newestAnswer.svelte';
import { numbered } from '../../../common/numbered';
import { App } from '../../../core/app.svelte';
import { e_Table } from '../../../core/enumerations';
import { getAjaxErrorText } from '../../../core/server/failures';
import { layout } from '../../../core/layout.svelte';
import { getDataWait, type RequestFailure } from '../../../core/server/requests';
import type { JobDetails, ProjectDetails } from '../../records';

export { default as view } from './ActivityList.svelte';
export { default as panes } from './ActivityPanes.svelte';

/** The activities of the project or of a job. */
export class Activities {
  readonly list: NewestAnswer<ActivityListEntry[]>;
  dialog = $state.raw<ActivityDialog>();
  readonly table: 'project' | 'job';
  readonly #id: number;
  /**
   * `this.load` is looked up only when a save calls it, so this may be set up before the
   * constructor has assigned the list.
   */
  readonly #dialogOptions = { showcontacts: true, onsaved: (id: Key) => this.load(id) };

  constructor(
    readonly record: ProjectDetails | JobDetails,
    end: AbortSignal,
  ) {
    [this.table, this.#id] = 'IdJob' in record ? ['job', record.IdJob] : ['project', record.IdProject];
    this.list = new NewestAnswer((signal) => {
      const query = { table: this.table, style: layout.isSmall ? 'compact' : 'list' };
      return toEntries(getDataWait(`Activities/List2Object/${this.#id}`, query, signal));
    }, end);
  }

  get allowAdd(): boolean {
    return App.GlobalWebSettings?.AllowActivityEdit === true && !this.list.errorHandling;
  }

  /** Checks the right, because the dashboard also opens and saves activities for users who may not see their list. */
  async load(saved?: Key): Promise<boolean> {
    if (!this.record.AllowActivityView) return true;
    return this.list.loadAfterSave(saved, (rows) => rows.map(({ IdActivity }) => IdActivity));
  }

  /** A caller from another tab says itself where a failure shows and what a save has outdated. */
  activityDetails(
    IdActivity: number,
    ofCaller?: Pick<ActivityDialog['options'], 'onfail' | 'onsaved'>,
  ): Promise<void> {
    // The caller's options come last and win. With its own `onsaved`, this list reloads only if
    // the caller sees to it.
    const options = { ...this.#dialogOptions, onfail: this.#showInList, ...ofCaller };
    this.dialog = new ActivityDialog({ ...options, IdActivity });
    return this.dialog.loaded;
  }

  showAddActivity(): Promise<void> {
    const reference = {
      IdRefType: this.table === 'job' ? e_Table.TableJob : e_Table.TableProject,
      IdRefObject: this.#id,
      ActivityObject: numbered(this.record),
    };
    this.dialog = new ActivityDialog({ ...this.#dialogOptions, reference, onfail: this.#showInList });
    return this.dialog.loaded;
  }

  /**
   * An arrow function keeps `this` when the dialog calls it. While the text it sets stands,
   * `allowAdd` is false.
   */
  readonly #showInList = (failure: RequestFailure): void => {
    this.list.errorHandling = getAjaxErrorText(failure);
  };
}

export const create = ({ record, signal }: { record: ProjectDetails | JobDetails; signal: AbortSignal }) =>
  new Activities(record, signal);
