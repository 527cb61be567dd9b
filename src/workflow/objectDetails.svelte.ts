import { NewestAnswer } from '../common/newestAnswer.svelte';
import { getData } from '../core/requests';
import type { ObjectSummary } from './records';

/** The summary of one object, whatever its kind. Show it with `<ObjectDetailsView {details} />`. */
export class ObjectDetails extends NewestAnswer<ObjectSummary> {
  constructor(idTable: number, idObject: number) {
    super(() => getData('Common/Summary', { id: idObject, table: idTable }));
    if (idTable || idObject) void this.load();
  }
}
