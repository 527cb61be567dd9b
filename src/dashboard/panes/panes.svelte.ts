import { openEntryDialog, type EntryDialog } from '../../calendar';
import { e_Table } from '../../core/enumerations';
import DashboardPanes from './DashboardPanes.svelte';
import { TrackedJobDialog } from './trackedJob.svelte';

/** The details that open over the dashboard, one at a time. Their files come when the first is needed. */
export class Panes {
  readonly view = DashboardPanes;
  dialog = $state.raw<EntryDialog | TrackedJobDialog>();

  constructor(readonly onchanged: () => unknown) {}

  open(kind: number, id: number): void {
    this.dialog =
      kind === e_Table.TableTrackedJob ? new TrackedJobDialog(id) : openEntryDialog(kind, id, this.onchanged);
  }

  close(): void {
    this.dialog?.close();
  }
}
