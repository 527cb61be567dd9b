import { NewestAnswer } from '../common/answers/newestAnswer.svelte';
import { getData } from '../core/server/requests';
import type { ObjectSummary } from './records';

export type ObjectDetails = NewestAnswer<ObjectSummary>;

/** The summary of one object, whatever its kind. Show it with `<ObjectDetailsView {details} />`. */
export function loadObjectDetails(table: number, id: number, end?: AbortSignal): ObjectDetails {
  const details = new NewestAnswer(
    (signal) => getData<ObjectSummary>('Common/Summary', { id, table }, signal),
    end,
  );
  void details.load();
  return details;
}
