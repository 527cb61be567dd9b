/*
 * Lists projects, shows single jobs and creates a project together with its first job. Reading
 * goes through `mayView`, which lets outside users see what belongs to their own address. Saving
 * first collects the errors of the form, then looks up addresses, contacts and stock by their ids,
 * and finally adds the project and the job that points to it. Other routes supply the choices that
 * the form offers.
 */
import type {
  JobDetails,
  JobSaveRequest,
  NewAddress,
  NewJobFormData,
  ProjectListEntry,
} from '../../src/projects/records';
import { chosen, found, saved, type Feature } from '../feature';
import { countries, countryOf, type Address } from '../data/addresses';
import { jobStates, projectStates, stocks, type Project } from '../data/projects';
import { day, received } from '../dates';
import { say } from '../texts';
import { withUserFilter } from './userFilters';
import type { User } from '../users';

/** People from outside see the projects of their own company. */
const mayView = ({ Address_Customer }: Project, { IszvUser, IdAddress }: User): boolean =>
  IszvUser === true || Address_Customer?.IdAddress === IdAddress;

/**
 * The compact list packs number, period and state into captions, with the period written in the
 * user's language by `format`.
 */
function captionsOf(project: Project, format: Intl.DateTimeFormat): Partial<ProjectListEntry> {
  const { Caption, Number, StartDate, EndDate, ProjectState } = project;
  const days = format.formatRange(new Date(StartDate), new Date(EndDate));
  return { Caption, PreCaption: Number, PostCaption: `${days}, ${ProjectState.Caption}` };
}

function columnsOf({
  Number,
  Caption,
  StartDate,
  EndDate,
  ProjectState,
}: Project): Partial<ProjectListEntry> {
  return { Number, Caption, StartDate, EndDate, ProjectState: ProjectState.Caption };
}

/** An address that was typed in belongs to its job alone. */
function typedAddress({ Country, ...address }: NewAddress): Address {
  // The country comes as an id in a string or as an object. A missing one gives NaN and an empty
  // string gives 0; both end as no country.
  const idCountry = Number(typeof Country === 'string' ? Country : Country?.IdCountry);
  // The id 0 holds unless the typed contact brings its own. The same contact is put into
  // `Contacts`, because saving looks the contact up there by its id.
  const contact = { IdContact: 0, ...address.PrimaryContact };
  return {
    IdAddress: 0,
    ...address,
    Country: idCountry ? countryOf(idCountry) : null,
    PrimaryContact: contact,
    Contacts: [contact],
  };
}

/** The list of projects, and new ones with their first job. */
export const projects: Feature = ({ get, post, data }) => {
  get(
    'projects/list',
    ({ query, user }) => {
      // An empty search gives one empty word, which every text includes, so nothing is filtered
      // out. With several words, each has to occur, in whatever order.
      const words = (query.get('searchtext') ?? '').toLowerCase().split(/\s+/);
      const [start, end] = ['startdate', 'enddate'].map((name) => String(received(query.get(name))));
      const isCompact = query.get('style') === '2';
      const format = new Intl.DateTimeFormat(user.GlobalizeCulture ?? 'en', { dateStyle: 'medium' });
      // Dates are compared as strings, which works as long as they share a format that sorts by
      // time. A project counts when it touches the period: one that starts exactly at `end` is
      // left out, one that ends exactly at `start` is kept.
      const rows = [...data.projects.values()].filter((project) => {
        const text = `${project.Number} ${project.Caption}`.toLowerCase();
        return (
          project.StartDate < String(end) &&
          project.EndDate >= String(start) &&
          mayView(project, user) &&
          words.every((word) => text.includes(word))
        );
      });
      return withUserFilter(3, rows, query)
        .sort((one, other) => one.StartDate.localeCompare(other.StartDate))
        .map((project): ProjectListEntry => ({
          Id: project.IdProject,
          Color: project.ProjectState.Color,
          ...(isCompact ? captionsOf(project, format) : columnsOf(project)),
        }));
    },
    'AllowProjectView',
  );

  get(
    'jobs/getformdata',
    ({ user }): NewJobFormData => ({
      JobStateSelection: Object.values(jobStates).map(({ IdJobState, Caption }) => ({
        Id: IdJobState,
        Caption,
      })),
      StockSelection: stocks.map(({ IdStock, Caption }) => ({ Id: IdStock, Caption })),
      // What the warehouse usually does is no proposal for a customer.
      ...(user.IszvUser && { DefaultStartDate: day(1, '8:00'), DefaultEndDate: day(2, '18:00') }),
    }),
    'AllowProjectView',
  );

  get('Common/GetCountryList', () => Object.values(countries));

  // A job has no owner of its own; the customer of its project decides who may see it.
  get(
    'Jobs/Details/:id',
    ({ id, user }): JobDetails =>
      found(data.jobs.get(id), ({ Project }) => mayView(found(data.projects.get(Project.IdProject)), user)),
    'AllowProjectView',
  );

  post<JobSaveRequest<string>>(
    'Jobs/Save',
    ({ body, user, refuse }) => {
      // Errors are gathered under their field names before refusing, so that the form can show
      // both at once.
      const errors: Record<string, string> = {};
      if (!body.Caption)
        errors['Caption'] = say('Bezeichnung fehlt.', 'Enter a name.', 'Désignation manquante.');
      // `DayTimeOut` is the start and `DayTimeIn` the end. Equal times are refused as well.
      if (body.DayTimeIn <= body.DayTimeOut) {
        errors['DayTimeIn'] = say(
          'Das Ende liegt nicht hinter dem Anfang.',
          'The end is not after the start.',
          'La fin ne suit pas le début.',
        );
      }
      if (Object.keys(errors).length > 0) return refuse(errors);

      const { Address_Delivery: delivery, Project: head } = body;
      // No contact stays null. A given one is searched among the contacts of that very address, so
      // a contact of another company doesn't match.
      const contactOf = (address: Address | null, contact: { IdContact: number } | null) =>
        contact && found(address?.Contacts.find(({ IdContact }) => IdContact === contact.IdContact));
      const Address_Customer = chosen(data.addresses, head.Address_Customer?.IdAddress);
      // `Company` marks an address that was typed in; a chosen one is looked up by its id. The
      // typed address is kept on the job and not added to `data.addresses`.
      const Address_Delivery =
        delivery && 'Company' in delivery
          ? typedAddress(delivery)
          : chosen(data.addresses, delivery?.IdAddress);
      const shared = {
        Caption: body.Caption,
        Stock: found(stocks.find(({ IdStock }) => IdStock === (body.Stock?.IdStock ?? 1))),
        CurrencySymbol: '€',
        Arranger: { DisplayName: user.UserDisplayName },
      };
      // With 41 projects stored, the next one in 2031 gets "31-0042", and its job "31-0042-1". The
      // size must be read before the project is added. This constant also hides the global
      // `Number` in the whole handler, so converting with `Number(...)` in here would fail.
      const Number = `${String(new Date().getFullYear()).slice(2)}-${String(data.projects.size + 1).padStart(4, '0')}`;
      const project = data.projects.add({
        ...shared,
        ID: data.projects.size + 1,
        Number,
        StartDate: body.DayTimeOut,
        EndDate: body.DayTimeIn,
        ProjectState: projectStates.quotation,
        Address_Customer,
        Contact_Customer: contactOf(Address_Customer, head.Contact_Customer),
      });
      // The project has to be added first, because the job stores its `IdProject`. The times of
      // the job are the same as those the project got as start and end.
      const job = data.jobs.add({
        ...shared,
        Number: `${Number}-1`,
        DayTimeOut: body.DayTimeOut,
        DayTimeIn: body.DayTimeIn,
        JobState: found(
          Object.values(jobStates).find(({ IdJobState }) => IdJobState === body.JobState.IdJobState),
        ),
        Project: { IdProject: project.IdProject },
        Address_Delivery,
        Contact_Delivery: contactOf(Address_Delivery, body.Contact_Delivery),
      });
      // The answer names the new job, not the project.
      return saved(job.IdJob);
    },
    'AllowProjectAdd',
  );
};
