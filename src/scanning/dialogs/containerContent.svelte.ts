/*
 * Shows what a container holds and books the container with its content if the user wants that.
 * `bookContainerContent` fetches the rows, opens the dialog and goes by how it ends: cancelled,
 * with the server's answer to a reassignment, or with the order to book. In the last case the
 * container is recorded first and the rows follow one by one, with the session in flightcase mode
 * for that container.
 */
import { e_TransactionType } from '../../core/enumerations';
import { getDataWait } from '../../core/server/requests';
import { Prompt } from '../prompt';
import type { ContainerContentRow, LoadTransactionResponse, RowsFormData } from '../records';
import type { Booking, Outcome } from '../session/booking';
import type { LoadSession } from '../session/session.svelte';
import { isRefusal } from '../transactions';
import ContainerContentBlock from './ContainerContentBlock.svelte';

/** Asks what to do with what a container holds. Reassigning gives the server's answer to that. */
export class ContainerContentDialog extends Prompt<'book' | 'cancel' | LoadTransactionResponse> {
  readonly view = ContainerContentBlock;
  staysOpen = $state(false);

  constructor(
    readonly session: LoadSession,
    readonly idContainer: number,
    readonly rows: readonly ContainerContentRow[],
  ) {
    super();
  }

  async reassign(): Promise<void> {
    const request = {
      eTransactionType: e_TransactionType.AssignCaseContent,
      IdStockItem2JobCase: this.idContainer,
      Additional: 'CLEAR',
    };
    // The answer ends the dialog even if it is a refusal; telling the user about it is left to
    // `bookContainerContent`.
    await this.send(async () => this.end(await this.session.sendTransaction(request)));
  }
}

export async function bookContainerContent(
  booking: Booking,
  answer: LoadTransactionResponse,
): Promise<Outcome> {
  const { session } = booking;
  const { IdStockItem2Job: idContainer = 0, IdStocktype2JobGroup } = answer;
  const path = `Load/GetLoadCaseContentFormData/${answer.IdStockItem ?? 0}`;
  const content = await booking.insist(() =>
    getDataWait<RowsFormData<ContainerContentRow> | null>(path, {}, session.signal),
  );
  // A missing answer or list counts as an empty container, so the dialog still opens.
  const dialog = new ContainerContentDialog(session, idContainer, content?.List ?? []);
  const choice = await booking.prompt(dialog);
  if (choice === 'cancel') return 'cancelled';
  // What is left besides 'book' is the answer to a reassignment. A refusal is shown, and otherwise
  // the container is opened, but neither books the rows here.
  if (choice !== 'book') {
    if (isRefusal(choice)) await booking.ask(choice.Message);
    else session.enterFlightcaseMode(idContainer);
    return session.refused();
  }

  // The container is recorded before its rows, which are booked into it.
  session.booked(answer);
  for (const { Caption, IdStockType, IdStockItem, Quantity } of dialog.rows) {
    // Set again for each row, because the row before may have been a container and opened itself.
    session.enterFlightcaseMode(idContainer);
    await booking.bookRow(Caption, {
      IdStocktype2JobGroup,
      IdStockType,
      IdStockItem: IdStockItem ?? 0,
      Quantity,
    });
  }
  // The switch is read after the last row, so it decides the final mode whatever the rows have
  // done to it.
  if (dialog.staysOpen) session.enterFlightcaseMode(idContainer);
  else session.leaveFlightcaseMode();
  return 'booked';
}
