import { autoComplete, type FoundObject } from '../../common/answers/autoComplete';
import type { Key } from '../../common/answers/newestAnswer.svelte';
import type { Opening } from '../../common/opening.svelte';
import type { SaveResponse } from '../../core/records';
import { RequestFailure, saveData } from '../../core/server/requests';
import { FormState } from '../../ui';

/** Shows the day anew; where a form names another day, that one. Gives true if what was saved is not among its rows. */
export type OnChanged = (id: Key, day?: Date) => Promise<unknown>;

/** A form of the day's entries. It closes once the day shows what it has changed. */
export class TimeCardForm extends FormState {
  /** The day on which the entry will show, where the form names one. */
  #day: Date | undefined;

  constructor(
    opening: Opening,
    private readonly onchanged: OnChanged,
  ) {
    super(opening);
  }

  /** For an entry whose day need not be the one that shows. That stays, or the next entry would get a wrong day. */
  protected async postEntry(path: string, body: unknown, day: Date | null, storedId?: number): Promise<void> {
    const answer: SaveResponse | null = await saveData(path, body);
    await this.handOn(storedId ?? answer?.ID, this.onchanged, day);
  }

  /** For a deletion, and for an entry to whose day the form leads. */
  protected async post(path: string, body: unknown, day?: Date): Promise<void> {
    this.#day = day;
    const answer: SaveResponse | null = await saveData(path, body);
    await this.onchanged(answer?.ID, day);
  }

  protected override reload(): unknown {
    return this.onchanged(undefined, this.#day);
  }

  /** Gives nothing after a failure, which shows above the inputs. */
  protected async search(
    table: number,
    text: string,
    signal: AbortSignal,
  ): Promise<FoundObject[] | undefined> {
    try {
      const found = await autoComplete(table, text, signal);
      this.errors.message = null;
      return found;
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      this.errors.show(failure);
      return undefined;
    }
  }
}
