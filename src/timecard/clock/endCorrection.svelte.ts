import type { Opening } from '../../common/opening.svelte';
import { json2date } from '../../core/server/wireDates';
import { FormState } from '../../ui';
import type { CloseWorkTimeResponse } from '../records';
import { rules } from '../rules';
import { dayWithin24Hours, onDay, timeOf } from '../times';

/** The server has not taken a departure, and asks when the work has really ended. */
export class EndCorrection extends FormState {
  readonly input;
  readonly latestDay = rules.limitsCorrection ? new Date() : undefined;
  readonly #workStart: Date | null;

  constructor(opening: Opening, { Message, WorkStart, WorkEnd }: CloseWorkTimeResponse) {
    super(opening);
    const proposed = json2date(WorkEnd);
    this.input = $state({ ProposeDate: proposed, ProposeTime: proposed && timeOf(proposed) });
    this.#workStart = json2date(WorkStart);
    if (Message) this.errors.message = { kind: 'error', lines: [Message] };
  }

  get end(): Date | null {
    const { ProposeDate: day, ProposeTime: time } = this.input;
    return day && time && onDay(day, time);
  }

  /** A user who changes only the time means the shift that is running, not one that lasts several days. */
  keepWithin24Hours(): void {
    const { ProposeDate: day, ProposeTime: time } = this.input;
    if (!rules.limitsCorrection || !this.#workStart || !day || !time) return;
    this.input.ProposeDate = dayWithin24Hours(this.#workStart, day, time);
  }
}
