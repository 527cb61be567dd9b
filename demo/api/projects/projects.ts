/*
 * Lists projects, shows the head of one and saves changes to it. Reading narrows the stored
 * records by visibility and then shapes them for the client's version, while saving checks the
 * rights, resolves states and parties to stored records and writes into the project in place.
 * Confirming a project can also leave the user a question in the workflow. Nothing is created
 * here, since a project comes into being with its first job.
 */
import { e_Table } from '../../../src/core/enumerations';
import type {
  ProjectDetails,
  ProjectFormData,
  ProjectListEntry,
  ProjectSaveRequest,
} from '../../../src/projects/records';
import { forbidden, found, saved, type Feature } from '../../feature';
import type { Data } from '../../data';
import { projectStates, type Project } from '../../data/projects';
import { received } from '../../dates';
import { missingName } from '../../refusals';
import { searchOf } from '../../search';
import { numbered, say } from '../../texts';
import type { User } from '../../users';
import { headChoices, headInVersion, headOf, partyOf, readOnly } from './heads';
import { jobsOf, mayViewProject, rightsOfProject, visibleProject } from './projectRights';
import { withUserFilter } from '../userFilters';
import { askUser } from '../workflow';

/**
 * The compact row packs everything into three captions. formatRange writes the period in the
 * user's language and names shared parts once, as in May 1 – 3 with a single year.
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

/** Whoever confirms a project is reminded of what the customer now waits for. */
function remindOfConfirmation(data: Data, { IdProject, Caption }: Project, user: User): void {
  askUser(data, user, {
    Question: say(
      `„${Caption}“ ist bestätigt.\nSoll der Kunde die Auftragsbestätigung bekommen?`,
      `“${Caption}” is confirmed.\nShall the customer get the order confirmation?`,
      `« ${Caption} » est confirmé.\nLe client doit-il recevoir la confirmation de commande ?`,
    ),
    IdTableReference: e_Table.TableProject,
    IdObjectReference: IdProject,
  });
}

/** The list of projects, and each one's head. New ones come with their first job. */
export const projects: Feature = ({ get, post, data }) => {
  get('projects/list', ({ query, user, since }) => {
    // The right is checked in here and not handed to get as on the other paths, because the answer
    // to a user without it depends on the version.
    if (!user.AllowProjectView) {
      if (since('6.3')) throw forbidden();
      // The menu of these versions offers the list to everybody.
      return [];
    }
    const isFound = searchOf(query);
    const [start, end] = ['startdate', 'enddate'].map((name) => String(received(query.get(name))));
    const isCompact = query.get('style') === '2';
    const format = new Intl.DateTimeFormat(user.GlobalizeCulture ?? 'en', { dateStyle: 'medium' });
    // A project is listed when its period overlaps the window, with the end of the window
    // excluded. For 1 May to 1 June, one that ends exactly at the start still counts, and one that
    // begins exactly at the end does not. The dates are compared as text.
    const rows = [...data.projects.values()].filter(
      (project) =>
        project.StartDate < String(end) &&
        project.EndDate >= String(start) &&
        mayViewProject(project, user) &&
        isFound(numbered(project)),
    );
    // Filter and sort work on whole projects, so the rows are cut down to list entries last.
    return withUserFilter(e_Table.TableProject, rows, query)
      .sort((one, other) => one.StartDate.localeCompare(other.StartDate))
      .map((project): ProjectListEntry => ({
        Id: project.IdProject,
        Color: project.ProjectState.Color,
        ...(isCompact ? captionsOf(project, format) : columnsOf(project)),
      }));
  });

  get(
    'projects/details/:id',
    ({ id, user, since }): ProjectDetails | null => {
      const project = data.projects.get(id);
      // An unknown project and one that the user may not see give the same null, so the answer
      // does not tell them apart.
      if (!project || !mayViewProject(project, user)) return null;
      // Taken out of the rights, like the two ids from the head below, so that they reach clients
      // from 6.7 on and no older ones.
      const { AllowDashboardView, ...rights } = rightsOfProject(project, user);
      const { TeamsTeamID, TeamsChannelID, ...head } = project;
      return {
        ...headInVersion(head, since),
        ...rights,
        ...(since('6.7') && { AllowDashboardView, TeamsTeamID, TeamsChannelID }),
        Jobs: jobsOf(data, project).map(({ IdJob, Number, Caption }) => ({ IdJob, Number, Caption })),
      };
    },
    'AllowProjectView',
  );

  get(
    'Projects/GetFormData/:id',
    ({ id, user, since }): ProjectFormData => {
      // Called for its visibility check; the choices are the same for each project.
      visibleProject(data, id, user);
      return {
        ProjectStateSelection: Object.values(projectStates).map(({ IdProjectState, Caption }) => ({
          Id: IdProjectState,
          Caption,
        })),
        ...headChoices(since),
      };
    },
    'AllowProjectView',
  );

  post<ProjectSaveRequest>(
    'Projects/Save',
    ({ body, user, since, refuse }) => {
      const project = visibleProject(data, body.IdProject, user);
      // A closed project grants no head edit, so a save that closes a project is the last one this
      // path accepts for it.
      if (!rightsOfProject(project, user).AllowHeadEdit) return refuse(readOnly);
      if (!body.Caption) return refuse({ Caption: missingName });

      // The state must be the object from the table, not the one sent, because rights and the
      // check below compare states by identity.
      const ProjectState = found(
        Object.values(projectStates).find(
          ({ IdProjectState }) => IdProjectState === body.ProjectState.IdProjectState,
        ),
      );
      // Has to be worked out before the assignment, after which old and new state are the same and
      // no change could be seen. Saving a project that is already confirmed asks nothing again.
      const getsConfirmed = ProjectState === projectStates.confirmed && project.ProjectState !== ProjectState;
      const [Address_Customer, Contact_Customer] = partyOf(
        data,
        body.Address_Customer,
        body.Contact_Customer,
      );
      Object.assign(project, { ...headOf(body), ProjectState, Address_Customer, Contact_Customer });
      // Runs after the assignment, so the question is built from the project as saved.
      if (getsConfirmed && since('6.7')) remindOfConfirmation(data, project, user);
      return saved(
        project.IdProject,
        say('Das Projekt wurde gespeichert.', 'The project has been saved.', 'Le projet a été enregistré.'),
      );
    },
    'AllowProjectView',
  );
};
