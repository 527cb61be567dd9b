/*
 * Builds a short digest of an address, an item, a project or a job. One request picks the builder
 * by table id and runs it with the object's id, the shared data and a date formatter made for the
 * user who asks. Each builder returns a caption and a block of details; all but the one for jobs
 * add tables of related objects. Translated words serve as property names, so the answer carries
 * its own labels.
 */
import type { ObjectSummary } from '../../src/workflow/records';
import { found, type Feature } from '../feature';
import type { Data } from '../data';
import type { Project } from '../data/projects';
import { numbered, say } from '../texts';

type Alignment = 'left' | 'center' | 'right';

/** A table as it travels: the first element names the columns and their alignment. */
const table = (columns: Record<string, Alignment>, rows: unknown[][]): object[] => [
  columns,
  ...rows.map((row) => Object.fromEntries(Object.keys(columns).map((name, index) => [name, row[index]]))),
];

/**
 * These texts become keys of the answer. Two words with the same text in one block would overwrite
 * each other, so a new word has to differ from its neighbours there.
 */
const words = {
  caption: say('Bezeichnung', 'Caption', 'Désignation'),
  contacts: say('Ansprechpartner', 'Contacts', 'Personnes de contact'),
  customer: say('Kunde', 'Customer', 'Client'),
  devices: say('Geräte', 'Devices', 'Appareils'),
  end: say('Ende', 'End', 'Fin'),
  head: say('Kopfdaten', 'Details', 'Détails'),
  inventory: say('Bestand', 'Inventory', 'Stock'),
  jobs: 'Jobs',
  mail: say('E-Mail', 'E-mail', 'E-mail'),
  name: say('Name', 'Name', 'Nom'),
  number: say('Nummer', 'Number', 'Numéro'),
  phone: say('Telefon', 'Phone', 'Téléphone'),
  projects: say('Projekte', 'Projects', 'Projets'),
  remark: say('Bemerkung', 'Comment', 'Remarque'),
  serial: say('Seriennummer', 'Serial number', 'Numéro de série'),
  start: say('Beginn', 'Start', 'Début'),
  status: say('Status', 'Status', 'Statut'),
  street: say('Straße', 'Street', 'Rue'),
  town: say('Ort', 'Town', 'Ville'),
  usage: say('Einsatztage', 'Days of use', 'Jours d’utilisation'),
  weight: say('Gewicht', 'Weight', 'Poids'),
};

/**
 * dateOf is passed in because the format depends on the user; a builder without dates can leave
 * the parameter out.
 */
type Summarize = (id: number, data: Data, dateOf: (text: string) => string) => ObjectSummary;

/** What is worth knowing of an object at a glance, by its table id. */
const summaries: Partial<Record<number, Summarize>> = {
  1(id, { addresses, projects }, dateOf) {
    const { Company, Street, Zip, City, Phone, Contacts } = found(addresses.get(id));
    // Cells stand in the order of the columns given to table, which pairs them by index: 0 is the
    // name, 1 the phone, 2 the mail. Phone is the contact's here and hides that of the address.
    const persons = Contacts.map(({ FirstName, Surname, Phone, Email }) => [
      `${FirstName} ${Surname}`,
      Phone,
      Email,
    ]);
    // A project without a customer yields undefined here and is left out.
    const ofCustomer = ({ Address_Customer }: Project) => Address_Customer?.IdAddress === id;
    return {
      Caption: Company || String(persons[0]?.[0]),
      [words.head]: { [words.street]: Street, [words.town]: `${Zip} ${City}`, [words.phone]: Phone },
      [words.contacts]: table({ [words.name]: 'left', [words.phone]: 'left', [words.mail]: 'left' }, persons),
      [words.projects]: table(
        { [words.number]: 'left', [words.caption]: 'left', [words.start]: 'right', [words.status]: 'center' },
        [...projects.values()]
          .filter(ofCustomer)
          .map(({ Number, Caption, StartDate, ProjectState }) => [
            Number,
            Caption,
            dateOf(StartDate),
            ProjectState.Caption,
          ]),
      ),
    };
  },

  // Lists the devices whose StockType carries this id. An item without devices still gets the
  // element that names the columns.
  2(id, { items, devices }) {
    const { Number, Caption, RentalInventory, Weight, Comment } = found(items.get(id));
    return {
      Caption,
      [words.head]: {
        [words.number]: Number,
        [words.inventory]: RentalInventory,
        [words.weight]: Weight,
        [words.remark]: Comment,
      },
      [words.devices]: table(
        { [words.serial]: 'left', [words.usage]: 'right' },
        [...devices.values()]
          .filter(({ StockType }) => StockType.IdStockType === id)
          .map(({ Serialnumber, ActualUsageDays }) => [Serialnumber, ActualUsageDays]),
      ),
    };
  },

  // The jobs are found by the project that each refers to. Without a customer that detail is
  // undefined, and the others are unaffected.
  3(id, { projects, jobs }, dateOf) {
    const project = found(projects.get(id));
    return {
      Caption: numbered(project),
      [words.head]: {
        [words.status]: project.ProjectState.Caption,
        [words.customer]: project.Address_Customer?.Company,
        [words.start]: dateOf(project.StartDate),
        [words.end]: dateOf(project.EndDate),
        [words.remark]: project.Comment,
      },
      [words.jobs]: table(
        { [words.number]: 'left', [words.caption]: 'left', [words.start]: 'right', [words.status]: 'center' },
        [...jobs.values()]
          .filter(({ Project }) => Project.IdProject === id)
          .map(({ Number, Caption, DayTimeOut, JobState }) => [
            Number,
            Caption,
            dateOf(DayTimeOut),
            JobState.Caption,
          ]),
      ),
    };
  },

  // Gives details but no table. The town is that of the delivery address and stays undefined
  // without one.
  4(id, { jobs }, dateOf) {
    const job = found(jobs.get(id));
    return {
      Caption: numbered(job),
      [words.head]: {
        [words.status]: job.JobState.Caption,
        [words.town]: job.Address_Delivery?.City,
        [words.start]: dateOf(job.DayTimeOut),
        [words.end]: dateOf(job.DayTimeIn),
        [words.remark]: job.Comment,
      },
    };
  },
};

/** A digest of any object, for whoever shows one without having its screen. */
export const summary: Feature = ({ get, data }) => {
  get(
    'Common/Summary',
    ({ query, user }) => {
      const format = { dateStyle: 'medium', timeStyle: 'short' } as const;
      const dateOf = (text: string) => new Date(text).toLocaleString(user.GlobalizeCulture ?? 'en', format);
      // A missing table parameter turns into 0, which has no builder, so found gets undefined just
      // as it does for an unknown id.
      const summarize = found(summaries[Number(query.get('table'))]);
      return summarize(Number(query.get('id')), data, dateOf);
    },
    'user',
    '6.7',
  );
};
