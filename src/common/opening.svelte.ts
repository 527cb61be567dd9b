/**
 * One opening of something that the user can turn away from, such as a picker or a form. What it reads with its
 * `signal` is given up when it closes, so a late answer changes nothing and an unanswered request frees its connection.
 */
export class Opening {
  #isOpen = $state(true);
  readonly #reads = new AbortController();
  readonly signal = this.#reads.signal;
  readonly closed = new Promise((resolve) => this.signal.addEventListener('abort', resolve));

  get isOpen(): boolean {
    return this.#isOpen;
  }

  close(): void {
    this.#isOpen = false;
    this.#reads.abort();
  }
}
