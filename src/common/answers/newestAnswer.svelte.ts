import { getAjaxErrorText, type Reason } from '../../core/server/failures';
import { Aborted, AccTErr, RequestFailure } from '../../core/server/requests';
import { layout } from '../../core/layout.svelte';

/** By which a row is known before and after a change. */
export type Key = string | number | null | undefined;
/** What a save has changed: as a rule one record, but several files can come at once. */
export type Saved = Key | readonly Key[];

/** Sends the request. It must pass the signal on, so that an overtaken request can be given up. */
type Ask<Answer> = (signal: AbortSignal) => Promise<Answer>;

/**
 * What the server has answered last to a question that is asked again and again, such as a list's search.
 * A request that a later one has overtaken is given up and changes nothing.
 */
export class NewestAnswer<Answer> {
  /** Undefined until the first answer has come. An answer stays while the next one is on its way. */
  answer = $state.raw<Answer>();
  /** Whether the answer was asked for in the small layout, for which the server sends rows with other fields. */
  isSmall = $state(false);
  /** The key of the record whose save has led to this answer. Its row is marked. */
  saved = $state.raw<Saved>();
  /** Why the last request failed, or a step for which the owner says so here; shows in place of the answer. */
  errorHandling = $state.raw<Reason>('');
  readonly #ask: Ask<Answer>;
  readonly #isOfOpening: boolean;
  #end: AbortSignal | undefined;
  #latest: AbortController | undefined;
  #loading: Promise<void> | undefined;
  #lastAskedSmall: boolean | undefined;

  /** If the question belongs to a pane or a visit, `end` is that one's signal: when it fires, the requests end. */
  constructor(ask: Ask<Answer>, end?: AbortSignal) {
    this.#ask = ask;
    this.#isOfOpening = end !== undefined;
    if (end) this.endWith(end);
  }

  /** Neither an answer nor a failure has come yet. */
  get isAwaited(): boolean {
    return this.answer === undefined && !this.errorHandling;
  }

  get isLoading(): boolean {
    return this.#loading !== undefined;
  }

  /** Ends the requests when this signal fires. A controller that keeps its list between visits calls it in `load`. */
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

  /**
   * Asks again. `ask` replaces the usual request this once, as when a screen's first request differs from later ones.
   */
  load(ask: Ask<Answer> = this.#ask, saved?: Saved): Promise<void> {
    const loading = this.#load(ask, saved).finally(() => {
      if (this.#loading === loading) this.#loading = undefined;
    });
    return (this.#loading = loading);
  }

  /**
   * Asks again after a save, to which a dialog gives the record's key. Where the record may be missing from the rows,
   * `keysOf` reads theirs. Gives true if it is; a later request, by which the user has gone on, leaves that open.
   */
  async loadAfterSave(saved: Saved, keysOf?: (answer: Answer) => readonly Saved[]): Promise<boolean> {
    await this.load(this.#ask, saved);
    if (!keysOf || saved === undefined) return false;
    if (this.errorHandling) return true;
    return this.saved === saved && !keysOf(this.answer as Answer).includes(saved);
  }

  /** Waits until no request is running any more, including those that are started meanwhile. */
  async whenAnswered(): Promise<void> {
    while (this.#loading) await this.#loading;
  }

  async #load(ask: Ask<Answer>, saved: Saved): Promise<void> {
    if (this.#end?.aborted) return;
    this.abort();
    const { signal } = (this.#latest = new AbortController());
    const isSmall = (this.#lastAskedSmall = layout.isSmall);
    const lastFailure = this.errorHandling;
    this.saved = undefined;
    try {
      const answer = await ask(signal);
      if (signal.aborted) return;
      this.answer = answer;
      this.saved = saved;
      this.isSmall = isSmall;
      // A step of the user that has failed meanwhile, such as opening a row, has not been read yet.
      if (this.errorHandling === lastFailure) this.errorHandling = '';
    } catch (failure) {
      if (failure instanceof Aborted) return;
      // An open form is kept while the user signs in again. Nothing reloads it then, so it has to offer "Try again".
      if (failure instanceof AccTErr && this.#isOfOpening) this.errorHandling = getAjaxErrorText(failure);
      if (!(failure instanceof RequestFailure)) throw failure;
      if (!signal.aborted) this.errorHandling = getAjaxErrorText(failure);
    }
  }

  /** Gives up the running request. */
  abort(): void {
    this.#latest?.abort();
  }
}
