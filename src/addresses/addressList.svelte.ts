import { getAjaxErrorText } from '../core/failures';
import { getDataWait, RequestFailure } from '../core/requests';
import type { AddressListEntry } from './records';

/** The table ids of what the address book holds. */
export const kinds = { address: 1, contact: 12, lead: 103 } as const;

interface AddressQuery {
  /** 1 for the columns of a table, 2 for the captions of a list. */
  style: 1 | 2;
  [field: string]: unknown;
}

/** What `addresses/list` has answered last. An answer that a later request has overtaken changes nothing. */
export class AddressList {
  /** Missing until the first answer. */
  entries = $state.raw<readonly AddressListEntry[]>();
  /** The one that the entries are in. */
  style = $state<AddressQuery['style']>(2);
  /** Why the last request failed; shows in place of the entries. */
  errorHandling = $state('');
  #latest: AddressQuery | undefined;
  /** Sends the last request once more. */
  retry: () => Promise<void> = () => Promise.resolve();

  async load(path: string, query: AddressQuery): Promise<void> {
    this.#latest = query;
    this.retry = () => this.load(path, query);
    try {
      const entries = await getDataWait<AddressListEntry[] | null>(path, query);
      if (this.#latest !== query) return;
      this.entries = entries ?? [];
      this.style = query.style;
      this.errorHandling = '';
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.#latest === query) this.errorHandling = getAjaxErrorText(failure);
    }
  }
}

export const keyOf = ({ IdT, Id }: AddressListEntry): string => `${IdT}-${Id}`;
