/*
 * Lists the fixed costs of one job and opens the dialog for one of them. The dialog reports back
 * into the list: a save loads it again, and a failed opening becomes its error.
 */
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { getAjaxErrorText } from '../../core/server/failures';
import { layout } from '../../core/layout.svelte';
import { getDataWait } from '../../core/server/requests';
import type { JobDetails } from '../records';
import { FixedCostDialog } from './fixedCostDialog.svelte';
import type { FixedCostListEntry } from './records';

/** What is booked on a job beside items and resources, such as hotels and tolls. */
export class FixedCosts {
  /**
   * The job and the layout are read at each load, so a reload follows a changed screen size.
   */
  readonly list = new NewestAnswer((signal) =>
    getDataWait<FixedCostListEntry[] | null>(
      `FixedCosts/List2Job/${this.job.IdJob}`,
      { style: layout.isSmall ? 'compact' : 'list' },
      signal,
    ),
  );
  dialog = $state.raw<FixedCostDialog>();

  constructor(
    readonly job: JobDetails,
    signal: AbortSignal,
  ) {
    this.list.endWith(signal);
  }

  /**
   * A failed opening of the dialog sets the same error, so it stops adding too.
   */
  get allowAdd(): boolean {
    return this.job.AllowFixedCostEdit === true && !this.list.errorHandling;
  }

  load(): Promise<void> {
    return this.list.load();
  }

  /** Without an id the user enters a new one. */
  open(IdFixedCost?: number): Promise<void> {
    this.dialog = new FixedCostDialog({
      IdFixedCost,
      IdJob: this.job.IdJob,
      onsaved: (id) => this.list.loadAfterSave(id),
      onfail: (failure) => (this.list.errorHandling = getAjaxErrorText(failure)),
    });
    return this.dialog.loaded;
  }
}
