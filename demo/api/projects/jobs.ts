/*
 * Serves the paths that read, prepare and save the head of a job. A save runs through maySave,
 * then errorsOf, then storedOf, which swaps the ids in the body for records from the data, and
 * lastly followJobs, which stretches the project around its jobs. A job that names no existing
 * project brings a new one along, built by projectFor from the same body. Records are changed in
 * place, because other code compares jobs, projects and states by identity.
 */
import type {
  JobDetails,
  JobFormData,
  JobSaveRequest,
  NewAddress,
  NewJobFormData,
} from '../../../src/projects/records';
import { found, saved, type Call, type Feature } from '../../feature';
import type { Data } from '../../data';
import { countries, countryOf, type Address } from '../../data/addresses';
import {
  jobStates,
  numberOfProject,
  projectStates,
  vatTypes,
  type Job,
  type Project,
} from '../../data/projects';
import { day } from '../../dates';
import { endsTooEarly, missingName } from '../../refusals';
import { say } from '../../texts';
import { headChoices, headInVersion, headOf, partyOf, readOnly } from './heads';
import { jobsOf, projectOf, rightsOfJob, rightsOfProject, visibleJob, visibleProject } from './projectRights';

type Received = JobSaveRequest<string>;

const JobStateSelection = Object.values(jobStates).map(({ IdJobState, Caption }) => ({
  Id: IdJobState,
  Caption,
}));

function detailsOf(data: Data, job: Job, { user, since }: Call): JobDetails {
  // These two rights are taken out of the rest so that a client too old for them does not get them
  // through the spread; they return below from 6.3 and 6.5 on.
  const { AllowStaffTimeRecoring, AllowEditFreeLines, ...rights } = rightsOfJob(data, job, user);
  const { DeliveryAddressNote, JobState, ...head } = job;
  // The customer belongs to the project, so a change there shows in each of its jobs without
  // touching them.
  const { Address_Customer, Contact_Customer } = projectOf(data, job);
  const isOut = JobState === jobStates.out;
  return {
    ...headInVersion(head, since),
    ...rights,
    Address_Customer,
    Contact_Customer,
    JobState: { ...JobState, IdJobType: since('6.6') ? JobState.IdJobType : undefined },
    ...(since('6.2') && isOut && { DeliveryNoteSignUrl: `/deliverynote/sign/${job.IdJob}` }),
    ...(since('6.3') && { AllowStaffTimeRecoring }),
    ...(since('6.5') && { AllowEditFreeLines, DeliveryAddressNote }),
  };
}

/** An address that was typed in becomes one of the address book, since the job's next save names it by its id. */
function addAddress(data: Data, { Country, PrimaryContact, ...address }: NewAddress): Address {
  // The country arrives as an object or as a bare id. A missing one becomes NaN, which counts as
  // false below and gives null.
  const idCountry = Number(typeof Country === 'object' ? Country?.IdCountry : Country);
  // Contact ids are unique across the whole address book, not per address: with 3, 7 and 5 taken
  // the new one is 8, and with none it is 1.
  const ids = [...data.addresses.values()].flatMap(({ Contacts }) =>
    Contacts.map(({ IdContact }) => IdContact),
  );
  const contact = { ...PrimaryContact, IdContact: ids.reduce((last, id) => Math.max(last, id), 0) + 1 };
  return data.addresses.add({
    ...address,
    Country: idCountry ? countryOf(idCountry) : null,
    PrimaryContact: contact,
    Contacts: [contact],
  });
}

/**
 * An empty result means that the body can be saved. Equal times are refused too, so a job has to
 * last some time.
 */
function errorsOf({ Caption, DayTimeOut, DayTimeIn }: Received): Record<string, string> {
  return {
    ...(!Caption && { Caption: missingName }),
    ...(DayTimeIn <= DayTimeOut && { DayTimeIn: endsTooEarly }),
  };
}

/** What a save names, as it lies in the data. A job may keep a state that is no longer offered. */
function storedOf(data: Data, body: Received, before?: Job) {
  const { Address_Delivery: delivery, DayTimeOut, DayTimeIn } = body;
  // Without an earlier job the last entry is undefined, hence the optional access in the search.
  const states = [...Object.values(jobStates), before?.JobState];
  const JobState = found(states.find((state) => state?.IdJobState === body.JobState.IdJobState));
  // This step may already write to the address book, so storedOf must run after the refusals. A
  // typed-in address is told apart by its Company key and leaves the job without a delivery
  // contact.
  const [Address_Delivery, Contact_Delivery] =
    delivery && 'Company' in delivery
      ? [addAddress(data, delivery), null]
      : partyOf(data, delivery, body.Contact_Delivery);
  return { ...headOf(body), DayTimeOut, DayTimeIn, JobState, Address_Delivery, Contact_Delivery };
}

/** The project that a new job goes to: the one that it names, or a new one. */
function projectFor(data: Data, { body, user }: Call<Received>): Project {
  if ('IdProject' in body.Project) return visibleProject(data, body.Project.IdProject, user);
  const [Address_Customer, Contact_Customer] = partyOf(
    data,
    body.Project.Address_Customer,
    body.Project.Contact_Customer,
  );
  // The first job lends the new project its head and its period. With four projects in the data,
  // this one gets ID 5.
  return data.projects.add({
    ...headOf(body),
    ID: data.projects.size + 1,
    Number: numberOfProject(data.projects.size + 1),
    StartDate: body.DayTimeOut,
    EndDate: body.DayTimeIn,
    ProjectState: projectStates.quotation,
    CurrencySymbol: '€',
    Arranger: { DisplayName: user.UserDisplayName },
    Address_Customer,
    Contact_Customer,
  });
}

function addJob(data: Data, call: Call<Received>): Job {
  const stored = storedOf(data, call.body);
  const project = projectFor(data, call);
  // The number counts the jobs before this one is added: a project with two jobs gives its own
  // number followed by -3.
  return data.jobs.add({
    ...stored,
    Number: `${project.Number}-${jobsOf(data, project).length + 1}`,
    CurrencySymbol: project.CurrencySymbol,
    Arranger: { DisplayName: call.user.UserDisplayName },
    Project: { IdProject: project.IdProject },
  });
}

/**
 * A stored job needs the right to edit its head, a new job in an existing project the right to add
 * jobs there, and a new project the user's own right. The first two also pass the visibility
 * check, on which the plain lookup in the save relies.
 */
function maySave(data: Data, { body: { IdJob, Project }, user }: Call<Received>): boolean {
  if (IdJob) return rightsOfJob(data, visibleJob(data, IdJob, user), user).AllowHeadEdit;
  if (!('IdProject' in Project)) return user.AllowProjectAdd === true;
  return rightsOfProject(visibleProject(data, Project.IdProject, user), user).AllowJobAdd;
}

/** A project lasts from the start of its first job to the end of its last. */
function followJobs(data: Data, project: Project): void {
  // The default sort compares text, so the moments must be written in a form whose text order is
  // their order in time. Jobs lasting from the 1st to the 3rd and from the 2nd to the 5th give a
  // project from the 1st to the 5th.
  const moments = jobsOf(data, project)
    .flatMap(({ DayTimeOut, DayTimeIn }) => [DayTimeOut, DayTimeIn])
    .sort();
  Object.assign(project, { StartDate: moments[0], EndDate: moments.at(-1) });
}

/** The heads of jobs, new jobs, and new projects with their first one. */
export const jobs: Feature = ({ get, post, data }) => {
  get(
    'Jobs/Details/:id',
    (call) => detailsOf(data, visibleJob(data, call.id, call.user), call),
    'AllowProjectView',
  );

  get(
    'jobs/GetFormData/:id?',
    ({ id, user, since }): JobFormData | NewJobFormData => {
      const choices = { JobStateSelection, ...headChoices(since) };
      // What the warehouse usually does is no proposal for a customer.
      const proposal = { DefaultStartDate: day(1, '8:00'), DefaultEndDate: day(2, '18:00') };
      if (!id) return { ...choices, ...(user.IszvUser && proposal) };
      // Called for its visibility check; the job itself is not needed.
      visibleJob(data, id, user);
      return {
        ...choices,
        VatTypeSelection: vatTypes.map(({ IdVatType, Caption }) => ({ IdVatType, Caption })),
      };
    },
    'AllowProjectView',
  );

  get('Common/GetCountryList', () => Object.values(countries));

  post<Received>(
    'Jobs/Save',
    (call) => {
      const { body, refuse } = call;
      if (!maySave(data, call)) return refuse(readOnly);
      const errors = errorsOf(body);
      if (Object.keys(errors).length > 0) return refuse(errors);

      const before = data.jobs.get(body.IdJob ?? 0);
      // Assigning into the stored job keeps the object that planned functions point to; a fresh
      // object would detach them from it.
      const job = before ? Object.assign(before, storedOf(data, body, before)) : addJob(data, call);
      // Must follow the save, so that the new times count and the project has at least this job.
      followJobs(data, projectOf(data, job));
      return saved(
        job.IdJob,
        say('Der Job wurde gespeichert.', 'The job has been saved.', 'Le job a été enregistré.'),
      );
    },
    'AllowProjectView',
  );
};
