import type { Key } from './answers/newestAnswer.svelte';

interface Entry {
  IdT?: number | null;
  Id?: Key;
}

/** Lists of several kinds of objects: an `Id` comes once with each. */
export const entryKey = ({ IdT, Id }: Entry): string => `${IdT}-${Id}`;

export const keysOf = (entries: readonly Entry[] | null): string[] => entries?.map(entryKey) ?? [];
