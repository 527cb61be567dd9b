import { getAjaxErrorText } from '../core/failures';
import { getData, RequestFailure } from '../core/requests';
import type { ObjectSummary } from './records';

/** The summary of one object, whatever its kind. Show it with `<ObjectDetailsView {details} />`. */
export class ObjectDetails {
  model = $state.raw<ObjectSummary>();
  errorHandling = $state('');
  #latest: object | undefined;

  constructor(
    readonly idTable: number,
    readonly idObject: number,
  ) {
    if (idTable || idObject) void this.load();
  }

  async load(): Promise<void> {
    const request = (this.#latest = {});
    try {
      const model = await getData<ObjectSummary>('Common/Summary', {
        id: this.idObject,
        table: this.idTable,
      });
      if (this.#latest !== request) return;
      this.model = model;
      this.errorHandling = '';
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.#latest === request) this.errorHandling = getAjaxErrorText(failure);
    }
  }
}
