/** What the screens below a job share. */
import { existing } from '../common/answers/existing';
import { getData } from '../core/server/requests';
import type { JobDetails } from './records';

/** `id` stands in the request's path as it is. */
export async function loadJob(id: string, signal: AbortSignal): Promise<JobDetails> {
  return existing(await getData<JobDetails | null>(`Jobs/Details/${id}`, {}, signal));
}
