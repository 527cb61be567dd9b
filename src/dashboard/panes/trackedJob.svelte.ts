/*
 * Asks the server for one tracked job and offers two ways on from the answer: to the job's own
 * page, or through the link that is handed to `downloadFile`.
 */
import { Dialog } from '../../common/dialog.svelte';
import { openObjectByTableId } from '../../common/links/links';
import { downloadFile } from '../../common/links/webLinks';
import { e_Table } from '../../core/enumerations';
import { showOnPage } from '../../core/pageErrors';
import { getDataWait } from '../../core/server/requests';
import { texts } from '../../core/language/texts';
import type { Message } from '../../ui';
import type { QDRDetails } from '../records';

const labels = texts({
  noWebLink: [
    'Der Link ist keine Webadresse und kann nicht geöffnet werden.',
    'The link is not a web address and cannot be opened.',
    "Le lien n'est pas une adresse web et ne peut pas être ouvert.",
  ],
});

/** One opening of a tracked delivery or pick-up, which can only be read. */
export class TrackedJobDialog extends Dialog<QDRDetails> {
  message = $state.raw<Message>();

  constructor(id: number) {
    // A null answer becomes an empty record. The function stands before `super`, so it may use
    // `id` but not `this`.
    const ask = async (signal: AbortSignal) =>
      (await getDataWait<QDRDetails | null>(`Quindara/Details/${id}`, {}, signal)) ?? {};
    super(({ signal }) => ask(signal), { onfail: showOnPage });
  }

  get hasJob(): boolean {
    // Also false as long as there is no content.
    return (this.content?.IdJob ?? 0) > 0;
  }

  openQDRJob(): Promise<void> {
    return openObjectByTableId(e_Table.TableJob, this.content?.IdJob);
  }

  openQDRApp(): void {
    // The dialog closes only once the link has been taken. If that throws, it stays open to show
    // the message.
    try {
      downloadFile(this.content?.Url ?? '');
      this.close();
    } catch {
      this.message = { kind: 'error', lines: [labels.noWebLink] };
    }
  }
}
