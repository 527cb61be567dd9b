import type { Key } from './answers/newestAnswer.svelte';

/** Lists of several kinds of objects: an `Id` comes once with each. */
export const entryKey = ({ IdT, Id }: { IdT: number; Id: Key }): string => `${IdT}-${Id}`;
