import { getContext, setContext, tick } from 'svelte';
import { SvelteSet } from 'svelte/reactivity';
import { getErrorLines } from '../../core/server/failures';
import type { RequestFailure } from '../../core/server/requests';
import type { Message } from '../MessageBox.svelte';

/** What is wrong with one form and its inputs. Each `FormState` has one. */
export class FormErrors {
  /** Stands above the inputs. */
  message = $state.raw<Message | null>(null);
  #messages = $state.raw<Readonly<Record<string, string>>>({});
  /** Older servers name inputs in ways that the form does not know: their refusals only show their message. */
  marksInputs = true;
  /** The form holds what has not been saved. */
  isUnsaved = $state(false);
  /** False where the focus has to stay, such as in the field that a scanner types into. */
  takesFocus = true;
  /**
   * Whether empty required fields are marked. This begins with the first attempt to save, not while the user is typing.
   */
  marksEmpty = $state(false);
  readonly #fields = new SvelteSet<() => boolean | undefined>();
  /** Texts that wait for a search, by the labels of their inputs, while the form is not on the page. */
  readonly drafts = new Map<string, string>();
  /** The form on the page, so that a refused save leads to its first marked input. */
  form: HTMLElement | undefined;

  /** The input in which the user was when the form was checked. */
  #left: HTMLElement | null | undefined;

  /**
   * While `isSending`, nothing in the form can be changed: what is typed then would not reach the server. Without it
   * the form saves nothing, such as a search or a login, so there is nothing unsaved in it either.
   */
  constructor(readonly isSending?: () => boolean) {}

  /**
   * Whether everything can be read and nothing required is empty, which a save asks first. Otherwise leads the user
   * to what is wrong, and takes back what the last save had to say.
   */
  check(): boolean {
    // An input reads its text when it loses the focus, and on an iPhone a tap on a button doesn't take the focus.
    this.#left = this.form?.querySelector<HTMLElement>('input:focus');
    this.#left?.blur();
    this.marksEmpty = !this.isValid;
    if (this.isValid) return true;
    this.message = null;
    this.mark(null);
    return false;
  }

  /** Says why a request of the form has failed. A refused save also marks the inputs that it names. */
  show(failure: RequestFailure): void {
    this.message = { kind: 'error', lines: getErrorLines(failure) };
    if (this.takesFocus && document.activeElement === document.body) this.#left?.focus();
    if (failure.answer && this.marksInputs) this.mark(failure.answer.ErrorMessages);
  }

  /** Marks the inputs that are named here, and no others. */
  mark(errorMessages: Readonly<Record<string, string>> | null | undefined): void {
    this.#messages = errorMessages ?? {};
    if (this.takesFocus) void tick().then(() => this.#goToMarked());
  }

  /** The section around the first marked input opens, if the user has folded it. */
  async #goToMarked(): Promise<void> {
    const input = this.form?.querySelector<HTMLElement>('.input-error');
    const folded = input?.closest('[hidden]');
    if (folded) {
      document.querySelector<HTMLElement>(`[aria-controls="${folded.id}"]`)?.click();
      await tick();
    }
    input?.focus();
    // As after the Tab key: the correction takes the place of what was wrong.
    if (input instanceof HTMLInputElement) input.select();
  }

  /** Takes back what the last save had to say. */
  clear(): void {
    this.message = null;
    this.#messages = {};
  }

  /** Takes the mark from one input, since the user is changing it. */
  unmarkField(name: string): void {
    if (!(name in this.#messages)) return;
    this.#messages = Object.fromEntries(Object.entries(this.#messages).filter(([key]) => key !== name));
  }

  messageOf(name: string): string | undefined {
    return this.#messages[name];
  }

  /** False while a required input is empty, or one holds text that is no date, time or number. */
  get isValid(): boolean {
    return [...this.#fields].every((isValid) => isValid());
  }

  /** An input is looking for what its text means, and can't be read before. */
  get isSearching(): boolean {
    return [...this.#fields].some(isUnknown);
  }

  /** Waits for these inputs. False if one goes before it knows, as when the user closes the form. */
  whenFound(): Promise<boolean> {
    const searching = [...this.#fields].filter(isUnknown);
    return new Promise((resolve) => {
      const stop = $effect.root(() => {
        $effect(() => {
          if (this.isSearching) return;
          resolve(searching.every((field) => this.#fields.has(field)));
          stop();
        });
      });
    });
  }

  /** Counts an input into `isValid` until the returned function is called. It gives nothing while it is searching. */
  watch(isValid: () => boolean | undefined): () => void {
    this.#fields.add(isValid);
    return () => this.#fields.delete(isValid);
  }
}

const isUnknown = (isValid: () => boolean | undefined) => isValid() === undefined;

const key = Symbol('form errors');

export const provideFormErrors = (errors: () => FormErrors) => setContext(key, errors);

/** The errors of the form around a field; a field may also stand alone. */
export const surroundingFormErrors = () => getContext<(() => FormErrors) | undefined>(key);
