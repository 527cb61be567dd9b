/*
 * Turns an entry of the address list into one string key: `IdT` 12 and `Id` 9 give `12-9`.
 */
import type { AddressListEntry } from './records';

export const keyOf = ({ IdT, Id }: AddressListEntry): string => `${IdT}-${Id}`;
