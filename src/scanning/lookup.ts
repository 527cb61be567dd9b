/*
 * Asks the server which object carries a code and turns the answer into either that object or a
 * text for the user. `lookUp` sends a typed or scanned code, while `readLookup` also serves
 * answers that come from an uploaded image. A found object can then be given to `pathOfObject` to
 * get the location of its screen.
 */
import { buildRedirectLinkByTableId } from '../common/links/links';
import { pathSegment } from '../common/links/pathSegment';
import { getDataWait } from '../core/server/requests';
import { texts } from '../core/language/texts';
import { labels as shared } from './labels';
import type { BarcodeSearchResult } from './records';
import { rules } from './rules';

export const lookupLabels = texts({
  notDetected: [
    'Barcode wurde nicht erkannt.',
    'Barcode not detected.',
    "Le Code-barres n'a pas été reconnu.",
  ],
  notFound: ['Barcode wurde nicht gefunden.', 'The barcode was not found.', 'Code-barres non trouvé.'],
  notAllowed: [
    'Barcode an dieser Stelle nicht zulässig.',
    'This barcode is outside the scope of the current operation.',
    'Code-barres non autorisé à cet endroit.',
  ],
});

/** The object that carries a code, or what to tell the user in its place. */
export type Lookup =
  { outcome: 'found'; object: BarcodeSearchResult } | { outcome: 'notDetected' | 'notFound'; text: string };

export function readLookup(answer: BarcodeSearchResult | null): Lookup {
  if (!answer) return { outcome: 'notDetected', text: lookupLabels.notDetected };
  // Without `tellsNotFound`, an Id of 0 counts as found too, and the caller has to cope with it.
  // With it, Id 0 and Caption "4711" give the not-found text ending in "4711".
  if (!rules.tellsNotFound || answer.Id > 0) return { outcome: 'found', object: answer };
  const text = `${lookupLabels.notFound} ${shared.LabelBarcode}: ${answer.Caption ?? ''}`;
  return { outcome: 'notFound', text };
}

export async function lookUp(code: string, signal: AbortSignal): Promise<Lookup> {
  const answer = rules.codeInQuery
    ? getDataWait<BarcodeSearchResult | null>('Common/BarcodeSearch/', { id: code }, signal)
    : getDataWait<BarcodeSearchResult | null>(`Common/BarcodeSearch/${pathSegment(code)}`, {}, signal);
  return readLookup(await answer);
}

/** Where the object's own screen is, if it has one. */
export function pathOfObject({ eTable, Id, Additional }: BarcodeSearchResult): string | undefined {
  // The first character of the link is dropped, because callers compare the result with
  // `router.location` and hand it to the router.
  return buildRedirectLinkByTableId(eTable, Id, Additional)?.slice(1);
}
