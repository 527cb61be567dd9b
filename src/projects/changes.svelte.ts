import type { NewestAnswer } from '../common/answers/newestAnswer.svelte';
import { Sequence } from '../common/sequence';
import { getErrorLines } from '../core/server/failures';
import { RequestFailure } from '../core/server/requests';
import type { Message } from '../ui';

type Tell = (message: Message, failure: RequestFailure) => void;

/**
 * The changes to a record that has no Save button. They go one after the other, and the record is loaded again after
 * each, so every change starts from what the one before has made of it.
 */
export class Changes {
  /** What has gone wrong. It outlasts the reload, and stays until the user tries something else. */
  message = $state.raw<Message | null>(null);
  /** What is being typed when the layout changes or the session ends, for `SavedAtOnce`. */
  readonly drafts = new Map<string, string>();
  readonly #record: NewestAnswer<unknown>;
  readonly #steps: Sequence;
  #watchers = 0;

  constructor(record: NewestAnswer<unknown>) {
    this.#record = record;
    // A load may be running, as when the tab has just been shown again. A change must not start from the old record.
    this.#steps = new Sequence(() => record.whenAnswered());
  }

  /**
   * Queues a change, and settles after the reload that follows it. `post` is called when its turn has come, and returns
   * undefined if there is nothing to send. `tell` shows a failure elsewhere than in `message`.
   */
  add(post: () => Promise<unknown> | undefined, tell?: Tell): Promise<void> {
    this.message = null;
    return this.#steps.run(() => this.#send(post, tell));
  }

  async #send(post: () => Promise<unknown> | undefined, tell?: Tell): Promise<void> {
    const request = post();
    if (!request) return;
    try {
      await request;
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      this.show(failure, tell);
    }
    await this.#record.load();
  }

  /** Shows a failure. If the tab is gone, as after a click that left both an input and the tab, the page shows it. */
  show(failure: RequestFailure, tell: Tell = (message) => (this.message = message)): void {
    if (this.#watchers === 0) throw failure;
    tell({ kind: 'error', lines: getErrorLines(failure) }, failure);
  }

  /** The component that shows the message registers here, and calls the returned function when it is removed. */
  watch(): () => void {
    this.#watchers++;
    return () => {
      this.#watchers--;
      this.message = null;
    };
  }
}
