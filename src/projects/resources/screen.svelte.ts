/*
 * Loads a job together with its resource functions and keeps what is open on the screen. `load`
 * fetches the answers and puts them into a new `PlannedFunctions`, which `enter` then sets in
 * place of the last one. The dialog reports back through two callbacks, and both lead to
 * `#reload`, which loads the list again as long as the same job is still shown. After a save, the
 * workflow dialog follows if that reload has succeeded.
 */
import { buildRedirectLinkByTableId } from '../../common/links/links';
import { numbered } from '../../common/numbered';
import type { Key } from '../../common/answers/newestAnswer.svelte';
import { pathSegment } from '../../common/links/pathSegment';
import { e_Table } from '../../core/enumerations';
import { layout } from '../../core/layout.svelte';
import { getData, getDataWait } from '../../core/server/requests';
import type { Screen, Visit } from '../../core/routing/router.svelte';
import { keptOverLogin } from '../../core/session/interruption.svelte';
import { WorkflowDialog } from '../../workflow';
import { loadJob } from '../job';
import type { JobDetails } from '../records';
import { FunctionDialog } from './functionForm.svelte';
import { ResourceFunctions, type FunctionRows } from './functions.svelte';
import { labels } from './labels';
import type { ResourceFormData } from './records';
import { rules } from './rules';

export { default as view } from './JobResources.svelte';

const listPath = (id: string | number): string => `Resources/List2Object/${id}/?table=job`;

/** The functions of one visit. Unlike the project screen's they ask for the states only once. */
class PlannedFunctions extends ResourceFunctions {
  /**
   * Where `knowsReadOnlyJobs` is off, a job that may be viewed but not edited shows nothing. A
   * right that is missing counts as refused.
   */
  get allowView(): boolean {
    const { AllowResourceView, AllowResourceEdit } = this.job;
    return AllowResourceView === true && (rules.knowsReadOnlyJobs || AllowResourceEdit === true);
  }

  /** Starts with the answers that were loaded together with the job. */
  begin(rows: FunctionRows, formData: ResourceFormData | undefined): Promise<void> {
    // Has to come before the list loads: `#withStates` then finds the states and sends no request
    // of its own. An empty array counts as loaded too.
    if (formData) this.states = formData.ResourceAllocationStateSelection ?? [];
    return this.list.load((signal) => this.#withStates(rows, signal));
  }

  /** Other rows that are open stay so: the next press is for somebody there. */
  async loadAfterSave(saved: Key): Promise<void> {
    await this.list.loadAfterSave(saved);
    // A failure stands in place of all rows, and a deleted function has none.
    const rows = this.list.errorHandling ? [] : (this.list.answer ?? []);
    // With rows 5 and 8 open and a new list of 5 and 9, only 5 stays open.
    this.openRows = this.openRows.filter(({ id }) =>
      rows.some(({ IdResourceFunctionAllocation }) => IdResourceFunctionAllocation === id),
    );
    // Not awaited, so the save counts as loaded before the details have arrived.
    for (const { details } of this.openRows) void details.load();
  }

  protected override async ask(signal: AbortSignal): Promise<FunctionRows> {
    return this.#withStates(await getDataWait(listPath(this.job.IdJob), {}, signal), signal);
  }

  async #withStates(rows: FunctionRows, signal: AbortSignal): Promise<FunctionRows> {
    // The states serve editing only, and once they are there a later load of the list skips this
    // request.
    if (this.job.AllowResourceEdit && !this.states) await this.loadStates('Resources/GetFormData', signal);
    return rows;
  }
}

export class Controller implements Screen<PlannedFunctions> {
  functions = $state.raw<PlannedFunctions>();
  dialog = $state.raw<FunctionDialog>();
  workflow = $state.raw<WorkflowDialog>();
  readonly drafts = keptOverLogin(this, 'functions', 'dialog', 'workflow');

  get title(): string {
    return numbered(this.functions?.job);
  }

  get titleUrl(): string {
    // Before the first `enter` there is no job; both values are then undefined, and a missing link
    // becomes an empty string.
    const { IdJob, Project } = this.functions?.job ?? {};
    return buildRedirectLinkByTableId(e_Table.TableJob, IdJob, Project) ?? '';
  }

  get documentTitle(): string {
    return `${this.title} ${labels.LabelResources}`;
  }

  async load({ params, signal }: Visit): Promise<PlannedFunctions> {
    const id = pathSegment(params['job_id']);
    // The requests run side by side, so the rows are fetched before the rights of the job are
    // known. If one fails, the whole load fails. Without `knowsReadOnlyJobs` a visible job is also
    // an editable one, so its states are needed at once.
    const [rows, job, formData] = await Promise.all([
      getData<FunctionRows>(listPath(id), {}, signal),
      loadJob(id, signal),
      rules.knowsReadOnlyJobs
        ? undefined
        : getData<ResourceFormData>(`Resources/GetFormData/?idjob=${id}`, {}, signal),
    ]);
    const functions = new PlannedFunctions(job, signal);
    // Without the right to view, the fetched rows are dropped and the list stays unloaded.
    if (functions.allowView) await functions.begin(rows, formData);
    return functions;
  }

  enter(_visit: Visit, functions: PlannedFunctions): void {
    // Read before the assignment below; afterwards these would be the rows of the new object.
    const { openRows = [] } = this.functions ?? {};
    this.functions = functions;
    functions.reopen(openRows);
  }

  /** Without an id the user plans a new one. */
  async openFunction(id?: number): Promise<void> {
    if (!this.functions) return;
    const { job } = this.functions;
    this.dialog = new FunctionDialog({
      job,
      id,
      // Both callbacks hold the job that the dialog was opened for, so `#reload` can tell when
      // another one is shown by then.
      onsaved: (savedId) => this.#showSaved(job, savedId),
      onchanged: () => this.#reload(job),
    });
    await this.dialog.loaded;
  }

  async #showSaved(job: JobDetails, id: number | null | undefined): Promise<void> {
    if (await this.#reload(job, id)) this.workflow = new WorkflowDialog();
  }

  /** Loads the list again and opens one row of it. False if that fails, or the user has gone on meanwhile. */
  async #reload({ IdJob }: JobDetails, rowId?: number | null): Promise<boolean> {
    // Held in a local, because `this.functions` may be replaced during the await and the checks
    // below are about the object that was reloaded.
    const { functions } = this;
    if (functions?.job.IdJob !== IdJob) return false;
    await functions.loadAfterSave(rowId);
    if (functions.list.errorHandling || functions.signal.aborted) return false;
    // Without an id no row is opened. A skipped opening, as in the small layout, still returns
    // true, so the workflow dialog appears all the same.
    const isClosed = rowId && !functions.allocationsOf(rowId);
    if (isClosed && functions.allowAllocationView && !layout.isSmall) void functions.openRow(rowId);
    return true;
  }
}
