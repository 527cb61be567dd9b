import { Dialog } from '../../common/dialog.svelte';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { getAjaxErrorText } from '../../core/server/failures';
import { getDataWait } from '../../core/server/requests';
import type { Message } from '../../ui';
import type { JobDetails } from '../records';
import { Allocations, loadFunction } from './allocations.svelte';
import type { ResourceFormData, ResourceFunctionListRow } from './records';
import { rules } from './rules';

export type FunctionRows = ResourceFunctionListRow[] | null;

/** What a job needs of staff, vehicles and generic resources, and the rows that show who is assigned. */
export class ResourceFunctions {
  readonly list = new NewestAnswer((signal) => this.ask(signal));
  states = $state.raw<ResourceFormData['ResourceAllocationStateSelection']>();
  openRows = $state.raw<Allocations[]>([]);
  /** What a row of the small layout opens. */
  pane = $state.raw<Dialog<Allocations>>();
  /** Why that did not open. */
  message = $state.raw<Message | null>(null);

  /** `signal` fires when the user turns away from the job. */
  constructor(
    readonly job: JobDetails,
    readonly signal: AbortSignal,
  ) {
    this.list.endWith(signal);
  }

  get allowAllocationView(): boolean {
    return this.job.AllowResourceAllocationView === true;
  }

  /** All rows start closed. */
  load(): Promise<unknown> {
    this.openRows = [];
    this.message = null;
    return this.list.load();
  }

  protected async ask(signal: AbortSignal): Promise<FunctionRows> {
    const { IdJob, AllowResourceEdit } = this.job;
    const rows = await getDataWait<FunctionRows>(`Resources/List2Object/${IdJob}`, { table: 'job' }, signal);
    if (AllowResourceEdit || !rules.knowsReadOnlyJobs)
      await this.loadStates('Resources/GetFormData/', signal);
    return rows;
  }

  protected async loadStates(path: string, signal: AbortSignal): Promise<void> {
    const formData = await getDataWait<ResourceFormData | null>(path, { idjob: this.job.IdJob }, signal);
    this.states = formData?.ResourceAllocationStateSelection ?? [];
  }

  /** Missing while the row is closed. */
  allocationsOf(id: number): Allocations | undefined {
    return this.openRows.find((allocations) => allocations.id === id);
  }

  openRow(id: number): Promise<void> {
    this.closeRow(id);
    const allocations = new Allocations(id, this.signal);
    this.openRows = [...this.openRows, allocations];
    return allocations.details.load();
  }

  /** Opens these rows again, with what was being typed there. */
  reopen(rows: readonly Allocations[]): void {
    for (const { id, changes } of rows) {
      void this.openRow(id);
      changes.drafts.forEach((text, name) => this.allocationsOf(id)?.changes.drafts.set(name, text));
    }
  }

  closeRow(id: number): void {
    this.allocationsOf(id)?.details.abort();
    this.openRows = this.openRows.filter((allocations) => allocations.id !== id);
  }

  openPane(id: number): Promise<void> {
    this.message = null;
    this.pane = new Dialog(
      async ({ signal }) => new Allocations(id, signal, await loadFunction(id, signal)),
      {
        onfail: (failure) => (this.message = { kind: 'error', lines: [getAjaxErrorText(failure)] }),
      },
    );
    return this.pane.loaded;
  }
}
