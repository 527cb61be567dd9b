import { dateTextOf, day, later } from '../../dates';
import type { User } from '../../users';
import type { Data } from '..';
import { allocationsOf as allocationsOfUser } from '../agenda';
import type { Job } from '../projects';
import { Random } from '../random';
import { idOfCrewJob, type Allocation } from './resources';
import { bookingTables, expenseTypes, workTypes, type WorkType } from './timeCardChoices';

/** An id of 0 stands for none. */
export interface Booking {
  IdTimeCardWorkType: number;
  IdTable: number;
  IdObject: number;
  Comment: string;
}

export interface Period {
  id: number;
  start: string;
  /** Null while it runs. */
  end: string | null;
}

export type Trace = Period & Booking;

export interface Qualification extends Booking {
  id: number;
  /** Its midnight. */
  day: string;
  minutes: number;
}

export interface Expense {
  id: number;
  day: string;
  IdTimeCardExpenseType: number;
  IdProject: number;
  Costs: number;
  Distance: number | null;
  Comment: string;
}

/** Everything that one person has recorded. */
export class TimeCard {
  readonly workTimes: Period[] = [];
  readonly traces: Trace[] = [];
  readonly qualifications: Qualification[] = [];
  readonly expenses: Expense[] = [];
  #lastId: number;

  constructor(readonly user: User) {
    this.#lastId = user.IdUser * 10_000;
  }

  /** Tom only clocks. */
  get mayEdit(): boolean {
    return this.user.UserName !== 'tom';
  }

  get openWorkTime(): Period | undefined {
    return this.workTimes.find(({ end }) => end === null);
  }

  get runningTrace(): Trace | undefined {
    return this.traces.find(({ end }) => end === null);
  }

  /** Gives the entry an id that no other person's entry has. */
  add<Entry extends { id: number }>(entries: Entry[], values: Omit<Entry, 'id'>): Entry {
    const entry = { ...values, id: ++this.#lastId } as Entry;
    entries.push(entry);
    return entry;
  }
}

/** The days before today from which the hours' account and the outstanding days are worked out. */
export const daysOfHistory = 21;

export const dayOf = (moment: string): string => `${moment.slice(0, 10)}T00:00:00`;

export const minutesBetween = (start: string, end: string): number =>
  Math.round((Date.parse(end) - Date.parse(start)) / 60_000);

export const plannedMinutesOf = (moment: string): number =>
  [0, 6].includes(new Date(moment).getDay()) ? 0 : 480;

/** What a person has agreed to, or has not answered yet, in the order of the days. */
export const allocationsOf = (data: Data, user: User): Allocation[] =>
  allocationsOfUser(data, user).sort((one, other) =>
    one.Planned.DateStart.localeCompare(other.Planned.DateStart),
  );

export const onAllocation = ({ IdResourceAllocation }: Allocation): Booking => ({
  IdTimeCardWorkType: workTypes.onSite.Id,
  IdTable: bookingTables.allocation.Id,
  IdObject: IdResourceAllocation,
  Comment: '',
});

const onJob = (type: WorkType, { IdJob }: Job, Comment = ''): Booking => ({
  IdTimeCardWorkType: type.Id,
  IdTable: bookingTables.job.Id,
  IdObject: IdJob,
  Comment,
});

const comments = ['', '', '', 'Cables sorted and tested', 'Waited for the forklift', 'With two helpers'];
const { setUp, warehouse, driving, standby } = workTypes;

/** The last two days are not qualified yet, and four days ago everybody worked through the night. */
function addHistory(card: TimeCard, jobs: Job[], random: Random): void {
  const isTom = card.user.UserName === 'tom';
  for (let offset = -daysOfHistory; offset < (isTom ? -2 : 0); offset++) {
    const isNight = offset === -4;
    const isOutstanding = offset >= -2;
    if (offset === -3 || !(isNight || isOutstanding || plannedMinutesOf(day(offset)))) continue;

    const [from, until] = [day(offset), day(offset + 2)];
    const running = jobs.filter((job) => job.DayTimeOut < until && job.DayTimeIn > from);
    const job = random.pick(running.length > 0 ? running : jobs);
    const start = isNight ? day(offset, '22:00') : later(day(offset, '7:30'), random.between(0, 12) * 5);
    const minutes = isNight ? 480 : 450 + random.between(0, 18) * 5;
    const [pause, end] = [later(start, 240), later(start, minutes)];
    const second = onJob(offset === -1 ? standby : setUp, job, random.pick(comments));
    card.add(card.workTimes, { start, end });
    card.add(card.traces, { start, end: pause, ...onJob(random.pick([warehouse, driving]), job) });
    if (!isNight) card.add(card.traces, { start: pause, end, ...second });
    card.add(card.qualifications, {
      day: day(offset),
      minutes: isOutstanding ? 240 : minutes,
      ...onJob(setUp, job),
    });
    if (offset === -1 || random.next() < 0.2) addExpenses(card, day(offset), job, random);
  }
  // He forgot to clock out.
  if (isTom) card.add(card.workTimes, { start: day(-2, '8:00'), end: null });
}

function addExpenses(card: TimeCard, midnight: string, { Project }: Job, random: Random): void {
  const { meals, car } = expenseTypes;
  const shared = { day: midnight, IdProject: Project.IdProject };
  const Distance = random.between(2, 12) * 10;
  card.add(card.expenses, {
    ...shared,
    IdTimeCardExpenseType: meals.Id,
    Costs: meals.DefaultCost,
    Distance: null,
    Comment: 'Lunch on site',
  });
  card.add(card.expenses, {
    ...shared,
    IdTimeCardExpenseType: car.Id,
    Costs: Distance * car.DefaultCost,
    Distance,
    Comment: 'To the venue and back',
  });
}

/** The person's share of the 5,000 recordings of the tour, all before the days of the history. */
function addTour(card: TimeCard, tourJobs: Job[], count: number, random: Random): void {
  const isStage = card.user.IdUser % 2;
  const until = day(-daysOfHistory);
  const stops = tourJobs.filter((job, index) => index % 2 === isStage && job.DayTimeIn < until);
  stops.forEach((job, stop) => {
    const slots = Math.ceil((count - stop) / stops.length);
    card.add(card.workTimes, { start: job.DayTimeOut, end: later(job.DayTimeOut, slots * 120) });
    for (let slot = 0; slot < slots; slot++) {
      const start = later(job.DayTimeOut, slot * 120);
      const booking = onJob(random.pick([setUp, setUp, driving]), job, random.pick(comments));
      card.add(card.traces, { start, end: later(start, random.between(4, 8) * 15), ...booking });
    }
  });
}

/** By their ids: who of today's crew is at work, and who has left so lately that an earlier arrival is refused. */
const crew = { arrived: [7, 8, 14], hasJustLeft: 15 };

function addToday(card: TimeCard, data: Data): void {
  const { IdUser } = card.user;
  const ago = (minutes: number) => dateTextOf(new Date(Date.now() - minutes * 60_000));
  if (IdUser === crew.hasJustLeft) card.add(card.workTimes, { start: ago(180), end: ago(5) });
  if (!crew.arrived.includes(IdUser)) return;
  const allocation = allocationsOf(data, card.user).find(({ Planned }) => Planned.Job.IdJob === idOfCrewJob);
  if (!allocation) return;
  card.add(card.workTimes, { start: ago(150), end: null });
  card.add(card.traces, { start: ago(150), end: null, ...onAllocation(allocation) });
}

/** The cards of the staff. Each is made when it is first asked for. */
export class TimeCards {
  readonly #cards = new Map<number, TimeCard>();
  readonly #users: User[];

  constructor(private readonly data: Data) {
    this.#users = data.accounts.map(({ user }) => user).filter(({ IsTimeCardUser }) => IsTimeCardUser);
  }

  /** A person's id as a user, as an address and as a time card user is the same. */
  of(id: number | undefined): TimeCard | undefined {
    const user = this.#users.find(({ IdUser }) => IdUser === id);
    return user && (this.#cards.get(user.IdUser) ?? this.#make(user));
  }

  all(): TimeCard[] {
    return this.#users.flatMap(({ IdUser }) => this.of(IdUser) ?? []);
  }

  #make(user: User): TimeCard {
    const card = new TimeCard(user);
    const random = new Random(1600 + user.IdUser);
    const jobs = [...this.data.jobs.values()];
    const isOfTour = ({ Project }: Job) => Project.IdProject === this.data.tour.IdProject;
    const share = Math.ceil((5000 - this.#users.indexOf(user)) / this.#users.length);
    addTour(card, jobs.filter(isOfTour), share, random);
    addHistory(
      card,
      jobs.filter((job) => !isOfTour(job)),
      random,
    );
    addToday(card, this.data);
    this.#cards.set(user.IdUser, card);
    return card;
  }
}
