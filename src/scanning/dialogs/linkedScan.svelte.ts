/*
 * Counts the items linked to a parent and then books the parent with them. While the dialog shows,
 * its `count` loop takes scans and button presses from the session's queue, one after the other.
 * Each scan is sent to the server to be identified and then counted in the table by `countScan`,
 * or its count is given back. When the user finishes, `scanLinkedItems` books the parent first
 * and, if that succeeds, the rows of the table.
 */
import { commonLabels } from '../../common/labels';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { Opening } from '../../common/opening.svelte';
import {
  e_GuiMessageOptionAction as Action,
  e_GuiMessageType,
  e_TransactionType,
} from '../../core/enumerations';
import { getDataWait } from '../../core/server/requests';
import { texts } from '../../core/language/texts';
import { byVersion } from '../../core/versions';
import { errorNotice, okOption } from '../question';
import type { GuiMessageOption, LoadTransactionResponse, RowsFormData, ScanChildRow } from '../records';
import { Booking, unlessDropped, type Outcome } from '../session/booking';
import { Counter } from '../session/counter.svelte';
import type { LoadSession } from '../session/session.svelte';
import type { LinkedItemsPress, Scan } from '../session/steps';
import { countScan, isComplete, rowsToBook, transactionOfParent, type Completion } from './linkedItems';
import LinkedScanBlock from './LinkedScanBlock.svelte';

/**
 * A later version lists just the wordings that differ from those before it.
 */
const wordings = byVersion({
  '6.0': {
    parentIsNoDevice:
      'A Linked Associated Item can only be assigned as a Device if the main item is also loaded as a device.',
    complete: 'The  Associated Item is already completely assigned.',
    leaveMissing: 'Do not unload the missing amount',
  },
  '6.3': {
    parentIsNoDevice:
      'A Linked Associated Item can only be assigned as a Device if the main Item is also loaded as a Device.',
    complete: 'The  Associated Item has already been completely assigned.',
  },
  '6.4': { complete: 'The  Associated Item is already completely assigned.' },
  '6.5': { leaveMissing: 'Do not unload the missing parts' },
});

/**
 * The first four keys are the refusals of `countScan`, which `#countScan` uses to index this
 * object, so they have to be renamed together. Each entry holds German, English and French in this
 * order.
 */
const labels = texts({
  parentIsNoDevice: [
    'Ein gebundener Referenzartikel kann nur als Gerät zugeordnet werden wenn der Hauptartikel auch als Gerät geladen wurde.',
    wordings.parentIsNoDevice,
    "Un article associé ne peut être attribué à un appareil que si l'article principal est également chargé en tant qu'appareil.",
  ],
  notLinked: [
    'Dieser Artikel ist nicht als gebundener Referenzartikel gebucht.',
    'This Item was not booked as a Linked Associated Item.',
    "Cet article n'est pas enregistré comme article associé.",
  ],
  complete: [
    'Der Referenzartikel ist bereits komplett bestückt.',
    wordings.complete,
    "L'article associé est déjà entièrement équipé.",
  ],
  alreadyCounted: [
    'Das Gerät wurde bereits ausgewählt.',
    'The Device has already been selected.',
    "L'appareil a déjà été sélectionné.",
  ],
  quickLoad: [
    'Alle nicht vollständig geladen Referenzartikel werden schnellgeladen.',
    'All Associated Items that were not completely loaded will be quick loaded.',
    'Tous les articles associés qui ne sont pas entièrement chargés seront rapidement chargés.',
  ],
  notAllUnloaded: [
    'Es sind noch nicht alle gebundenen Referenzen entladen.',
    'There are still Linked Associated Items that have not been unloaded.',
    'Toutes les références liées ne sont pas encore déchargées.',
  ],
  selectAction: [
    'Wählen Sie eine Aktion zum Fortfahren.',
    'Select an action to continue.',
    'Choisir une action pour continuer.',
  ],
  quickUnload: ['Referenzen schnellentladen', 'References quick unload', 'Références décharge rapide'],
  leaveMissing: ['Fehlmenge nicht entladen', wordings.leaveMissing, 'Manque non déchargé'],
});

/** Counts the items that are linked to a parent. While it shows, the session's codes are its own. */
export class LinkedScanDialog extends Opening {
  readonly view = LinkedScanBlock;
  /**
   * A scan that turns out not to count is given back to this counter.
   */
  readonly counter = new Counter();
  /**
   * The answer is undefined until a load has succeeded, and `count` takes no scan before that.
   */
  readonly table = new NewestAnswer((signal) => this.#askForRows(signal), this.signal);
  /** A button that waits for the codes before it. */
  pressed = $state<LinkedItemsPress>();

  constructor(
    readonly booking: Booking,
    readonly parent: LoadTransactionResponse,
  ) {
    super();
  }

  get session(): LoadSession {
    return this.booking.session;
  }

  /**
   * The press goes through the queue like a scan, so the codes scanned before it are counted
   * first. Further presses are ignored until the loop has dealt with this one; otherwise an
   * impatient user would queue the same action twice.
   */
  press(press: LinkedItemsPress): void {
    if (this.pressed) return;
    this.pressed = press;
    this.session.queue.add({ kind: 'linkedItems', press });
  }

  /** Ends with how the user wants the table booked, if at all. */
  async count(): Promise<Completion | undefined> {
    await this.#loadTable();
    for (;;) {
      // Read anew in each round, because a counted scan or a retry puts another array in its
      // place.
      const rows = this.table.answer;
      // Without a table, scans stay in the queue and only the buttons get through. A successful
      // retry then lets the waiting codes be counted.
      const step = await this.session.queue.take(
        ({ kind }) => kind === 'linkedItems' || (kind === 'scan' && rows !== undefined),
      );
      if (step.kind === 'scan' && rows) await this.#countScan(rows, step);
      if (step.kind !== 'linkedItems') continue;

      if (step.press === 'cancel') return undefined;
      if (step.press === 'retry') await this.#loadTable();
      // Finishing without a table gives undefined, so the loop goes on as it does when the user
      // withdraws the question.
      const completion = step.press === 'finalize' && rows && (await this.#askHowToComplete(rows));
      if (completion) return completion;
      // Reached after a retry or a withdrawn finish; it makes the buttons usable again.
      this.pressed = undefined;
    }
  }

  /** An expired session is passed to the page's handler, not thrown: the counting has to go on after the login. */
  #loadTable(): Promise<void> {
    return this.table.load().catch((failure) => reportError(failure));
  }

  async #askForRows(signal: AbortSignal): Promise<readonly ScanChildRow[]> {
    const path = `Load/GetScanChildsFormData/${this.parent.IdStockType2Job ?? 0}`;
    const query = { parentquantity: this.parent.Quantity, unload: this.session.kind.unload };
    // A missing list becomes an empty table, not undefined. Scans are then taken and refused as
    // not linked, instead of waiting.
    return (await getDataWait<RowsFormData<ScanChildRow> | null>(path, query, signal))?.List ?? [];
  }

  async #countScan(rows: readonly ScanChildRow[], { name: Barcode, count }: Scan): Promise<void> {
    const request = { Barcode, Quantity: count.Quantity, eTransactionType: e_TransactionType.Barcode };
    // A booking of its own, made with the scanned code, so that identifying it is kept apart from
    // the parent's booking.
    const booking = new Booking(this.session, Barcode);
    const scanned = await unlessDropped(booking.send(request));
    // A dropped request has identified nothing, so the count is taken back and the table stays as
    // it was.
    if (scanned === 'cancelled') return this.counter.giveBack(count);
    const counted = countScan(rows, this.parent, scanned);
    if (typeof counted === 'string') {
      // Given back before the message is shown, because `ask` waits for the user and the counter
      // would be too high meanwhile.
      this.counter.giveBack(count);
      await booking.ask(errorNotice(labels[counted]));
    } else {
      // `countScan` returns a new array and leaves the old one alone, so the table changes by this
      // assignment.
      this.table.answer = counted;
      this.session.lastCounted = scanned;
    }
  }

  async #askHowToComplete(rows: readonly ScanChildRow[]): Promise<Completion | undefined> {
    const { session } = this;
    // With nothing missing there is no question. For an unload, the scanned amount then equals the
    // needed one.
    if (isComplete(rows)) return session.isUnload ? 'unload' : 'load';
    const cancel = { Caption: commonLabels.LabelCancel, Action: Action.Cancel };
    const warn = (Message: string, ...options: GuiMessageOption[]) =>
      this.booking.ask({ Message, eMessageType: e_GuiMessageType.Warning, Options: [...options, cancel] });

    // Agreeing gives 'load', which goes by what is needed and not by what was scanned: if 2 of 5
    // pieces were scanned, all 5 are meant.
    if (!session.isUnload)
      return (await warn(labels.quickLoad, okOption())) === Action.Ok ? 'load' : undefined;
    const action = await warn(
      `${labels.notAllUnloaded}\n${labels.selectAction}`,
      { Caption: labels.quickUnload, Action: Action.Yes },
      { Caption: labels.leaveMissing, Action: Action.No },
    );
    // Cancel has to be sorted out first, as the next line takes everything but Yes for 'unload'.
    // With 2 of 5 pieces scanned, Yes books 5 with the quick flag and No books the 2.
    if (action === Action.Cancel) return undefined;
    return action === Action.Yes ? 'quickUnload' : 'unload';
  }
}

export async function scanLinkedItems(booking: Booking, parent: LoadTransactionResponse): Promise<Outcome> {
  const dialog = new LinkedScanDialog(booking, parent);
  // The dialog shows for as long as `count` runs, and nothing of the table is booked before it has
  // ended.
  const completion = await booking.session.show(dialog, () => dialog.count());
  if (!completion) return 'cancelled';
  const outcome = await booking.book(transactionOfParent(parent));
  // The rows refer to the parent, so none of them is sent unless the parent was booked.
  if (outcome !== 'booked') return outcome;
  for (const { caption, transaction } of rowsToBook(dialog.table.answer ?? [], parent, completion)) {
    await booking.bookRow(caption, transaction);
  }
  // This is the parent's outcome; what becomes of a single row does not change it.
  return outcome;
}
