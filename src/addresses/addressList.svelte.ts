import { getAjaxErrorText } from '../core/failures';
import { getDataWait, RequestFailure } from '../core/requests';
import type { Query } from '../core/transport';
import type { AddressListEntry } from './records';

/** What `addresses/list` answers to one search after another. An answer that a later search has overtaken is dropped. */
export class AddressList {
  /** Nothing until the first answer. */
  entries = $state.raw<readonly AddressListEntry[]>();
  /** Why the last search failed, in place of its entries. */
  errorHandling = $state('');
  #latest: Query | undefined;

  async load(path: string, query: Query): Promise<void> {
    this.#latest = query;
    try {
      const entries = await getDataWait<AddressListEntry[] | null>(path, query);
      if (this.#latest !== query) return;
      this.entries = entries ?? [];
      this.errorHandling = '';
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.#latest === query) this.errorHandling = getAjaxErrorText(failure);
    }
  }
}

/** The table ids of what the address book holds. */
export const kinds = { address: 1, contact: 12, lead: 103 } as const;

export const keyOf = ({ IdT, Id }: AddressListEntry): string => `${IdT}-${Id}`;
