import type { Key } from '../../common/answers/newestAnswer.svelte';
import { downloadFile, toWebLink } from '../../common/links/webLinks';
import { pageMessage } from '../../core/pageMessage.svelte';
import { texts } from '../../core/language/texts';
import { MicrosoftFailure, SignInFailure } from './config';
import type { Drive, GraphApiIntegration, ItemId } from './graph';
import type { DriveItem } from './records';
import SharePointDocuments from './SharePointDocuments.svelte';
import { PopupBlocked } from './signInWindow';
import { GetAzureGraphApi } from './userGraph';

const labels = texts({
  emptyFile: [
    'Eine leere Datei kann nicht hochgeladen werden.',
    'An empty file cannot be uploaded.',
    'Un fichier vide ne peut pas être envoyé.',
  ],
});

/** Of the server's `DMS/Details`: site, drive and start folder. */
interface LibraryDetails {
  Parameter1?: string | null;
  Parameter2?: string | null;
  Parameter3?: string | null;
}

interface Source {
  graph: GraphApiIntegration;
  drive: Drive;
  startId: ItemId;
}

interface Problem {
  text: string;
  kind: 'error' | 'plain';
  /** Only the click is missing that opens the window to sign in. */
  isSignedOut?: boolean;
  retry?: () => Promise<void>;
}

/** One showing of a folder. A late answer fills one that nobody sees any more. */
class Folder {
  /** The start folder learns its name and address beside its list. */
  item = $state.raw<DriveItem | null>();
  /** Missing while they load. */
  driveItems = $state.raw<DriveItem[]>();
  /** The file after whose upload they were loaded. */
  uploaded = $state.raw<Key>();
  #loads = 0;

  constructor(
    readonly source: Source,
    readonly id: ItemId,
    readonly backToParentFolderId?: ItemId,
  ) {}

  async loadItem(): Promise<void> {
    this.item = await this.source.graph.GetDriveItem(this.source.drive, this.id);
  }

  async loadList(uploaded: Key): Promise<void> {
    const load = ++this.#loads;
    // After a failure there is nothing to keep meanwhile, and the list says that it loads.
    if (!this.driveItems?.length) this.driveItems = undefined;
    let answer;
    try {
      answer = await this.source.graph.GetDriveItems(this.source.drive, this.id);
    } finally {
      if (load === this.#loads) [this.driveItems, this.uploaded] = [answer?.value ?? [], uploaded];
    }
  }
}

/** A project's documents in SharePoint, folder by folder. Drawn by `<library.view {library} />`. */
export class SharePointLibrary {
  readonly view = SharePointDocuments;
  /** Missing where the library is not configured. */
  folder = $state.raw<Folder>();
  problem = $state.raw<Problem>();
  /** The files on their way, with the share of each that has arrived. */
  uploads = $state<{ name: string; share: number }[]>([]);
  /** How many components draw it: for a moment two, when the layout changes. */
  viewers = 0;

  /** Starts over at the start folder. */
  async show({ Parameter1, Parameter2, Parameter3 }: LibraryDetails): Promise<void> {
    const graph = GetAzureGraphApi();
    this.problem = this.folder = undefined;
    if (!graph || !Parameter1 || !Parameter2) return;
    const source = { graph, drive: { siteId: Parameter1, driveId: Parameter2 }, startId: Parameter3 };
    this.folder = new Folder(source, Parameter3);
    await this.reload();
  }

  /** `earlier` holds the problem that showed before the user's action began. Only that one is cleared by a success. */
  async reload(earlier = { problem: this.problem }, uploaded?: Key): Promise<void> {
    const { folder } = this;
    if (!folder) return;
    const retry = () => this.reload();
    await Promise.all([
      folder.item
        ? undefined
        : this.#step(folder, () => folder.loadItem(), { kind: 'error', retry }, earlier),
      this.#step(folder, () => folder.loadList(uploaded), { kind: 'plain', retry }, earlier),
    ]);
  }

  async openItem(item: DriveItem): Promise<void> {
    if (!this.folder) return;
    if (!item.folder) return openOutside(item['@microsoft.graph.downloadUrl'] || item.webUrl);
    const { source } = this.folder;
    this.folder = new Folder(source, item.id, item.id === source.startId ? null : item.parentReference?.id);
    this.folder.item = item;
    await this.reload();
  }

  async goBackToParentFolder(): Promise<void> {
    const { folder } = this;
    if (!folder?.backToParentFolderId) return;
    const goBack = async () => {
      const parent = await folder.source.graph.GetDriveItem(folder.source.drive, folder.backToParentFolderId);
      if (parent && this.folder === folder) await this.openItem(parent);
    };
    await this.#step(folder, goBack, { kind: 'error', retry: () => this.goBackToParentFolder() });
  }

  doOpenSharepoint(): void {
    openOutside(this.folder?.item?.webUrl);
  }

  /** The upload goes on when the user leaves the tab. A failure is then shown by the page. */
  async upload(file: File, folder = this.folder): Promise<void> {
    if (!folder) return;
    if (file.size === 0) {
      this.problem = { text: `Sharepoint: ${labels.emptyFile}`, kind: 'error' };
      return;
    }
    const earlier = { problem: this.problem };
    const upload = $state({ name: file.name, share: 0 });
    let item: DriveItem | undefined;
    this.uploads.push(upload);
    try {
      const { graph, drive } = folder.source;
      item = await graph.UploadDriveItem(drive, folder.id, file, (share) => (upload.share = share));
    } catch (failure) {
      const text = textOf(failure);
      if (this.viewers === 0) pageMessage.show(text);
      else
        this.problem = {
          text,
          kind: 'error',
          isSignedOut: failure instanceof PopupBlocked,
          retry: () => this.#uploadAgain(file, folder),
        };
      return;
    } finally {
      this.uploads = this.uploads.filter((other) => other !== upload);
    }
    if (this.viewers === 0) return;
    await this.reload(earlier, item?.id);
  }

  #uploadAgain(file: File, folder: Folder): Promise<void> {
    this.problem = undefined;
    return this.upload(file, folder);
  }

  /** A success clears what an earlier step has said, but not what has failed meanwhile. */
  async #step(
    folder: Folder,
    work: () => Promise<void>,
    { kind, retry }: Omit<Problem, 'text'>,
    earlier = { problem: this.problem },
  ) {
    try {
      await work();
      if (this.folder === folder && this.problem === earlier.problem) this.problem = undefined;
    } catch (failure) {
      const problem = {
        text: textOf(failure),
        kind: failure instanceof SignInFailure ? 'error' : kind,
        isSignedOut: failure instanceof PopupBlocked,
        retry,
      };
      if (this.folder === folder) this.problem = problem;
    }
  }
}

/** Whatever else was thrown belongs to the page's own handler. */
function textOf(failure: unknown): string {
  if (!(failure instanceof MicrosoftFailure)) throw failure;
  return `Sharepoint: ${failure.message}`;
}

function openOutside(address: string | null | undefined): void {
  const link = toWebLink(address);
  if (link) downloadFile(link);
}
