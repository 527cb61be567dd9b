import { mount, unmount } from 'svelte';
import type { Key } from '../common/answers/newestAnswer.svelte';
import { distinctReasons, getAjaxErrorText } from '../core/server/failures';
import type { SaveResponse } from '../core/records';
import {
  AccTErr,
  isSessionOver,
  RequestFailure,
  uploadDeviceFile,
  uploadFile,
} from '../core/server/requests';
import { sessionSignal, userNow } from '../core/session/loginData';
import { referToLoginExpiredToken } from '../core/session/session';
import { texts } from '../core/language/texts';
import { takePhoto } from '../platform/phone';
import { whenFree, type Message } from '../ui';
import { isStringEmpty } from '../common/values';
import { extractFileExtension, nameOf } from '../common/fileNames';
import { isAtWork } from './owner';
import { rules } from './rules';
import UploadDialog from './UploadDialog.svelte';

const labels = texts({
  outstanding: ['Ausstehend', 'Outstanding', 'En attente'],
  uploading: ['Wird hochgeladen...', 'Upload in progress...', 'En cours de téléchargement...'],
  uploaded: ['Hochgeladen', 'Uploaded', 'Téléchargé'],
  failed: ['Fehlgeschlagen', 'Failed', 'Échec'],
  failure: [
    'Beim Hochladen ist ein Fehler aufgetreten.',
    'An error occurred during upload.',
    'Une erreur est survenue lors du téléchargement.',
  ],
  captionMissing: ['Bitte geben Sie eine Bezeichnung ein.', rules.captionMissing],
  fileMissing: ['Bitte wählen Sie eine Datei aus.', 'Please select a file.'],
});

const colors = { outstanding: '#D0CDCD', uploading: '#fff197', uploaded: '#DFF1A1', failed: '#F6CED8' };

/** One file of a batch, as a list shows it. */
class UploadFileEntry {
  state = $state<keyof typeof colors>('outstanding');
  /** Why the last attempt failed. */
  failure = $state.raw<unknown>();
  /** The key of the document that the server has made of it. */
  document: Key;

  constructor(
    readonly fileForm: File | string,
    /** The document's name on the server; '' lets the server choose one. */
    readonly documentCaption: string,
    /** As it came, or as the document is called. */
    readonly fileName: string,
  ) {}

  get Caption(): string {
    return nameOf(this.fileForm);
  }

  get PostCaption(): string {
    const state = labels[this.state];
    return this.state === 'failed' ? `${state}: ${getAjaxErrorText(this.failure)}` : state;
  }

  get Color(): string {
    return colors[this.state];
  }
}

interface UploadTarget {
  /** The kind of object that the files belong to, as in `e_Table`; `TableService` for a workshop activity. */
  table: number;
  /** Missing where the screen is about to save the object: its form shows an `UploadFiles` of its own. */
  id?: number;
  /** Called once: all files have arrived, or the user has given up those that failed. */
  onFinished?: (haveAllArrived: boolean, documents: readonly Key[]) => unknown;
}

/**
 * Files on their way to one object of the server; a screen makes a new one for each opening. Documents:
 * `new MultiUploadController({ table, id, onFinished }).open()`. Attachments of what a form saves: the form
 * shows `<UploadFiles {uploads} />`, and after the save `uploads.startUploadFiles(answer.ID)`.
 *
 * The dialog belongs to the page and not to the screen: files go on while the user works elsewhere, and when one
 * fails, it can be sent again from there. When the session ends by itself, both wait for the user to sign in again.
 */
export class MultiUploadController {
  /** Photos taken in the phone app are given by their paths on the device. */
  files = $state.raw<readonly (File | string)[]>([]);
  filecaption = $state('');
  /** Files get the documents' name. */
  assignCaption2File = $state(false);

  /** Empty until the user has sent them off. */
  filesArray = $state.raw<readonly UploadFileEntry[]>([]);
  isUploading = $state(false);
  message = $state.raw<Message | null>(null);
  /** The session has ended: the dialog stays out of sight until its user is back. */
  isInterrupted = $state(false);

  /** The form stays open until its only document has arrived. */
  readonly isSingle: boolean;
  readonly #target: UploadTarget;
  #id: number;
  #user = '';
  #dialog: Record<string, unknown> | undefined;

  constructor(target: UploadTarget) {
    this.#target = target;
    this.#id = target.id ?? 0;
    this.isSingle = target.id !== undefined && rules.takesOneDocument;
  }

  open(): void {
    this.#user = userNow();
    sessionSignal().addEventListener('abort', this.#interrupt);
    this.#dialog ??= mount(UploadDialog, { target: document.body, props: { uploads: this } });
  }

  /** Files that are still going out go on, and the dialog comes back when one of them fails. */
  close(): void {
    this.#hide();
    if (!this.isUploading && this.filesArray.length > 0 && !this.isSingle) this.#finish();
  }

  async takePhoto(): Promise<void> {
    const photo = await takePhoto();
    if (photo) this.files = this.isSingle ? [photo] : [...this.files, photo];
  }

  /** Sends the documents of the dialog's own form. */
  async save(): Promise<void> {
    const isEmpty = this.files.length === 0;
    if (this.isSingle) {
      const missing = [
        ...(isStringEmpty(this.filecaption) ? [labels.captionMissing] : []),
        ...(isEmpty ? [labels.fileMissing] : []),
      ];
      this.message = missing.length > 0 ? { kind: 'error', lines: missing } : null;
      if (missing.length > 0) return;
    } else if (isEmpty) {
      this.close();
      return;
    }
    await this.startUploadFiles();
  }

  /** `id` is the object's, where it was not known before. Ends when all files are through. */
  async startUploadFiles(id = this.#id): Promise<void> {
    if (this.isUploading) return;
    this.#id = id;
    const isPhoto = (file: File | string) => typeof file === 'string';
    // The photos come last, whenever they were taken.
    const chosen = [...this.files.filter((file) => !isPhoto(file)), ...this.files.filter(isPhoto)];
    this.filesArray = chosen.map((file, index) => {
      const caption = this.#documentCaption(chosen.length > 1 ? `-${index + 1}` : '');
      const name = nameOf(file);
      const isRenamed = this.assignCaption2File && caption;
      return new UploadFileEntry(file, caption, isRenamed ? caption + extractFileExtension(name) : name);
    });
    if (chosen.length > 0 && !this.isSingle) this.open();
    await this.restartUploadFiles();
  }

  #documentCaption(number: string): string {
    if (this.#target.id === undefined) return '';
    return (isStringEmpty(this.filecaption) ? 'Upload' : this.filecaption) + number;
  }

  /** Sends what has not arrived yet. */
  async restartUploadFiles(): Promise<void> {
    if (this.isUploading) return;
    this.isUploading = true;
    this.message = null;
    // A browser that closes the page would end the uploads without a word, or hide that one has failed. Each batch asks
    // for itself, since another may be through before it.
    const askBeforeLeaving = (event: BeforeUnloadEvent) => event.preventDefault();
    addEventListener('beforeunload', askBeforeLeaving);
    const user = userNow();
    try {
      for (const entry of this.filesArray) {
        if (entry.state === 'uploaded') continue;
        if (!(await this.#uploadFor(user, entry))) return;
        if (entry.state === 'failed' && !concernsFileAlone(entry.failure)) break;
      }
      if (!this.#dialog && this.filesArray.some(({ state }) => state === 'failed')) await whenFree();
    } finally {
      this.isUploading = false;
      removeEventListener('beforeunload', askBeforeLeaving);
    }
    const failures = this.filesArray.filter(({ state }) => state === 'failed').map(({ failure }) => failure);
    if (failures.length === 0) {
      this.#hide();
      this.#finish();
      return;
    }
    const reasons = distinctReasons(failures.map(getAjaxErrorText));
    this.message = { kind: 'error', lines: this.isSingle ? reasons : [labels.failure, ...reasons] };
    if (await isAtWork(user)) this.open();
  }

  /** False when the user has gone. */
  async #uploadFor(user: string, entry: UploadFileEntry): Promise<boolean> {
    if (!(await isAtWork(user))) return false;
    const session = sessionSignal();
    // A file whose turn comes after the log-out would go out in the next user's name.
    await inTurn(async () => (session.aborted ? undefined : this.#upload(entry)));
    if (entry.failure instanceof AccTErr && !session.aborted) await referToLoginExpiredToken();
    return !session.aborted || entry.state === 'uploaded' || this.#uploadFor(user, entry);
  }

  async #upload(entry: UploadFileEntry): Promise<void> {
    const { fileForm, fileName, documentCaption } = entry;
    const { table } = this.#target;
    const caption = documentCaption && `&caption=${encodeURIComponent(documentCaption)}`;
    const path = `ShortCuts/Upload/${this.#id}?table=${rules.tableNames[table] ?? table}${caption}`;
    entry.state = 'uploading';
    entry.failure = undefined;
    try {
      let answer: SaveResponse | null;
      if (typeof fileForm === 'string') {
        answer = await uploadDeviceFile(path, fileForm, { fileName });
      } else {
        const form = new FormData();
        form.append('file', fileForm, fileName);
        answer = await uploadFile(path, form);
      }
      if (answer?.Success === false) throw new RequestFailure(200, 'OK', answer);
      entry.document = answer?.ID;
      entry.state = 'uploaded';
    } catch (failure) {
      // Whatever it was: the phone's transfer fails in ways of its own.
      entry.failure = failure;
      entry.state = 'failed';
    }
  }

  /** The dialog stands beside the screens, and would be there for the next user. */
  readonly #interrupt = async (): Promise<void> => {
    this.isInterrupted = true;
    if (!(await isAtWork(this.#user))) this.#hide();
    else if (this.#dialog) this.open();
    this.isInterrupted = false;
  };

  #hide(): void {
    sessionSignal().removeEventListener('abort', this.#interrupt);
    if (this.#dialog) void unmount(this.#dialog);
    this.#dialog = undefined;
  }

  #finish(): void {
    const haveAllArrived = this.filesArray.every(({ state }) => state === 'uploaded');
    const documents = this.filesArray.flatMap(({ document }) => document ?? []);
    this.filesArray = [];
    this.#target.onFinished?.(haveAllArrived, documents);
  }
}

/**
 * Without a line or a session the next file would fail as well. One that is refused must not hold up the others, nor one
 * of which the phone doesn't say why it failed.
 */
function concernsFileAlone(failure: unknown): boolean {
  if (!(failure instanceof RequestFailure) || isSessionOver(failure)) return false;
  return failure.status > 0 || !failure.statusText;
}

let lastTurn: Promise<unknown> = Promise.resolve();

/** One upload at a time, also when the user has begun another batch meanwhile. */
function inTurn(upload: () => Promise<void>): Promise<void> {
  const turn = lastTurn.then(upload);
  lastTurn = turn;
  return turn;
}
