import type { Component } from 'svelte';
import { Aborted } from '../core/server/requests';
import { FormState } from '../ui';

/**
 * Something that the user is asked in place of a list, and whose result a sequence awaits. Only the first result
 * counts. Closed without one, as when the screen is left, it breaks that sequence off.
 */
export abstract class Prompt<Result> extends FormState {
  /** Draws it. */
  abstract readonly view: Component<{ dialog: never }>;
  readonly result: Promise<Result>;
  /** The scan that has led to it, as the user knows it: many others may have followed. */
  subject: string | undefined;
  #resolve!: (result: Result) => void;

  constructor() {
    super();
    // The next code may already be on its way, and must not land in a marked input.
    this.errors.takesFocus = false;
    this.result = new Promise((resolve, reject) => {
      this.#resolve = resolve;
      this.opening.signal.addEventListener('abort', () => reject(new Aborted()));
    });
  }

  end(result: Result): void {
    this.#resolve(result);
    this.close();
  }
}
