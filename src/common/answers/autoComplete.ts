import { getDataWait } from '../../core/server/requests';
import { choicesOf } from '../choices';

export interface FoundObject {
  id: number;
  caption: string;
}

/** The objects of a table that fit what the user types, for a `SearchChoice`. */
export async function autoComplete(
  table: number | string,
  searchtext: string,
  signal: AbortSignal,
): Promise<FoundObject[]> {
  const entries = await getDataWait<{ Id: number; Caption: string }[] | null>(
    'Common/AutoComplete',
    {
      searchtext,
      table,
    },
    signal,
  );
  return choicesOf(entries, 'Id') ?? [];
}
