import { getAjaxErrorText } from '../../core/server/failures';
import { Aborted, AccTErr, RequestFailure } from '../../core/server/requests';
import { layout } from '../../core/layout.svelte';

/** Hands the signal on to its reads. */
type Ask<Answer> = (signal: AbortSignal) => Promise<Answer>;

/**
 * What the server has answered last to a question that is asked again and again, such as a list's search.
 * A request that a later one has overtaken is given up and changes nothing.
 */
export class NewestAnswer<Answer> {
  /** Missing until the first one. It stays while the next is on its way. */
  answer = $state.raw<Answer>();
  /** Whether it was asked for in the small layout, whose lists have fields of their own. */
  isSmall = $state(false);
  /** Why the last request failed; shows in place of the answer. */
  errorHandling = $state('');
  readonly #ask: Ask<Answer>;
  readonly #isOfOpening: boolean;
  #end: AbortSignal | undefined;
  #latest: AbortController | undefined;
  #loading: Promise<void> | undefined;
  #lastAskedSmall: boolean | undefined;

  /** `end` is the signal of the opening that the question belongs to, if it doesn't outlive that. */
  constructor(ask: Ask<Answer>, end?: AbortSignal) {
    this.#ask = ask;
    this.#isOfOpening = end !== undefined;
    if (end) this.endWith(end);
  }

  /** Neither an answer nor a failure has come yet. */
  get isAwaited(): boolean {
    return this.answer === undefined && !this.errorHandling;
  }

  /** For a controller's `load`: the list outlives the visit, but its requests don't. */
  endWith(end: AbortSignal): void {
    this.#end = end;
    end.addEventListener('abort', () => {
      if (this.#end === end) this.abort();
    });
  }

  /** The window has crossed the width since the last request, whether that is answered yet or not. */
  get isForOtherLayout(): boolean {
    return this.#lastAskedSmall === !layout.isSmall;
  }

  /** Asks anew. `ask` is for the one time that the question is another, as it may be when a screen opens. */
  load(ask: Ask<Answer> = this.#ask): Promise<void> {
    const loading = this.#load(ask).finally(() => {
      if (this.#loading === loading) this.#loading = undefined;
    });
    return (this.#loading = loading);
  }

  /** For a step that must not go on with an old answer: waits for whatever overtakes the present request, too. */
  async whenAnswered(): Promise<void> {
    while (this.#loading) await this.#loading;
  }

  async #load(ask: Ask<Answer>): Promise<void> {
    if (this.#end?.aborted) return;
    this.abort();
    const { signal } = (this.#latest = new AbortController());
    const isSmall = (this.#lastAskedSmall = layout.isSmall);
    try {
      const answer = await ask(signal);
      if (signal.aborted) return;
      this.answer = answer;
      this.isSmall = isSmall;
      this.errorHandling = '';
    } catch (failure) {
      if (failure instanceof Aborted) return;
      // An open form waits for the login. Nobody asks for it again then, so it has to offer that.
      if (failure instanceof AccTErr && this.#isOfOpening) this.errorHandling = getAjaxErrorText(failure);
      if (!(failure instanceof RequestFailure)) throw failure;
      if (!signal.aborted) this.errorHandling = getAjaxErrorText(failure);
    }
  }

  /** Nobody waits any more for what is on its way. */
  abort(): void {
    this.#latest?.abort();
  }
}
