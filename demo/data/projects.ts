/*
 * Generates projects with their jobs, and holds the fixed lists of stocks, states, VAT types and
 * categories that they refer to. makeProjects first picks a customer, then an event that suits the
 * customer's industry; the event's length gives the dates, the dates give the state, and the
 * event's captions become the jobs. addExtremes then appends two special projects. A job knows its
 * project by IdProject only, while states are shared objects that get compared by identity.
 */
import type { Category, JobDetails, ProjectDetails, Stock } from '../../src/projects/records';
import { day } from '../dates';
import { channel } from '../standIn';
import { say } from '../texts';
import { countries, type Address } from './addresses';
import type { Random } from './random';
import { Table, type Stored } from './table';

/** Its jobs are those in the data that name it. */
export type Project = Omit<Stored<ProjectDetails>, 'Jobs' | 'ProjectState'> & { ProjectState: ProjectState };
export type Job = Omit<Stored<JobDetails>, 'JobState'> & { JobState: JobState };

export interface ProjectState {
  IdProjectState: number;
  Caption: string;
  /** Of the rows of lists and calendars. */
  Color: string;
}
export interface JobState {
  IdJobState: number;
  Caption: string;
  IdJobType: number;
}

export const stocks: Stock[] = [
  { IdStock: 1, Caption: 'Rebstetten' },
  { IdStock: 2, Caption: 'Valbrune' },
];

/**
 * Code compares a project's state with these very objects, so a copy with the same id would not
 * count as equal. With satisfies each entry is checked while the keys stay known to the compiler.
 */
export const projectStates = {
  quotation: { IdProjectState: 1, Caption: say('Angebot', 'Quotation', 'Devis'), Color: '#f2c14e' },
  confirmed: { IdProjectState: 2, Caption: say('Bestätigt', 'Confirmed', 'Confirmé'), Color: '#7cc496' },
  running: { IdProjectState: 3, Caption: say('Läuft', 'In progress', 'En cours'), Color: '#2b68b8' },
  returned: { IdProjectState: 4, Caption: say('Zurück', 'Returned', 'Revenu'), Color: '#b3a5d9' },
  closed: { IdProjectState: 5, Caption: say('Abgeschlossen', 'Closed', 'Clôturé'), Color: '#9aa3ad' },
  cancelled: { IdProjectState: 6, Caption: say('Storniert', 'Cancelled', 'Annulé'), Color: '#e09a9a' },
} satisfies Record<string, ProjectState>;

/**
 * Holds the states that are on offer; the retired one stands apart below so that it doesn't turn
 * up when this list is read.
 */
export const jobStates = {
  planned: { IdJobState: 1, Caption: say('Geplant', 'Planned', 'Prévu'), IdJobType: 1 },
  packed: { IdJobState: 2, Caption: say('Gepackt', 'Packed', 'Emballé'), IdJobType: 1 },
  out: { IdJobState: 3, Caption: say('Vor Ort', 'On site', 'Sur place'), IdJobType: 1 },
  returned: { IdJobState: 4, Caption: say('Zurück', 'Returned', 'Revenu'), IdJobType: 1 },
  sale: { IdJobState: 5, Caption: say('Verkauf', 'Sale', 'Vente'), IdJobType: 3 },
} satisfies Record<string, JobState>;

/** Old jobs still have it, but no form offers it any more. */
const optioned: JobState = {
  IdJobState: 9,
  Caption: say('Optioniert', 'Optioned', 'En option'),
  IdJobType: 1,
};

export const vatTypes = [
  { IdVatType: 1, Caption: say('Regelsatz 19 %', 'Standard rate 19 %', 'Taux normal 19 %'), percent: 19 },
  { IdVatType: 2, Caption: say('Ermäßigt 7 %', 'Reduced rate 7 %', 'Taux réduit 7 %'), percent: 7 },
  { IdVatType: 3, Caption: say('Steuerfrei', 'Tax-free', 'Exonéré'), percent: 0 },
];

/**
 * The events refer to these by position from 0, not by IdCategory: category 0 is the concert with
 * id 1. Changing the order would give the events other categories. Colours are numbers here, with
 * ff in front of the six digits, whereas the project states write them as text with a hash sign.
 */
export const categories: Category[] = [
  { IdCategory: 1, Caption: say('Konzert', 'Concert', 'Concert'), Color: 0xff2b68b8 },
  { IdCategory: 2, Caption: say('Tagung', 'Conference', 'Conférence'), Color: 0xff7cc496 },
  { IdCategory: 3, Caption: say('Messe', 'Trade fair', 'Salon'), Color: 0xffd9822b },
  { IdCategory: 4, Caption: say('Private Feier', 'Private party', 'Fête privée'), Color: 0xffb04a8a },
];

/** What is going on: its category, its days, the industries that ask for it, and the jobs that it takes. */
const events: [caption: string, category: number, days: number, industries: number[], jobs: string[]][] = [
  ['Jazz night', 0, 1, [0, 2], ['Sound and light']],
  ['Open-air concert', 0, 3, [0, 4], ['Stage and rigging', 'Sound', 'Light', 'Power']],
  ['Theatre premiere', 0, 5, [0], ['Light', 'Sound and video']],
  ['Choir festival', 0, 2, [0, 4], ['Sound', 'Stage']],
  ['Annual general meeting', 1, 1, [1, 3], ['Conference hall', 'Simultaneous interpreting']],
  ['Sales conference', 1, 2, [1, 2, 3], ['Plenary hall', 'Breakout rooms', 'Evening event']],
  ['Medical congress', 1, 4, [1], ['Plenary hall', 'Poster exhibition', 'Live stream']],
  ['Press conference', 1, 1, [0, 3, 4], ['Sound and video']],
  ['Trade fair stand', 2, 5, [3], ['Stand lighting', 'Video wall']],
  ['Wine fair', 2, 3, [1, 2], ['Tasting hall', 'Outdoor area']],
  ['Career fair', 2, 2, [1, 4], ['Hall lighting', 'Talks corner']],
  ['Anniversary party', 3, 1, [3, 4], ['Party hall', 'Furniture']],
  ['Wedding', 3, 2, [2], ['Marquee', 'Sound and light']],
  ['Staff party', 3, 1, [2, 3], ['Sound and light', 'Photo corner']],
];

const comments = [
  'Access by the back yard only.\nThe lift carries 800 kg.',
  'The customer brings his own desk.',
  'Quiet hours from ten in the evening.',
];

/**
 * Five towns with four places each make 20 stops, town by town. With two trades at each stop they
 * give the tour its 40 jobs.
 */
const tourStops = ['Rebstetten', 'Valbrune', 'Oberlindach', 'Sainte-Aurore', 'Weidenfels'].flatMap((town) =>
  ['market square', 'castle gardens', 'old harbour', 'town hall'].map((place) => `${town}, ${place}`),
);

/** Adds the two extremes of a project: an enquiry without a job, and a tour of 40 jobs. Returns the tour. */
function addExtremes(
  projects: Table<Project, 'IdProject'>,
  jobs: Table<Job, 'IdJob'>,
  customer: Address,
): Project {
  // Goes into both projects and into the jobs of the tour.
  const shared = {
    Stock: stocks[0] as Stock,
    CurrencySymbol: '€',
    Arranger: { DisplayName: 'Anna Keller' },
    Category: null,
  };
  // Reads the size before the row is added, so ID and Number carry on from the last project. After
  // 100 generated ones the enquiry is number 101 and the tour 102.
  const add = (Caption: string, ProjectState: ProjectState, start: number, end: number) =>
    projects.add({
      ...shared,
      ID: projects.size + 1,
      Number: numberOfProject(projects.size + 1),
      Caption,
      StartDate: day(start, '8:00'),
      EndDate: day(end, '18:00'),
      ProjectState,
      Address_Customer: customer,
      Contact_Customer: null,
    });
  add('Enquiry for a street festival', projectStates.quotation, 20, 21);
  // The end on day 16 is the day of the last stop, -60 + 4 * 19, and has to move if the number of
  // stops or their spacing changes.
  const tour = add('Orchestra tour through twenty halls and squares', projectStates.running, -60, 16);
  // Writes the channel's fields onto the row that add returned, replacing those of the same name.
  Object.assign(tour, channel);
  tourStops.forEach((stop, index) => {
    // The stops are four days apart, so the one at index 15 falls on today.
    const start = -60 + 4 * index;
    for (const trade of ['Stage, roof and rigging', 'Sound, light and power']) {
      // Stage work gets the odd positions and the other trade the even ones: 1 and 2 at the first
      // stop, 39 and 40 at the last.
      const position = 2 * index + (trade.startsWith('Stage') ? 1 : 2);
      // The first 15 stops are over, the next one is going on and the last four are still to come.
      const state = start < 0 ? jobStates.returned : start === 0 ? jobStates.out : jobStates.planned;
      // Position 40, the very last job, gets the retired state instead of the one worked out from
      // its date.
      jobs.add({
        ...shared,
        Number: `${tour.Number}-${position}`,
        Caption: `${trade} in ${stop}`,
        DayTimeOut: day(start, '8:00'),
        DayTimeIn: day(start, '18:00'),
        JobState: position === 2 * tourStops.length ? optioned : state,
        Project: { IdProject: tour.IdProject },
        Address_Delivery: customer,
        Contact_Delivery: null,
      });
    }
  });
  return tour;
}

/**
 * Takes the last two digits of the current year, so position 7 in 2031 gives 31-0007. Positions
 * above 9999 are not cut but make the number longer.
 */
export const numberOfProject = (position: number): string =>
  `${String(new Date().getFullYear()).slice(2)}-${String(position).padStart(4, '0')}`;

/** Runs today, and its jobs sell their items. */
const projectOfSales = 91;

/**
 * Needs at least two addresses with ids above 1000, since the first and the second of them are
 * used without a check. The number of draws depends on earlier results, so changing a chance or a
 * list changes the later projects as well.
 */
export function makeProjects(
  addresses: Table<Address, 'IdAddress'>,
  scale: number,
  random: Random,
): { projects: Table<Project, 'IdProject'>; jobs: Table<Job, 'IdJob'>; tour: Project } {
  const projects = new Table<Project, 'IdProject'>('IdProject');
  const jobs = new Table<Job, 'IdJob'>('IdJob');
  const customers = [...addresses.values()].filter(({ IdAddress }) => IdAddress > 1000);

  // Project 91, whose jobs are sales, comes from index 90. It runs today because 90 is divisible
  // by five, and it exists only if the scale gives at least 91 projects.
  for (let index = 0; index < 100 * scale; index++) {
    // The first customer has a user from outside, who finds projects of her own.
    const customer = (index % 20 === 0 ? customers[0] : random.pick(customers)) as Address;
    // Industry ids count from 1, the lists in events from 0. A customer without an industry is
    // treated as one of the first. An industry that no event names would leave nothing to pick,
    // and the destructuring below would throw.
    const industry = (customer.Industry?.ID ?? 1) - 1;
    const [event, category, days, , jobCaptions] = random.pick(
      events.filter(([, , , industries]) => industries.includes(industry)),
    );
    // Every fifth one runs today.
    const start = index % 5 === 0 ? -random.between(0, days - 1) : random.between(-50, 100);
    // The last day is included: five days from day -2 end on day 2. For every fifth project the
    // start lies at most days - 1 back, so the end is never before today.
    const end = start + days - 1;
    // The dates decide first, and only projects that start after today get a drawn state. Those
    // that ended up to 30 days ago are returned, older ones closed. As confirmed is listed twice,
    // it comes up half of the time.
    const state =
      start <= 0 && end >= 0
        ? projectStates.running
        : end < -30
          ? projectStates.closed
          : end < 0
            ? projectStates.returned
            : random.pick([
                projectStates.confirmed,
                projectStates.confirmed,
                projectStates.quotation,
                projectStates.cancelled,
              ]);
    const stock = random.pick(stocks);
    const Number = numberOfProject(index + 1);
    // Drawn once and spread into the project and its jobs, so that they agree on stock, currency,
    // arranger and category.
    const shared = {
      Stock: stock,
      CurrencySymbol: customer.Country === countries.ch ? 'CHF' : '€',
      Arranger: {
        DisplayName: random.pick(['Anna Keller', 'Jonas Brückner', 'Marie Lefèvre', 'Clara Hoffmann']),
      },
      Category: random.next() < 0.9 ? (categories[category] ?? null) : null,
    };
    const project = projects.add({
      ...shared,
      ID: index + 1,
      Number,
      Caption: `${event}, ${customer.Company}`,
      CustomNumber: random.next() < 0.3 ? `PO ${random.between(10000, 99999)}` : null,
      StartDate: day(start, '8:00'),
      EndDate: day(end, '18:00'),
      ProjectState: state,
      Address_Customer: customer,
      Contact_Customer: customer.PrimaryContact ?? null,
      Comment: random.next() < 0.4 ? random.pick(comments) : null,
    });
    jobCaptions.forEach((Caption, position) => {
      // The second draw can hit the customer again, so slightly more than 70 % of the jobs are at
      // the customer's own address.
      const venue = random.next() < 0.7 ? customer : random.pick(customers);
      // Each further job goes out and comes back an hour later than the one before: 8:00 and 18:30
      // for the first, 10:00 and 20:30 for the third. Jobs of a running project are out, or sales
      // in project 91. Otherwise past ones are returned, those starting within two days are
      // packed, and the rest are planned except for about one sale in twenty.
      jobs.add({
        ...shared,
        Number: `${Number}-${position + 1}`,
        Caption,
        DayTimeOut: day(start, `${8 + position}:00`),
        DayTimeIn: day(end, `${18 + position}:30`),
        JobState:
          state === projectStates.running
            ? index + 1 === projectOfSales
              ? jobStates.sale
              : jobStates.out
            : end < 0
              ? jobStates.returned
              : start < 3
                ? jobStates.packed
                : random.next() < 0.05
                  ? jobStates.sale
                  : jobStates.planned,
        Project: { IdProject: project.IdProject },
        Address_Delivery: venue,
        Contact_Delivery: venue.PrimaryContact ?? null,
        DeliveryAddressNote: random.next() < 0.3 ? 'Gate 2, ask for the caretaker' : null,
        Comment: random.next() < 0.2 ? random.pick(comments) : null,
      });
    });
  }
  // The extremes come last so that their numbers follow the generated ones. They are added to the
  // same two tables that are returned here.
  return { projects, jobs, tour: addExtremes(projects, jobs, customers[1] as Address) };
}
