/** A save names an address and its contact by their ids alone. */
import type { AddressDetails, ContactDetails } from './records';

export const idOfAddress = (address: AddressDetails | null) => address && { IdAddress: address.IdAddress };
export const idOfContact = (contact: ContactDetails | null) => contact && { IdContact: contact.IdContact };
