import { tick, untrack } from 'svelte';

interface Steps<Row> {
  /** Called before the new rows are drawn: what the user is reading stays in its place. */
  stayPut(before: readonly Row[]): void;
  /** Brings the row that was just saved into view. */
  show(index: number): void;
}

/** Follows the rows of a long list from one answer of the server to the next. */
export class ReloadedRows<Row> {
  /** The row that was just saved, until its mark has faded. */
  marked = $state.raw<Row>();

  constructor(rows: () => readonly Row[], isSaved: (row: Row) => boolean, { stayPut, show }: Steps<Row>) {
    let shown: readonly Row[] | undefined;
    $effect.pre(() => {
      const before = shown;
      const current = (shown = rows());
      untrack(() => {
        if (!before) return;
        stayPut(before);
        const index = current.findIndex(isSaved);
        this.marked = current[index];
        if (this.marked) void tick().then(() => show(index));
      });
    });
  }
}
