import { MicrosoftFailure } from '../config';
import { GraphApiIntegration, type Drive, type ItemId } from '../graph';
import type { DriveItem } from '../records';
import { PopupBlocked } from '../signInWindow';
import { toAzureConfig, type PickerSettings } from './settings';

interface Breadcrumb {
  Id: ItemId;
  Caption: string;
}

const listOptions = {
  requestThumbnails: true,
  selectFields: 'id,name,folder,thumbnails,lastModifiedBy,lastModifiedDateTime',
};
const messageTime = 20_000;

/** The way through the folders of one drive, to the file that the host page gets. */
export class Picker {
  folderBreadcrumbs = $state.raw<Breadcrumb[]>([]);
  /** Missing until the first folder is there. */
  listItemsData = $state.raw<DriveItem[]>();
  /** Why the last step failed, for some seconds. */
  message = $state('');
  /** Nothing has failed: only the click is missing that opens the window to sign in. */
  isSignedOut = $state(false);
  /** Repeats that step. */
  retry = $state.raw<() => Promise<void>>();
  readonly #api: GraphApiIntegration;
  readonly #drive: Drive;
  /** The way to the folder that is listed; the breadcrumb is one ahead of it until the next list is there. */
  #listed: Breadcrumb[] = [];
  #steps = 0;
  #messageTimer: number | undefined;

  constructor(readonly settings: PickerSettings) {
    this.#api = new GraphApiIntegration(toAzureConfig(settings));
    this.#drive = { siteId: settings.msIdSite, driveId: settings.msIdDrive };
  }

  getLngText(german: string, english: string): string {
    return (this.settings.idLanguage ?? 0) >= 1 ? english : german;
  }

  start(): Promise<void> {
    return this.#loadFolder(this.settings.msIdItemParent, []);
  }

  async open({ id, folder }: DriveItem): Promise<void> {
    if (!id) return;
    if (folder) await this.#loadFolder(id, this.#listed);
    else this.settings.onFileSelected?.(this.#drive.siteId, this.#drive.driveId, id);
  }

  goBackTo(position: number): Promise<void> {
    return this.#loadFolder(this.folderBreadcrumbs[position]?.Id, this.folderBreadcrumbs.slice(0, position));
  }

  async #loadFolder(id: ItemId, above: Breadcrumb[]): Promise<void> {
    const step = ++this.#steps;
    try {
      const folder = await this.#api.GetDriveItem(this.#drive, id, 'id,name');
      if (step !== this.#steps) return;
      this.folderBreadcrumbs = [...above, { Id: folder?.id ?? id, Caption: folder?.name ?? '' }];

      const list = await this.#api.GetDriveItems(this.#drive, id, listOptions);
      if (step !== this.#steps) return;
      this.listItemsData = (list?.value ?? []).filter((item) => this.#isOffered(item));
      this.#listed = this.folderBreadcrumbs;
      this.message = '';
      this.retry = undefined;
    } catch (failure) {
      if (!(failure instanceof MicrosoftFailure)) throw failure;
      if (step !== this.#steps) return;
      this.retry = () => this.#loadFolder(id, above);
      this.isSignedOut = failure instanceof PopupBlocked;
      const request = this.getLngText('Melden Sie sich bei Microsoft an.', 'Sign in to Microsoft.');
      this.#showMessage(this.isSignedOut ? request : failure.message);
    }
  }

  #isOffered({ folder, name }: DriveItem): boolean {
    const endings = this.settings.extensionsFilter ?? [];
    return Boolean(folder) || endings.length === 0 || endings.some((ending) => name?.endsWith(ending));
  }

  #showMessage(text: string): void {
    this.message = text;
    clearTimeout(this.#messageTimer);
    this.#messageTimer = window.setTimeout(() => (this.message = ''), messageTime);
  }
}
