/** A small table that can be changed and reordered, for the grids of the gallery. */
import { day } from '../dates';
import { say } from '../texts';
import { column, type GridSource, type Values } from './views/grids';

const editable = (EditorName: string, Options?: string[]) => ({
  Editor: { EditorName, Options: Options ?? null },
});

const groups: [caption: string, posts: string[]][] = [
  ['Technology', ['Sound', 'Light', 'Video', 'Rigging', 'Power', 'Stage']],
  ['Crew', ['Technicians', 'Stagehands', 'Drivers', 'Security', 'First aid']],
  ['Venue', ['Rent', 'Cleaning', 'Catering', 'Insurance', 'Permits', 'Parking']],
];

export class Budget {
  /** Each group is followed by its posts. */
  rows: Values[] = groups.flatMap(([Caption, posts], group) => [
    { Id: (group + 1) * 100, Level: 1, Caption },
    ...posts.map((post, place) => ({
      Id: (group + 1) * 100 + place + 1,
      Level: 0,
      Caption: post,
      Amount: 250 * (place + 2) * (3 - group),
      Due: day(7 * place),
      // The first has a way of paying that is no longer offered.
      Payment: group + place === 0 ? 'Cheque' : 'Invoice',
    })),
  ]);

  readonly #shown = [
    { ...column('Caption', say('Posten', 'Post', 'Poste'), -1), ...editable('text') },
    { ...column('Amount', say('Betrag', 'Amount', 'Montant'), 140, 'currency'), ...editable('number') },
    { ...column('Due', say('Fällig', 'Due', 'Échéance'), 170, 'date'), ...editable('date') },
    {
      ...column('Payment', say('Zahlung', 'Payment', 'Paiement'), 140),
      ...editable('select', ['Invoice', 'Card', 'Cash']),
    },
  ];

  readonly sources: Record<string, GridSource> = {
    budget: {
      ids: ['Id'],
      shown: [column('Level', '', 0), ...this.#shown],
      isUnsorted: true,
      rows: () => this.#withSums(),
    },
    posts: {
      ids: ['Id'],
      shown: this.#shown,
      isUnsorted: true,
      rows: () => this.rows.filter(({ Level }) => !Level),
    },
    /** For an indent grid, with a column that its host draws. */
    outline: {
      ids: ['Id', 'Depth'],
      shown: [...this.#shown.slice(0, 2), { ...column('Share', '', 160), HasDynamicContent: true }],
      isUnsorted: true,
      rows: () => this.#withSums().map((row) => ({ ...row, Depth: row['Level'] ? 0 : 1 })),
    },
  };

  #endOf(index: number): number {
    if (!this.rows[index]?.['Level']) return index + 1;
    const next = this.rows.findIndex(({ Level }, at) => at > index && Level);
    return next < 0 ? this.rows.length : next;
  }

  #withSums(): Values[] {
    return this.rows.map((row, index) => {
      const posts = this.rows.slice(index + 1, this.#endOf(index));
      return row['Level']
        ? { ...row, Amount: posts.reduce((sum, { Amount }) => sum + Number(Amount), 0) }
        : row;
    });
  }

  /** A post without an id becomes the first of the first group. */
  add(post: Values): void {
    const Id = Math.max(...this.rows.map(({ Id }) => Number(Id))) + 1;
    this.rows.splice(1, 0, { ...post, Id, Level: 0, Amount: Number(post['Amount']) });
  }

  /** With its posts, in front of another row or to the end. */
  move(row: Values, next: Values | undefined): void {
    const index = this.rows.indexOf(row);
    const moved = this.rows.splice(index, this.#endOf(index) - index);
    this.rows.splice(next ? this.rows.indexOf(next) : this.rows.length, 0, ...moved);
  }
}
