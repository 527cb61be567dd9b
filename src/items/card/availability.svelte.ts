import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { App } from '../../core/app.svelte';
import { getData } from '../../core/server/requests';
import type { Query } from '../../core/server/transport';
import type { ItemAvailabilityRow, ItemDetails } from '../records';
import { rules } from '../rules';
import { mayViewAvailability } from './card';

/** Whether the availability may be asked for. It waits for the item only in versions in which the item decides that. */
export async function mayAskAvailability(item: Promise<ItemDetails | null | undefined>): Promise<boolean> {
  if (!rules.itemDecidesAvailability) return mayViewAvailability(undefined);
  const details = await item;
  return details != null && mayViewAvailability(details);
}

/** How many of an item are free, day by day. `Availability` shows it. */
export class ItemAvailability {
  /** Proposals are the staff's business. */
  readonly offersProposals = rules.hasProposals && App.GlobalWebSettings?.IszvUser === true;
  includesProposals = $state(this.offersProposals && App.GlobalWebSettings?.AvailInclProposal === true);
  readonly days: NewestAnswer<ItemAvailabilityRow[] | null>;
  readonly #ask: (signal: AbortSignal) => Promise<ItemAvailabilityRow[] | null>;
  readonly #opening: AbortSignal;

  /** `id` goes into the request's path unchanged. `span` returns the query for the days and the site. */
  constructor(id: number | string, span: () => Query, opening: AbortSignal) {
    this.#ask = (signal) => {
      const inclproposed = rules.hasProposals ? this.includesProposals : undefined;
      return getData(`Items/Avail/${id}`, { ...span(), inclproposed }, signal);
    };
    this.#opening = opening;
    this.days = new NewestAnswer(this.#ask, opening);
  }

  /** Empty after a failure, because the last answer was for another day or choice. */
  get rows(): ItemAvailabilityRow[] {
    return this.days.errorHandling ? [] : (this.days.answer ?? []);
  }

  /** Loads like `days.load`, but throws a failure, for a caller that can't show without the availability. */
  async loadOrThrow(): Promise<void> {
    this.days.answer = await this.#ask(this.#opening);
    this.days.errorHandling = '';
  }

  includeProposals(includes: boolean): Promise<void> {
    this.includesProposals = includes;
    return this.days.load();
  }
}
