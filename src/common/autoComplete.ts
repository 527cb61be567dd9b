import { getDataWait } from '../core/requests';
import { choicesOf } from './choices';

/** The objects of a table that fit what the user types, for a `SearchChoice`. */
export async function autoComplete(
  table: number | string,
  searchtext: string,
): Promise<{ id: number; caption: string }[]> {
  const entries = await getDataWait<{ Id: number; Caption: string }[] | null>('Common/AutoComplete', {
    searchtext,
    table,
  });
  return choicesOf(entries, 'Id') ?? [];
}
