/** What a user may do with a project or job. The records tell the client, and every path that concerns them asks here. */
import type { JobDetails, ProjectDetails } from '../../../src/projects/records';
import { found } from '../../feature';
import type { Data } from '../../data';
import { jobStates, projectStates, type Job, type Project } from '../../data/projects';
import { projectWithFinalCrew } from '../../data/staff/resources';
import type { User } from '../../users';

type Rights<Details> = Record<Extract<keyof Details, `Allow${string}`>, boolean>;

/** People from outside see the projects of their own company. */
export const mayViewProject = ({ Address_Customer }: Project, { IszvUser, IdAddress }: User): boolean =>
  IszvUser === true || Address_Customer?.IdAddress === IdAddress;

export const projectOf = (data: Data, { Project }: Job): Project =>
  found(data.projects.get(Project.IdProject));

export const jobsOf = (data: Data, { IdProject }: Project): Job[] =>
  [...data.jobs.values()].filter(({ Project }) => Project.IdProject === IdProject);

export const visibleProject = (data: Data, id: number, user: User): Project =>
  found(data.projects.get(id), (project) => mayViewProject(project, user));

export const visibleJob = (data: Data, id: number, user: User): Job =>
  found(data.jobs.get(id), (job) => mayViewProject(projectOf(data, job), user));

/** A closed project can only be read. Costs and working times are none of a customer's business. */
export function rightsOfProject({ ProjectState }: Project, user: User): Rights<ProjectDetails> {
  const isOffice = user.IszvUser === true && user.AllowProjectView === true;
  const isOpen = ProjectState !== projectStates.closed;
  return {
    AllowHeadEdit: isOpen && isOffice,
    AllowJobAdd: isOpen && user.AllowProjectAdd === true,
    AllowTimeCardView: isOffice,
    AllowDocumentView: true,
    AllowActivityView: user.AllowActivityView === true,
    AllowCostplanView: isOffice,
    AllowCostplanEdit: isOpen && isOffice,
    AllowDashboardView: isOffice,
  };
}

/** Of a job that is back, only the cost plan can still be changed. A customer orders items until they are packed. */
export function rightsOfJob(data: Data, job: Job, user: User): Rights<JobDetails> {
  const project = rightsOfProject(projectOf(data, job), user);
  const isOffice = project.AllowCostplanView;
  const mayChange = project.AllowHeadEdit && job.JobState !== jobStates.returned;
  return {
    AllowHeadEdit: mayChange,
    AllowItemView: true,
    AllowItemEdit: mayChange || (project.AllowJobAdd && job.JobState === jobStates.planned),
    AllowEditFreeLines: mayChange,
    AllowPriceView: isOffice,
    AllowResourceView: true,
    AllowResourceEdit: mayChange && job.Project.IdProject !== projectWithFinalCrew,
    AllowResourceAllocationView: isOffice,
    AllowStaffTimeRecoring: project.AllowHeadEdit,
    AllowActivityView: project.AllowActivityView,
    AllowFixedCostView: isOffice,
    AllowFixedCostEdit: mayChange,
    AllowCostplanView: isOffice,
    AllowCostplanEdit: project.AllowCostplanEdit,
  };
}
