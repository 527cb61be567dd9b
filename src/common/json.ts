/** For JSON that others have written, such as an entry of a storage. Undefined if it is missing or unreadable. */
export function parseJson(text: string | null | undefined): unknown {
  try {
    return JSON.parse(text ?? '');
  } catch {
    return undefined;
  }
}
