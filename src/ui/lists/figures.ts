/** Of touch screens, whose type is larger. In `rem`, and not as `ch`: the head has a smaller font than the rows. */
const digitWidth = 0.64;

/** The width of a column that shows the longest of these figures whole, and at least this many `rem` for its caption. */
export function widthOfFigures(texts: readonly string[], least: number): string {
  return `${Math.max(least, ...texts.map(({ length }) => length * digitWidth))}rem`;
}
