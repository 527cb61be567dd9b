/*
 * Carries out a single step of a session, from a scanned code to the closing of a container. A
 * scan is dispatched by the mode stored with it, so a later change of mode does not affect codes
 * that are still waiting. Scans and picks end in an `Outcome`, and 'cancelled' is the one that
 * returns their count to the counter. Modes that book nothing, such as opening an object,
 * therefore report 'cancelled' too.
 */
import { e_LoadGeneralModeState as Mode, e_TransactionType } from '../../core/enumerations';
import { texts } from '../../core/language/texts';
import { FinishDialog } from '../dialogs/finish.svelte';
import { lookUp, lookupLabels, pathOfObject } from '../lookup';
import { errorNotice } from '../question';
import type { LoadTransaction } from '../records';
import { rules } from '../rules';
import { Booking, unlessDropped, type Outcome } from './booking';
import type { Count } from './counter.svelte';
import type { LoadSession } from './session.svelte';
import { createService, rescind } from './statuses';

const labels = texts({
  notDetected: ['Barcode wurde nicht erkannt', 'Barcode not detected', 'Code-barres non reconnu'],
});

/** With the mode and the count of the moment when it was entered. */
export interface Scan {
  kind: 'scan';
  name: string;
  mode: number;
  count: Count;
}

/** A button of the linked items, which comes after the codes that were scanned before it. */
export type LinkedItemsPress = 'finalize' | 'cancel' | 'retry';

/** What waits its turn in a session. */
export type Step =
  | Scan
  | { kind: 'pick'; name: string; item: Pick<LoadTransaction, 'IdStockType' | 'IdStockItem'>; count: Count }
  | { kind: 'finish' | 'closeContainer'; name?: undefined }
  | { kind: 'linkedItems'; name?: undefined; press: LinkedItemsPress };

/** Ends when the step is through with all its questions and rows. */
export async function workOn(session: LoadSession, step: Step): Promise<void> {
  // A 'linkedItems' step matches none of these branches and ends at once.
  if (step.kind === 'finish') await unlessDropped(FinishDialog.open(session));
  else if (step.kind === 'closeContainer') session.leaveFlightcaseMode();
  else if (step.kind === 'scan' || step.kind === 'pick') {
    const booking = new Booking(session, step.name);
    const { Quantity } = step.count;
    const outcome =
      step.kind === 'scan'
        ? unlessDropped(dispatch(booking, step))
        : booking.book({ ...step.item, Quantity });
    // Hands back the very count that was taken on entry, not the current one, which may have
    // changed while the step waited.
    if ((await outcome) === 'cancelled') session.counter.giveBack(step.count);
  }
}

/**
 * Service mode has to find out first what the code means, so it is sent as a plain barcode
 * transaction. An answer with a stock type or a stock item opens the service dialog.
 */
async function dispatch(booking: Booking, { name: Barcode, mode, count }: Scan): Promise<Outcome> {
  const scanned = { Barcode, Quantity: count.Quantity };
  if (mode === Mode.RecingEnabled) return rescind(booking, scanned);
  if (mode === Mode.InfoEnabled) return openObject(booking, Barcode);
  if (mode !== Mode.ServiceEnabled) return booking.book(scanned);
  const answer = await booking.send({ ...scanned, eTransactionType: e_TransactionType.Barcode });
  if (answer.IdStockType || answer.IdStockItem) return createService(booking, answer);
  // An `IdTable` means that the server knows the code, but as something that cannot have a
  // service. Without it, the server's own message is told.
  await booking.ask(answer.IdTable ? errorNotice(lookupLabels.notAllowed) : answer.Message);
  return 'cancelled';
}

async function openObject(booking: Booking, code: string): Promise<Outcome> {
  const { session } = booking;
  const lookup = await booking.insist(() => lookUp(code, session.signal));
  // `path` is false if nothing was found, and may be empty for an object without a page. Both go
  // on to the messages below.
  const path = lookup.outcome === 'found' && pathOfObject(lookup.object);
  if (path) session.leaveFor(path);
  else if (lookup.outcome === 'notFound') await booking.ask(errorNotice(lookup.text));
  else if (lookup.outcome === 'found' && rules.tellsNotFound) {
    await booking.ask(errorNotice(lookup.object.Caption));
  } else await booking.ask(errorNotice(labels.notDetected));
  return 'cancelled';
}
