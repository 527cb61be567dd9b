/*
 * Holds a project's attachments and finds out at each request where they lie. If the rules and the
 * settings call for it, the storage is asked for first. A SharePoint library then shows itself and
 * the list stays empty; otherwise the entries come from the server. A finished upload reloads the
 * list with the keys of its documents.
 */
import type { ShortCutEntry } from '../../../common/links/documents';
import { NewestAnswer, type Key } from '../../../common/answers/newestAnswer.svelte';
import { App } from '../../../core/app.svelte';
import { e_Table } from '../../../core/enumerations';
import { layout } from '../../../core/layout.svelte';
import { getDataWait } from '../../../core/server/requests';
import { MultiUploadController } from '../../../uploads';
import { loadSharePointLibrary, type SharePointLibrary } from '../../../views';
import type { DMSDetails, ProjectDetails } from '../../records';
import type { OpenProject } from '../openProject.svelte';
import { rules } from '../rules';

export { default as view } from './DocumentList.svelte';

const sharePoint = 1;

/** The project's attachments, on the server or in a SharePoint library. */
export class Documents {
  readonly list: NewestAnswer<ShortCutEntry[] | null>;
  /** The library, if that is where they lie. The list is empty then. */
  library = $state.raw<SharePointLibrary>();

  constructor(
    readonly project: ProjectDetails,
    end: AbortSignal,
  ) {
    this.list = new NewestAnswer((signal) => this.#ask(signal), end);
  }

  load(): Promise<void> {
    return this.list.load();
  }

  showUploadDocument(): void {
    const id = this.project.IdProject;
    const onFinished = (_: boolean, documents: readonly Key[]) => this.list.loadAfterSave(documents);
    new MultiUploadController({ table: e_Table.TableProject, id, onFinished }).open();
  }

  async #ask(signal: AbortSignal): Promise<ShortCutEntry[] | null> {
    const { ID } = this.project;
    if (rules.asksDocumentStorage && App.GlobalWebSettings?.AzureSettings) {
      const storage = await getDataWait<DMSDetails | null>(
        'DMS/Details',
        { id: ID, table: 'Project' },
        signal,
      );
      if (storage?.ProviderType === sharePoint) {
        // A library from an earlier request is used again, so a reload only shows the storage in
        // it once more.
        const library = this.library ?? (await loadSharePointLibrary());
        // The signal may have been aborted while the library was loading, and an outdated request
        // must not replace `library`.
        if (signal.aborted) return [];
        this.library = library;
        // It shows its own progress and failures, and a sign-in may take minutes.
        void library.show(storage);
        return [];
      }
      // An earlier answer may have set a library, which would otherwise remain beside the server's
      // entries.
      this.library = undefined;
    }
    const query = { table: 'project', style: layout.isSmall ? 'Compact' : 'List' };
    return getDataWait(`ShortCuts/List2Object/${ID}`, query, signal);
  }
}

export const create = ({ record, signal }: OpenProject) => new Documents(record, signal);
