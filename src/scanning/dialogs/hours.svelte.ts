/*
 * Asks for a device's operating hours and stores them on the server. The field starts from the
 * last reading in the server's answer, `addHours` raises it, and `complete` sends it. A refusal is
 * shown and leaves the dialog open for another try, while success ends it with the answer.
 */
import { e_TransactionType } from '../../core/enumerations';
import { Prompt } from '../prompt';
import type { LoadTransactionResponse } from '../records';
import type { Booking } from '../session/booking';
import { isRefusal } from '../transactions';
import HoursBlock from './HoursBlock.svelte';

/** Asks for the reading of a device's hours counter; gives the server's answer to it. */
export class HoursDialog extends Prompt<LoadTransactionResponse | 'cancel'> {
  readonly view = HoursBlock;
  operationHoursValue: number | null;
  /** Where the reading is typed. */
  field = $state.raw<HTMLInputElement | null>(null);

  constructor(
    readonly booking: Booking,
    readonly answer: LoadTransactionResponse,
  ) {
    super();
    const last = String(answer.Additional ?? '');
    // Only a plain decimal number is taken over, cut to whole hours: '120.7' gives 120. An empty
    // text or '120,7' does not match and gives 1.
    this.operationHoursValue = $state(/^\s*[-+]?\d+(\.\d*)?\s*$/.test(last) ? parseInt(last, 10) : 1);
  }

  addHours(amount: number): void {
    // Adds only if the input passes its check. `Number` turns an empty field into 0, so the sum is
    // a number in any case.
    if (this.errors.check()) this.operationHoursValue = Number(this.operationHoursValue) + amount;
  }

  async complete(): Promise<void> {
    const { session } = this.booking;
    const store = async (): Promise<void> => {
      const stored = await session.sendTransaction({
        eTransactionType: e_TransactionType.SetOperationHours,
        Quantity: Number(this.operationHoursValue),
        IdStockItem: this.answer.IdStockItem,
        IdJobs: session.IdJobs,
      });
      if (isRefusal(stored)) await this.booking.ask(stored.Message);
      else this.end(stored);
    };
    await this.send(store, { staysOpen: true });
  }
}
