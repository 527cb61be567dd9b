/*
 * Runs the address book screen: it asks the server for a list that fits the search text, the user
 * filter and the layout, and turns entries into links. A visit first ties the list to its own
 * signal, then loads filters and list, side by side where possible. A later search repeats only
 * the list request.
 */
import { NewestAnswer } from '../common/answers/newestAnswer.svelte';
import { screenTitles } from '../common/screenTitles';
import { UserFilter } from '../common/answers/userFilter.svelte';
import { App } from '../core/app.svelte';
import { e_Table } from '../core/enumerations';
import { getDataWait } from '../core/server/requests';
import { router, type Screen, type Visit } from '../core/routing/router.svelte';
import { byVersion } from '../core/versions';
import { layout } from '../core/layout.svelte';
import type { AddressListEntry } from './records';

export { default as view } from './AddressBook.svelte';

const rules = byVersion({
  '6.0': { detailPath: '#/adress', hasLeads: false },
  '6.2': { detailPath: '#/address', hasLeads: true },
});

/** Search text and list stay for the next visit. */
export class Controller implements Screen {
  adressBuchSearchValue = $state('');
  readonly filter = new UserFilter(e_Table.TableAddress, this);
  /**
   * The query is built inside the callback, so each load reads the search text, layout and filter
   * as they are at that moment.
   */
  readonly list: NewestAnswer<AddressListEntry[] | null> = new NewestAnswer((signal) =>
    getDataWait(
      'addresses/list',
      {
        searchtext: this.adressBuchSearchValue,
        style: layout.isSmall ? 2 : 1,
        showleads: rules.hasLeads ? '1' : undefined,
        IdUserFilter: this.filter.IdUserFilter,
      },
      signal,
    ),
  );

  get title(): string {
    return screenTitles.addressBook;
  }

  get allowLeadEdit(): boolean {
    return router.has('index.leadcreate') && App.GlobalWebSettings?.AllowLeadEdit === true;
  }

  async load({ signal }: Visit): Promise<void> {
    // The controller outlives a visit, so the list needs the new visit's signal before anything is
    // loaded.
    this.list.endWith(signal);
    const filter = this.filter.load(signal);
    // The list has to wait for the filters only if one was chosen on an earlier visit.
    if (this.filter.storedUserFilter > 0) await filter;
    // The wait for the filters may outlast the visit; without this check a list would be requested
    // for a screen that was already left.
    if (signal.aborted) return;
    await Promise.all([filter, this.reloadAddressBook()]);
  }

  reloadAddressBook(): Promise<void> {
    return this.list.load();
  }

  createLead(): void {
    router.go('/lead/create');
  }
}

/**
 * A contact opens beneath its address: Id 8 with IdAddress 5 gives #/address/5/8, or #/adress/5/8
 * before 6.2.
 */
export function linkOf({ IdT, Id, IdAddress }: AddressListEntry): string {
  if (IdT === e_Table.TableLead) return `#/lead/${Id}`;
  return IdT === e_Table.TableContact
    ? `${rules.detailPath}/${IdAddress}/${Id}`
    : `${rules.detailPath}/${Id}`;
}
