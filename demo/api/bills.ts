/*
 * Lists what is booked on a job, group by group, with the lines of a group in catalogue order. The
 * job is looked up for the user first, and the rights on that job then decide whether prices are
 * included.
 */
import type { BillOfItemsRow } from '../../src/items/records';
import { discountOf, totalOf, type ItemGroup, type ItemLine } from '../data/bills';
import type { Feature } from '../feature';
import { rightsOfJob, visibleJob } from './projects/projectRights';

const headingOf = (group: ItemGroup | null): BillOfItemsRow => ({
  Group: group?.Caption ?? null,
  IdST2JG: group?.IdStockType2JobGroup ?? null,
});

/** By the order of the catalogue, free lines last. */
const rankOf = ({ item }: ItemLine): number => item?.category.IdStockTypeCategory ?? Number.MAX_SAFE_INTEGER;

/** What is booked on a job. */
export const bills: Feature = ({ get, data }) => {
  get(
    'Items/BillOfItems/:id',
    ({ id, user, since }): BillOfItemsRow[] => {
      const job = visibleJob(data, id, user);
      const { AllowPriceView } = rightsOfJob(data, job, user);
      // Spreading false adds nothing, so without the right the price fields are absent from the
      // row, not empty.
      const rowOf = (line: ItemLine): BillOfItemsRow => ({
        ...headingOf(line.group),
        Category: line.item?.Category ?? null,
        IdST2J: line.IdStockType2Job,
        IdST2JT: line.IdStockType2JobType,
        Qty: line.Quantity,
        Caption: line.Caption,
        Days: line.TimeFactor,
        ...(AllowPriceView && { Discount: discountOf(line), Price: line.Price, Total: totalOf(line) }),
        ...(AllowPriceView && since('6.7') && { BasePrice: line.BasePrice }),
      });
      const lines = data.bills.linesOf(job).sort((one, other) => rankOf(one) - rankOf(other));
      // The leading null collects the lines without a group and puts them first. A group without
      // lines still yields its heading row, while null without lines yields nothing.
      return [null, ...data.bills.groupsOf(job)].flatMap((group) => {
        const rows = lines.filter((line) => line.group === group).map(rowOf);
        return group && rows.length === 0 ? headingOf(group) : rows;
      });
    },
    'AllowProjectView',
  );
};
