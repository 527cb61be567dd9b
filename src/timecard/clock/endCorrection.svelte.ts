import type { Opening } from '../../common/opening.svelte';
import { json2date } from '../../core/server/wireDates';
import { FormState } from '../../ui';
import type { CloseWorkTimeResponse } from '../records';
import { rules } from '../rules';
import { dayWithin24Hours, onDay, timeOf, unlessChanged } from '../times';

/** The server has not taken a departure, and asks when the work has really ended. */
export class EndCorrection extends FormState {
  readonly latestDay = rules.limitsCorrection ? new Date() : undefined;
  readonly workStart: Date | null;
  readonly proposed: Date | null;
  /** As proposed or chosen. The shown day may be another while a time is typed. */
  #ownDay: Date | null;
  #day: Date | null;
  #time: Date | null;

  constructor(
    opening: Opening,
    { Message, WorkStart, WorkEnd }: CloseWorkTimeResponse,
    /** Loads the clock's record again. */
    protected override readonly reload?: () => unknown,
  ) {
    super(opening);
    const proposed = json2date(WorkEnd);
    this.workStart = rules.limitsCorrection ? json2date(WorkStart) : null;
    this.proposed = this.#ownDay = proposed;
    this.#day = $state.raw(proposed);
    this.#time = $state.raw(proposed && timeOf(proposed));
    if (Message) this.errors.message = { kind: 'error', lines: [Message] };
  }

  get end(): Date | null {
    const { day, time } = this;
    return day && time && unlessChanged(onDay(day, time), this.proposed);
  }

  get day(): Date | null {
    return this.#day;
  }

  set day(day: Date | null) {
    this.#ownDay = this.#day = day;
  }

  get time(): Date | null {
    return this.#time;
  }

  /**
   * A user who changes only the time means the shift that is running, not one that lasts several days. The day follows
   * each digit, so that it shows before anybody presses Save.
   */
  set time(time: Date | null) {
    this.#time = time;
    if (this.workStart && this.#ownDay && time)
      this.#day = dayWithin24Hours(this.workStart, this.#ownDay, time);
  }
}
