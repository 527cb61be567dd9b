import { ActivityDialog } from '../../activities';
import { AllocationDialog, ResourceStateDialog } from '../../calendar';
import { e_Table } from '../../core/enumerations';
import { WorkflowDialog } from '../../workflow';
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

/** What opens over the dashboard. All of it is loaded when the first is needed, so that nobody's start waits for it. */
export class Panes {
  readonly view = DashboardPanes;
  dialog = $state.raw<Detail>();
  /** Apart from the others: a message that comes by itself lies over what is being typed, and doesn't end it. */
  workflow = $state.raw<WorkflowDialog>();

  constructor(readonly onchanged: () => unknown) {}

  open(kind: number, id: number): void {
    const { onchanged } = this;
    if (kind === e_Table.TableWorkflowTrigger)
      this.workflow = new WorkflowDialog({ id, onanswered: onchanged });
    else this.dialog = details[kind]?.(id, onchanged);
  }

  showOpenMessages(): void {
    if (!this.workflow?.isOpen) this.workflow = new WorkflowDialog({ onanswered: this.onchanged });
  }

  close(): void {
    this.dialog?.close();
    this.workflow?.end();
  }
}
