import { getAjaxErrorText } from '../../core/failures';
import { RequestFailure } from '../../core/requests';
import type { LoadTransaction, LoadTransactionResponse } from '../records';
import type { LoadSession } from './session.svelte';
import { react } from './statuses';

export type Outcome = 'booked' | 'refused' | 'cancelled';

/** The user has given up a request that failed, and with it the scan or row that it belonged to. */
class Dropped extends Error {}

export async function unlessDropped<Result>(steps: Promise<Result>): Promise<Result | 'cancelled'> {
  try {
    return await steps;
  } catch (failure) {
    if (failure instanceof Dropped) return 'cancelled';
    throw failure;
  }
}

/** The requests of one scan, pick or row, which the user knows by its `name`. */
export class Booking {
  constructor(
    readonly session: LoadSession,
    readonly name: string,
  ) {}

  /** Loads or unloads, with all the questions and rows that this leads to. */
  book(transaction: LoadTransaction): Promise<Outcome> {
    const request = this.session.toLoadOrUnload(transaction);
    return unlessDropped(this.send(request).then((answer) => react(this, request, answer)));
  }

  /** One of the rows that this booking has led to. */
  bookRow(caption: string | null | undefined, transaction: LoadTransaction): Promise<Outcome> {
    return new Booking(this.session, caption || this.name).book(transaction);
  }

  send(transaction: LoadTransaction): Promise<LoadTransactionResponse> {
    return this.insist(() => this.session.sendTransaction(transaction));
  }

  /** A request that has failed may have been booked all the same: only the user can have it sent again. */
  async insist<Answer>(request: () => Promise<Answer>): Promise<Answer> {
    for (;;) {
      try {
        return await request();
      } catch (failure) {
        if (!(failure instanceof RequestFailure)) throw failure;
        if ((await this.session.haltAt(this.name, getAjaxErrorText(failure))) === 'drop') throw new Dropped();
      }
    }
  }
}
