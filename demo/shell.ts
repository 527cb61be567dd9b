import type { UserFilterRecord } from '../src/common/userFilter.svelte';
import { saved, type Feature } from './api';
import type { Address } from './data/addresses';
import type { Item } from './data/items';
import { projectStates, type Project } from './data/projects';

/** The records of the lists that have filters, by their table id. */
interface Rows {
  1: Address;
  2: Item;
  3: Project;
}

type Filter<Row> = [caption: string, isGroupFilter: boolean, fits: (row: Row) => boolean];

const filters: { [Table in keyof Rows]: Filter<Rows[Table]>[] } = {
  1: [
    ['Customers abroad', false, ({ Country }) => Country?.IdCountry !== 1],
    ['Suppliers', true, ({ CRMCategory }) => CRMCategory?.Caption === 'Supplier'],
  ],
  2: [
    ['Sound', false, ({ category }) => category.CategoryParent === 'Sound'],
    ['Fewer than 20', true, ({ RentalInventory }) => RentalInventory < 20],
  ],
  3: [
    ['Concerts', false, ({ Category }) => Category?.Caption === 'Concert'],
    ['Quotations', false, ({ ProjectState }) => ProjectState === projectStates.quotation],
    ['In progress', true, ({ ProjectState }) => ProjectState === projectStates.running],
  ],
};

/** Each table's filters are counted from its own hundred on. */
const idOf = (table: number, index: number) => table * 100 + index + 1;

/** What the filter that a list request names in `IdUserFilter` leaves of the rows. */
export function withUserFilter<Table extends keyof Rows>(
  table: Table,
  rows: Rows[Table][],
  query: URLSearchParams,
): Rows[Table][] {
  const id = Number(query.get('iduserfilter'));
  const filter = filters[table].find((_, index) => idOf(table, index) === id);
  return filter ? rows.filter(filter[2]) : rows;
}

/** What the frame around the screens asks for, and what several lists have in common. */
export const shell: Feature = ({ get, post }) => {
  post('common/registerpush/:token', () => saved(), 'AllowPush');
  get('UserFilter/List', ({ query }) => {
    const table = Number(query.get('table'));
    if (!(table in filters)) return [];
    return filters[table as keyof Rows].map(([Caption, IsGroupFilter], index): UserFilterRecord => ({
      IdUserFilter: idOf(table, index),
      Caption,
      IsGroupFilter,
    }));
  });
};
