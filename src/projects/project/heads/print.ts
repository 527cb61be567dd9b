import { Dialog } from '../../../common/dialog.svelte';
import { serverLink } from '../../../common/links/documents';
import { downloadFile } from '../../../common/links/webLinks';
import { getDataWait } from '../../../core/server/requests';
import type { ReportListEntry } from '../../records';

/** The reports that the server can make of a project or job. */
export class PrintDialog extends Dialog<ReportListEntry[]> {
  constructor(
    readonly table: 'project' | 'job',
    readonly id: number,
  ) {
    const query = { table, style: 'Compact' };
    super(
      async ({ signal }) =>
        (await getDataWait<ReportListEntry[] | null>('Reports/List/', query, signal)) ?? [],
    );
  }

  /** The server makes the report, which opens outside the client. */
  printReport({ IdReport }: ReportListEntry): void {
    this.close();
    downloadFile(serverLink(`print/${encodeURIComponent(IdReport)}/${this.table}/${this.id}/`));
  }
}
