import type { Key } from '../../common/answers/newestAnswer.svelte';
import { Opening } from '../../common/opening.svelte';
import { RequestFailure } from '../../core/server/requests';
import { FormErrors } from './formErrors.svelte';

/** The requests of one press of a button, in their order. The first that fails ends them. */
type Steps = () => Promise<unknown>;

interface SendOptions {
  /** The form stays after a success and can be sent again. */
  staysOpen?: boolean;
}

/** What every form extends: one opening of it, with what is wrong with it, and the one way to send it. */
export class FormState {
  readonly errors = new FormErrors(() => this.sending !== undefined);
  /**
   * The running step, which locks the form's fields and buttons. It stays set after a success, since a closed form may
   * remain visible until the next screen is there.
   */
  sending = $state<'save' | 'delete'>();
  /** The record is saved, but nothing that shows has it: the form's pane says so, and for which day. */
  savedElsewhere = $state.raw<{ day: Date | null | undefined }>();

  /** A form in a dialog shares the dialog's opening. */
  constructor(readonly opening = new Opening()) {}

  get isOpen(): boolean {
    return this.opening.isOpen;
  }

  close(): void {
    this.opening.close();
  }

  /**
   * Loads again what shows the record. Called when the form has closed after a save whose answer was lost: people then
   * look whether it is there, and would enter it once more.
   */
  protected reload?(): unknown;

  /**
   * Checks the fields, runs the steps unless others are running, and closes the form. A refusal or a failed request
   * shows in the form, which keeps its input; where the form is closed by then, the page shows it.
   * True when all steps have succeeded, even if the user has closed the form meanwhile.
   */
  async send(steps: Steps, options?: SendOptions): Promise<boolean> {
    if (!this.#isFree) return false;
    if (this.errors.isSearching && !(await this.#whenFound())) return false;
    return this.errors.check() && this.#run('save', steps, options);
  }

  /** The form is locked as while it is being sent. Closed meanwhile, it saves nothing. */
  async #whenFound(): Promise<boolean> {
    this.sending = 'save';
    const isFound = await this.errors.whenFound();
    this.sending = undefined;
    return isFound && this.isOpen;
  }

  /** As `send`, whatever the fields hold. */
  async sendDelete(steps: Steps): Promise<boolean> {
    return this.#isFree && this.#run('delete', steps);
  }

  /**
   * Hands on the key of what is saved. `onsaved` loads again what may show it, and gives true if it is not there:
   * people would enter it once more.
   */
  protected async handOn(id: Key, onsaved: (id: Key) => unknown, day?: Date | null): Promise<void> {
    if ((await onsaved(id)) === true && id) this.savedElsewhere = { day };
  }

  get #isFree(): boolean {
    return !this.sending && this.isOpen;
  }

  async #run(kind: 'save' | 'delete', steps: Steps, { staysOpen }: SendOptions = {}): Promise<boolean> {
    this.sending = kind;
    this.errors.clear();
    try {
      await steps();
      this.errors.isUnsaved = false;
      if (!staysOpen) this.close();
      return true;
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (failure.mayBeSaved) void this.opening.closed.then(() => this.reload?.());
      if (!this.isOpen) throw failure;
      this.errors.show(failure);
      return false;
    } finally {
      if (this.isOpen) this.sending = undefined;
    }
  }
}
