/*
 * Loads a project, with the job that the location may name, and holds it as the open one. `load`
 * only builds the visit and returns it; `enter` decides whether it becomes the state that the
 * getters read.
 */
import { numbered } from '../../common/numbered';
import { pathSegment } from '../../common/links/pathSegment';
import { getData } from '../../core/server/requests';
import { NothingToShow, type Screen, type Visit } from '../../core/routing/router.svelte';
import { getLngText } from '../../core/language/texts';
import { layout } from '../../core/layout.svelte';
import { keptOverLogin } from '../../core/session/interruption.svelte';
import type { JobDetails, JobEntry, ProjectDetails } from '../records';
import { findJob } from '../job';
import { loadJobFormData } from './openJob';
import { loadProjectFormData, OpenProject } from './openProject.svelte';

export { default as view } from './Project.svelte';

export class Controller implements Screen<OpenProject> {
  project = $state.raw<OpenProject>();
  readonly drafts = keptOverLogin(this, 'project');

  get whenFailed() {
    return { title: getLngText('Projekt', 'Project', 'Projet'), documentTitle: 'Project' };
  }

  /** It stays the project's while a job is open. */
  get title(): string {
    // Follows a saved name, since `OpenProject` then replaces its whole record.
    return numbered(this.model);
  }

  get goBack(): (() => void) | undefined {
    // `curTab` is set as soon as the user turns to a job, so the way back exists even while that
    // job loads or has failed.
    return layout.isSmall && this.curTab !== null ? () => this.project?.closeJob() : undefined;
  }

  // The names by which customizing scripts know what is open.

  get model(): ProjectDetails | null {
    return this.project?.record ?? null;
  }

  get modelJobs(): readonly JobEntry[] {
    return this.project?.jobs ?? [];
  }

  get jobData(): JobDetails | null {
    return this.project?.job?.record ?? null;
  }

  get curTab(): number | null {
    return this.project?.curTab ?? null;
  }

  async load({ params: { project_id, job_id }, signal }: Visit): Promise<OpenProject> {
    const projectPath = `projects/details/${pathSegment(project_id)}`;
    // Neither request needs the other's answer, so they run together.
    const [record, named] = await Promise.all([
      getData<ProjectDetails | null>(projectPath, {}, signal),
      job_id ? findJob(pathSegment(job_id), signal) : null,
    ]);
    if (!record) throw new NothingToShow('Project not exists.');

    // A location may name the job of another project.
    const job = record.Jobs?.some(({ IdJob }) => String(IdJob) === String(named?.IdJob)) ? named : null;
    // These have to wait for the records, whose rights decide whether choices are requested at
    // all. Without a named job the comparison above looks for the text "undefined", which no
    // numeric id yields.
    const [formData, jobFormData] = await Promise.all([
      loadProjectFormData(record, signal),
      job ? loadJobFormData(job, signal) : undefined,
    ]);
    const project = new OpenProject(record, formData, this);
    // Unlike `openJob`, this neither requests the job nor writes the location, which names it
    // already.
    if (job) project.startOnJob(job, jobFormData);
    return project;
  }

  enter(_visit: Visit, project: OpenProject): void {
    // A project that is already held wins, with its input, and the one just loaded is dropped.
    if (this.project) void this.project.resume();
    else this.project = project;
  }
}
