/**
 * Nothing is there: also for the text "null", which a storage keeps for a cleared entry, for 0 and for false.
 */
export function isNullString(value: unknown): boolean {
  if (value == null || value === 0 || value === false) return true;
  return (typeof value === 'string' || Array.isArray(value)) && ['', 'null'].includes(String(value));
}

/** As `isNullString`, but false is a value. */
export function isStringEmpty(value: unknown): boolean {
  return value !== false && isNullString(value);
}

/** The same elements, whatever their order and however often they stand there. */
export function compareArrays<Element>(
  a: readonly Element[] | null | undefined,
  b: readonly Element[] | null | undefined,
): boolean {
  const [left, right] = [new Set(a), new Set(b)];
  return left.size === right.size && [...left].every((element) => right.has(element));
}
