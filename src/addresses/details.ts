import { getDataWait } from '../core/server/requests';
import type { AddressDetails } from './records';

/** Nothing where the server knows no such address. With `Idcontact` it comes with that contact alone. */
export const findAddress = (
  id: number | null | undefined,
  signal: AbortSignal,
  query: { Idcontact?: number } = {},
) => getDataWait<AddressDetails | null>(`Addresses/Details/${id}`, query, signal);
