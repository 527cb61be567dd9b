/*
 * Offers ready-made filters for the address, item and project lists, and narrows a list's rows to
 * those that the requested filter fits. Both sides work out a filter's id from its table and its
 * position in `filters`, so they agree without storing it. Moving or inserting a filter therefore
 * changes the ids after it.
 */
import type { UserFilterRecord } from '../../src/common/answers/userFilter.svelte';
import type { Feature } from '../feature';
import type { Address } from '../data/addresses';
import type { Item } from '../data/items';
import { projectStates, type Project } from '../data/projects';
import { say } from '../texts';

/** The records of the lists that have filters, by their table id. */
interface Rows {
  1: Address;
  2: Item;
  3: Project;
}

/**
 * `fits` stays on the server; `withUserFilter` reads it by its position, 2.
 */
type Filter<Row> = [caption: string, isGroupFilter: boolean, fits: (row: Row) => boolean];

/**
 * The mapped type gives each table's tests the row type of that table. An address without a
 * country counts as abroad, because undefined is not 1.
 */
const filters: { [Table in keyof Rows]: Filter<Rows[Table]>[] } = {
  1: [
    [
      say('Kunden im Ausland', 'Customers abroad', 'Clients à l’étranger'),
      false,
      ({ Country }) => Country?.IdCountry !== 1,
    ],
    [say('Lieferanten', 'Suppliers', 'Fournisseurs'), true, ({ CRMCategory }) => CRMCategory?.ID === 2],
  ],
  2: [
    [say('Ton', 'Sound', 'Son'), false, ({ category }) => category.CategoryParent === 'Sound'],
    [
      say('Weniger als 20', 'Fewer than 20', 'Moins de 20'),
      true,
      ({ RentalInventory }) => RentalInventory < 20,
    ],
  ],
  3: [
    [say('Konzerte', 'Concerts', 'Concerts'), false, ({ Category }) => Category?.IdCategory === 1],
    [
      say('Angebote', 'Quotations', 'Devis'),
      false,
      ({ ProjectState }) => ProjectState === projectStates.quotation,
    ],
    [
      say('Laufende', 'In progress', 'En cours'),
      true,
      ({ ProjectState }) => ProjectState === projectStates.running,
    ],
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
  // For table 3, id 302 matches index 1, as 3 * 100 + 1 + 1 = 302. A missing parameter becomes 0,
  // which no filter has, and 201 finds nothing in table 3; either way all rows stay.
  const id = Number(query.get('iduserfilter'));
  const filter = filters[table].find((_, index) => idOf(table, index) === id);
  return filter ? rows.filter(filter[2]) : rows;
}

/** The filters that lists offer to be chosen. */
export const userFilters: Feature = ({ get }) => {
  get(
    'UserFilter/List',
    ({ query }) => {
      const table = Number(query.get('table'));
      // Makes the cast below valid. A missing table becomes 0 and gets an empty list rather than
      // an error.
      if (!(table in filters)) return [];
      return filters[table as keyof Rows].map(([Caption, IsGroupFilter], index): UserFilterRecord => ({
        IdUserFilter: idOf(table, index),
        Caption,
        IsGroupFilter,
      }));
    },
    'user',
    '6.7',
  );
};
