/** The jobs on which scanning shows all that it can; `docs/scanning-codes.md` lists their codes. */
import type { Stock } from '../../src/projects/records';
import { day } from '../dates';
import type { Data } from '.';
import type { Address } from './addresses';
import { lineTypes, type Bills, type ItemGroup, type ItemLine } from './bills';
import type { Device, Item } from './items';
import { jobStates, numberOfProject, projectStates, stocks, type Job } from './projects';
import { Warehouse } from './warehouse';

type Company = Pick<Data, 'addresses' | 'projects' | 'jobs' | 'items' | 'devices'>;

export interface WarehouseJobs {
  toLoad: Job;
  /** Of one project. */
  toUnload: [Job, Job, Job];
  /** Has a line for each item of the catalogue, however large that is. */
  withEverything: Job;
}

/**
 * Adds to the tables it is given, and has to run before `makeWarehouse`, which needs both the jobs
 * and the transport cases.
 */
export function addWarehouseJobs(company: Company): WarehouseJobs {
  addCases(company);
  const { IdStockType: idGenerator } = itemNamed(company.items, 'Generator 40 kVA');
  // Gives each generator hours of its own: 1520 for the first, 3040 for the second.
  for (const device of company.devices.values()) {
    if (device.StockType.IdStockType === idGenerator) device.ActualOperatingHouers = 1520 * device.Sequence;
  }
  const [toLoad] = addProject(company, 'Library reading night', 1, 2, ['Reading hall']);
  // Starts three days ago, so its jobs are out, and ends today. Exactly three captions are needed:
  // the cast below hides a wrong number from the compiler.
  const toUnload = addProject(company, 'Harbour regatta', -3, 0, [
    'Pier stage',
    'Race office',
    'Beer garden',
  ]);
  const [withEverything] = addProject(company, 'In-house exhibition', 150, 151, ['Whole catalogue']);
  return { toLoad, toUnload, withEverything } as WarehouseJobs;
}

/**
 * Adds one project and a job for each caption, all over the same days, counted from today. A
 * negative `start` makes the project running and its jobs out; otherwise they are confirmed and
 * planned.
 */
function addProject(
  company: Company,
  Caption: string,
  start: number,
  end: number,
  captions: string[],
): Job[] {
  const { addresses, projects, jobs } = company;
  const customer = addresses.get(1003) as Address;
  const shared = {
    Stock: stocks[0] as Stock,
    CurrencySymbol: '€',
    Arranger: { DisplayName: 'Clara Hoffmann' },
    Category: null,
  };
  // The size is read before the project is added, so with 40 projects both `ID` and the number are
  // made from 41. `IdProject` is known only after the table has added it.
  const { IdProject, Number } = projects.add({
    ...shared,
    ID: projects.size + 1,
    Number: numberOfProject(projects.size + 1),
    Caption,
    StartDate: day(start, '8:00'),
    EndDate: day(end, '18:00'),
    ProjectState: start < 0 ? projectStates.running : projectStates.confirmed,
    Address_Customer: customer,
    Contact_Customer: null,
  });
  // `Caption` is now the job's and hides the project's. `Number` is the project's number, so the
  // jobs end in `-1`, `-2` and so on.
  return captions.map((Caption, index) =>
    jobs.add({
      ...shared,
      Number: `${Number}-${index + 1}`,
      Caption,
      Project: { IdProject },
      DayTimeOut: day(start, '8:00'),
      DayTimeIn: day(end, '18:00'),
      JobState: start < 0 ? jobStates.out : jobStates.planned,
      Address_Delivery: customer,
      Contact_Delivery: null,
    }),
  );
}

/**
 * Must begin with `Transport case`, as `isContainer` knows a container by that alone.
 */
const transportCase = 'Transport case 120 x 60';

function addCases({ items, devices }: Company): void {
  // The cases borrow the category of the stage decks, and so end up under the same heading in the
  // job with everything.
  const { category } = itemNamed(items, 'Stage deck 2 x 1 m');
  const { IdStockType } = items.add({
    Caption: transportCase,
    Number: '900-001',
    Category: category.Category,
    category,
    Owner: 'Dreiland Event Rental',
    StorageLocation: 'Hall 1, ramp',
    RentalInventory: 8,
    Weight: 32,
    Width: 120,
    Height: 70,
    Depth: 60,
    ApparentPower: 0,
    RealPower: 0,
  });
  // As many devices as `RentalInventory` says. The inventory numbers have room for one digit here:
  // `C000001` to `C000008`.
  for (let Sequence = 1; Sequence <= 8; Sequence++) {
    devices.add({
      Serialnumber: `${770100 + Sequence}`,
      Inventorynumber: `C00000${Sequence}`,
      Sequence,
      ActualUsageDays: 40 * Sequence,
      ActualOperatingHouers: 0,
      StockType: { IdStockType },
    });
  }
}

/**
 * The cast hides a miss: a misspelt caption gives `undefined`, and fails only where a property is
 * read.
 */
const itemNamed = (items: Company['items'], caption: string) =>
  [...items.values()].find(({ Caption }) => Caption === caption) as Item;

/** Books the lines of these jobs, and loads those that are out. */
export function makeWarehouse({ items, devices }: Company, bills: Bills, jobs: WarehouseJobs): Warehouse {
  const warehouse = new Warehouse(bills);
  const item = (caption: string) => itemNamed(items, caption);
  // `Sequence` counts within one item, so it takes both the item and the number to find a device.
  const device = (caption: string, sequence: number): Device => {
    const { IdStockType } = item(caption);
    const fits = ({ StockType, Sequence }: Device) =>
      StockType.IdStockType === IdStockType && Sequence === sequence;
    return [...devices.values()].find(fits) as Device;
  };
  const group = (job: Job, Caption: string) => bills.groups.add({ job, Caption });
  const line = (group: ItemGroup, caption: string, quantity: number, own?: Partial<ItemLine>) =>
    bills.addItem(group.job, group, item(caption), quantity, own);
  // Books a desk with its two accessories and links them to it. The cable is left out of the
  // result, since the caller loads devices only for the other two.
  const desk = (group: ItemGroup): [desk: ItemLine, stageBox: ItemLine] => {
    const accessory = { IdStockType2JobType: lineTypes.accessory };
    const parent = line(group, 'Digital desk Vela 16', 1);
    const stageBox = line(group, 'Stage box 32 in 16 out', 1, accessory);
    warehouse.linked.set(parent, [stageBox, line(group, 'Network cable on drum, 50 m', 2, accessory)]);
    return [parent, stageBox];
  };
  // Finds the device by the line's caption, which must therefore be that of the item. Returns the
  // loading, whose id can serve as the container for others.
  const out = (line: ItemLine, sequence: number, container = 0) =>
    warehouse.load(line, device(line.Caption, sequence), 1, container);

  // Nothing is loaded for this job. It is only planned, so `linesOf` does not fill it up either,
  // and its progress starts at 0.
  const sound = group(jobs.toLoad, 'Sound');
  line(sound, 'Aurel 8 loudspeaker', 4);
  desk(sound);
  line(sound, 'Handheld microphone S7', 2);
  line(sound, 'XLR cable 10 m', 12);
  line(sound, 'Extension 16 A, 10 m', 4);
  const light = group(jobs.toLoad, 'Light');
  line(light, 'LED PAR 18, warm white', 6);
  warehouse.subhired.add(line(light, 'Haze machine', 1));
  line(light, 'DMX splitter, 8 outputs', 1);
  // The same item as under sound, on a line of its own: each line counts its own pieces.
  line(light, 'Extension 16 A, 10 m', 6);
  line(group(jobs.toLoad, 'Transport'), transportCase, 2);
  // Case 2 holds just the splitter and the two microphones that this job asks for. Case 3 is out
  // with the pier stage, so the two do not meet.
  warehouse.contents.set(device(transportCase, 2), [
    { item: item('DMX splitter, 8 outputs'), device: device('DMX splitter, 8 outputs', 1), quantity: 1 },
    { item: item('Handheld microphone S7'), device: null, quantity: 2 },
  ]);
  // Numbers 3 and 4 are kept apart from 5 and 6, which are out with the beer garden.
  warehouse.inOtherStock.add(device('Aurel 8 loudspeaker', 3));
  warehouse.dueForService.add(device('Aurel 8 loudspeaker', 4));

  const [pier, office, garden] = jobs.toUnload;
  const stage = group(pier, 'Stage');
  for (const part of desk(stage)) out(part, 2);
  const subs = line(stage, 'Aurel sub 15', 3);
  for (const sequence of [1, 2, 3]) out(subs, sequence);
  warehouse.dueForService.add(device('Aurel sub 15', 2));
  warehouse.inOtherStock.add(device('Aurel sub 15', 3));
  // Has no loading here, like the cables of the desk. As the job is out, `linesOf` loads what is
  // missing in full when it is first asked for the job.
  line(stage, 'Extension 16 A, 10 m', 4);
  // The case has to be loaded first, because its id is what the next two loadings travel in. The
  // cables are six counted pieces without a device, the receiver is a single device.
  const { IdStockItem2Job: filledCase } = out(line(stage, transportCase, 1), 3);
  warehouse.load(line(stage, 'XLR cable 10 m', 6), null, 6, filledCase);
  out(line(stage, 'Wireless receiver, 2 channels', 1), 1, filledCase);
  const power = group(office, 'Power');
  out(line(power, 'Generator 40 kVA', 1), 1);
  line(power, 'Extension 16 A, 10 m', 2);
  const bar = group(garden, 'Bar');
  const speakers = line(bar, 'Aurel 8 loudspeaker', 2);
  for (const sequence of [5, 6]) out(speakers, sequence);
  line(bar, 'Bar table, white cover', 10);

  // One group for each parent category, made when its first item turns up; later items find it in
  // the map.
  const groups = new Map<string, ItemGroup>();
  for (const shown of items.values()) {
    const { CategoryParent } = shown.category;
    const heading = groups.get(CategoryParent) ?? group(jobs.withEverything, CategoryParent);
    groups.set(CategoryParent, heading);
    // A quarter of the stock, rounded up: 8 cases give 2, and a single piece still gives 1.
    bills.addItem(jobs.withEverything, heading, shown, Math.ceil(shown.RentalInventory / 4));
  }

  // All three jobs left at the same time, so any order among them keeps the latest first.
  warehouse.recent.push(...jobs.toUnload.map((job) => ({ at: job.DayTimeOut, Action: 'Out' as const, job })));
  return warehouse;
}
