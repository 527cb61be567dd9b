/** Lists of several kinds of objects: an `Id` comes once with each. */
export const entryKey = ({ IdT, Id }: { IdT: number; Id: number }): string => `${IdT}-${Id}`;
