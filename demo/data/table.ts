/** Records by their id, in the order in which they came. */
export class Table<Row extends object, IdField extends keyof Row> extends Map<number, Row> {
  #last = 0;

  constructor(readonly idField: IdField) {
    super();
  }

  /** Gives a new record its id: the next one, or the first of a range of its own. */
  add(record: Omit<Row, IdField>, id = this.#last + 1): Row {
    this.#last = id;
    const row = { ...record, [this.idField]: id } as unknown as Row;
    this.set(id, row);
    return row;
  }
}

/** A record as it lies in the data. The rights in it are worked out for the user who asks. */
export type Stored<Details> = Omit<Details, `Allow${string}`>;
