/** The tables that grid views show, worked out from the company's records. */
import { e_Table } from '../../../src/core/enumerations';
import type { Right } from '../../../src/core/records';
import type { GridColumn } from '../../../src/views/grid/records';
import type { Data } from '..';
import { day } from '../../dates';
import { drawing } from '../../drawings';
import { say } from '../../texts';
import type { Activity } from '../activities';
import type { Job, Project } from '../projects';
import { Random } from '../random';
import { trackedJobsOf } from './trackedJobs';
import { figuresOf } from './views';

/** What the screen around a view is about, as far as the user may see it. */
export interface Scope {
  /**
   * These lists are filtered already, so sources that build on them don't call `fits` again.
   */
  projects: Project[];
  jobs: Job[];
  activities: Activity[];
  /** The view's filter, which the lists above have passed. */
  fits(caption: string, isPast: boolean): boolean;
}

/**
 * One row, keyed by the names of the columns and of the ids.
 */
export type Values = Record<string, unknown>;

export interface GridSource {
  /** The names of the id columns. */
  ids: string[];
  /** What shows until the user chooses, and what else can be chosen. */
  shown: GridColumn[];
  /**
   * Left out where there is nothing more to choose. The rows carry these values too, so choosing
   * such a column needs no other rows.
   */
  others?: GridColumn[];
  /** The rows can't be sorted, since their order has a meaning. */
  isUnsorted?: boolean;
  /**
   * Set on the sources whose rows come from `data` and not from the lists of the scope.
   */
  right?: Right;
  /**
   * Sources that read `data` directly have to apply `fits` themselves.
   */
  rows(scope: Scope, data: Data): Values[];
}

export const column = (Name: string, Caption: string, Size: number, Format = 'text'): GridColumn => ({
  Name,
  Caption,
  Size,
  Format,
});

/**
 * These columns are shared between sources. One that needs another width spreads a copy, as
 * `projects` does with 260, and leaves this object alone.
 */
const caption = column('Caption', say('Bezeichnung', 'Caption', 'Désignation'), -1);
const number = column('Number', say('Nummer', 'Number', 'Numéro'), 120);
const start = column('Start', say('Beginn', 'Start', 'Début'), 170, 'datetime');
const end = column('End', say('Ende', 'End', 'Fin'), 170, 'datetime');
const customer = column('Customer', say('Kunde', 'Customer', 'Client'), 220);
const turnover = column('Turnover', say('Umsatz', 'Turnover', 'Recettes'), 150, 'currency');
/**
 * Has no caption and no width; it carries the depth of a turnover row: 2 for a category, 1 for a
 * state, 0 for a project.
 */
const level = column('Level', '', 0, 'n0');

/**
 * Groups come in the order in which their keys first appear, and rows keep their order within
 * them: keys A, B, A give A with the first and third row, then B with the second. No rows give no
 * groups.
 */
function groupsOf<Row>(rows: Row[], keyOf: (row: Row) => string): [key: string, rows: Row[]][] {
  const groups = new Map<string, Row[]>();
  for (const row of rows) groups.set(keyOf(row), [...(groups.get(keyOf(row)) ?? []), row]);
  return [...groups];
}

/** A sum shows whole, a single project with its cents. */
function turnoverRow(Level: number, Caption: string, projects: Project[]): Values {
  // The margin is worked out from these sums and is not a mean of margins. Incomes of 1000 and
  // 3000 with 600 and 2700 spent give 1 - 3300 / 4000 = 0.175, while the mean of 0.4 and 0.1 would
  // be 0.25.
  const sum = (figure: 'income' | 'spent') =>
    projects.reduce((total, one) => total + figuresOf(one)[figure], 0);
  // Level 0 is called with exactly one project, which is why the first one can supply the id. Sum
  // rows stand for no record and get 0.
  const isProject = Level === 0;
  return {
    Id: isProject ? projects[0]?.IdProject : 0,
    IdT: isProject ? 3 : 0,
    formats: { Turnover: isProject ? 'currency' : 'n0', Count: isProject ? 'text' : 'n0' },
    aligns: isProject ? { Count: 'center' } : {},
    Level,
    Caption,
    Count: isProject ? '–' : projects.length,
    Turnover: sum('income'),
    Margin: 1 - sum('spent') / sum('income'),
  };
}

/**
 * Each key names a source. A column's Name must match a key of the row objects, or its cells have
 * no value.
 */
export const gridSources: Record<string, GridSource> = {
  jobs: {
    ids: ['Id', 'IdT', 'idcur'],
    shown: [number, caption, start, column('State', say('Status', 'State', 'État'), 120), turnover],
    others: [end, customer, column('Stock', say('Lager', 'Stock', 'Dépôt'), 120)],
    rows({ jobs }, data) {
      // The turnover is drawn from a generator seeded with the job's id, so it depends on neither
      // the filter nor the position of the job. The customer is looked up through the project and
      // is undefined if either is missing.
      return jobs.map((job) => ({
        Id: job.IdJob,
        IdT: e_Table.TableJob,
        idcur: job.CurrencySymbol === 'CHF' ? 2 : 1,
        Number: job.Number,
        Caption: job.Caption,
        Start: job.DayTimeOut,
        End: job.DayTimeIn,
        State: job.JobState.Caption,
        Turnover: new Random(job.IdJob).between(400, 9000) / 2,
        Customer: data.projects.get(job.Project.IdProject)?.Address_Customer?.Company,
        Stock: job.Stock?.Caption,
      }));
    },
  },
  activities: {
    ids: ['Id', 'IdT'],
    shown: [caption, start, column('Done', say('Erledigt', 'Done', 'Terminé'), 90, 'checkbox')],
    others: [
      column('Type', say('Art', 'Type', 'Type'), 130),
      column('User', say('Bearbeiter', 'User', 'Responsable'), 160),
      end,
    ],
    rows: ({ activities }) =>
      activities.map((activity) => ({
        Id: activity.IdActivity,
        IdT: e_Table.TableActivity,
        Caption: activity.Caption,
        Start: activity.StartDate,
        End: activity.EndDate,
        Done: activity.Finalized,
        Type: activity.ActivityType,
        User: activity.User,
      })),
  },
  trackedJobs: {
    ids: ['Id', 'IdT'],
    shown: [{ ...number, Size: 90 }, caption, start],
    right: 'AllowProjectView',
    // A tracked job counts as past once it has a SendBackTime; a missing caption is matched as
    // empty text.
    rows: ({ fits }, data) =>
      trackedJobsOf(data)
        .filter(({ Caption, SendBackTime }) => fits(Caption ?? '', Boolean(SendBackTime)))
        .map(({ Id, Number, Caption, DateTime }) => ({
          Id,
          IdT: e_Table.TableTrackedJob,
          Number: String(Number),
          Caption,
          Start: DateTime,
        })),
  },
  devices: {
    ids: ['Id', 'IdT'],
    shown: [caption, column('Serial', say('Seriennummer', 'Serial number', 'Numéro de série'), 160)],
    right: 'AllowMDItemView',
    // The caption belongs to the item and not to the device, so it is looked up before the filter
    // can test it. A device has no date here and so is never past.
    rows: ({ fits }, data) =>
      [...data.devices.values()]
        .map(({ IdStockItem, StockType, Serialnumber }) => ({
          Id: IdStockItem,
          IdT: 10,
          Caption: data.items.get(StockType.IdStockType)?.Caption ?? '',
          Serial: Serialnumber,
        }))
        .filter(({ Caption }) => fits(Caption, false)),
  },
  turnover: {
    ids: ['Id', 'IdT', 'format', 'align'],
    shown: [
      level,
      caption,
      column('Count', say('Projekte', 'Projects', 'Projets'), 100, 'n0'),
      turnover,
      column('Margin', say('Marge %', 'Margin %', 'Marge %'), 110, 'percent'),
    ],
    isUnsorted: true,
    // Each sum row comes directly before the rows it adds up, which sorting would break. A
    // category with two states of one and two projects gives 1 + 2 + 3 = 6 rows. Projects without
    // a category share one group.
    rows: ({ projects }) =>
      groupsOf(projects, ({ Category }) => Category?.Caption ?? say('Sonstige', 'Other', 'Autres')).flatMap(
        ([category, ofCategory]) => [
          turnoverRow(2, category, ofCategory),
          ...groupsOf(ofCategory, ({ ProjectState }) => ProjectState.Caption).flatMap(([state, ofState]) => [
            turnoverRow(1, state, ofState),
            ...ofState.map((project) => turnoverRow(0, project.Caption, [project])),
          ]),
        ],
      ),
  },
  /** Every format. */
  projects: {
    ids: ['Id', 'IdT', 'idcur'],
    shown: [
      column('Color', say('Farbe', 'Colour', 'Couleur'), 80, 'color'),
      { ...caption, Size: 260 },
      column('Picture', say('Bild', 'Picture', 'Image'), 80, 'picture'),
      column('Day', say('Tag', 'Day', 'Jour'), 130, 'date'),
      end,
      column('Guests', say('Gäste', 'Guests', 'Invités'), 90, 'n0'),
      column('Hours', say('Stunden', 'Hours', 'Heures'), 90, 'n1'),
      column('Volume', 'm³', 80, 'n2'),
      column('Weight', 't', 80, 'n3'),
      turnover,
      column('Costs', say('Kosten', 'Costs', 'Coûts'), 110, 'C'),
      column('Margin', say('Marge %', 'Margin %', 'Marge %'), 100, 'percent'),
      column('Discount', say('Rabatt', 'Discount', 'Remise'), 90, 'P0'),
      column('Order', say('Bestellt', 'Ordered', 'Commandé'), 100, 'checkbox'),
    ],
    others: [number, customer],
    rows: ({ projects }, data) => {
      // At most six drawings are made, once per call, and the projects share them by remainder:
      // with six, project 8 gets the one at index 2. The SVG is encoded because characters such as
      // # would otherwise cut the data URL short.
      const documents = [...data.documents.values()].slice(0, 6);
      const pictures = documents.map((one) => `data:image/svg+xml,${encodeURIComponent(drawing(one))}`);
      return projects.map((project) => {
        // The other figures are derived from these two, so they stay in proportion. An income of
        // 8000 with 6300 spent gives 1000 guests, 70 hours, a weight of 3 and a margin of 0.2125.
        const { income, spent } = figuresOf(project);
        return {
          Id: project.IdProject,
          IdT: e_Table.TableProject,
          idcur: project.CurrencySymbol === 'CHF' ? 2 : 1,
          Color: project.ProjectState.Color,
          Caption: project.Caption,
          Picture: pictures[project.IdProject % pictures.length],
          Day: project.StartDate,
          End: project.EndDate,
          Guests: Math.round(income / 8),
          Hours: spent / 90,
          Volume: spent / 310,
          Weight: spent / 2100,
          Turnover: income,
          Costs: spent,
          Margin: 1 - spent / income,
          Discount: project.IdProject % 3 === 0 ? 5 : null,
          Order: Boolean(project.CustomNumber),
          Number: project.Number,
          Customer: project.Address_Customer?.Company,
        };
      });
    },
  },
  /** 10,000 rows of 12 columns. */
  movements: {
    ids: ['Id', 'IdT'],
    shown: [
      { ...number, Size: 90 },
      { ...caption, Size: 220 },
      column('Day', say('Tag', 'Day', 'Jour'), 120, 'date'),
      column('Job', 'Job', 110),
      column('Stock', say('Lager', 'Stock', 'Dépôt'), 110),
      column('Out', say('Aus', 'Out', 'Sortie'), 70, 'n0'),
      column('In', say('Ein', 'In', 'Entrée'), 70, 'n0'),
      column('Weight', 'kg', 90, 'n1'),
      column('Power', 'kW', 80, 'n2'),
      column('Usage', '%', 80, 'percent'),
      column('Value', say('Wert', 'Value', 'Valeur'), 120, 'currency'),
      column('Checked', say('Geprüft', 'Checked', 'Vérifié'), 90, 'checkbox'),
    ],
    right: 'AllowMDItemView',
    rows({ fits }, data) {
      // Made anew on each call, so that the draws don't carry on from an earlier one.
      const random = new Random(14);
      const today = day(0);
      const [items, jobs] = [[...data.items.values()], [...data.jobs.values()]];
      // All rows are drawn before the filter runs, so a filter doesn't shift the draws, and the
      // numbers of the rows that remain keep their gaps.
      return Array.from({ length: 10_000 }, (_, index) => {
        const [item, job, count] = [random.pick(items), random.pick(jobs), random.between(1, 24)];
        // In, Value and Checked draw while the object is built, so the order of these properties
        // is part of the result. Id is the item's and can recur in many rows. Usage is capped at
        // 1, and an inventory of 0 counts as 1 to avoid a division by zero: 3 of 12 give 0.25, 10
        // of 4 give 1.
        return {
          Id: item.IdStockType,
          IdT: e_Table.TableItem,
          Number: String(index + 1),
          Caption: item.Caption,
          Day: job.DayTimeOut,
          Job: job.Number,
          Stock: job.Stock?.Caption,
          Out: count,
          In: random.next() < 0.9 ? count : count - 1,
          Weight: count * item.Weight,
          Power: (count * item.RealPower) / 1000,
          Usage: Math.min(1, count / (item.RentalInventory || 1)),
          Value: count * random.between(20, 900),
          Checked: random.next() < 0.8,
        };
      }).filter(({ Caption, Day }) => fits(Caption, Day < today));
    },
  },
};
