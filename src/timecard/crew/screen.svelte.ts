/*
 * Fetches a job and its people for the id in the address and turns them into the `Crew` that the
 * view works on. `load` changes nothing on the controller; its result goes to `enter`, which
 * replaces `jobData` and `crew` together. The titles derive from `jobData`, and `leave` closes the
 * crew entered last.
 */
import { buildRedirectLinkByTableId } from '../../common/links/links';
import { pathSegment } from '../../common/links/pathSegment';
import { screenTitles } from '../../common/screenTitles';
import { e_Table } from '../../core/enumerations';
import { getData } from '../../core/server/requests';
import type { Screen, Visit } from '../../core/routing/router.svelte';
import { stepsUnderWay } from '../../core/session/steps';
import { toWireDate } from '../../core/server/wireDates';
import { findJob, type JobDetails } from '../../projects';
import type { TimeCardUser2Job } from '../records';
import { Crew } from './crew.svelte';

export { default as view } from './CrewScreen.svelte';

interface Loaded {
  steps: Promise<unknown> | undefined;
  answers: [job: JobDetails | null, people: TimeCardUser2Job[] | null];
}

/** A leader clocks the people of a job together. */
export class Controller implements Screen<Loaded> {
  jobData = $state.raw<JobDetails | null>();
  crew = $state.raw<Crew>();
  readonly whenFailed = { title: '' };

  get title(): string {
    return this.jobData?.Caption ?? '';
  }

  get titleUrl(): string | undefined {
    return (
      buildRedirectLinkByTableId(e_Table.TableJob, this.jobData?.IdJob, this.jobData?.Project) ?? undefined
    );
  }

  get documentTitle(): string {
    return `${this.title} ${screenTitles.timeRecording}`.trim();
  }

  async load({ params, signal }: Visit): Promise<Loaded> {
    const id = pathSegment(params['job_id']);
    // Taken before the requests go out and returned inside an object: an async function that
    // returned the bare promise would wait for it.
    const steps = stepsUnderWay('clocking');
    const answers = await Promise.all([
      findJob(id, signal),
      getData<TimeCardUser2Job[] | null>(
        `Timecard/TimeCardUsers2JobList/${id}/?d=${toWireDate(new Date())}`,
        undefined,
        signal,
      ),
    ]);
    return { steps, answers };
  }

  enter({ params }: Visit, { steps, answers: [job, people] }: Loaded): void {
    this.jobData = job;
    // Without a job the id comes from the address. The former crew is read as an argument before
    // the assignment replaces it; on the first entry it is undefined.
    this.crew = new Crew(job?.IdJob ?? Number(params['job_id']), people, steps, this.crew);
  }

  leave(): void {
    this.crew?.close();
  }
}
