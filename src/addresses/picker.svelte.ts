import { existing } from '../common/answers/existing';
import { NewestAnswer } from '../common/answers/newestAnswer.svelte';
import { Opening } from '../common/opening.svelte';
import { e_Table } from '../core/enumerations';
import { getDataWait, RequestFailure } from '../core/server/requests';
import { byVersion } from '../core/versions';
import type { FormErrors } from '../ui';
import { findAddress } from './details';
import type { AddressDetails, AddressListEntry, ContactDetails, LeadDetails } from './records';

/** Whom the user has picked: an address, alone or with one of its contacts, or a lead. */
export interface Party {
  Address: AddressDetails | null;
  Contact: ContactDetails | null;
  Lead: LeadDetails | null;
}

interface AddressPickerOptions {
  /** Gets the full records of the choice. */
  onpick: (party: Party) => unknown;
  /** Of the form that gets the choice. It holds something unsaved then, or says why the records could not be loaded. */
  errors?: FormErrors;
  /** The records of the choice could not be loaded. Without it the form says so, or the page. */
  onfail?: (failure: RequestFailure) => unknown;
  /** Whether leads are offered. Screens that have no use for leads leave it out. */
  showleads?: boolean;
  /** Whether contacts are offered. The server decides where it is left out. */
  showcontacts?: boolean | undefined;
}

const rules = byVersion({
  '6.0': { offersLeads: false },
  '6.5': { offersLeads: true },
});

const flagOf = (isOn: boolean | undefined) => (isOn === undefined ? undefined : String(Number(isOn)));

/**
 * One question for an address. The screen that asks makes a new one each time,
 * `this.picker = new AddressPicker({ onpick: ({ Address, Contact }) => … })`, and shows
 * `<AddressPickerPane {picker} />`.
 */
export class AddressPicker extends Opening {
  adressBuchSearchValue = '';
  readonly list = new NewestAnswer(
    (signal) =>
      getDataWait<AddressListEntry[] | null>(
        'addresses/list',
        {
          searchtext: this.adressBuchSearchValue,
          style: 2,
          showleads: this.#showleads,
          showcontacts: this.#showcontacts,
        },
        signal,
      ),
    this.signal,
  );
  /** The choice, while its records are on their way. */
  picked = $state.raw<AddressListEntry>();
  readonly #onpick: AddressPickerOptions['onpick'];
  readonly #errors: AddressPickerOptions['errors'];
  readonly #onfail: AddressPickerOptions['onfail'];
  readonly #showleads: string | undefined;
  readonly #showcontacts: string | undefined;

  constructor({ onpick, errors, onfail, showleads, showcontacts }: AddressPickerOptions) {
    super();
    this.#onpick = onpick;
    this.#errors = errors;
    this.#onfail = onfail ?? (errors && ((failure) => errors.show(failure)));
    this.#showleads = rules.offersLeads ? flagOf(showleads) : undefined;
    this.#showcontacts = flagOf(showcontacts);
    // The first request names `showcontacts` only to switch contacts off. Otherwise the server's default applies.
    const query = {
      style: 2,
      showleads: this.#showleads,
      showcontacts: showcontacts ? undefined : this.#showcontacts,
    };
    void this.list.load((signal) => getDataWait('addresses/list/', query, signal));
  }

  search(text: string): Promise<void> {
    this.adressBuchSearchValue = text;
    return this.list.load();
  }

  /** The pane stays open until the records have come. Otherwise the form below it could be saved without them. */
  async pick(entry: AddressListEntry): Promise<void> {
    if (this.picked) return;
    this.picked = entry;
    try {
      const party = await this.#loadParty(entry);
      if (!party || !this.isOpen) return;
      if (this.#errors) this.#errors.isUnsaved = true;
      this.#onpick(party);
    } catch (failure) {
      if (!this.#onfail || !(failure instanceof RequestFailure)) throw failure;
      if (this.isOpen) this.#onfail(failure);
    } finally {
      this.close();
    }
  }

  /** Returns undefined for a kind of entry that the screen did not ask for, should the server list one. */
  async #loadParty({ IdT, Id, IdAddress }: AddressListEntry): Promise<Party | undefined> {
    const party: Party = { Address: null, Contact: null, Lead: null };
    if (IdT === e_Table.TableAddress)
      return { ...party, Address: existing(await findAddress(Id, this.signal)) };
    if (IdT === e_Table.TableContact) {
      const Address = existing(await findAddress(IdAddress, this.signal, { Idcontact: Id }));
      return { ...party, Address, Contact: Address.Contacts?.[0] ?? null };
    }
    if (IdT === e_Table.TableLead && this.#showleads !== undefined) {
      const Lead = await getDataWait<LeadDetails | null>(`Leads/Details/${Id}`, {}, this.signal);
      return { ...party, Lead: existing(Lead) };
    }
    return undefined;
  }
}
