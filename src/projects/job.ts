import { existing } from '../common/answers/existing';
import { getData } from '../core/server/requests';
import type { JobDetails } from './records';

/**
 * Nothing where the server knows no such job. `id` goes into the request's path unchanged, so one from the location must
 * have passed `pathSegment`.
 */
export const findJob = (id: string | number, signal: AbortSignal, ask = getData) =>
  ask<JobDetails | null>(`Jobs/Details/${id}`, {}, signal);

/** For a screen that shows nothing without its job. */
export const loadJob = async (...job: Parameters<typeof findJob>) => existing(await findJob(...job));
