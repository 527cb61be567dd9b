import { LoggedOut } from '../core/server/requests';
import { sessionSignal } from '../core/session/loginData';

/** Runs the steps of a user one after the other, whatever becomes of those before. */
export class Sequence {
  #last: Promise<unknown> = Promise.resolve();

  /** Each step waits for `isReady` too, when its turn has come. */
  constructor(readonly isReady: () => Promise<unknown> = () => Promise.resolve()) {}

  /** A step that still waits at the log-out is dropped: it would go out as the next user's. */
  run<Result>(step: () => Promise<Result>): Promise<Result> {
    const session = sessionSignal();
    const result = this.#last.then(async () => {
      await this.isReady();
      if (session.aborted) throw new LoggedOut();
      return step();
    });
    // A failure is the caller's, and does not block later steps.
    this.#last = Promise.allSettled([result]);
    return result;
  }
}
