import { addDay, addMonth, startOfDay } from '../../common/time/dates';
import { Dialog } from '../../common/dialog.svelte';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import type { Opening } from '../../common/opening.svelte';
import { screenTitles } from '../../common/screenTitles';
import { UserFilter } from '../../common/answers/userFilter.svelte';
import { App } from '../../core/app.svelte';
import { e_Table } from '../../core/enumerations';
import { getAjaxErrorText, type Reason } from '../../core/server/failures';
import { keptOverLogin } from '../../core/session/interruption.svelte';
import { Aborted, getData, getDataWait, RequestFailure } from '../../core/server/requests';
import { router, type Screen, type Visit } from '../../core/routing/router.svelte';
import { texts } from '../../core/language/texts';
import { byVersion } from '../../core/versions';
import { layout } from '../../core/layout.svelte';
import { type Message } from '../../ui';
import { leaveFor, NewJob } from '../jobForm/newJob.svelte';
import type { JobDetails, ProjectListEntry } from '../records';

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

const styleOfLayout = () => (layout.isSmall ? 2 : 1);

export class Controller implements Screen {
  /** The list reaches from the midnight of the one day to that of the other. */
  curStartDate = $state(new Date());
  curEndDate = $state(new Date());
  projectsSearchValue = $state('');
  readonly filter = new UserFilter(e_Table.TableProject, this);
  readonly list: NewestAnswer<Answer> = new NewestAnswer((signal) =>
    getDataWait(
      'projects/list',
      {
        searchtext: this.projectsSearchValue,
        startDate: this.curStartDate,
        endDate: this.curEndDate,
        style: styleOfLayout(),
        IdUserFilter: this.filter.IdUserFilter,
      },
      signal,
    ),
  );
  newProject = $state.raw<Dialog<NewJob>>();
  readonly drafts = keptOverLogin(this, 'newProject');
  /** What has become of a project that was saved but could not be opened. */
  message = $state.raw<Message | null>(null);

  get title(): string {
    return screenTitles.projects;
  }

  /**
   * A failure that replaces the whole screen: that of the first list, or that of the saved filters, without which the
   * list might show rows that the user has filtered out. "Try again" then begins the visit anew.
   */
  get errorHandling(): Reason {
    return this.filter.errorHandling || (this.list.answer === undefined ? this.list.errorHandling : '');
  }

  get allowProjectAdd(): boolean {
    return App.GlobalWebSettings?.AllowProjectAdd === true && !this.list.errorHandling;
  }

  async load(visit: Visit): Promise<void> {
    this.list.endWith(visit.signal);
    this.list.answer = undefined;
    this.message = null;
    const startdate = startOfDay(new Date());
    const enddate = addMonth(startdate, 1);
    [this.curStartDate, this.curEndDate] = [startdate, enddate];
    if (rules.forgetsSearch) this.projectsSearchValue = '';
    const query = { startdate, enddate, style: styleOfLayout() };
    await Promise.all([
      this.list.load((signal) => getData<Answer>('projects/list/', query, signal)),
      this.filter.load(visit.signal),
    ]);
    if (visit.signal.aborted) return;
    // The list that a visit begins with is neither searched nor filtered.
    if (!this.errorHandling && (this.projectsSearchValue || this.filter.userFilterActive)) {
      await this.reloadProjectsList();
    }
  }

  reloadProjectsList(): Promise<void> {
    return this.list.load();
  }

  /** After a change of one of its two days. */
  async changePeriod(): Promise<void> {
    if (this.curEndDate <= this.curStartDate) this.curEndDate = addDay(this.curStartDate, 1);
    await this.reloadProjectsList();
  }

  async newProjectOpen(): Promise<void> {
    this.message = null;
    this.newProject = new Dialog((opening) =>
      NewJob.load(opening, {
        onsaved: (idJob) => this.#openSaved(opening, idJob),
        reload: () => this.reloadProjectsList(),
      }),
    );
    await this.newProject.loaded;
  }

  /** Leads to the screen of the new project, unless the user has turned away from its form. */
  async #openSaved(form: Opening, idJob: number): Promise<void> {
    try {
      const { Project } = await getDataWait<JobDetails>(`jobs/details/${idJob}`, {}, form.signal);
      return await leaveFor(`/project/${Project.IdProject}`, form);
    } catch (failure) {
      if (failure instanceof RequestFailure) {
        this.message = { kind: 'warning', lines: [labels.savedUnopened, getAjaxErrorText(failure)] };
      } else if (!(failure instanceof Aborted)) throw failure;
    } finally {
      // Whatever has happened, the project is saved: another Save would make another one.
      form.close();
    }
    if (router.current?.controller === this) await this.reloadProjectsList();
  }
}

export const linkOf = ({ Id }: ProjectListEntry): string => `#/project/${Id}`;
