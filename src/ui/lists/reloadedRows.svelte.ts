import { tick, untrack } from 'svelte';

interface Steps<Row> {
  /** Called before the new rows are drawn: what the user is reading stays in its place. */
  stayPut(before: readonly Row[]): void;
  /** Brings the first row that was just saved into view. */
  show(index: number): void;
}

/** Follows the rows of a long list from one answer of the server to the next. */
export class ReloadedRows<Row> {
  /** The rows that were just saved, until their marks have faded. */
  marked = $state.raw<readonly Row[]>([]);

  constructor(rows: () => readonly Row[], isSaved: (row: Row) => boolean, { stayPut, show }: Steps<Row>) {
    let shown: readonly Row[] | undefined;
    $effect.pre(() => {
      const before = shown;
      const current = (shown = rows());
      untrack(() => {
        if (!before) return;
        stayPut(before);
        this.marked = current.filter(isSaved);
        const index = current.findIndex(isSaved);
        if (index >= 0) void tick().then(() => show(index));
      });
    });
  }
}
