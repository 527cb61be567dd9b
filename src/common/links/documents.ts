import { App } from '../../core/app.svelte';
import { getAccessKey, getAccessToken } from '../../core/session/loginData';
import { downloadFile } from './webLinks';

/** One row of `ShortCuts/List2Object/`: a document that hangs on an item, a project or another object. */
export interface ShortCutEntry {
  Id: number;
  Caption?: string | null;
  IsImage?: boolean | null;
  // For a list, style "Compact":
  IdT?: number;
  PreCaption?: string | null;
  PostCaption?: string | null;
  // For a table, style "List":
  Description?: string | null;
  Filename?: string | null;
}

/** A picture small or in full size, a person's portrait (`thumb2`), or the file itself. */
type Form = 'thumb' | 'thumb2' | 'image' | 'download';

/**
 * A link to what the server gives out beside its Web API. It carries the session's token, which is renewed now and
 * then: make it when it is used, and keep it nowhere.
 */
export function serverLink(path: string): string {
  const query = new URLSearchParams({ access_token: getAccessToken(), access_key: getAccessKey() });
  return `${App.AccessServer}/${path}?${query}`;
}

export const documentLink = (form: Form, id: number): string =>
  serverLink(`ShortCuts/${form}/${encodeURIComponent(id)}`);

/** Opens a document outside the client. */
export function downloadDocument({ Id }: Pick<ShortCutEntry, 'Id'>): void {
  downloadFile(documentLink('download', Id));
}
