/**
 * Whether a value is missing or empty. So are 0, false and the text "null", which a storage keeps for a cleared entry.
 */
export function isNullString(value: unknown): boolean {
  if (value == null || value === 0 || value === false) return true;
  return (typeof value === 'string' || Array.isArray(value)) && ['', 'null'].includes(String(value));
}

/** As `isNullString`, but false is a value. */
export function isStringEmpty(value: unknown): boolean {
  return value !== false && isNullString(value);
}

/** Whether both have the same elements, regardless of order and repetition. */
export function compareArrays<Element>(
  a: readonly Element[] | null | undefined,
  b: readonly Element[] | null | undefined,
): boolean {
  const [left, right] = [new Set(a), new Set(b)];
  return left.size === right.size && [...left].every((element) => right.has(element));
}
