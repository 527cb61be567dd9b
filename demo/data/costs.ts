import type { FixedCostType } from '../../src/projects/costs/records';
import { say } from '../texts';
import type { Address } from './addresses';
import type { Job } from './projects';
import { Random } from './random';
import { Table } from './table';

export const fixedCostTypes = {
  hotel: { IdFixedCostType: 1, Caption: say('Übernachtung', 'Accommodation', 'Hébergement') },
  catering: { IdFixedCostType: 2, Caption: say('Verpflegung', 'Catering', 'Restauration') },
  fees: { IdFixedCostType: 3, Caption: say('Gebühren', 'Fees and tolls', 'Taxes et péages') },
  insurance: { IdFixedCostType: 4, Caption: say('Versicherung', 'Insurance', 'Assurance') },
} satisfies Record<string, FixedCostType>;

/** No longer offered, but what was booked with it keeps it. */
const retiredType: FixedCostType = { IdFixedCostType: 9, Caption: say('Kurier', 'Courier', 'Coursier') };

export interface BookedCost {
  IdFixedCost: number;
  Job: Job;
  Type: FixedCostType;
  Caption: string;
  Cost: number;
  CustomerShare: number;
  Supplier: Address | null;
  /** The supplier's invoice is paid. */
  isLocked?: boolean;
}

/** What has been agreed for a job. All other figures of its cost plan follow from what is booked on it. */
export interface Terms {
  /** The share of the items' price that is billed. */
  factor: number;
  isFixed: boolean;
  IdVatType: number;
  manufacturing: number;
  rooms: number;
}

export class Costs {
  readonly fixedCosts = new Table<BookedCost, 'IdFixedCost'>('IdFixedCost');
  readonly #terms = new Map<Job, Terms>();

  fixedCostsOf(job: Job): BookedCost[] {
    return [...this.fixedCosts.values()].filter(({ Job }) => Job === job);
  }

  termsOf(job: Job): Terms {
    const terms = this.#terms.get(job) ?? {
      factor: 1,
      isFixed: false,
      IdVatType: 1,
      manufacturing: 0,
      rooms: 0,
    };
    this.#terms.set(job, terms);
    return terms;
  }
}

/** Job 1 has one of everything: manufacturing, a room, a locked cost and one of a retired type. */
export function makeCosts(jobs: Job[], addresses: Table<Address, 'IdAddress'>): Costs {
  const random = new Random(12);
  const costs = new Costs();
  const { hotel, catering, fees } = fixedCostTypes;
  const hotels = [...addresses.values()].filter(({ Company }) => /^H[oô]tel/.test(Company ?? ''));
  for (const Job of jobs) {
    const has = (share: number): boolean => Job.IdJob === 1 || random.next() < share;
    const book = (Type: FixedCostType, Caption: string, Cost: number, Supplier: Address | null = null) =>
      costs.fixedCosts.add({ Job, Type, Caption, Cost, CustomerShare: Math.ceil(Cost * 1.1), Supplier });

    if (has(0.3)) book(hotel, 'Rooms for the crew', random.between(2, 8) * 89.5, random.pick(hotels));
    if (has(0.4)) book(catering, 'Lunch for the crew', random.between(3, 12) * 14.5);
    if (has(0.1)) costs.termsOf(Job).manufacturing = random.between(4, 30) * 50;
    if (has(0.1)) costs.termsOf(Job).rooms = random.between(2, 12) * 100;
    if (Job.IdJob === 1) {
      book(fees, 'Permit to close the street', 1234.5).isLocked = true;
      book(retiredType, 'Spare lamp by express', 48);
    } else if (has(0.25)) {
      Object.assign(costs.termsOf(Job), { factor: random.pick([0.95, 0.9, 0.85]), isFixed: has(0.5) });
    }
  }
  return costs;
}
