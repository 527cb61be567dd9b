import { getContext, setContext, tick } from 'svelte';
import { SvelteSet } from 'svelte/reactivity';

/** What is wrong with the inputs of one form. A controller keeps one for each opening of the form. */
export class FormErrors {
  #messages = $state.raw<Readonly<Record<string, string>>>({});
  #readable = new SvelteSet<() => boolean>();
  /** The form on the page, so that a refused save leads to its first marked input. */
  form: HTMLElement | undefined;

  /** Marks the inputs that a refused save names in its `ErrorMessages`, and no others. */
  mark(errorMessages: Readonly<Record<string, string>> | null | undefined): void {
    this.#messages = errorMessages ?? {};
    void tick().then(() => this.form?.querySelector<HTMLElement>('.input-error')?.focus());
  }

  unmark(): void {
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

  /** False while an input holds text that is no date, time or number. Nothing should be saved then. */
  get isReadable(): boolean {
    return [...this.#readable].every((isReadable) => isReadable());
  }

  /** Counts an input into `isReadable` until the returned function is called. */
  watch(isReadable: () => boolean): () => void {
    this.#readable.add(isReadable);
    return () => this.#readable.delete(isReadable);
  }
}

const key = Symbol('form errors');

export const provideFormErrors = (errors: () => FormErrors) => setContext(key, errors);

/** The errors of the form around a field; a field may also stand alone. */
export const surroundingFormErrors = () => getContext<(() => FormErrors) | undefined>(key);
