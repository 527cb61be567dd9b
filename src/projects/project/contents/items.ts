/*
 * Creates the list of a job's bill of items and returns it together with the open job. Its `load`
 * passes straight on to the list.
 */
import { NewestAnswer } from '../../../common/answers/newestAnswer.svelte';
import { getDataWait } from '../../../core/server/requests';
import type { BillOfItemsRow } from '../../../items';
import type { OpenJob } from '../openJob';

export { default as view } from './Items.svelte';

export function create(job: OpenJob) {
  const list = new NewestAnswer<BillOfItemsRow[] | null>(
    (signal) => getDataWait(`Items/BillOfItems/${job.record.IdJob}`, {}, signal),
    job.signal,
  );
  return { job, list, load: () => list.load() };
}
