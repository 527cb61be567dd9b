import type { SharePointLibrary } from './sharePointLibrary.svelte';

/** Fetches its code first, which most users never need; throws a `RequestFailure` without a line. */
export async function loadSharePointLibrary(): Promise<SharePointLibrary> {
  const code = await import('./sharePointLibrary.svelte');
  return new code.SharePointLibrary();
}
