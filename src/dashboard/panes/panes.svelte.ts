import { ActivityDialog } from '../../activities';
import { AllocationDialog, ResourceStateDialog } from '../../calendar';
import { e_Table } from '../../core/enumerations';
import DashboardPanes from './DashboardPanes.svelte';
import { TrackedJobDialog } from './trackedJob.svelte';

type Detail = ActivityDialog | AllocationDialog | ResourceStateDialog | TrackedJobDialog;

const details: Partial<Record<number, (id: number, onchanged: () => unknown) => Detail>> = {
  [e_Table.TableResourceAllocation]: (IdResourceAllocation, onchanged) =>
    new AllocationDialog({ IdResourceAllocation, onchanged }),
  [e_Table.TableResourceState]: (IdResourceState, onchanged) =>
    new ResourceStateDialog({ IdResourceState, onchanged }),
  [e_Table.TableActivity]: (IdActivity, onsaved) => new ActivityDialog({ IdActivity, onsaved }),
  [e_Table.TableTrackedJob]: (id) => new TrackedJobDialog(id),
};

/** The details that open over the dashboard, one at a time. Their files come when the first is needed. */
export class Panes {
  readonly view = DashboardPanes;
  dialog = $state.raw<Detail>();

  constructor(readonly onchanged: () => unknown) {}

  open(kind: number, id: number): void {
    this.dialog = details[kind]?.(id, this.onchanged);
  }

  close(): void {
    this.dialog?.close();
  }
}
