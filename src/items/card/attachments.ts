import type { ShortCutEntry } from '../../common/links/documents';
import { getData } from '../../core/server/requests';
import type { ReferenceItem } from '../records';

/** What the tabs of an item show. */
export interface ItemAttachments {
  /** The pictures among them too. */
  documents: ShortCutEntry[];
  /** Those of the documents that the user has just uploaded. */
  uploaded?: ShortCutEntry[];
  references: ReferenceItem[];
}

/** `id` goes into the request's path unchanged, so one from the location must have passed `pathSegment`. */
export async function loadDocuments(id: number | string, signal: AbortSignal): Promise<ShortCutEntry[]> {
  const query = { table: 'stocktype', style: 'Compact' };
  return (await getData<ShortCutEntry[] | null>(`ShortCuts/List2Object/${id}`, query, signal)) ?? [];
}

export async function loadAttachments(id: number | string, signal: AbortSignal): Promise<ItemAttachments> {
  const [documents, references] = await Promise.all([
    loadDocuments(id, signal),
    getData<ReferenceItem[] | null>(`Items/ReferenceList/${id}`, {}, signal),
  ]);
  return { documents, references: references ?? [] };
}
