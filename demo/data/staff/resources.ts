/*
 * Builds the demo's resource planning: the functions that jobs need, and the people, vehicles and
 * machines that fill them. makeResources drives one Planner through three steps: the hand-made
 * crew job, the fixed days of the first five of the staff, then random needs for the other jobs.
 * The steps share the planner's bookings, so whatever is assigned first keeps its resource and a
 * later overlapping assignment is dropped. The small functions before the planner work on finished
 * records and change nothing.
 */
import type { RateValues, ResourceAllocationState } from '../../../src/projects/resources/records';
import { cents } from '../../amounts';
import { day } from '../../dates';
import { found } from '../../feature';
import { say } from '../../texts';
import type { Address } from '../addresses';
import type { Job } from '../projects';
import { Random } from '../random';
import {
  makeGenericResources,
  resourceFunctions,
  retiredRate,
  type GenericResource,
  type ResourceFunction,
  type ResourceRate,
} from './resourceFunctions';
import { Table } from '../table';
import type { Vehicle } from '../vehicles';

export interface AllocationState extends ResourceAllocationState {
  Color: string;
}

/**
 * The planner tells `declined` by object identity, so a state passed to it has to be one of these
 * objects and not a copy with the same id.
 */
export const allocationStates = {
  confirmed: {
    IdResourceAllocationState: 1,
    Caption: say('Bestätigt', 'Confirmed', 'Confirmé'),
    Color: '#7cc496',
  },
  requested: {
    IdResourceAllocationState: 2,
    Caption: say('Angefragt', 'Requested', 'Demandé'),
    Color: '#f2c14e',
  },
  declined: {
    IdResourceAllocationState: 3,
    Caption: say('Abgesagt', 'Declined', 'Refusé'),
    Color: '#e09a9a',
  },
} satisfies Record<string, AllocationState>;

/** A function that a job needs, so many times and for this period. */
export interface PlannedFunction {
  IdResourceFunctionAllocation: number;
  Job: Job;
  Function: ResourceFunction;
  Factor: number;
  DateStart: string;
  DateEnd: string;
  Rate: ResourceRate;
  /**
   * Starts as a copy of the rate's prices plus the quantities, so hours or a distance can be set
   * here without touching the rate.
   */
  values: RateValues;
  /** Invoiced already: neither it nor the states of its allocations can change. */
  isLocked?: boolean;
  /** Agreed with the customer, so its prices can only be looked at. */
  hasFixedPrices?: boolean;
}

export type Resource = Address | Vehicle | GenericResource;

/** Who or what fills a planned function. */
export interface Allocation {
  IdResourceAllocation: number;
  Planned: PlannedFunction;
  /** A person is one of `data.staff`: `allocation.Resource === data.addresses.get(user.IdAddress)`. */
  Resource: Resource;
  State: AllocationState;
  /**
   * How many the one resource supplies: 1 unless given, and 2 for the agency on the crew job.
   */
  Qty: number;
}

export interface Resources {
  plannedFunctions: Table<PlannedFunction, 'IdResourceFunctionAllocation'>;
  allocations: Table<Allocation, 'IdResourceAllocation'>;
  genericResources: Table<GenericResource, 'IdGenericResource'>;
}

/** Today its crew works in three functions, with Anna and Tom among them. */
export const idOfCrewJob = 1;

/** Two that run today: the resources of one can only be read, and the other's get no period proposed. */
export const projectWithFinalCrew = 11;
export const projectWithoutTimes = 16;

/**
 * Only an address carries IdAddress, so its presence tells the union apart; vehicles and generic
 * resources give undefined.
 */
export const addressOf = ({ Resource }: Allocation): Address | undefined =>
  'IdAddress' in Resource ? Resource : undefined;

/** A company sends as many people as it is asked for, and to several jobs at once. */
export const isAgency = (resource: Resource): boolean => 'IdAddress' in resource && !!resource.Company;

/**
 * Both comparisons are strict, so a period that ends at 12:00 and one that starts at 12:00 don't
 * overlap. The dates are compared as text, which needs the same format on both sides.
 */
export const overlap = (one: PlannedFunction, other: PlannedFunction): boolean =>
  one.DateStart < other.DateEnd && other.DateStart < one.DateEnd;

/**
 * Returns a new object on each call, with the prices spread in last. Hours and distance start at 0
 * and are filled in afterwards where a function has them.
 */
export const valuesOf = ({ prices }: ResourceRate, DaysInAction = 1): RateValues => ({
  DaysInAction,
  HoursInAction: 0,
  DistanceInAction: 0,
  ...prices,
});

/**
 * Prices and costs use the same quantities and differ only in their rates: 1 day at 200 and 7.5
 * hours at 20 come to 200 + 150 = 350 before `cents`.
 */
export function totalsOf({ values }: PlannedFunction): { TotalPrice: number; TotalCosts: number } {
  const { DaysInAction: days, HoursInAction: hours, DistanceInAction: distance } = values;
  const total = (perDay: number, perHour: number, perKm: number): number =>
    cents(days * perDay + hours * perHour + distance * perKm);
  return {
    TotalPrice: total(values.DayPayment, values.HourPayment, values.DistancePayment),
    TotalCosts: total(
      values.FixedCostDayPayment,
      values.FixedCostHourPayment,
      values.FixedCostDistancePayment,
    ),
  };
}

const { confirmed, requested, declined } = allocationStates;
const { stagehand, sound, light, rigger, driver, manager, van, lorry, forklift, lift } = resourceFunctions;

/** Plans and assigns, and books nobody twice at a time. */
class Planner {
  readonly plannedFunctions: Resources['plannedFunctions'] = new Table('IdResourceFunctionAllocation');
  readonly allocations: Resources['allocations'] = new Table('IdResourceAllocation');
  /**
   * Keyed by the resource object itself, so a copy of an address or vehicle would count as free.
   * Declined assignments are not in here.
   */
  readonly #booked = new Map<Resource, PlannedFunction[]>();

  plan(
    Job: Job,
    Function: ResourceFunction,
    Factor: number,
    DateStart: string,
    DateEnd: string,
  ): PlannedFunction {
    // The function's first rate is the default, so the order of Rates matters.
    const [Rate] = Function.Rates;
    // Each started day counts whole: 8:00 to 18:00 is 10 / 24, so 1, and 26 hours make 2. With the
    // Z both ends are read as UTC, so a change of the clocks can't add or take an hour.
    const days = Math.ceil((Date.parse(`${DateEnd}Z`) - Date.parse(`${DateStart}Z`)) / 86_400_000);
    const values = valuesOf(Rate, days);
    return this.plannedFunctions.add({ Job, Function, Factor, DateStart, DateEnd, Rate, values });
  }

  /** Does nothing where the resource is taken. */
  assign(Planned: PlannedFunction, Resource: Resource, State: AllocationState, Qty = 1): void {
    // The check comes before the state is looked at, so even a declined assignment is dropped
    // where the resource is booked. A declined one that gets through leaves the resource free for
    // others.
    const booked = this.#booked.get(Resource) ?? [];
    if (booked.some((other) => overlap(Planned, other))) return;
    if (State !== declined) this.#booked.set(Resource, [...booked, Planned]);
    this.allocations.add({ Planned, Resource, State, Qty });
  }
}

/** The first job has one of everything that the screens tell apart. */
function planCrewJob(planner: Planner, job: Job, staff: Address[], agency: Address, vehicle: Vehicle): void {
  const today = (what: ResourceFunction, count: number, from: string, to: string): PlannedFunction =>
    planner.plan(job, what, count, day(0, from), day(0, to));
  // The ids count from 1 and the array from 0, hence `id - 1` below.
  const crew: [PlannedFunction, ids: number[]][] = [
    [today(sound, 2, '8:00', '18:00'), [1, 7]],
    [today(light, 2, '9:00', '18:00'), [8, 14]],
    [today(stagehand, 6, '8:00', '16:00'), [5, 9, 15, 6]],
  ];
  for (const [planned, ids] of crew) {
    for (const id of ids) planner.assign(planned, found(staff[id - 1]), confirmed);
    // Four confirmed people and two requested from the agency make up the six stagehands.
    if (planned.Function === stagehand) planner.assign(planned, agency, requested, 2);
    if (planned.Function === light) planned.values.HoursInAction = 7.5;
  }
  const transport = today(van, 1, '8:00', '18:00');
  transport.isLocked = true;
  planner.assign(transport, vehicle, confirmed);
  // Neither this function nor the next gets an assignment, so both stay open.
  today(forklift, 1, '8:00', '12:00').hasFixedPrices = true;
  // Rate and values are replaced together, since plan has already copied the prices of the first
  // rate.
  Object.assign(today(rigger, 1, '8:00', '12:00'), { Rate: retiredRate, values: valuesOf(retiredRate) });
}

/** Those who sign in find a full fortnight, on whatever day. */
function planOwnDays(planner: Planner, jobs: Job[], staff: Address[]): void {
  // Today's entry starts at 19:00, after the crew job's last function ends at 18:00. Any earlier,
  // and those of these five who are on that crew would be refused.
  const days: [offset: number, from: string, to: string, AllocationState][] = [
    [-3, '8:00', '17:00', confirmed],
    [-1, '9:00', '18:00', confirmed],
    [0, '19:00', '23:00', confirmed],
    [1, '8:00', '16:00', confirmed],
    [2, '10:00', '19:00', requested],
    [3, '8:00', '12:00', declined],
    [5, '14:00', '22:00', requested],
    [9, '8:00', '17:00', confirmed],
  ];
  staff.slice(0, 5).forEach((person, index) => {
    for (const [offset, from, to, state] of days) {
      const [start, end] = [day(offset, from), day(offset, to)];
      const running = jobs.filter((job) => job.DayTimeOut < day(offset + 1) && job.DayTimeIn > day(offset));
      // On a day without a job, the next one is prepared.
      const job = running[(index * 3) % running.length] ?? jobs.find(({ DayTimeOut }) => DayTimeOut > end);
      // With 4 jobs running, the five people get positions 0, 3, 2, 1 and 0. With none, the
      // remainder is NaN, the lookup gives undefined and the fallback applies; if that finds
      // nothing either, the day stays empty.
      if (job) planner.assign(planner.plan(job, index < 4 ? manager : driver, 1, start, end), person, state);
    }
  });
}

export function makeResources(
  jobs: Table<Job, 'IdJob'>,
  addresses: Table<Address, 'IdAddress'>,
  staff: Address[],
  vehicles: Table<Vehicle, 'IdVehicle'>,
): Resources {
  const random = new Random(18);
  const planner = new Planner();
  const genericResources = makeGenericResources();
  const otherJobs = [...jobs.values()].filter(({ IdJob }) => IdJob !== idOfCrewJob);
  const agency = found([...addresses.values()].find(({ Company }) => Company?.endsWith('Eventagentur')));
  // The fixed plans come before the random ones, so that a random pick can't take their people or
  // the first vehicle.
  planCrewJob(planner, found(jobs.get(idOfCrewJob)), staff, agency, found(vehicles.get(1)));
  planOwnDays(planner, otherJobs, staff);

  // The last of each sort is always free, so that there is something to assign.
  const crew = staff.slice(6, -10);
  const fleet = [...vehicles.values()];
  const machines = [...genericResources.values()];
  // The slices rely on the order in which the tables were filled: four vehicles of each kind, of
  // which three are used. Functions without an entry here are filled from `crew`.
  const candidates = new Map<ResourceFunction, Resource[]>([
    [van, fleet.slice(0, 3)],
    [lorry, [...fleet.slice(4, 7), ...fleet.slice(8, 11)]],
    [forklift, machines.slice(0, 3)],
    [lift, machines.slice(4, 7)],
  ]);
  for (const job of otherJobs) {
    const needs = [random.pick([sound, light, rigger]), stagehand, random.pick([van, van, lorry])];
    if (random.next() < 0.15) needs.push(random.pick([forklift, lift]));
    // Jobs that go out by tomorrow's midnight at the latest count as begun, and get confirmed
    // resources only.
    const isAhead = job.DayTimeOut > day(1);
    for (const what of needs) {
      const count = what === stagehand ? random.between(2, 3) : 1;
      const planned = planner.plan(job, what, count, job.DayTimeOut, job.DayTimeIn);
      if (what === van || what === lorry) planned.values.DistanceInAction = random.between(2, 24) * 10;
      // Counts attempts, not successes. A pick that is already booked is dropped without another
      // try, so a function can end up with fewer than it needs.
      for (let left = isAhead ? random.between(0, count) : count; left > 0; left--) {
        const state = isAhead ? random.pick([confirmed, requested, requested, declined]) : confirmed;
        planner.assign(planned, random.pick(candidates.get(what) ?? crew), state);
      }
    }
  }
  return { plannedFunctions: planner.plannedFunctions, allocations: planner.allocations, genericResources };
}
