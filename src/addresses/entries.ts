import type { AddressListEntry } from './records';

/** The table ids of what the address book holds. */
export const kinds = { address: 1, contact: 12, lead: 103 } as const;

export const keyOf = ({ IdT, Id }: AddressListEntry): string => `${IdT}-${Id}`;
