/*
 * Lets the user choose how to go on with a device that another job still holds, and sends the
 * first request of that choice. `complete` builds the request from the original one or from the
 * server's answer, sends it through the session and ends the prompt with way, request and new
 * answer together, so the caller can continue from there.
 */
import { e_ActivityFlagInfo, e_TransactionStatus, e_TransactionType } from '../../core/enumerations';
import { Prompt } from '../prompt';
import type { LoadTransaction, LoadTransactionResponse } from '../records';
import type { LoadSession } from '../session/session.svelte';
import BusyDeviceBlock from './BusyDeviceBlock.svelte';

export type Way = 'unloadFromOtherJob' | 'loadAsItem';

/** The first request of the chosen way, with what the server has said to it. */
interface Sent {
  way: Way;
  request: LoadTransaction;
  answer: LoadTransactionResponse;
}

/** Asks what to do about a device that is still out on another job. */
export class BusyDeviceDialog extends Prompt<Sent | 'cancel'> {
  readonly view = BusyDeviceBlock;
  way = $state<Way | null>(null);

  constructor(
    readonly session: LoadSession,
    readonly request: LoadTransaction,
    readonly answer: LoadTransactionResponse,
  ) {
    super();
  }

  async complete(): Promise<void> {
    const { way } = this;
    // Without a choice nothing is sent and the prompt stays open.
    if (!way) return;
    const request = way === 'loadAsItem' ? this.#loadAsItem() : this.#unloadFromOtherJob();
    await this.send(async () =>
      this.end({ way, request, answer: await this.session.sendTransaction(request) }),
    );
  }

  /**
   * The overriding fields must follow the spread. They remove the barcode and the device's id and
   * put in the item type from the answer, so the request names an item and no longer a particular
   * device.
   */
  #loadAsItem(): LoadTransaction {
    return this.session.toLoadOrUnload({
      ...this.request,
      eTransactionStatus: e_TransactionStatus.StockItemBusy,
      Barcode: null,
      IdStockType: this.answer.IdStockType,
      IdStockItem: 0,
    });
  }

  /**
   * The job comes from the answer and not from the session, because the device is unloaded from
   * the job that the server has named. The quantity is 1, as this is a single device.
   */
  #unloadFromOtherJob(): LoadTransaction {
    const { IdJobs, IdStockType, IdStockItem, IdStockItem2Job } = this.answer;
    return {
      eTransactionType: e_TransactionType.Unload,
      IdJobs,
      IdStockType,
      IdStockItem,
      IdStockItem2Job,
      Quantity: 1,
      eActivityFlag: e_ActivityFlagInfo.EarlyReturnJobPart,
    };
  }
}
