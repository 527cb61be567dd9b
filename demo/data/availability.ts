import type { Stock } from '../../src/projects/records';
import { dateTextOf } from '../dates';
import type { Data } from '.';
import type { Item } from './items';
import { projectStates, stocks } from './projects';

/** The main site holds the larger part of each item. */
export function inventoryAt({ IdStock }: Stock, { RentalInventory }: Item): number {
  const main = Math.ceil(RentalInventory * 0.6);
  return IdStock === stocks[0]?.IdStock ? main : RentalInventory - main;
}

/** The days that a period touches, each at its midnight; a year's at most. */
export function daysOf(start: string, end: string): string[] {
  const days: string[] = [];
  const day = new Date(`${start.slice(0, 10)}T00:00:00`);
  while (days.length === 0 || (dateTextOf(day) < end && days.length < 366)) {
    days.push(dateTextOf(day));
    day.setDate(day.getDate() + 1);
  }
  return days;
}

/** How many of an item a site has left on a day, beside those that are out on its jobs. Below 0 it is overbooked. */
export function availabilityOf(
  data: Data,
  item: Item,
  withProposals: boolean,
): (stock: Stock, day: string) => number {
  const lines = [...data.bills.lines.values()].filter((line) => {
    if (line.item !== item) return false;
    const state = data.projects.get(line.job.Project.IdProject)?.ProjectState;
    return state !== projectStates.cancelled && (withProposals || state !== projectStates.quotation);
  });
  return (stock, day) =>
    lines
      .filter(({ job }) => job.Stock.IdStock === stock.IdStock)
      .filter(({ job }) => job.DayTimeOut.slice(0, 10) <= day.slice(0, 10) && day < job.DayTimeIn)
      .reduce((left, { Quantity }) => left - Quantity, inventoryAt(stock, item));
}
