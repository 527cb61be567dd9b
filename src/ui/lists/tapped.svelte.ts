/** The row of a list that was tapped last, marked until the pane is there that it opens. */
export class TappedRow<Row = object> {
  #row = $state.raw<Row>();

  is(row: Row): boolean {
    return row === this.#row;
  }

  /** `opened` is what the row's handler gives: a promise of the pane, or nothing. */
  async until(row: Row, opened: unknown): Promise<void> {
    this.#row = row;
    try {
      await opened;
    } finally {
      if (this.is(row)) this.#row = undefined;
    }
  }
}
