import { Opening } from '../../common/opening.svelte';
import { RequestFailure } from '../../core/server/requests';
import { openingEntry } from '../lists/tapped.svelte';
import { FormErrors } from './formErrors.svelte';

/** The requests of one press of a button, in their order. The first that fails ends them. */
type Steps = () => Promise<unknown>;

interface SendOptions {
  /** The form stays after a success and can be sent again. */
  staysOpen?: boolean;
}

/** When something was last saved, by `performance.now()`. */
export let lastSave = -Infinity;
/** The entry of a list or calendar whose form that was. */
export let savedEntry: unknown;
/** How far the page was scrolled then. */
export let scrolledAtSave = 0;

/** The lists that load after this show which row is new. */
export function noteSave(entry?: unknown): void {
  lastSave = performance.now();
  savedEntry = entry;
  scrolledAtSave = scrollY;
}

/** What every form extends: one opening of it, with what is wrong with it, and the one way to send it. */
export class FormState {
  readonly errors = new FormErrors(() => this.sending !== undefined);
  /**
   * The running step, which locks the form's fields and buttons. It stays set after a success, since a closed form may
   * remain visible until the next screen is there.
   */
  sending = $state<'save' | 'delete'>();

  readonly #entry = openingEntry;

  /** A form in a dialog shares the dialog's opening. */
  constructor(readonly opening = new Opening()) {}

  get isOpen(): boolean {
    return this.opening.isOpen;
  }

  close(): void {
    this.opening.close();
  }

  /**
   * Checks the fields, runs the steps unless others are running, and closes the form. A refusal or a failed request
   * shows in the form, which keeps its input; where the form is closed by then, the page shows it.
   * True when all steps have succeeded, even if the user has closed the form meanwhile.
   */
  async send(steps: Steps, options?: SendOptions): Promise<boolean> {
    return this.#isFree && this.errors.check() && this.#run('save', steps, options);
  }

  /** As `send`, whatever the fields hold. */
  async sendDelete(steps: Steps, options?: SendOptions): Promise<boolean> {
    return this.#isFree && this.#run('delete', steps, options);
  }

  protected noteSave(): void {
    noteSave(this.#entry);
  }

  get #isFree(): boolean {
    return !this.sending && this.isOpen;
  }

  async #run(kind: 'save' | 'delete', steps: Steps, { staysOpen }: SendOptions = {}): Promise<boolean> {
    this.sending = kind;
    this.errors.clear();
    // A save counts from now on, since some forms stay open until the list has come again. What a deletion changes in the
    // rows beside it was not saved.
    if (kind === 'save') this.noteSave();
    else lastSave = -Infinity;
    try {
      await steps();
      if (kind === 'save') this.noteSave();
      this.errors.isUnsaved = false;
      if (!staysOpen) this.close();
      return true;
    } catch (failure) {
      if (!(failure instanceof RequestFailure) || !this.isOpen) throw failure;
      this.errors.show(failure);
      return false;
    } finally {
      if (this.isOpen) this.sending = undefined;
    }
  }
}
