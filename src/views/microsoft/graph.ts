/*
 * Builds the addresses for Teams messages and drive items and hands them, with a token, to the
 * request functions of the config. Reading goes through `#get`; an upload first opens a session
 * and then sends the file's portions to the address that session names. Both pass their requests
 * through `#answerOf`, which turns a failure into a `MicrosoftFailure` with a text for the user.
 */
import { baseURL, describeFailure, MicrosoftFailure, type AzureConfig } from './config';
import type { ChannelMessage, DriveItem, GraphList, UploadSession } from './records';
import { AzureIntegration } from './signIn';

/** Graph takes multiples of 320 KiB only. */
const portionLength = 5 * 1024 * 1024;

const scopesOfTeams = ['User.Read', 'Team.ReadBasic.All', 'ChannelMessage.Read.All'];

/** A document library. */
export interface Drive {
  siteId: string;
  driveId: string;
}

/** Without one, the drive's root is meant. */
export type ItemId = string | null | undefined;

interface ListOptions {
  requestThumbnails?: boolean;
  selectFields?: string;
  filterQuery?: string;
}

/**
 * An empty id counts as none and leads to the root, hence `||` and not `??`.
 */
const addressOf = ({ siteId, driveId }: Drive, id: ItemId) =>
  `${baseURL}sites/${siteId}/drives/${driveId}/items/${id || 'root'}`;

/**
 * Options that are missing or empty drop out, and without any there is no `?` either. Only the
 * filter is encoded: `a eq 1` becomes `a%20eq%201`.
 */
function queryOf({ requestThumbnails, selectFields, filterQuery }: ListOptions): string {
  const parts = [
    requestThumbnails && '$expand=thumbnails',
    selectFields && `$select=${selectFields}`,
    filterQuery && `$filter=${encodeURIComponent(filterQuery)}`,
  ].filter(Boolean);
  return parts.length > 0 ? `?${parts.join('&')}` : '';
}

/** Teams and SharePoint. Each request gets a token for its own scopes, and throws a `MicrosoftFailure`. */
export class GraphApiIntegration {
  readonly #config: AzureConfig;
  readonly #signIn: AzureIntegration;

  constructor(config: AzureConfig) {
    this.#config = config;
    this.#signIn = new AzureIntegration(config);
  }

  GetLastChannelMessages(
    team: string,
    channel: string,
    count = 0,
  ): Promise<GraphList<ChannelMessage> | null> {
    const query = `$expand=replies&$top=${count > 0 ? count : 20}`;
    return this.#get(`${baseURL}teams/${team}/channels/${channel}/messages?${query}`, scopesOfTeams);
  }

  GetDriveItem(drive: Drive, id: ItemId, selectFields?: string): Promise<DriveItem | null> {
    return this.#get(addressOf(drive, id) + queryOf({ selectFields }), ['Files.Read']);
  }

  GetDriveItems(
    drive: Drive,
    folder: ItemId,
    options: ListOptions = {},
  ): Promise<GraphList<DriveItem> | null> {
    return this.#get(`${addressOf(drive, folder)}/children${queryOf(options)}`, ['Files.Read']);
  }

  /** The file must not be empty: there is no portion for that. `onprogress` gets the share that has arrived. */
  async UploadDriveItem(
    drive: Drive,
    folder: ItemId,
    file: File,
    onprogress?: (share: number) => void,
  ): Promise<DriveItem | undefined> {
    const config = this.#config;
    const token = await this.#signIn.getToken(['Files.ReadWrite']);
    // The colons enclose a path relative to the folder, so the new file is addressed by its name
    // before it has an id.
    const address = `${addressOf(drive, folder)}:/${encodeURIComponent(file.name)}:/createUploadSession`;
    const session = await this.#answerOf<UploadSession | null>(config.postData(address, {}, token));
    // This answer did not fail, so there is no reason from Graph to show, only the config's
    // general text.
    if (!session?.uploadUrl) throw new MicrosoftFailure(describeFailure(config, undefined));

    let answer: DriveItem | undefined;
    // Each portion waits for the one before it, and a failure leaves the loop. The range's end is
    // inclusive, that of `slice` is not: 5,242,881 bytes go as 0-5242879 and 5242880-5242880.
    for (let start = 0; start < file.size; start += portionLength) {
      const end = Math.min(start + portionLength, file.size);
      // The upload address is its own authorization and refuses a token. The browser sets `Content-Length` by itself.
      const headers = { 'Content-Range': `bytes ${start}-${end - 1}/${file.size}` };
      // Each answer replaces the last, so the caller gets that of the final portion, with which
      // Graph describes the finished file.
      answer = await this.#answerOf<DriveItem>(
        config.putFileData(session.uploadUrl, file.slice(start, end), headers, 'application/octet-stream'),
      );
      onprogress?.(end / file.size);
    }
    return answer;
  }

  async #get<Answer>(address: string, scopes: string[]): Promise<Answer> {
    // Stands outside `#answerOf`, so a failed sign-in keeps its own class, by which callers
    // recognize a blocked window.
    const token = await this.#signIn.getToken(scopes);
    return this.#answerOf(this.#config.getData(address, token));
  }

  async #answerOf<Answer>(request: Promise<unknown>): Promise<Answer> {
    try {
      return (await request) as Answer;
    } catch (failure) {
      // After an abort the failure goes on as it came, without a text for the user.
      if (this.#config.signal?.aborted) throw failure;
      throw new MicrosoftFailure(describeFailure(this.#config, failure));
    }
  }
}

/** Null for a missing or unreadable one. */
export function readGraphDate(text: string | null | undefined): Date | null {
  const date = new Date(text ?? '');
  return isNaN(date.getTime()) ? null : date;
}
