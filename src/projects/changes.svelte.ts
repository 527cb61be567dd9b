import type { NewestAnswer } from '../common/answers/newestAnswer.svelte';
import { getErrorLines } from '../core/server/failures';
import { RequestFailure } from '../core/server/requests';
import { sessionSignal } from '../core/session/loginData';
import type { Message } from '../ui';

/**
 * The changes to a record that has no Save button. They go one after the other, and the record is loaded again after
 * each, so every change starts from what the one before has made of it.
 */
export class Changes {
  /** What has gone wrong. It outlasts the reload, and stays until the user tries something else. */
  message = $state.raw<Message | null>(null);
  readonly #record: NewestAnswer<unknown>;
  #last: Promise<unknown> = Promise.resolve();
  #watchers = 0;

  constructor(record: NewestAnswer<unknown>) {
    this.#record = record;
  }

  /** Ends with the reload. `post` is called when its turn has come, and gives nothing if there is nothing to send. */
  add(post: () => Promise<unknown> | undefined): Promise<void> {
    const session = sessionSignal();
    this.message = null;
    const change = this.#last.then(async () => {
      // A tab that is shown again has its old record until the answer, and its request overtakes a change's reload.
      await this.#record.whenAnswered();
      if (!session.aborted) await this.#send(post);
    });
    // A failure is the caller's, and holds up no later change.
    this.#last = Promise.allSettled([change]);
    return change;
  }

  async #send(post: () => Promise<unknown> | undefined): Promise<void> {
    const request = post();
    if (!request) return;
    try {
      await request;
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      this.show(failure);
    }
    await this.#record.load();
  }

  /** The click that leaves an input may leave its tab too. The page then says what the tab no longer can. */
  show(failure: RequestFailure): void {
    if (this.#watchers === 0) throw failure;
    this.message = { kind: 'error', lines: getErrorLines(failure) };
  }

  /** For the component that shows the message, until the returned function is called. */
  watch(): () => void {
    this.#watchers++;
    return () => {
      this.#watchers--;
      this.message = null;
    };
  }
}
