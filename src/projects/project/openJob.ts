import type { Opening } from '../../common/opening.svelte';
import { getDataWait } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import type { JobDetails, JobFormData } from '../records';
import { JobHead } from './heads/jobHead.svelte';
import { jobTabs } from './tabs/tables';
import { TabSet } from './tabs/tabSet.svelte';

/** The choices for a job's head. The cost plan needs them too, for its VAT types. */
export async function loadJobFormData(
  { IdJob, AllowHeadEdit, AllowCostplanEdit }: JobDetails,
  signal: AbortSignal,
): Promise<JobFormData | undefined> {
  if (!AllowHeadEdit && !AllowCostplanEdit) return undefined;
  return (await getDataWait<JobFormData | null>(`jobs/GetFormData/${IdJob}`, { type: 'edit' }, signal)) ?? {};
}

/** One opening of a job on the project screen. */
export class OpenJob {
  readonly head: JobHead;
  readonly tabs: TabSet<OpenJob>;
  /** Fires when the user turns to another job, to the project or to another screen. */
  readonly signal: AbortSignal;

  constructor(
    opening: Opening,
    readonly record: JobDetails,
    readonly formData: JobFormData | undefined,
    onsaved: (caption: string) => void,
  ) {
    this.signal = opening.signal;
    this.head = new JobHead(opening, record, formData, onsaved);
    this.tabs = new TabSet<OpenJob>(jobTabs, this);
  }

  /** Leads to one of the job's own screens. */
  goTo(route: 'index.jobItemEdit' | 'index.jobResourcesEdit' | 'index.projectTimecardDashboard'): void {
    router.go(router.pathOf(route, this.record.Project.IdProject, this.record.IdJob));
  }
}
