import { addDay, addMonth } from '../common/dates';
import { UserFilter } from '../common/userFilter.svelte';
import { App } from '../core/app.svelte';
import { e_Table } from '../core/enumerations';
import { getAjaxErrorText } from '../core/failures';
import { getData, getDataWait, RequestFailure } from '../core/requests';
import { router, type Screen } from '../core/router.svelte';
import { getLngText, texts } from '../core/texts';
import { byVersion } from '../core/versions';
import { layout, type Message } from '../ui';
import { NewProject } from './newProject.svelte';
import type { JobDetails, ProjectListEntry } from './records';

export { default as view } from './Projects.svelte';

export const rules = byVersion({
  '6.0': { forgetsSearch: false, searchStandsFirst: false },
  '6.2': { forgetsSearch: true },
  '6.7': { searchStandsFirst: true },
});

const labels = texts({
  savedUnopened: [
    'Das Projekt ist gespeichert, konnte aber nicht geöffnet werden.',
    'The project is saved but could not be opened.',
    "Le projet est enregistré, mais n'a pas pu être ouvert.",
  ],
});

type Answer = ProjectListEntry[] | null;
type Style = 1 | 2;

const styleOfLayout = (): Style => (layout.isSmall ? 2 : 1);

class ProjectsController implements Screen {
  /** Missing as long as the visit has not had a list; without one there is nothing to search in. */
  model = $state.raw<readonly ProjectListEntry[]>();
  /** The one that the rows are in: 1 has the fields of the large layout, 2 those of the small one. */
  style = $state<Style>(1);
  /** Why the last request failed. Shows in place of what it should have brought. */
  errorHandling = $state('');
  /** The list reaches from the midnight of the one day to that of the other. */
  curStartDate = $state(new Date());
  curEndDate = $state(new Date());
  projectsSearchValue = $state('');
  readonly filter = new UserFilter(e_Table.TableProject, () => this.reloadProjectsList());
  newProject = $state.raw<NewProject>();
  /** What has become of a project that was saved but could not be opened. */
  message = $state.raw<Message | null>(null);
  #latest: { style: Style } | undefined;

  get title(): string {
    return getLngText('Projekte', 'Projects', 'Projets');
  }

  get allowProjectAdd(): boolean {
    return App.GlobalWebSettings?.AllowProjectAdd === true;
  }

  async load(): Promise<void> {
    this.model = undefined;
    this.message = null;
    const now = new Date();
    this.curStartDate = new Date(now.getFullYear(), now.getMonth(), now.getDate());
    this.curEndDate = addMonth(this.curStartDate, 1);
    if (rules.forgetsSearch) this.projectsSearchValue = '';
    const query = { startdate: this.curStartDate, enddate: this.curEndDate, style: styleOfLayout() };
    try {
      await Promise.all([this.#show(query, getData<Answer>('projects/list/', query)), this.filter.load()]);
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.#latest === query) this.#giveUp(failure);
    }
    // The list that a visit begins with is neither searched nor filtered.
    if (this.model && (this.projectsSearchValue || this.filter.userFilterActive)) {
      await this.reloadProjectsList();
    }
  }

  leave(): void {
    this.newProject?.close();
    this.newProject = undefined;
  }

  reloadProjectsList(): Promise<void> {
    const query = {
      searchtext: this.projectsSearchValue,
      startDate: this.curStartDate,
      endDate: this.curEndDate,
      style: styleOfLayout(),
      IdUserFilter: this.filter.IdUserFilter,
    };
    return this.#show(query, getDataWait<Answer>('projects/list', query));
  }

  /** After a change of one of its two days. */
  async changePeriod(): Promise<void> {
    if (this.curEndDate <= this.curStartDate) this.curEndDate = addDay(this.curStartDate, 1);
    await this.reloadProjectsList();
  }

  /** The two layouts show different fields. */
  async followLayout(): Promise<void> {
    if (this.model && this.#latest?.style !== styleOfLayout()) await this.reloadProjectsList();
  }

  async refreshFilters(): Promise<void> {
    try {
      await this.filter.refresh();
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      this.#giveUp(failure);
    }
  }

  /** Without its filters a list would show anything: the visit has to begin anew. */
  #giveUp(failure: RequestFailure): void {
    this.#latest = undefined;
    this.model = undefined;
    this.errorHandling = getAjaxErrorText(failure);
  }

  /** An answer that a later request has overtaken changes nothing. */
  async #show(query: { style: Style }, answer: Promise<Answer>): Promise<void> {
    this.#latest = query;
    try {
      const entries = (await answer) ?? [];
      if (this.#latest !== query) return;
      this.model = entries;
      this.style = query.style;
      this.errorHandling = '';
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.#latest === query) this.errorHandling = getAjaxErrorText(failure);
    }
  }

  async newProjectOpen(): Promise<void> {
    this.message = null;
    const project: NewProject = new NewProject((idJob) => this.#openSaved(project, idJob));
    this.newProject = project;
    await project.load();
  }

  /** Leads to the screen of the new project, unless the user has turned away from its form. */
  async #openSaved(project: NewProject, idJob: number): Promise<void> {
    try {
      const { Project } = await getDataWait<JobDetails>(`jobs/details/${idJob}`);
      if (project.isOpen) return router.go(`/project/${Project.IdProject}`);
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      this.message = { kind: 'warning', lines: [labels.savedUnopened, getAjaxErrorText(failure)] };
    }
    project.close();
    if (router.current?.controller === this) await this.reloadProjectsList();
  }
}

export const linkOf = ({ Id }: ProjectListEntry): string => `#/project/${Id}`;

export const controller = new ProjectsController();
