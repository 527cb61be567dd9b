/** What the heads of projects and jobs have in common. */
import type { HeadFormData, HeadSaveRequest } from '../../../src/projects/records';
import { chosen, found, type Call } from '../../feature';
import type { Data } from '../../data';
import { categories, stocks, type Project } from '../../data/projects';
import { say } from '../../texts';

export const readOnly = say(
  'Sie dürfen das nicht ändern.',
  'You may not change this.',
  'Vous ne pouvez pas modifier cela.',
);

/** Leaves out the fields that a server of this version doesn't know yet. */
export function headInVersion<Head extends Pick<Project, 'Arranger' | 'Comment' | 'Category'>>(
  head: Head,
  since: Call['since'],
): Head {
  return {
    ...head,
    ...(!since('6.6') && { Arranger: undefined, Comment: undefined }),
    ...(!since('6.7') && { Category: undefined }),
  };
}

export const headChoices = (since: Call['since']): HeadFormData => ({
  StockSelection: stocks.map(({ IdStock, Caption }) => ({ Id: IdStock, Caption })),
  ...(since('6.7') && {
    CategorySelection: categories.map(({ IdCategory, Caption, Color }) => ({
      Id: IdCategory,
      IdCategory,
      Caption,
      Color: `#${Color.toString(16).slice(2)}`,
    })),
  }),
});

/** What a save names, as it lies in the data. A category that it leaves out stays. */
export const headOf = ({ Caption, Stock, Category }: HeadSaveRequest) => ({
  Caption,
  Stock: found(stocks.find(({ IdStock }) => IdStock === (Stock?.IdStock ?? 1))),
  ...(Category && {
    Category: found(categories.find(({ IdCategory }) => IdCategory === Category.IdCategory)),
  }),
});

/** An address and one of its contacts, by their ids. */
export function partyOf(
  data: Data,
  address: { IdAddress: number } | null,
  contact: { IdContact: number } | null,
) {
  const stored = chosen(data.addresses, address?.IdAddress);
  return [
    stored,
    contact && found(stored?.Contacts.find(({ IdContact }) => IdContact === contact.IdContact)),
  ] as const;
}
