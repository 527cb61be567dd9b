import type { AddressListEntry, LeadFormData } from '../src/addresses/records';
import { getData } from '../src/core/requests';
import { router, type Screen, type Visit } from '../src/core/router.svelte';

export { default as view } from './AddressBook.svelte';

/**
 * While the client has no address book, this one takes its place in the measurements: put together from the same
 * widgets and with the same requests. Where the client has its own, this is not used.
 */
class AddressBook implements Screen {
  readonly title = 'Address Book';
  entries = $state.raw<AddressListEntry[]>([]);
  selections = $state.raw<LeadFormData>();

  async load({ route }: Visit): Promise<void> {
    this.selections = undefined;
    if (route.name === 'index.leadcreate') this.selections = await getData('Leads/GetFormData/');
    else {
      const query = { searchtext: '', style: 1, showleads: '1', IdUserFilter: 0 };
      this.entries = await getData('addresses/list', query);
    }
  }

  createLead(): void {
    router.go('/lead/create');
  }
}

export const controller = new AddressBook();
