import { cents } from '../amounts';
import type { Item } from './items';
import type { Job } from './projects';
import { Random } from './random';
import { Table } from './table';

export const lineTypes = { item: 1, free: 3, accessory: 12 };

/** A heading of a job's bill of items. */
export interface ItemGroup {
  IdStockType2JobGroup: number;
  job: Job;
  Caption: string;
}

/** So many of an item on a job, or a free line, which has a caption of its own and no item. */
export interface ItemLine {
  IdStockType2Job: number;
  IdStockType2JobType: number;
  job: Job;
  group: ItemGroup | null;
  item: Item | null;
  Caption: string;
  Quantity: number;
  /** The days that are charged. */
  TimeFactor: number;
  BasePrice: number | null;
  /** Of one piece for one day. */
  Price: number;
  /** Its group and quantity can no longer be changed. */
  isLocked?: boolean;
}

export const totalOf = ({ Quantity, TimeFactor, Price }: ItemLine): number =>
  cents(Quantity * TimeFactor * Price);

/** In percent; below 0 for a price above the base price. */
export const discountOf = ({ BasePrice, Price }: ItemLine): number =>
  BasePrice ? Math.round((1 - Price / BasePrice) * 10_000) / 100 : 0;

/** What a piece costs a day. Cable ramps are priced by agreement. */
export function basePriceOf({ Caption, Weight, RealPower, RentalInventory }: Item): number | null {
  if (Caption.startsWith('Cable ramp')) return null;
  return Math.ceil(400 / RentalInventory + Math.sqrt(Weight) * 2 + RealPower / 25);
}

/** The first day counts in full, each further one by half. */
export function timeFactorOf({ DayTimeOut, DayTimeIn }: Job): number {
  const furtherDays = (Date.parse(DayTimeIn.slice(0, 10)) - Date.parse(DayTimeOut.slice(0, 10))) / 86_400_000;
  return 1 + Math.max(0, furtherDays) / 2;
}

/** What is booked on the jobs. */
export class Bills {
  readonly groups = new Table<ItemGroup, 'IdStockType2JobGroup'>('IdStockType2JobGroup');
  readonly lines = new Table<ItemLine, 'IdStockType2Job'>('IdStockType2Job');

  groupsOf(job: Job): ItemGroup[] {
    return [...this.groups.values()].filter((group) => group.job === job);
  }

  linesOf(job: Job): ItemLine[] {
    return [...this.lines.values()].filter((line) => line.job === job);
  }

  /** A new line of an item, at its base price and for the job's days unless `own` says otherwise. */
  addItem(
    job: Job,
    group: ItemGroup | null,
    item: Item,
    Quantity: number,
    own?: Partial<ItemLine>,
  ): ItemLine {
    const BasePrice = basePriceOf(item);
    return this.lines.add({
      IdStockType2JobType: lineTypes.item,
      job,
      group,
      item,
      Caption: item.Caption,
      Quantity,
      TimeFactor: timeFactorOf(job),
      BasePrice,
      Price: BasePrice ?? 0,
      ...own,
    });
  }

  addFreeLine(job: Job, group: ItemGroup | null, Caption: string, Quantity: number, Price: number): ItemLine {
    return this.lines.add({
      IdStockType2JobType: lineTypes.free,
      job,
      group,
      item: null,
      Caption,
      Quantity,
      TimeFactor: 1,
      BasePrice: null,
      Price,
    });
  }
}

/** The parts of the catalogue that a job takes, by the words of its name. Every job needs power. */
const needs: [categoryParent: string, words: RegExp][] = [
  ['Sound', /sound|hall|interpreting|rooms|event|talks/i],
  ['Light', /light|plenary|event|party|photo|outdoor/i],
  ['Video', /video|plenary|conference|stream|rooms|poster/i],
  ['Stage and rigging', /stage|marquee|outdoor|stand/i],
  ['Furniture', /furniture|marquee|tasting|talks|poster/i],
  ['Power and cables', /./],
];

const freeLines: [caption: string, price: number][] = [
  ['Gaffer tape, black', 8.5],
  ['Batteries AA, pack of 10', 6.9],
  ['Cleaning after the event', 120],
];

/** Runs today and has nothing booked yet, not even a group. */
const projectWithoutItems = 96;

/** Job 1 has one of everything: a discount, a locked line, an accessory, a free line, an empty group. */
export function makeBills(jobs: Job[], items: Item[], scale: number): Bills {
  const bills = new Bills();
  const perSeries = items.length / scale;
  for (const job of jobs) {
    if (job.Project.IdProject === projectWithoutItems) continue;
    const start = (job.Project.IdProject % scale) * perSeries;
    if (job.IdJob === 1) bookOneOfEverything(bills, job, items);
    else book(bills, job, items.slice(start, start + perSeries), new Random(job.IdJob));
  }
  const [first] = jobs;
  // With the data grows one bill: by 20 lines for each further series of the catalogue.
  for (let series = 1; first && series < scale; series++) {
    const group = bills.groups.add({ job: first, Caption: `Room ${series + 1}` });
    for (const item of items.slice(series * perSeries, series * perSeries + 20))
      bills.addItem(first, group, item, 2);
  }
  return bills;
}

function book(bills: Bills, job: Job, catalogue: Item[], random: Random): void {
  const share = random.pick([1, 1, 1, 0.9, 0.85]);
  for (const [Caption] of needs.filter(([, words]) => words.test(job.Caption))) {
    const group = bills.groups.add({ job, Caption });
    const offered = catalogue.filter(({ category }) => category.CategoryParent === Caption);
    // Scarce items are booked seldom. Otherwise they would be overbooked every day.
    const taken = offered.filter((item) => random.next() < Math.min(0.5, item.RentalInventory / 100));
    for (const item of taken.length > 0 ? taken : offered.slice(-1)) {
      const quantity = random.between(1, Math.max(2, Math.round(item.RentalInventory / 25)));
      const Price = cents((basePriceOf(item) ?? 2) * share);
      bills.addItem(job, group, item, quantity, { Price });
    }
  }
  if (random.next() < 0.3) {
    const [caption, price] = random.pick(freeLines);
    bills.addFreeLine(
      job,
      bills.groups.add({ job, Caption: 'Sundries' }),
      caption,
      random.between(1, 4),
      price,
    );
  }
  if (random.next() < 0.1) bills.groups.add({ job, Caption: 'Spares' });
}

function bookOneOfEverything(bills: Bills, job: Job, items: Item[]): void {
  const named = (caption: string) => items.find(({ Caption }) => Caption === caption) as Item;
  const main = bills.groups.add({ job, Caption: 'Main room' });
  bills.addItem(job, main, named('Aurel 12 loudspeaker'), 4);
  bills.addItem(job, main, named('Aurel 15 loudspeaker'), 2, { BasePrice: 60, Price: 54 });
  bills.addItem(job, main, named('Digital desk Vela 16'), 1, { isLocked: true });
  bills.addItem(job, main, named('XLR cable 10 m'), 8, { IdStockType2JobType: lineTypes.accessory });
  const foyer = bills.groups.add({ job, Caption: 'Foyer' });
  bills.addItem(job, foyer, named('LED PAR 18, warm white'), 6);
  bills.addItem(job, foyer, named('Cable ramp, 5 channels'), 3, { Price: 2.5 });
  bills.addFreeLine(job, foyer, 'Gaffer tape, black', 2, 8.5);
  bills.groups.add({ job, Caption: 'Spares' });
}
