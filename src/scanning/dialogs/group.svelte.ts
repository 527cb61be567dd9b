/*
 * Fetches the groups in which an item can be booked as soon as the dialog is constructed. The
 * first load falls back to the full list when the narrower one is empty. `groups` holds the rows,
 * and `showsAll` is read anew at each request, so a later load follows the switch.
 */
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { getDataWait } from '../../core/server/requests';
import { Prompt } from '../prompt';
import type { LoadTransactionResponse, RowsFormData, SelectGroupRow } from '../records';
import type { LoadSession } from '../session/session.svelte';
import GroupBlock from './GroupBlock.svelte';

/** Asks in which group of the job an item is to be booked; gives the group's id. */
export class GroupDialog extends Prompt<number | 'normally' | 'cancel'> {
  readonly view = GroupBlock;
  showsAll = $state(false);
  readonly groups = new NewestAnswer((signal) => this.#ask(signal), this.opening.signal);

  constructor(
    readonly session: LoadSession,
    readonly answer: LoadTransactionResponse,
  ) {
    super();
    // Asks with `showall` 0 first. If that finds nothing, the switch is turned on before the
    // second request, so that the request carries 1 and the state agrees with the rows shown. Both
    // requests share one signal and count as one load.
    void this.groups.load(async (signal) => {
      const offered = await this.#ask(signal);
      if (offered.length > 0) return offered;
      this.showsAll = true;
      return this.#ask(signal);
    });
  }

  async #ask(signal: AbortSignal): Promise<SelectGroupRow[]> {
    const { IdJobs } = this.session;
    const query = { IdJobs, IdStockType: this.answer.IdStockType, showall: Number(this.showsAll) };
    const path = 'Load/GetSelectGroupFormData/';
    return (await getDataWait<RowsFormData<SelectGroupRow> | null>(path, query, signal))?.List ?? [];
  }
}
