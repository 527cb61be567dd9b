import { ActivityDialog } from '../activities';
import type { Key } from '../common/answers/newestAnswer.svelte';
import { entryKey } from '../common/entryKey';
import { e_Table } from '../core/enumerations';
import { AllocationDialog } from './allocation/dialog.svelte';
import { ResourceStateDialog } from './resourceState/dialog.svelte';

export type EntryDialog = ActivityDialog | AllocationDialog | ResourceStateDialog;

/**
 * Opens the details of an entry of the user's days, by its table id. Other kinds have no dialog. `reload` gets the
 * entry's key, so that the lists can mark it.
 */
export function openEntryDialog(
  kind: number,
  id: number,
  reload: (changed: Key) => unknown,
): EntryDialog | undefined {
  const onchanged = () => reload(entryKey({ IdT: kind, Id: id }));
  switch (kind) {
    case e_Table.TableActivity:
      return new ActivityDialog({ IdActivity: id, onsaved: onchanged });
    case e_Table.TableResourceAllocation:
      return new AllocationDialog({ IdResourceAllocation: id, onchanged });
    case e_Table.TableResourceState:
      return new ResourceStateDialog({ IdResourceState: id, onchanged });
    default:
      return undefined;
  }
}
