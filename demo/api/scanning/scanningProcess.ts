/** `Load/Process`: every booking of a load or unload. */
import { e_TransactionStatus as Status, e_TransactionType as Type } from '../../../src/core/enumerations';
import type { LoadTransaction, LoadTransactionResponse } from '../../../src/scanning/records';
import type { Data } from '../../data';
import type { ItemLine } from '../../data/bills';
import type { Device } from '../../data/items';
import { jobStates, type Job } from '../../data/projects';
import { countsHours, isContainer, stillOut, type Loading, type Warehouse } from '../../data/warehouse';
import { chosen, Failure, found } from '../../feature';
import { say } from '../../texts';
import { captionOf, goodsOf, objectOf, type Goods } from './barcodes';
import { done, question, stop, type Verdict } from './scanningAnswers';
import { finish } from './scanningFinish';

/** Why a job can't be loaded, or unloaded, now. */
export function whyNot({ JobState, Number }: Job, unloads: boolean): string | undefined {
  // A returned job is closed in both directions, so this test comes before the direction is looked
  // at.
  if (JobState === jobStates.returned) {
    return say(
      `Job ${Number} ist schon zurück.`,
      `Job ${Number} has been returned.`,
      `Le job ${Number} est revenu.`,
    );
  }
  // Loading is open in every other state, also once the job is out; unloading needs a job that is
  // out.
  if (!unloads || JobState === jobStates.out) return undefined;
  return say(
    `Job ${Number} ist nicht ausgecheckt.`,
    `Job ${Number} has not been checked out.`,
    `Le job ${Number} n’est pas parti.`,
  );
}

/**
 * The order of the spreads matters: the request is echoed, a message it carried from an earlier
 * question is cleared, and the verdict overrides both.
 */
export function process(data: Data, request: LoadTransaction): LoadTransactionResponse {
  return { ...request, Message: null, ...verdictOn(data, request) };
}

function verdictOn(data: Data, request: LoadTransaction): Verdict {
  const { eTransactionType: type, Barcode } = request;
  const jobs = (request.IdJobs ?? []).map((id) => found(data.jobs.get(Number(id))));
  if (type === Type.Print) return done;
  // Empties the case: its content stays loaded but no longer belongs to a container. This is done
  // before the jobs' states are checked.
  if (type === Type.AssignCaseContent) {
    for (const loading of data.warehouse.inside(request.IdStockItem2JobCase ?? 0)) loading.container = 0;
    return done;
  }
  // Everything else is judged as loading, also a transfer or a reading of hours, so for those just
  // a returned job is in the way.
  const unloads = type === Type.Unload || type === Type.Checkin;
  const [reason] = jobs.flatMap((job) => whyNot(job, unloads) ?? []);
  if (reason) return stop(reason);
  if (type === Type.CheckOut || type === Type.Checkin) return finish(data, jobs, request, unloads);

  // Without a barcode the request names its goods by ids. An empty barcode is still looked up as a
  // code.
  const goods = Barcode == null ? goodsNamed(data, request) : goodsOf(data, Barcode);
  if (goods) return new Booking(data, jobs, request, goods).answer();
  const object = objectOf(data, Barcode ?? '');
  // A code of a job, a project or the like books nothing: the transaction type is changed to
  // `Barcode` and the answer names the table and the id.
  if (object) return { ...done, eTransactionType: Type.Barcode, IdTable: object.eTable, IdObject: object.Id };
  const unknown = say(
    `Unbekannter Barcode: ${Barcode}`,
    `Unknown barcode: ${Barcode}`,
    `Code inconnu : ${Barcode}`,
  );
  // The zeros override ids echoed from the request, which would otherwise look like a match.
  return { ...stop(unknown), IdStockType: 0, IdStockItem: 0 };
}

function goodsNamed(data: Data, { IdStockType, IdStockItem }: LoadTransaction): Goods {
  // The device decides: its own stock type wins over an `IdStockType` sent along with it.
  const device = chosen(data.devices, IdStockItem);
  return { item: found(data.items.get(device?.StockType.IdStockType ?? IdStockType ?? 0)), device };
}

/** The questions in the order in which they are asked. A request that answers one has passed all before it. */
const questions: (number | undefined)[] = [
  Status.StockItemStockConflict,
  Status.NeedServiceLoad,
  Status.SelectGroup,
  Status.SubhireSourceExists,
  Status.Overloaded,
  Status.ChildsMustBeScanned,
];

/** One request about an item or a device. */
class Booking {
  readonly #warehouse: Warehouse;
  readonly #name: string;
  readonly #quantity: number;
  /** Those of the item that the request can mean. */
  readonly #lines: ItemLine[];

  /**
   * Narrows the jobs' lines to this item and then to the line or group that the request names. A
   * line's id outweighs a group's. If neither is given or neither matches, all lines of the item
   * stay, which `#lineInChosenGroup` relies on to notice a group without the item.
   */
  constructor(
    readonly data: Data,
    readonly jobs: Job[],
    readonly request: LoadTransaction,
    readonly goods: Goods,
  ) {
    const { Quantity = 1, IdStockType2Job, IdStocktype2JobGroup } = request;
    this.#warehouse = data.warehouse;
    this.#name = captionOf(goods);
    // A device is a single piece, so just the direction counts: 5 becomes 1 and -3 becomes -1. The
    // raw number stays in the request for `#changeLine` and `#setHours`.
    this.#quantity = goods.device ? Math.sign(Quantity) : Quantity;
    const lines = this.#warehouse.linesOf(jobs).filter(({ item }) => item === goods.item);
    const named = lines.filter((line) =>
      IdStockType2Job
        ? line.IdStockType2Job === IdStockType2Job
        : IdStocktype2JobGroup && line.group?.IdStockType2JobGroup === IdStocktype2JobGroup,
    );
    this.#lines = named.length > 0 ? named : lines;
  }

  answer(): Verdict {
    const { item, device } = this.goods;
    // The verdict is spread last so that it can replace these defaults, as the total does in the
    // question about overloading.
    return {
      IdStockType: item.IdStockType,
      IdStockItem: device?.IdStockItem ?? 0,
      Quantity: this.#quantity,
      StockTypeCaption: item.Caption,
      StockItemCaption: device && this.#name,
      ...this.#verdict(),
    };
  }

  #verdict(): Verdict {
    // A negative quantity takes back an earlier booking of the same direction rather than booking
    // the other one.
    switch (this.request.eTransactionType) {
      case Type.Barcode:
        return done;
      case Type.Load:
        return this.#quantity < 0 ? this.#rescind('loaded') : this.#load();
      case Type.Unload:
        return this.#quantity < 0 ? this.#rescind('unloaded') : this.#unload();
      case Type.EditStockType2Job:
        return this.#changeLine();
      case Type.SetOperationHours:
        return this.#setHours(found(this.goods.device ?? undefined));
      case Type.StockItemStockTransfer:
        this.#warehouse.inOtherStock.delete(found(this.goods.device ?? undefined));
        return done;
      default:
        throw new Failure(400, 'The demonstration server has no such transaction.');
    }
  }

  /**
   * A request that returns with `SelectGroup` is past the stock, the service and the group, and
   * can still be asked about sub-hire and linked items. A status outside the list has index -1, so
   * a fresh scan can be asked everything.
   */
  #asks(status: number): boolean {
    return questions.indexOf(status) > questions.indexOf(this.request.eTransactionStatus);
  }

  #load(): Verdict {
    const [warehouse, name] = [this.#warehouse, this.#name];
    const { item, device } = this.goods;
    // A device can be out just once, so this comes before any question.
    const elsewhere = device && warehouse.whereIs(device);
    if (elsewhere) return this.#loadedBefore(elsewhere);
    // `??` stops at the first objection, so the user gets one question at a time, in the order of
    // the list above.
    const objection = this.#askAboutStock() ?? this.#askAboutService(Status.NeedServiceLoad);
    if (objection) return objection;

    // Groups whose lines are full don't count as a choice: with room in a single group, that one
    // is taken without asking.
    const withRoom = this.#lines.filter((line) => warehouse.missingOf(line, false) > 0);
    if (this.#isAmbiguous(withRoom)) return { eTransactionStatus: Status.SelectGroup };
    // A line just added for the chosen group comes first, then one with room, then a full one,
    // which leads to the question below. Undefined means that the item isn't planned at all.
    const line = this.#lineInChosenGroup() ?? withRoom[0] ?? this.#lines[0];
    const IdStocktype2JobGroup = line?.group?.IdStockType2JobGroup ?? 0;
    if (line && warehouse.subhired.has(line) && this.#asks(Status.SubhireSourceExists)) {
      const text = say(
        `${item.Caption} ist zugemietet. Trotzdem aus eigenem Bestand laden?`,
        `${item.Caption} is sub-hired. Load it from our own stock all the same?`,
        `${item.Caption} est sous-loué. Charger quand même depuis notre stock ?`,
      );
      return question(Status.SubhireSourceExists, text, 'Ok', 'Cancel');
    }
    // The total after this booking, not the step: with 4 planned and 3 loaded, a scan of 2 gives 5
    // and asks whether to raise the plan to 5.
    const Quantity = warehouse.count(line, 'loaded') + this.#quantity;
    // There is no `#asks` here: repeating the request doesn't help until the line allows the
    // total. `#changeLine` takes a total too, so the `Quantity` of this answer fits it as it is.
    if (!line || Quantity > line.Quantity) {
      const planned = line?.Quantity ?? 0;
      const text = say(
        `${name}: geplant sind ${planned}.\nAuf ${Quantity} erhöhen?`,
        `${name}: ${planned} planned.\nRaise that to ${Quantity}?`,
        `${name} : ${planned} prévus.\nPasser à ${Quantity} ?`,
      );
      return { ...question(Status.Overloaded, text, 'Yes', 'No'), Quantity, IdStocktype2JobGroup };
    }
    // The last question; nothing has been loaded before this point.
    const linkedItems = this.#askForLinkedItems(line);
    if (linkedItems) return linkedItems;

    const container = this.request.IdStockItem2JobCase;
    const loading = warehouse.load(line, device, this.#quantity, container);
    // For a parent that is no device, the client does not send the linked items, so the server loads them.
    if (!device) warehouse.loadRest(warehouse.linked.get(line) ?? []);
    // For a loaded container the status says whether it has a packing list, and this replaces the
    // `Ok` or `Finished` of `#booked`.
    if (!device || !isContainer(item)) return this.#booked(loading, false);
    const isFilled = warehouse.contents.has(device);
    return {
      ...this.#booked(loading, false),
      eTransactionStatus: isFilled ? Status.FlightcaseContent : Status.Flightcase,
    };
  }

  #loadedBefore(loading: Loading): Verdict {
    const [{ job }, name] = [loading.line, this.#name];
    // On a job outside this request the device is busy, and the answer names that job and the
    // loading.
    if (!this.jobs.includes(job)) {
      const { IdStockItem2Job } = loading;
      return {
        eTransactionStatus: Status.StockItemBusy,
        Additional: job.Number,
        IdJobs: [job.IdJob],
        IdStockItem2Job,
      };
    }
    // Scanning a loaded container again is no mistake: nothing is booked and it is reported as a
    // case once more.
    if (isContainer(this.goods.item))
      return { ...this.#booked(loading, false), eTransactionStatus: Status.Flightcase };
    return stop(say(`${name} ist schon geladen.`, `${name} is already loaded.`, `${name} est déjà chargé.`));
  }

  /** The user has chosen a group that doesn't have the item yet. */
  #lineInChosenGroup(): ItemLine | undefined {
    if (this.request.eTransactionStatus !== Status.SelectGroup) return undefined;
    const group = chosen(this.data.bills.groups, this.request.IdStocktype2JobGroup);
    // With a line already in the group, the constructor has narrowed the lines to it, so nothing
    // needs adding.
    if (!group || this.#lines.some((line) => line.group === group)) return undefined;
    // The new line is planned with just this quantity, so the check for overloading that follows
    // finds it fitting.
    return this.data.bills.addItem(group.job, group, this.goods.item, this.#quantity);
  }

  #changeLine(): Verdict {
    const { Quantity = 0 } = this.request;
    const [[line], name] = [this.#lines, this.goods.item.Caption];
    // `Quantity` is the new plan, not an addition, and it may not exceed the item's rental
    // inventory. A locked line refuses any change, also a smaller number.
    if (line?.isLocked || Quantity > this.goods.item.RentalInventory) {
      return stop(
        say(`${name}: mehr ist nicht möglich.`, `${name}: no more can be booked.`, `${name} : pas plus.`),
      );
    }
    const job = found(this.jobs[0]);
    // An item that isn't planned yet gets a line in the first job, in its first group or in none
    // if the job has no groups.
    if (line) line.Quantity = Quantity;
    else this.data.bills.addItem(job, this.data.bills.groupsOf(job)[0] ?? null, this.goods.item, Quantity);
    return done;
  }

  /** A device's own loading; for a piece, or a device that was only counted, those of the item, the counted first. */
  #loadings(): Loading[] {
    const { device } = this.goods;
    const all = this.#lines.flatMap((line) => this.#warehouse.loadingsOf(line));
    const counted = all.filter((loading) => !loading.device);
    if (!device) return [...counted, ...all.filter((loading) => loading.device)];
    const own = all.filter((loading) => loading.device === device);
    // A device may have gone out as a mere number; then one of the counted pieces stands for it.
    return own.length > 0 ? own : counted;
  }

  /** Spreads the quantity over the loadings; gives the first, or nothing where they don't have so many. */
  #spread(
    loadings: Loading[],
    roomOf: (loading: Loading) => number,
    change: (loading: Loading, part: number) => void,
  ) {
    let rest = Math.abs(this.#quantity);
    // All or nothing: the sum is compared before any loading is changed. A quantity of 5 over
    // rooms of 2 and 4 takes 2 and 3; one of 7 changes nothing.
    if (loadings.reduce((sum, loading) => sum + roomOf(loading), 0) < rest) return undefined;
    // Has to be found before the loop, because booking uses up the very room it looks for.
    const first = loadings.find((loading) => roomOf(loading) > 0);
    for (const loading of loadings) {
      const part = Math.min(rest, roomOf(loading));
      change(loading, part);
      rest -= part;
    }
    return first;
  }

  #tooMany(): Verdict {
    const name = this.#name;
    return stop(
      say(
        `${name}: so viele sind nicht gebucht.`,
        `${name}: not so many are booked.`,
        `${name} : il n’y en a pas autant.`,
      ),
    );
  }

  #rescind(what: 'loaded' | 'unloaded'): Verdict {
    // Loading can be undone for what is still out, so `loaded` can't fall below what has already
    // come back.
    const roomOf = (loading: Loading) => (what === 'loaded' ? stillOut(loading) : loading.unloaded);
    const first = this.#spread(this.#loadings(), roomOf, (loading, part) => (loading[what] -= part));
    // `done` comes last, so that taking something back never reports `Finished`.
    return first ? { ...this.#booked(first, what === 'unloaded'), ...done } : this.#tooMany();
  }

  #unload(): Verdict {
    const { item, device } = this.goods;
    const out = this.#loadings().filter((loading) => stillOut(loading) > 0);
    // With a case named in the request, pieces lying in it are taken first; if it holds none of
    // them, everything that is out counts.
    const inCase = out.filter(
      ({ container }) => container > 0 && container === this.request.IdStockItem2JobCase,
    );
    const loadings = inCase.length > 0 ? inCase : out;
    const [first] = loadings;
    if (!first) return this.#tooMany();
    const objection = this.#askAboutStock();
    if (objection) return objection;
    if (this.#isAmbiguous(loadings.map(({ line }) => line)))
      return { eTransactionStatus: Status.SelectGroup };
    // Nothing is booked yet: the answer carries the last reading, and `#setHours` takes the device
    // back once the new one arrives. A device that was merely counted skips this.
    if (device && first.device && countsHours(item)) {
      return { eTransactionStatus: Status.OperationHours, Additional: device.ActualOperatingHouers };
    }
    return this.#askForLinkedItems(first.line) ?? this.#takeBack(loadings);
  }

  /** A device with an hours counter is back once that is read. */
  #setHours(device: Device): Verdict {
    const [{ Quantity = 0 }, last] = [this.request, device.ActualOperatingHouers];
    // A counter can't run backwards; an equal reading is accepted.
    if (Quantity < last) {
      return stop(
        say(
          `Der letzte Stand war ${last}.`,
          `The last reading was ${last}.`,
          `Le dernier relevé était de ${last}.`,
        ),
      );
    }
    const loading = this.#warehouse.whereIs(device);
    if (!loading) return this.#tooMany();
    device.ActualOperatingHouers = Quantity;
    // At least 200 hours since the last reading make a service due: from 1,000 to 1,200 is enough.
    // It is noted before `#takeBack`, whose answer can then already ask for the service.
    if (Quantity - last >= 200) this.#warehouse.dueForService.add(device);
    // The request's quantity was the reading, so the answer has to say 1 piece instead.
    return { ...this.#takeBack([loading]), Quantity: 1 };
  }

  #takeBack(loadings: Loading[]): Verdict {
    // The filter in `#unload` isn't enough, since the loadings together may hold fewer pieces than
    // asked for.
    const first = this.#spread(loadings, stillOut, (loading, part) => (loading.unloaded += part));
    if (!first) return this.#tooMany();
    // A case that still has things inside is reported as such, and this goes before the question
    // about a service.
    const isFilled = this.#warehouse.inside(first.IdStockItem2Job).length > 0;
    return {
      ...this.#booked(first, true),
      ...(isFilled
        ? { eTransactionStatus: Status.FlightcaseContent }
        : this.#askAboutService(Status.NeedServiceUnload)),
    };
  }

  #isAmbiguous(lines: ItemLine[]): boolean {
    // Lines without a group count together as one more group.
    return new Set(lines.map(({ group }) => group)).size > 1 && this.#asks(Status.SelectGroup);
  }

  #askAboutStock(): Verdict | undefined {
    const [{ device }, name] = [this.goods, this.#name];
    if (!device || !this.#warehouse.inOtherStock.has(device) || !this.#asks(Status.StockItemStockConflict))
      return;
    const text = say(
      `${name} gehört zum Lager Valbrune. Umbuchen?`,
      `${name} belongs to the stock Valbrune. Transfer it?`,
      `${name} appartient au stock Valbrune. Le transférer ?`,
    );
    return question(Status.StockItemStockConflict, text, 'Yes', 'No', 'Cancel');
  }

  #askAboutService(
    status: typeof Status.NeedServiceLoad | typeof Status.NeedServiceUnload,
  ): Verdict | undefined {
    const [{ device }, name] = [this.goods, this.#name];
    if (!device || !this.#warehouse.dueForService.has(device)) return undefined;
    const text = say(
      `Für ${name} ist ein Service fällig. Auftrag anlegen?`,
      `${name} is due for a service. Create one?`,
      `${name} doit être révisé. Créer un service ?`,
    );
    // This status isn't in the list of questions, so `#asks` would always refuse it. The device
    // has already been taken back by now, hence no Cancel.
    if (status === Status.NeedServiceUnload) return question(status, text, 'Yes', 'No');
    return this.#asks(status) ? question(status, text, 'Yes', 'No', 'Cancel') : undefined;
  }

  #askForLinkedItems(line: ItemLine): Verdict | undefined {
    // Asked for a line with linked items until the request comes back with this status, whether
    // those items were booked or not.
    if (!this.#warehouse.linked.has(line) || !this.#asks(Status.ChildsMustBeScanned)) return undefined;
    return {
      eTransactionStatus: Status.ChildsMustBeScanned,
      IdStockType2Job: line.IdStockType2Job,
      IdStockItem2Job: 0,
    };
  }

  #booked({ line, IdStockItem2Job }: Loading, unloads: boolean): Verdict {
    const warehouse = this.#warehouse;
    const { Quantity, Processed } = warehouse.progressOf(line, unloads);
    // Looks at every line of the chosen jobs, not just the one booked, so `Finished` means that
    // nothing is missing in this direction any more.
    const isLast = warehouse.linesOf(this.jobs).every((other) => warehouse.missingOf(other, unloads) === 0);
    return {
      eTransactionStatus: isLast ? Status.Finished : Status.Ok,
      ResProcessed: Processed,
      ResQuantity: Quantity,
      IdStockType2Job: line.IdStockType2Job,
      IdStockItem2Job,
      IdStocktype2JobGroup: line.group?.IdStockType2JobGroup ?? 0,
    };
  }
}
