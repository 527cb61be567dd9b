import { existing } from '../common/answers/existing';
import { getData } from '../core/server/requests';
import type { JobDetails } from './records';

/** `id` goes into the request's path unchanged, so one from the location must have passed `pathSegment`. */
export async function loadJob(id: string, signal: AbortSignal): Promise<JobDetails> {
  return existing(await getData<JobDetails | null>(`Jobs/Details/${id}`, {}, signal));
}
