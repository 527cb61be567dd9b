import { openEntryDialog, type EntryDialog } from '../../calendar';
import type { Key } from '../../common/answers/newestAnswer.svelte';
import { e_Table } from '../../core/enumerations';
import DashboardPanes from './DashboardPanes.svelte';
import { TrackedJobDialog } from './trackedJob.svelte';

/** The details that open over the dashboard, one at a time. Their files come when the first is needed. */
export class Panes {
  readonly view = DashboardPanes;
  dialog = $state.raw<EntryDialog | TrackedJobDialog>();

  constructor(readonly onchanged: (changed?: Key) => unknown) {}

  async open(kind: number, id: number): Promise<void> {
    this.dialog =
      kind === e_Table.TableTrackedJob ? new TrackedJobDialog(id) : openEntryDialog(kind, id, this.onchanged);
    await this.dialog?.loaded;
  }

  close(): void {
    this.dialog?.close();
  }
}
