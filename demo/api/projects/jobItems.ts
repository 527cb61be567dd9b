/*
 * Books items on jobs, edits the price and time factor of their lines, and manages groups and free
 * lines. Handlers first find the job or line as the user may see it, then check the rights on the
 * job, and change `data.bills` last. Booking and saving terms are separate requests for the same
 * line: `Items/Book` changes the quantity, `Items/SaveLine` the terms. The set `emptied` connects
 * the two when a booking has removed the line.
 */
import type {
  FreeLineData,
  ItemBooking,
  ItemLineUpdate,
  LineItemDetails,
  LineItemFormData,
} from '../../../src/projects/jobItems/records';
import type { Data } from '../../data';
import { availabilityOf, daysOf } from '../../data/availability';
import { basePriceOf, lineTypes, timeFactorOf, type ItemGroup, type ItemLine } from '../../data/bills';
import type { Item } from '../../data/items';
import type { Job } from '../../data/projects';
import { found, saved, type Call, type Feature } from '../../feature';
import { missingName } from '../../refusals';
import { say } from '../../texts';
import type { User } from '../../users';
import { detailsOf } from '../items';
import { rightsOfJob, visibleJob } from './projectRights';
import { askUser } from '../workflow';

const refusals = {
  job: say(
    'Die Artikel dieses Jobs können nicht geändert werden.',
    'The items of this job cannot be changed.',
    'Les articles de ce job ne peuvent pas être modifiés.',
  ),
  locked: say('Diese Zeile ist gesperrt.', 'This line is locked.', 'Cette ligne est verrouillée.'),
  negative: say(
    'So viele sind nicht gebucht.',
    'There are not so many booked.',
    'Il n’y en a pas autant de réservés.',
  ),
  cheap: say(
    'Der Preis liegt unter dem halben Basispreis.',
    'The price is below half the base price.',
    'Le prix est inférieur à la moitié du prix de base.',
  ),
  name: missingName,
  group: say('Diese Gruppe gibt es schon.', 'The job has this group already.', 'Ce groupe existe déjà.'),
};

function askAboutShortage(data: Data, job: Job, item: Item, user: User): void {
  const freeAt = availabilityOf(data, item, false);
  // Exactly 0 left is still enough; one day below 0 within the job's period raises the question.
  // This reads the bookings as they stand, so the new quantity must already be on the line.
  if (daysOf(job.DayTimeOut, job.DayTimeIn).every((day) => freeAt(job.Stock, day) >= 0)) return;
  askUser(data, user, {
    Question: say(
      `„${item.Caption}“ ist überbucht.\nSoll zugemietet werden?`,
      `“${item.Caption}” is overbooked.\nShall the rest be hired in?`,
      `« ${item.Caption} » est surréservé.\nFaut-il sous-louer le reste ?`,
    ),
  });
}

/** Booking items on a job, and its groups and free lines. */
export const jobItems: Feature = ({ get, post, data }) => {
  /** Days and price may still be sent for a line whose booking has taken its last piece. */
  const emptied = new Set<number>();

  // `visibleJob` is called for its check alone. A line has no rights of its own and is visible
  // when its job is. A missing id is looked up as 0, the id that proposals carry.
  const visibleLine = (id: number | null | undefined, user: User): ItemLine => {
    const line = found(data.bills.lines.get(id ?? 0));
    visibleJob(data, line.job.IdJob, user);
    return line;
  };
  // An id in the path names a line, which knows its job. Without one, the query has to name the
  // job.
  const jobAsked = ({ id, query, user }: Call): Job =>
    id ? visibleLine(id, user).job : visibleJob(data, Number(query.get('idjob')), user);
  // A missing id, 0 or text means no group. Any other id must belong to this very job, so that a
  // line can't land in a group of another one.
  const groupOf = (job: Job, id: unknown): ItemGroup | null =>
    Number(id) ? found(data.bills.groups.get(Number(id)), (group) => group.job === job) : null;

  /** What a new line would start with. Small parts go out by the ten. */
  function proposal(job: Job, query: URLSearchParams): ItemLine {
    const item = found(data.items.get(Number(query.get('idst'))));
    const group = groupOf(job, query.get('idst2jg'));
    const BasePrice = basePriceOf(item);
    // The group has to match too, and null matches null: the same item can have one line outside
    // the groups and another in each of them.
    const booked = data.bills.linesOf(job).find((line) => line.item === item && line.group === group);
    // This line is not stored, which its id 0 shows. An item with 400 pieces or more starts with
    // 10, one with 399 starts with 1. A base price of 8 becomes a price of 4 among the spares. The
    // terms of a line already booked come last in the object, because they have to override the
    // ones calculated before.
    return {
      IdStockType2Job: 0,
      IdStockType2JobType: lineTypes.item,
      job,
      group,
      item,
      Caption: item.Caption,
      Quantity: item.RentalInventory >= 400 ? 10 : 1,
      TimeFactor: timeFactorOf(job),
      BasePrice,
      // Spares are charged by half.
      Price: (BasePrice ?? 0) * (group?.Caption === 'Spares' ? 0.5 : 1),
      // What is added to a line goes out on its terms.
      ...(booked && { TimeFactor: booked.TimeFactor, BasePrice: booked.BasePrice, Price: booked.Price }),
    };
  }

  get(
    'Items/LineItemDetails/:id?',
    (call): LineItemDetails => {
      const { id, query, user, since } = call;
      const job = jobAsked(call);
      const line = id ? visibleLine(id, user) : proposal(job, query);
      // The rights decide what the answer contains, not just what may be edited. Without
      // `AllowPriceView` the price fields are absent altogether, since spreading `false` adds
      // nothing.
      const { AllowItemEdit, AllowPriceView } = rightsOfJob(data, job, user);
      return {
        StockType: line.item && detailsOf(line.item, call),
        IdStockType: line.item?.IdStockType ?? null,
        IdJob: job.IdJob,
        IdStockType2Job: line.IdStockType2Job,
        IdStockType2JobType: line.IdStockType2JobType,
        IdStockType2JobGroup: line.group?.IdStockType2JobGroup ?? null,
        Caption: line.Caption,
        Quantity: line.Quantity,
        AllowEdit: AllowItemEdit && !line.isLocked,
        ...(AllowPriceView && since('6.5') && { Price: line.Price }),
        ...(since('6.7') && {
          // An accessory doesn't know its group's name.
          Group: line.IdStockType2JobType === lineTypes.accessory ? null : line.group?.Caption,
          TimeFactor: line.TimeFactor,
          AllowTimeFactorEdit: AllowItemEdit && AllowPriceView,
          ...(AllowPriceView && { BasePrice: line.BasePrice, AllowPriceEdit: AllowItemEdit }),
        }),
      };
    },
    'AllowProjectView',
  );

  get(
    'Items/GetLineItemFormData/:id?',
    (call): LineItemFormData => ({
      GroupSelection: data.bills
        .groupsOf(jobAsked(call))
        .map(({ IdStockType2JobGroup, Caption }) => ({ Id: IdStockType2JobGroup, Caption })),
    }),
    'AllowProjectView',
  );

  post<ItemBooking>(
    'Items/Book',
    ({ body, user, since, refuse }) => {
      const job = visibleJob(data, body.IdJob, user);
      if (!rightsOfJob(data, job, user).AllowItemEdit) return refuse(refusals.job);
      const item = found(data.items.get(body.IdStockType ?? 0));
      const group = groupOf(job, body.IdStockType2JobGroup);
      const added = Number(body.Quantity);
      // A line named by its id is used as it is. Otherwise the booking joins the line with the
      // same item and group, so that repeated bookings add up instead of making new lines.
      const booked = body.IdStockType2Job
        ? visibleLine(body.IdStockType2Job, user)
        : data.bills.linesOf(job).find((line) => line.item === item && line.group === group);
      // A change of 0 passes on a locked line, as it alters nothing.
      if (booked?.isLocked && added !== 0) return refuse(refusals.locked);
      // With 3 booked, -3 is fine and -4 is refused. The negation also catches a quantity that is
      // no number. This has to happen before `addItem`, or a refused booking would leave an empty
      // line behind.
      if (!((booked?.Quantity ?? 0) + added >= 0)) return refuse(refusals.negative);

      // A new line starts at 0, so that the addition below serves new and existing lines alike.
      const line = booked ?? data.bills.addItem(job, group, item, 0);
      line.Quantity += added;
      // A line with nothing left is removed, and its id is remembered for a `SaveLine` that may
      // still follow. Booking 0 of an item that isn't on the job also ends here.
      if (line.Quantity === 0) {
        data.bills.lines.delete(line.IdStockType2Job);
        emptied.add(line.IdStockType2Job);
      }
      // Asked after the quantity has changed, because the shortage is calculated from the
      // bookings. The booking itself stands, whatever the answer. Taking pieces off never asks.
      if (added > 0 && since('6.7')) askAboutShortage(data, job, item, user);
      return saved(line.IdStockType2Job);
    },
    'AllowProjectView',
  );

  post<ItemLineUpdate>(
    'Items/SaveLine',
    ({ body, user, refuse }) => {
      // This must come before `visibleLine`, which would look for a line that is gone.
      if (emptied.has(body.IdStockType2Job ?? 0)) return saved();
      const line = visibleLine(body.IdStockType2Job, user);
      const { AllowItemEdit, AllowPriceView } = rightsOfJob(data, line.job, user);
      if (!AllowItemEdit || !AllowPriceView) return refuse(refusals.job);
      // Terms that the body leaves out keep their values. They still pass through the price check
      // below.
      const { TimeFactor = line.TimeFactor, Price = line.Price } = body;
      // Half the base price is just allowed: with a base of 8, a price of 4 passes and 3.99
      // doesn't. That is also what `proposal` suggests for spares. Without a base price the limit
      // is 0.
      if (Price < (line.BasePrice ?? 0) / 2) return refuse(refusals.cheap);
      Object.assign(line, { TimeFactor, Price });
      return saved(line.IdStockType2Job);
    },
    'AllowProjectView',
    '6.7',
  );

  post(
    'Items/AddGroup/:id',
    ({ id, query, user, refuse }) => {
      const job = visibleJob(data, id, user);
      const Caption = query.get('caption') ?? '';
      if (!rightsOfJob(data, job, user).AllowItemEdit) return refuse(refusals.job);
      if (!Caption.trim()) return refuse(refusals.name);
      // Names are compared exactly, so "Spares" and "spares" are two groups, and just the first
      // gets the half price in `proposal`. Trimming above serves the test for an empty name; the
      // caption is stored as it was sent.
      if (data.bills.groupsOf(job).some((group) => group.Caption === Caption)) return refuse(refusals.group);
      return saved(data.bills.groups.add({ job, Caption }).IdStockType2JobGroup);
    },
    'AllowProjectView',
  );

  // Keeps the routes for free lines away from items and accessories, whose quantities and prices
  // follow the rules above.
  const freeLineOf = (id: number, user: User): ItemLine =>
    found(visibleLine(id, user), (line) => line.IdStockType2JobType === lineTypes.free);

  post<FreeLineData>(
    'Items/SaveFreeLine',
    ({ body, user, refuse }) => {
      const booked = body.IdStockType2Job ? freeLineOf(body.IdStockType2Job, user) : undefined;
      // The job of a stored line counts before the one in the body, so the right is checked where
      // the line really is.
      const job = booked?.job ?? visibleJob(data, body.IdJob, user);
      if (!rightsOfJob(data, job, user).AllowEditFreeLines) return refuse(refusals.job);
      const { Caption } = body;
      if (!Caption?.trim()) return refuse({ Caption: refusals.name });
      const Quantity = Number(body.Quantity);
      const Price = body.Price ?? 0;
      // The group matters for a new line alone; a stored one stays in its group. The assignment
      // below then brings both to the same state, and is the step that sets the time factor on a
      // new line.
      const line =
        booked ??
        data.bills.addFreeLine(job, groupOf(job, body.IdStockType2JobGroup), Caption, Quantity, Price);
      Object.assign(line, { Caption, Quantity, Price, TimeFactor: body.TimeFactor ?? line.TimeFactor });
      return saved(line.IdStockType2Job);
    },
    'AllowProjectView',
    '6.5',
  );

  post(
    'Items/DeleteFreeLine/:id',
    ({ id, user, refuse }) => {
      // `freeLineOf` has to succeed before anything is deleted: it makes sure that the line
      // exists, is visible to the user and is a free one.
      if (!rightsOfJob(data, freeLineOf(id, user).job, user).AllowEditFreeLines) return refuse(refusals.job);
      data.bills.lines.delete(id);
      return saved(id);
    },
    'AllowProjectView',
    '6.5',
  );
};
