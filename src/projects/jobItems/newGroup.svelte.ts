/*
 * Sends the caption of a new group to the server and, once that has succeeded, hands it to
 * `onsaved`, which also serves as the form's reload, then without a caption.
 */
import type { Opening } from '../../common/opening.svelte';
import { saveData } from '../../core/server/requests';
import { FormState } from '../../ui';

/** A further heading for a job's lines. */
export class NewGroupForm extends FormState {
  readonly input = $state({ Caption: '' });

  constructor(
    opening: Opening,
    readonly IdJob: number,
    /** Loads the job's bill again. */
    readonly onsaved: (Caption?: string) => unknown,
  ) {
    super(opening);
  }

  async addNewItemGroup(): Promise<void> {
    const { Caption } = this.input;
    if (!Caption) return;
    // The caption is free text, so it is escaped for the query: `A & B` travels as `A%20%26%20B`.
    const path = `Items/AddGroup/${this.IdJob}?caption=${encodeURIComponent(Caption)}`;
    if (await this.send(() => saveData(path, {}))) this.onsaved(Caption);
  }

  protected override reload(): unknown {
    return this.onsaved();
  }
}
