/** What the client does about each status with which the server answers a booking. */
import {
  e_GuiMessageOptionAction as Action,
  e_GuiMessageType,
  e_Table,
  e_TransactionStatus as Status,
  e_TransactionType,
} from '../../core/enumerations';
import { texts } from '../../core/language/texts';
import { byVersion } from '../../core/versions';
import { BusyDeviceDialog } from '../dialogs/busyDevice.svelte';
import { bookContainerContent } from '../dialogs/containerContent.svelte';
import { GroupDialog } from '../dialogs/group.svelte';
import { HoursDialog } from '../dialogs/hours.svelte';
import { scanLinkedItems } from '../dialogs/linkedScan.svelte';
import { ServiceDialog } from '../dialogs/service.svelte';
import { errorNotice, yesOrNo } from '../question';
import type { LoadTransaction, LoadTransactionResponse } from '../records';
import type { Booking, Outcome } from './booking';

/**
 * Only the English wording depends on the version. It is put between the German and the French
 * text below.
 */
const wordings = byVersion({
  '6.0': {
    hasLinkedItems:
      'The Device could not be unloaded because the linked associated items have not been scanned. Unload the Device in the Job Module.',
  },
  '6.3': {
    hasLinkedItems:
      'The Device could not be unloaded, because the linked associated Items must be scanned. Unload the Device on the Job.',
  },
});

const labels = texts({
  fillContainer: [
    'Packeinheit bestücken?',
    'Assign items to the Transport Container?',
    "Garnir l'Emballage?",
  ],
  serviceSaved: ['Service gespeichert:', 'Service saved:', 'Service enregistré\u00a0:'],
  hasLinkedItems: [
    'Das Gerät konnte nicht entladen werden, da gebundene Referenzen gescannt werden müssen. Entladen Sie das Gerät über den Job.',
    wordings.hasLinkedItems,
    "L'Appareil n'a pas pu être déchargé car des références liées doivent être scannées. Déchargement de l'appareil via le Job.",
  ],
});

type Answer = LoadTransactionResponse;
/**
 * `request` is the transaction that led to `answer`. It matters to the reactions that repeat the
 * original request instead of sending the answer back.
 */
type Reaction = (booking: Booking, answer: Answer, request: LoadTransaction) => Outcome | Promise<Outcome>;

/**
 * The reaction to each status. To answer a question, the server's answer is sent back: its status says what was asked.
 */
const reactions: Partial<Record<number, { load?: Reaction; unload?: Reaction }>> = {
  [Status.Ok]: { load: booked, unload: booked },
  [Status.Finished]: { load: finished, unload: finished },
  [Status.Stop]: { load: stopped, unload: stopped },
  [Status.SelectGroup]: { load: selectGroup, unload: selectGroup },
  [Status.StockItemStockConflict]: { load: otherStock, unload: otherStock },
  [Status.ChildsMustBeScanned]: { load: scanLinkedItems, unload: scanLinkedItems },
  [Status.FlightcaseContent]: { load: bookContainerContent, unload: bookContainerContent },
  [Status.Flightcase]: { load: container },
  [Status.Overloaded]: { load: overloaded },
  [Status.SubhireSourceExists]: { load: subhire },
  [Status.StockItemBusy]: { load: busyDevice },
  [Status.NeedServiceLoad]: { load: serviceBeforeLoad },
  [Status.NeedServiceUnload]: { unload: serviceAfterUnload },
  [Status.OperationHours]: { unload: operatingHours },
};

/**
 * Picks the reaction by status and direction. A status that is listed for the other direction only
 * counts as unexpected: operating hours, for example, are asked for when unloading and merely told
 * when loading.
 */
export async function react(booking: Booking, request: LoadTransaction, answer: Answer): Promise<Outcome> {
  const reaction = reactions[answer.eTransactionStatus]?.[booking.session.isUnload ? 'unload' : 'load'];
  return (reaction ?? unexpected)(booking, answer, request);
}

/**
 * Takes a scan back by booking the negative quantity, so 2 becomes -2. The answer does not go
 * through `react`: any status but "Ok" is told and refused, and no question of the server is
 * followed up here.
 */
export async function rescind(booking: Booking, scanned: { Quantity: number }): Promise<Outcome> {
  const { eTransactionType, IdJobs } = booking.session;
  const answer = await booking.send({ ...scanned, Quantity: -scanned.Quantity, eTransactionType, IdJobs });
  return answer.eTransactionStatus === Status.Ok ? booked(booking, answer) : unexpected(booking, answer);
}

export async function createService(booking: Booking, answer: Answer): Promise<Outcome> {
  const { session } = booking;
  const isSaved = await booking.prompt(new ServiceDialog(session, answer));
  // A service books nothing, so it ends like a refusal: no counts of the list, and no rows after it.
  const name = answer.StockItemCaption || answer.StockTypeCaption || booking.name;
  // A declined dialog yields 'cancelled', upon which `workOn` gives the count of the scan back.
  return isSaved ? session.refused(`${labels.serviceSaved} ${name}`) : 'cancelled';
}

function booked({ session }: Booking, answer: Answer): Outcome {
  // True if the scanned code was that of a job in this very session, which brings up the finish
  // dialog. Both sides are converted because ids may come as texts, as '7' and 7. A missing
  // `IdObject` becomes `NaN` and matches no job.
  const isOwnJob =
    answer.eTransactionType === e_TransactionType.Barcode &&
    answer.IdTable === e_Table.TableJob &&
    session.IdJobs.some((id) => Number(id) === Number(answer.IdObject));
  if (isOwnJob) session.showFinishedDialog('first');
  return session.booked(answer);
}

/**
 * The booking itself has succeeded, so it counts like any other. The end is only offered here, and
 * codes that are already waiting go first.
 */
function finished({ session }: Booking, answer: Answer): Outcome {
  session.offerFinish();
  return session.booked(answer);
}

async function stopped(booking: Booking, answer: Answer): Promise<Outcome> {
  // What is pressed makes no difference. The wait keeps the step from ending before the user has
  // answered.
  await booking.ask(answer.Message, [Action.Ok]);
  return booking.session.refused();
}

/**
 * Also the fallback of `react` for a status without a reaction. A status without a message is
 * refused silently, except for a server error, which is told even if the server gave no text.
 */
async function unexpected(booking: Booking, answer: Answer): Promise<Outcome> {
  if (answer.Message || answer.eTransactionStatus === Status.ServerError) await booking.ask(answer.Message);
  return booking.session.refused();
}

async function selectGroup(booking: Booking, answer: Answer): Promise<Outcome> {
  // The dialog ends with 'cancel', with 'normally' to book without a choice of group, or with the
  // group itself, which is added to the answer that goes back.
  const choice = await booking.prompt(new GroupDialog(booking.session, answer));
  if (choice === 'cancel') return 'cancelled';
  return booking.book(choice === 'normally' ? answer : { ...answer, IdStocktype2JobGroup: choice });
}

/** Moves a device to this stock. The answer is ignored, since the booking that follows shows whether it has worked. */
function transfer(booking: Booking, { IdStockItem }: LoadTransaction): Promise<unknown> {
  return booking.send({ eTransactionType: e_TransactionType.StockItemStockTransfer, IdStockItem });
}

/**
 * "Ok" and "Yes" move the device first and then book, and "No" books without moving it. Anything
 * else cancels, including the `NaN` of a question without options. The transfer has to be awaited,
 * or the booking could reach the server before it.
 */
async function otherStock(booking: Booking, answer: Answer): Promise<Outcome> {
  const action = await booking.ask(answer.Message);
  if (action === Action.Ok || action === Action.Yes) await transfer(booking, answer);
  else if (action !== Action.No) return 'cancelled';
  return booking.book(answer);
}

/**
 * Scanning the open container again closes it: with 33 open, an answer with 33 leaves the mode,
 * while one with 40 asks and on "Yes" makes 40 the open container. The container itself counts as
 * booked in each case, even after "No".
 */
async function container(booking: Booking, answer: Answer): Promise<Outcome> {
  const { session } = booking;
  // The default equals the value that the session has while no container is open. An answer
  // without this id therefore takes the leaving branch and asks nothing.
  const { IdStockItem2Job = 0 } = answer;
  const question = { Message: labels.fillContainer, eMessageType: e_GuiMessageType.Question };
  if (session.idStockItemFlighcase === IdStockItem2Job) session.leaveFlightcaseMode();
  else if ((await booking.ask({ ...question, Options: yesOrNo() })) === Action.Yes) {
    session.enterFlightcaseMode(IdStockItem2Job);
  }
  return session.booked(answer);
}

/**
 * Needs two requests after a "Yes": the first edits the job's entry with the values of the answer,
 * the second books. If the edit is not answered with "Ok", its message is told and the code is
 * cancelled without booking.
 */
async function overloaded(booking: Booking, answer: Answer, request: LoadTransaction): Promise<Outcome> {
  const { IdJobs, IdStockType, IdStocktype2JobGroup, Quantity } = answer;
  if ((await booking.ask(answer.Message)) !== Action.Yes) return 'cancelled';
  const eTransactionType = e_TransactionType.EditStockType2Job;
  const edited = await booking.send({
    eTransactionType,
    IdJobs,
    IdStockType,
    IdStocktype2JobGroup,
    Quantity,
  });
  if (edited.eTransactionStatus === Status.Ok) {
    // Repeats the original request, not the answer. The added status tells the server which
    // question has been settled.
    return booking.book({ ...request, eTransactionStatus: Status.Overloaded });
  }
  await booking.ask(edited.Message);
  return 'cancelled';
}

async function subhire(booking: Booking, answer: Answer): Promise<Outcome> {
  return (await booking.ask(answer.Message)) === Action.Ok ? booking.book(answer) : 'cancelled';
}

/** A device that goes to the workshop is not loaded. */
async function serviceBeforeLoad(booking: Booking, answer: Answer): Promise<Outcome> {
  const action = await booking.ask(answer.Message, [Action.Yes, Action.No, Action.Cancel]);
  if (action === Action.Yes) return createService(booking, answer);
  // "No" refuses the service, not the loading: the answer goes back with its status and the device
  // is booked.
  return action === Action.No ? booking.book(answer) : 'cancelled';
}

/** The device is unloaded by now, whatever the user answers. */
async function serviceAfterUnload(booking: Booking, answer: Answer): Promise<Outcome> {
  // Counted before the question, so that neither a "No" nor a cancelled service dialog can undo
  // it. For the same reason the result of `createService` is dropped: its 'cancelled' would make
  // `workOn` give the count back.
  booking.session.booked(answer);
  if ((await booking.ask(answer.Message)) === Action.Yes) await createService(booking, answer);
  return 'booked';
}

async function operatingHours(booking: Booking, answer: Answer): Promise<Outcome> {
  // The dialog yields either 'cancel' or the server's answer to the stored hours. That answer may
  // in turn ask for a service, which is followed up; with any other status the device counts as
  // booked.
  const stored = await booking.prompt(new HoursDialog(booking, answer));
  if (stored === 'cancel') return 'cancelled';
  if (stored.eTransactionStatus === Status.NeedServiceUnload) return serviceAfterUnload(booking, stored);
  return booking.session.booked(stored);
}

/**
 * The dialog sends the chosen request itself and hands back that request with its answer. For
 * 'loadAsItem' the answer is treated like that of a normal booking. Otherwise it belongs to an
 * unload from the other job, and the original request is repeated only once that unload is
 * through.
 */
async function busyDevice(booking: Booking, answer: Answer, request: LoadTransaction): Promise<Outcome> {
  const sent = await booking.prompt(new BusyDeviceDialog(booking.session, request, answer));
  if (sent === 'cancel') return 'cancelled';
  if (sent.way === 'loadAsItem') return react(booking, sent.request, sent.answer);
  if (!(await isUnloadedElsewhere(booking, sent.request, sent.answer))) return 'cancelled';
  // Built from the first `request`, since `sent.request` is the unload. The status marks the
  // question about the busy device as answered.
  return booking.book({ ...request, eTransactionStatus: Status.StockItemBusy });
}

/** Follows the unload of a busy device from its other job to the end. */
async function isUnloadedElsewhere(
  booking: Booking,
  request: LoadTransaction,
  answer: Answer,
): Promise<boolean> {
  switch (answer.eTransactionStatus) {
    case Status.Stop:
    case Status.ServerError:
      await booking.ask(answer.Message);
      return false;
    case Status.ChildsMustBeScanned:
      await booking.ask(errorNotice(labels.hasLinkedItems));
      return false;
    case Status.NeedServiceUnload:
      // The service is optional. The device is already unloaded at this point, so the loading goes
      // on after "No" as well.
      if ((await booking.ask(answer.Message)) === Action.Yes) await createService(booking, answer);
      return true;
    case Status.OperationHours:
      // Cancelled hours mean that the unload did not go through, so the device must not be loaded.
      return (await operatingHours(booking, answer)) === 'booked';
    // The unload is repeated after any answer, with a transfer before it only on "Yes". Its new
    // answer runs through the same switch, so a service or hours asked for after the conflict are
    // still handled.
    case Status.StockItemStockConflict: {
      if ((await booking.ask(answer.Message)) === Action.Yes) await transfer(booking, request);
      const again = { ...request, eTransactionStatus: Status.StockItemStockConflict };
      return isUnloadedElsewhere(booking, again, await booking.send(again));
    }
    default:
      return true;
  }
}
