/*
 * Ends a session by an optional closing booking and an optional delivery note. `open` fetches the
 * form that says what the server permits, and the dialog keeps the user's choices in `input`; the
 * getters combine both into what counts. On completion the closing booking goes first, and its
 * refusal stops everything after it. Printing is then started, the session forgotten and the start
 * screen opened. Because the dialog can be closed while a request runs, messages go either to the
 * user directly or to the page.
 */
import { startOfDay } from '../../common/time/dates';
import { e_ActivityFlagInfo as Flag, e_TransactionStatus, e_TransactionType } from '../../core/enumerations';
import { getAjaxErrorText, textOrRethrow, type Reason } from '../../core/server/failures';
import { pageMessage } from '../../core/pageMessage.svelte';
import { getDataWait } from '../../core/server/requests';
import { getTicks, json2date } from '../../core/server/wireDates';
import { labels as shared } from '../labels';
import { Prompt } from '../prompt';
import type { FinishDialogFormData, JobId, LoadTransaction, LoadTransactionResponse } from '../records';
import { Booking } from '../session/booking';
import type { LoadSession } from '../session/session.svelte';
import { isRefusal, postTransaction } from '../transactions';
import FinishBlock from './FinishBlock.svelte';

/** Ends a session: with the check-out or check-in, the delivery note, or both. */
export class FinishDialog extends Prompt<void> {
  readonly view = FinishBlock;
  readonly input;

  constructor(
    readonly booking: Booking,
    readonly form: Partial<FinishDialogFormData>,
  ) {
    super();
    // The first option of the form is preselected, or null if there is none. The day starts as
    // today's midnight, and all switches are off, so nothing is booked or printed unless the user
    // asks for it.
    this.input = $state({
      books: false,
      option: form.Options?.[0]?.Value ?? null,
      day: startOfDay(new Date()) as Date | null,
      updatesDate: false,
      includesDrains: false,
      prints: false,
    });
  }

  static async open(session: LoadSession): Promise<void> {
    const query = { idjobs: session.IdJobs, unload: session.kind.unload };
    const booking = new Booking(session, shared.LabelComplete);
    const form = await booking.insist(() =>
      getDataWait<FinishDialogFormData | null>('Load/GetFinishDialogFormData', query, session.signal),
    );
    // An empty answer becomes an empty form, which makes options, date and drains unavailable but
    // still lets the session be ended.
    await booking.prompt(new FinishDialog(booking, form ?? {}));
  }

  get session(): LoadSession {
    return this.booking.session;
  }

  /**
   * The option is compared with null and not tested for truth, so an option with the value 0 would
   * count too.
   */
  get hasOptions(): boolean {
    return this.input.books && this.form.OptionsEnabled === true && this.input.option !== null;
  }

  get mayUpdateDate(): boolean {
    return Boolean(this.input.books && this.form.SetCheckInDateVisible && this.form.SetCheckInDateEnabled);
  }

  get mayIncludeDrains(): boolean {
    return Boolean(this.input.books && this.form.IncludeDrainsVisible && this.form.IncludeDrainsEnabled);
  }

  // What is hidden or disabled keeps its choice for when it comes back, and does not count meanwhile.

  get updatesDate(): boolean {
    return this.mayUpdateDate && this.input.updatesDate;
  }

  get includesDrains(): boolean {
    return this.mayIncludeDrains && this.input.includesDrains;
  }

  get needsDay(): boolean {
    return this.hasOptions && this.input.option === Flag.JobForMissingItems;
  }

  /**
   * If the date is to be updated, no day before today is accepted; otherwise the form's own
   * minimum holds. An empty result of `json2date` is passed on as it is.
   */
  get earliestDay(): Date | null {
    const earliest = this.updatesDate ? new Date() : json2date(this.form.MinDate);
    return earliest && startOfDay(earliest);
  }

  cancel(): void {
    this.end();
    void this.session.list.load();
  }

  async completeFinishDialog(): Promise<void> {
    const { session } = this;
    const { books, prints } = this.input;
    const finish = async (): Promise<void> => {
      // `answer` is false when nothing is to be booked, which skips the check of the status and
      // goes straight on to printing.
      const answer = books && (await session.sendTransaction(this.#closingBooking()));
      if (answer && answer.eTransactionStatus !== e_TransactionStatus.Ok) {
        // The dialog may have been closed while the request ran. The refusal is then appended to
        // the page's message. Either way the return keeps the session, and no note is printed.
        if (this.isOpen) await this.booking.ask(answer.Message);
        else tellOnPage(shared.LabelComplete, textOf(answer));
        return;
      }
      // Not awaited, so leaving does not wait for the printer. The jobs are handed over before the
      // session is forgotten.
      if (prints) void printDeliveryNote(session.IdJobs);
      session.forget();
      // If the dialog was closed meanwhile, the user is left on the present screen.
      if (this.isOpen) session.leaveFor('/barcodescan', 'replace');
    };
    await this.send(finish, { staysOpen: true });
  }

  /**
   * Uses the getters and not the raw switches, so a hidden choice adds 0. The flags are summed: an
   * option with drains but without a date gives the option plus `IncludeDrainStockType`.
   * `Additional` is left out entirely unless the option needs a day and one is set, since
   * spreading false or null adds no field.
   */
  #closingBooking(): LoadTransaction {
    const { option, day } = this.input;
    return {
      IdJobs: this.session.IdJobs,
      eTransactionType: this.session.isUnload ? e_TransactionType.Checkin : e_TransactionType.CheckOut,
      eActivityFlag:
        (this.hasOptions ? (option ?? 0) : 0) +
        (this.includesDrains ? Flag.IncludeDrainStockType : 0) +
        (this.updatesDate ? Flag.SetDate : 0),
      ...(this.needsDay && day && { Additional: getTicks(startOfDay(day)) }),
    };
  }
}

const textOf = ({ Message }: LoadTransactionResponse) => Message?.Message || getAjaxErrorText(undefined);

/** Appends to the page's message, which may be naming codes that were not sent. */
function tellOnPage(subject: string, text: Reason): void {
  // The trim removes the leading space that arises when the page shows no message yet.
  pageMessage.show(`${pageMessage.text} ${subject}: ${text}`.trim());
}

/** Runs in the background, so a failure is shown by the page. */
async function printDeliveryNote(IdJobs: readonly JobId[]): Promise<void> {
  try {
    const answer = await postTransaction({ IdJobs, eTransactionType: e_TransactionType.Print });
    if (isRefusal(answer)) tellOnPage(shared.LabelPrintDeliveryNote, textOf(answer));
  } catch (failure) {
    tellOnPage(shared.LabelPrintDeliveryNote, textOrRethrow(failure));
  }
}
