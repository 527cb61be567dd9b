/** A row as it is drawn. */
export interface PlacedRow<Row> {
  row: Row;
  index: number;
  key: string | number;
}

/** The elements of one row in the page, which show one row after the other. */
export interface Slot<Row> extends PlacedRow<Row> {
  id: number;
}

let lastId = 0;

/**
 * Gives each wanted row a slot: the one that it has, else that of a row which leaves, else a new one. The slots keep
 * their order, since moving elements in the page costs a third of the frames. That of the row `reservedKey` serves
 * no other.
 */
export function fillSlots<Row>(
  slots: readonly Slot<Row>[],
  wanted: readonly PlacedRow<Row>[],
  reservedKey?: string | number,
): Slot<Row>[] {
  const waiting = [...wanted];
  const staying = slots.map(({ key }) => {
    const position = waiting.findIndex((placed) => placed.key === key);
    return position < 0 ? undefined : waiting.splice(position, 1)[0];
  });
  const filled = slots.flatMap((slot, position) => {
    const placed = staying[position] ?? (slot.key === reservedKey ? undefined : waiting.shift());
    if (!placed) return [];
    // The same object is not drawn again.
    return placed.row === slot.row && placed.index === slot.index ? slot : { ...placed, id: slot.id };
  });
  return [...filled, ...waiting.map((placed) => ({ ...placed, id: ++lastId }))];
}
