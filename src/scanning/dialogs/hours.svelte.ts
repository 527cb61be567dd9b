import { texts } from '../../core/language/texts';
import { parseNumber } from '../../core/language/typedTexts';
import { e_TransactionType } from '../../core/enumerations';
import { Prompt } from '../prompt';
import type { LoadTransactionResponse } from '../records';
import type { Booking } from '../session/booking';
import { isRefusal } from '../transactions';
import HoursBlock from './HoursBlock.svelte';

const labels = texts({
  needsNumber: ['Bitte eine Zahl eingeben.', 'Enter a number.', 'Saisissez un nombre.'],
});

/** Asks for the reading of a device's hours counter; gives the server's answer to it. */
export class HoursDialog extends Prompt<LoadTransactionResponse | 'cancel'> {
  readonly view = HoursBlock;
  operationHoursValue: string;

  constructor(
    readonly booking: Booking,
    readonly answer: LoadTransactionResponse,
  ) {
    super();
    const last = String(answer.Additional ?? '');
    this.operationHoursValue = $state(String(/^\s*[-+]?\d+(\.\d*)?\s*$/.test(last) ? parseInt(last, 10) : 1));
  }

  addHours(amount: number): void {
    const hours = this.#read();
    if (hours !== undefined) this.operationHoursValue = String(hours + amount);
  }

  async complete(): Promise<void> {
    const { session } = this.booking;
    const Quantity = this.#read();
    if (Quantity === undefined) return;
    const store = async (): Promise<void> => {
      const stored = await session.sendTransaction({
        eTransactionType: e_TransactionType.SetOperationHours,
        Quantity,
        IdStockItem: this.answer.IdStockItem,
        IdJobs: session.IdJobs,
      });
      if (isRefusal(stored)) await this.booking.ask(stored.Message);
      else this.end(stored);
    };
    await this.send(store, { staysOpen: true });
  }

  /** The whole hours; a text that is no number is marked. */
  #read(): number | undefined {
    const hours = parseNumber(this.operationHoursValue);
    this.errors.mark(hours === undefined ? { Quantity: labels.needsNumber } : null);
    return hours === undefined ? undefined : Math.trunc(hours);
  }
}
