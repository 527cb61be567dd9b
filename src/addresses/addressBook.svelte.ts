import { UserFilter } from '../common/userFilter.svelte';
import { App } from '../core/app.svelte';
import { RequestFailure } from '../core/requests';
import { router, type Screen } from '../core/router.svelte';
import { getLngText } from '../core/texts';
import { byVersion } from '../core/versions';
import { layout } from '../ui';
import { AddressList, kinds } from './addressList.svelte';
import type { AddressListEntry } from './records';

export { default as view } from './AddressBook.svelte';

const rules = byVersion({
  '6.0': { detailPath: '#/adress', hasLeads: false },
  '6.2': { detailPath: '#/address', hasLeads: true },
});

const styleOfLayout = () => (layout.isSmall ? 2 : 1);

/** Search text and list stay for the next visit. */
class AddressBookController implements Screen {
  adressBuchSearchValue = $state('');
  readonly list = new AddressList();
  readonly filter = new UserFilter(kinds.address, () => this.reloadAddressBook());
  #style: 1 | 2 = styleOfLayout();

  get title(): string {
    return getLngText('Adressbuch', 'Address Book', "Carnet d'adresses");
  }

  get allowLeadEdit(): boolean {
    return router.has('index.leadcreate') && App.GlobalWebSettings?.AllowLeadEdit === true;
  }

  async load(): Promise<void> {
    try {
      await this.filter.load();
    } catch (failure) {
      // The list is worth more than its filter, and says by itself when the server is out of reach.
      if (!(failure instanceof RequestFailure)) throw failure;
    }
    await this.reloadAddressBook();
  }

  reloadAddressBook(): Promise<void> {
    this.#style = styleOfLayout();
    return this.list.load('addresses/list', {
      searchtext: this.adressBuchSearchValue,
      style: this.#style,
      showleads: rules.hasLeads ? '1' : undefined,
      IdUserFilter: this.filter.IdUserFilter,
    });
  }

  /** The two layouts show different fields. */
  async followLayout(): Promise<void> {
    if (this.#style !== styleOfLayout()) await this.reloadAddressBook();
  }

  createLead(): void {
    router.go('/lead/create');
  }
}

export function linkOf({ IdT, Id, IdAddress }: AddressListEntry): string {
  if (IdT === kinds.lead) return `#/lead/${Id}`;
  return IdT === kinds.contact ? `${rules.detailPath}/${IdAddress}/${Id}` : `${rules.detailPath}/${Id}`;
}

export const controller = new AddressBookController();
