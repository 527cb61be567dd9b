import { getAjaxErrorText } from '../core/failures';
import { RequestFailure } from '../core/requests';
import { layout } from '../core/layout.svelte';

/**
 * What the server has answered last to a question that is asked again and again, such as a list's search.
 * An answer that a later request has overtaken changes nothing.
 */
export class NewestAnswer<Answer> {
  /** Missing until the first one. It stays while the next is on its way. */
  answer = $state.raw<Answer>();
  /** Whether it was asked for in the small layout, whose lists have fields of their own. */
  isSmall = $state(false);
  /** Why the last request failed; shows in place of the answer. */
  errorHandling = $state('');
  readonly #ask: () => Promise<Answer>;
  #latest: object | undefined;

  constructor(ask: () => Promise<Answer>) {
    this.#ask = ask;
  }

  /** Asks anew. `ask` is for the one time that the question is another, as it may be when a screen opens. */
  async load(ask: () => Promise<Answer> = this.#ask): Promise<void> {
    const request = (this.#latest = {});
    const { isSmall } = layout;
    try {
      const answer = await ask();
      if (this.#latest !== request) return;
      this.answer = answer;
      this.isSmall = isSmall;
      this.errorHandling = '';
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.#latest === request) this.errorHandling = getAjaxErrorText(failure);
    }
  }
}
