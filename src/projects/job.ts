import { existing } from '../common/answers/existing';
import { getData } from '../core/server/requests';
import type { JobDetails } from './records';

/** `id` goes into the request's path unchanged, so one from the location must have passed `pathSegment`. */
export async function loadJob(
  id: string | number,
  signal: AbortSignal,
  ask: typeof getData = getData,
): Promise<JobDetails> {
  return existing(await ask<JobDetails | null>(`Jobs/Details/${id}`, {}, signal));
}
