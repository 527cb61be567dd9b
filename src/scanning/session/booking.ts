import { getAjaxErrorText } from '../../core/server/failures';
import { AccTErr, LoggedOut, RequestFailure } from '../../core/server/requests';
import type { Prompt } from '../prompt';
import { Question } from '../question';
import type { GuiMessage, LoadTransaction, LoadTransactionResponse } from '../records';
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

  prompt<Result>(prompt: Prompt<Result>): Promise<Result> {
    prompt.subject = this.name;
    return this.session.show(prompt, () => prompt.result);
  }

  /** Gives the action of the pressed option. If `actions` is given, only the options with these can be pressed. */
  ask(message: GuiMessage | null | undefined, actions?: readonly number[]): Promise<number> {
    const question = new Question(message, actions);
    // The band of the booking before may still be green, and would be taken for the answer.
    if (question.isRefusal) this.session.lastCounted = undefined;
    return this.prompt(question);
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
        // The page leads to the login, and the queue still stands at this request when the user is back.
        const isSignedOut = failure instanceof AccTErr || failure instanceof LoggedOut;
        if (isSignedOut) reportError(failure);
        else if (!(failure instanceof RequestFailure)) throw failure;
        const reason = getAjaxErrorText(isSignedOut ? new AccTErr() : failure);
        if ((await this.session.haltAt(this.name, reason)) === 'drop') throw new Dropped();
      }
    }
  }
}
