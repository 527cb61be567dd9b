import { tick } from 'svelte';
import { Dialog } from '../../common/dialog.svelte';
import { Opening } from '../../common/opening.svelte';
import { getAjaxErrorText, type Reason } from '../../core/server/failures';
import { hooks } from '../../core/globals';
import { getDataWait, RequestFailure } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import { WorkflowDialog } from '../../workflow';
import { loadJob } from '../job';
import { leaveFor, NewJob } from '../jobForm/newJob.svelte';
import type { JobDetails, JobEntry, JobFormData, ProjectDetails, ProjectFormData } from '../records';
import { ProjectHead } from './heads/projectHead.svelte';
import { loadJobFormData, OpenJob } from './openJob';
import { rules } from './rules';
import { projectTabs } from './tabs/tables';
import { TabSet } from './tabs/tabSet.svelte';

export async function loadProjectFormData(
  { IdProject, AllowHeadEdit }: ProjectDetails,
  signal: AbortSignal,
): Promise<ProjectFormData | undefined> {
  if (!AllowHeadEdit) return undefined;
  const path = `Projects/GetFormData/${IdProject}`;
  return (await getDataWait<ProjectFormData | null>(path, { type: 'edit' }, signal)) ?? {};
}

/** One visit to a project: its head and tabs, and the one of its jobs that is open. */
export class OpenProject extends Opening {
  /** As it was loaded, but with the name that was saved last. */
  record: ProjectDetails;
  readonly head: ProjectHead;
  readonly tabs: TabSet<OpenProject>;
  jobs: readonly JobEntry[];
  /** The id of the job that the user has turned to, also while that loads or has failed. */
  curTab = $state<number | null>(null);
  job = $state.raw<OpenJob>();
  errorHandlingJob = $state.raw<Reason>('');
  newJob = $state.raw<Dialog<NewJob>>();
  workflow = $state.raw<WorkflowDialog>();
  #jobOpening: Opening | undefined;
  /** The screen's controller, which is handed to the hooks of customizing scripts. */
  readonly #controller: object;

  constructor(record: ProjectDetails, formData: ProjectFormData | undefined, controller: object) {
    super();
    this.#controller = controller;
    this.record = $state.raw(record);
    this.jobs = $state.raw(record.Jobs ?? []);
    this.head = new ProjectHead(this, record, formData, (Caption) => {
      this.record = { ...this.record, Caption };
      this.#askWorkflow();
    });
    this.tabs = new TabSet<OpenProject>(projectTabs, this);
  }

  /** For a job that the location names. */
  startOnJob(record: JobDetails, formData: JobFormData | undefined): void {
    this.job = this.#jobOf(this.#turnTo(record.IdJob), record, formData);
  }

  async openJob(id: number): Promise<void> {
    if (router.overtake(this.#pathOfJob(id))) return;
    const opening = this.#turnTo(id);
    try {
      const record = await loadJob(id, opening.signal, getDataWait);
      const formData = await loadJobFormData(record, opening.signal);
      if (!opening.isOpen) return;
      this.job = this.#jobOf(opening, record, formData);
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (opening.isOpen) this.errorHandlingJob = getAjaxErrorText(failure);
      return;
    }
    router.writeLocation(this.#pathOfJob(id));
    // The hook is called once the job is drawn, since a customizing script may want to change its elements.
    await tick();
    if (opening.isOpen) hooks.customProjectOpenNewJob(this.#controller);
  }

  closeJob(): void {
    const path = `/project/${this.record.IdProject}`;
    if (router.overtake(path)) return;
    this.#turnTo(null);
    router.writeLocation(path);
    this.#findDays();
  }

  showCreateJob(): Promise<void> {
    this.newJob = new Dialog((opening) =>
      NewJob.load(opening, {
        project: this.record,
        onsaved: (id) => this.#showNewJob(opening, id),
        reload: () => this.#reload(),
      }),
    );
    return this.newJob.loaded;
  }

  /** The login has led back: what was on its way when the session ended is asked for again. */
  async resume(): Promise<void> {
    if (this.curTab !== null && !this.job) await this.openJob(this.curTab);
    else await (this.job ?? this).tabs.open?.show();
  }

  override close(): void {
    super.close();
    this.#jobOpening?.close();
  }

  /** Gives up the job before, with all that it has entered and asked for. */
  #turnTo(id: number | null): Opening {
    this.#jobOpening?.close();
    this.curTab = id;
    this.job = undefined;
    this.errorHandlingJob = '';
    return (this.#jobOpening = new Opening());
  }

  #jobOf(opening: Opening, record: JobDetails, formData: JobFormData | undefined): OpenJob {
    return new OpenJob(opening, record, formData, (Caption) => {
      this.head.days = null;
      this.#findDays();
      if (opening.isOpen) hooks.customProjectSaveJobHead(this.#controller);
      if (rules.renamesJobTab) {
        this.jobs = this.jobs.map((job) => (job.IdJob === record.IdJob ? { ...job, Caption } : job));
      }
      this.#askWorkflow();
    });
  }

  /**
   * Opens the new job in a new visit, since the project's own data have changed with it. If the user has closed the
   * form meanwhile, only what it has changed here is loaded again.
   */
  async #showNewJob(form: Opening, id: number): Promise<void> {
    if (!this.isOpen) return;
    await (form.isOpen ? leaveFor(this.#pathOfJob(id), form) : this.#reload());
  }

  /** Once they show: the job may have been saved after the user has turned back to the project. */
  #findDays(): void {
    if (this.curTab === null && !this.head.days) void this.#reload();
  }

  /** What a job has changed: the list of jobs and the project's days. */
  async #reload(): Promise<void> {
    const path = `projects/details/${this.record.IdProject}`;
    const record = await getDataWait<ProjectDetails | null>(path, {}, this.signal);
    this.jobs = record?.Jobs ?? this.jobs;
    this.head.days = record;
  }

  #askWorkflow(): void {
    if (rules.asksWorkflow && this.isOpen) this.workflow = new WorkflowDialog();
  }

  #pathOfJob(id: number): string {
    return `/project/${this.record.IdProject}/job/${id}`;
  }
}
