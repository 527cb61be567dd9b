import { Dialog } from '../../../common/dialog.svelte';
import { downloadFile } from '../../../common/links';
import { App } from '../../../core/app.svelte';
import { getDataWait } from '../../../core/requests';
import { getAccessKey, getAccessToken } from '../../../core/session/loginData';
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

  /** The server draws it, outside the client. */
  printReport({ IdReport }: ReportListEntry): void {
    const query = `access_token=${getAccessToken()}&access_key=${getAccessKey()}`;
    this.close();
    downloadFile(`${App.AccessServer}/print/${IdReport}/${this.table}/${this.id}/?${query}`);
  }
}
