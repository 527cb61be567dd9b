import { getAjaxErrorText, type Reason } from '../core/server/failures';
import { RequestFailure } from '../core/server/requests';
import { Opening } from './opening.svelte';

interface DialogOptions {
  /** Lets the screen say why the dialog could not be loaded. Without it the pane says so and offers another try. */
  onfail?: (failure: RequestFailure) => unknown;
}

/**
 * One opening of a dialog, which shows once its content is loaded. The screen makes a new one each time, and a
 * `DialogPane` or a `FormPane` shows it.
 */
export class Dialog<Content> extends Opening {
  /** Missing until it is loaded. */
  content = $state.raw<Content>();
  /** Why it could not be loaded. */
  errorHandling = $state.raw<Reason>('');
  /** Settles once the loading is over. The button that opens the dialog returns it, and so shows that it is waiting. */
  readonly loaded: Promise<void>;
  readonly #ask: (opening: Opening) => Content | Promise<Content>;
  readonly #onfail: DialogOptions['onfail'];

  /** `ask` reads with the opening's `signal`, and gives what the dialog shows. */
  constructor(ask: (opening: Opening) => Content | Promise<Content>, { onfail }: DialogOptions = {}) {
    super();
    this.#ask = ask;
    this.#onfail = onfail;
    this.loaded = this.load();
  }

  async load(): Promise<void> {
    try {
      this.content = await this.#ask(this);
      this.errorHandling = '';
    } catch (failure) {
      if (failure instanceof RequestFailure && !this.#onfail) {
        this.errorHandling = getAjaxErrorText(failure);
        return;
      }
      this.close();
      if (!(failure instanceof RequestFailure)) throw failure;
      this.#onfail?.(failure);
    }
  }
}
