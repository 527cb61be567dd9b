/*
 * Answers questions about the catalogue: the list of items, their details, associated items,
 * places of storage and availability by day. The list narrows the items step by step and then
 * picks one of three row shapes. Availability is worked out for each day and site and added up.
 * The rule that hides it for certain items is used in both the details and the availability path,
 * so that the two agree.
 */
import { e_Table } from '../../src/core/enumerations';
import type { Right } from '../../src/core/records';
import type {
  ItemAvailabilityRow,
  ItemDetails,
  ItemLocation,
  ItemTreeRow,
  ReferenceItem,
} from '../../src/items/records';
import { availabilityOf, daysOf, inventoryAt } from '../data/availability';
import { associatedItems, type Item } from '../data/items';
import { stocks } from '../data/projects';
import { received } from '../dates';
import { Failure, found, type Call, type Feature } from '../feature';
import { searchOf } from '../search';
import { say } from '../texts';
import { withUserFilter } from './userFilters';

/** Whoever books or loads items has to find them. */
const readers: Right[] = ['AllowMDItemView', 'AllowProjectView', 'AllowLoadUnload'];

/** The generators are hired in when they are needed: what the company owns says nothing. */
const hidesAvailability = ({ Caption }: Item): boolean => Caption.startsWith('Generator');

export function detailsOf(item: Item, { user, since }: Pick<Call, 'user' | 'since'>): ItemDetails {
  // The spread makes a copy, so blanking the category does not touch the catalogue. Before 6.2 the
  // owner is sent to everybody, later only with the right to see it. AllowAvailabilityView is
  // false or missing, not true.
  const details: ItemDetails & { category: undefined } = {
    ...item,
    category: undefined,
    Owner: user.AllowMDOwnerView || !since('6.2') ? item.Owner : undefined,
    AllowDocumentUpload: user.IszvUser === true && !item.Caption.startsWith('Lounge armchair'),
    AllowAvailabilityView: since('6.5') && hidesAvailability(item) ? false : undefined,
  };
  return details;
}

/** The catalogue, and what is known of an item and its devices. */
export const items: Feature = ({ get, data }) => {
  get(
    'Items/List',
    ({ query }): Partial<ItemTreeRow>[] => {
      const isFound = searchOf(query);
      // A missing category becomes 0, which stands for no restriction.
      const category = Number(query.get('idcategory'));
      const matching = withUserFilter(e_Table.TableItem, [...data.items.values()], query)
        .filter((item) => !category || item.category.IdStockTypeCategory === category)
        .filter(({ Caption, Number }) => isFound(`${Caption} ${Number}`))
        .sort((one, other) => one.category.IdStockTypeCategory - other.category.IdStockTypeCategory);
      if (query.get('style') === 'List')
        return matching.map(({ IdStockType, Caption }) => ({ IdStockType, Caption }));
      if (category || query.get('searchtext')?.trim()) {
        // The category is spread first, so the item's own fields win where names coincide.
        return matching.map(({ category, IdStockType, Caption }) => ({ ...category, IdStockType, Caption }));
      }
      // Without a category or a search text the client gets the categories alone. The map keeps
      // one entry per id, in the sorted order of the items.
      return [...new Map(matching.map(({ category }) => [category.IdStockTypeCategory, category])).values()];
    },
    readers,
  );

  get('Items/Details/:id', (call) => detailsOf(found(data.items.get(call.id)), call), readers);

  get('Devices/Details/:id', ({ id }) => found(data.devices.get(id)), readers);

  get(
    'Items/ReferenceList/:id',
    ({ id }): ReferenceItem[] => {
      const { Caption } = found(data.items.get(id));
      // The first pattern that fits the caption decides. If none fits, the parts default to an
      // empty object and the answer is an empty list.
      const [, parts = {}] = associatedItems.find(([names]) => names.test(Caption)) ?? [];
      return Object.entries(parts).map(([Caption, Quantity]) => ({ Caption, Quantity }));
    },
    readers,
  );

  get(
    'Items/Location/:id',
    ({ id }): ItemLocation[] => {
      const item = found(data.items.get(id));
      // The index counts after the filter, so the first stock that really holds the item shows the
      // item's own place. The others get a bay worked out from the id: 30 leaves 6 when divided by
      // 12, which gives bay 7.
      return stocks
        .filter((stock) => inventoryAt(stock, item) > 0)
        .map(({ Caption }, index) => ({
          Stock: Caption,
          StorageLocation: index === 0 ? (item.StorageLocation ?? null) : `Depot, bay ${(id % 12) + 1}`,
        }));
    },
    readers,
    '6.3',
  );

  get(
    'Items/Avail/:id',
    ({ id, query, since }): ItemAvailabilityRow[] => {
      const item = found(data.items.get(id));
      if (since('6.5') && hidesAvailability(item)) {
        throw new Failure(
          403,
          say('Nicht für diesen Artikel.', 'Not for this item.', 'Pas pour cet article.'),
        );
      }
      const [start = '', end = ''] = ['startdate', 'enddate'].map((name) =>
        String(received(query.get(name))),
      );
      // A sum with NaN is NaN, so this single test catches a missing or unreadable date on either
      // side.
      if (Number.isNaN(Date.parse(start) + Date.parse(end))) throw new Failure(400, 'The period is missing.');
      const freeAt = availabilityOf(data, item, query.get('inclproposed') === 'true');
      // Without a stock in the query all sites count.
      const sites = stocks.filter(
        ({ IdStock }) => !query.has('stock') || IdStock === Number(query.get('stock')),
      );
      return daysOf(start, end).map((CalcDay) => {
        // With 3 free at one site and 2 at another, Inventory is 5. If all stocks are asked for,
        // the row also gets a field for each site, named by its caption.
        const bySite = sites.map((stock) => [stock.Caption, freeAt(stock, CalcDay)] as const);
        const Inventory = bySite.reduce((sum, [, free]) => sum + free, 0);
        return { CalcDay, Inventory, ...(query.get('allstocks') === 'true' && Object.fromEntries(bySite)) };
      });
    },
    'AllowAvailabiltyView',
  );
};
