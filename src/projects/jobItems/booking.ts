/** What is reckoned and sent when a line is booked. */
import { roundTo } from '../../common/numbers';
import { amountDigits, formatNumber } from '../../core/language/culture';
import type { ItemAvailabilityRow } from '../../items';
import type { JobDetails } from '../records';
import type { GroupChoice, ItemBooking, ItemLineUpdate, LineItemDetails } from './records';
import { rules } from './rules';

export const lineTypes = { item: 1, free: 3 };

type Job = Pick<JobDetails, 'IdJob' | 'AllowPriceView'>;

/** A number is null while its field is empty; leaving the field fills it again. */
export interface LineInput {
  IdStockType2JobGroup: number | null;
  Quantity: number | null;
  TimeFactor: number | null;
  Price: number | null;
}

const asShown = (value: number): number => roundTo(value, amountDigits.max);

/** In percent; below 0 for a price above the base price. */
export const discountOf = (price: number | null | undefined, basePrice: number | null | undefined): number =>
  basePrice ? asShown((1 - (price ?? 0) / basePrice) * 100) : 0;

export const priceOf = (discount: number | null, basePrice: number): number =>
  asShown((1 - (discount ?? 0) / 100) * basePrice);

export const showsDays = (line: LineItemDetails): boolean => rules.hasTerms && line.TimeFactor != null;

export const showsPrice = (line: LineItemDetails, job: Job): boolean =>
  rules.hasTerms && job.AllowPriceView === true && line.AllowPriceEdit !== undefined;

/** The group's id as the text that the server expects; null if the job has no groups. */
export const groupTextOf = (id: number | null, groups: readonly GroupChoice[]): string | null =>
  id === null && groups.length === 0 ? null : String(id ?? '');

export const groupNameOf = (
  { IdStockType2JobGroup }: LineItemDetails,
  groups: readonly GroupChoice[],
): string => groups.find(({ Id }) => String(Id) === String(IdStockType2JobGroup))?.Caption ?? '';

interface Opened {
  job: Job;
  line: LineItemDetails;
  groups: readonly GroupChoice[];
  isNew: boolean;
}

/** A new line books its quantity, a booked one the difference. */
export function bookingOf({ job, line, groups, isNew }: Opened, input: LineInput): ItemBooking {
  const quantity = input.Quantity ?? 1;
  const keepsGroup = !isNew && rules.lineBelongsToGroup;
  return {
    IdStockType2JobGroup: keepsGroup
      ? line.IdStockType2JobGroup
      : groupTextOf(input.IdStockType2JobGroup, groups),
    Quantity: isNew ? String(quantity) : asShown(quantity - (line.Quantity ?? 0)),
    ...(showsDays(line) && { TimeFactor: formatNumber(input.TimeFactor ?? 1, amountDigits) }),
    ...(showsPrice(line, job) && { Price: formatNumber(input.Price ?? 0, amountDigits) }),
    IdJob: job.IdJob,
    IdStockType: line.IdStockType,
    IdStockType2JobType: lineTypes.item,
  };
}

/** The body of `Items/SaveLine`; undefined if neither days nor price may be changed. */
export function updateOf(job: Job, line: LineItemDetails, input: LineInput): ItemLineUpdate | undefined {
  const changesPrice = showsPrice(line, job) && line.AllowPriceEdit === true;
  const changesDays = rules.hasTerms && line.AllowTimeFactorEdit === true;
  if (!changesPrice && !changesDays) return undefined;
  return {
    IdStockType2Job: line.IdStockType2Job,
    ...(showsDays(line) && { TimeFactor: input.TimeFactor ?? 1 }),
    ...(changesPrice && { Price: input.Price ?? 0 }),
  };
}

export function deletionOf(line: LineItemDetails): ItemBooking {
  const { IdJob, IdStockType, IdStockType2JobType, IdStockType2JobGroup, IdStockType2Job, Quantity } = line;
  const ids = { IdJob, IdStockType, IdStockType2JobType, IdStockType2JobGroup, IdStockType2Job };
  return { ...ids, Quantity: 0 - (Quantity ?? 0) };
}

/** An error if the added quantity is more than is free on some day, a warning if it uses up all that is free. */
export function markOf(
  quantity: number | null,
  line: LineItemDetails,
  days: readonly ItemAvailabilityRow[],
): 'error' | 'warning' | undefined {
  if (quantity === null) return undefined;
  const added = line.IdStockType2Job ? quantity - (line.Quantity ?? 0) : quantity;
  const free = days.map(({ Inventory }) => Inventory).filter(Number.isFinite);
  if (free.some((count) => count < added)) return 'error';
  return free.includes(added) ? 'warning' : undefined;
}
