/*
 * Lets the user choose one vehicle or generic resource from a list that the server filters. The
 * kind given to the constructor decides which list is asked, both at the start and for each
 * search, and a pick ends the opening and hands the entry to the callback.
 */
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { Opening } from '../../common/opening.svelte';
import { getDataWait } from '../../core/server/requests';
import { e_ResourceType, type ResourceListEntry } from './records';

/** One question for a vehicle or a generic resource. */
export class ResourcePicker extends Opening {
  selectResourceSearchValue = '';
  readonly list = new NewestAnswer(
    (signal) => this.#ask({ searchtext: this.selectResourceSearchValue, style: 'compact' }, signal),
    this.signal,
  );
  readonly isForVehicle: boolean;
  readonly #onpick: (entry: ResourceListEntry) => unknown;

  constructor(IdResourceType: number, onpick: (entry: ResourceListEntry) => unknown) {
    super();
    this.isForVehicle = IdResourceType === e_ResourceType.Vehicle;
    this.#onpick = onpick;
    // The first question carries no searchtext; later loads use the question given to list above.
    void this.list.load((signal) => this.#ask({ style: 'Compact' }, signal));
  }

  search(text: string): Promise<void> {
    this.selectResourceSearchValue = text;
    return this.list.load();
  }

  pick(entry: ResourceListEntry): void {
    // Together with closing before the callback, this keeps one opening from reporting two
    // entries.
    if (!this.isOpen) return;
    this.close();
    this.#onpick(entry);
  }

  #ask(query: Record<string, string>, signal: AbortSignal): Promise<ResourceListEntry[] | null> {
    return getDataWait(this.isForVehicle ? 'vehicle/list/' : 'genericresources/list', query, signal);
  }
}
