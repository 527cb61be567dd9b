import { minutesOfDay, startOfDay } from '../../common/time/dates';
import type { Opening } from '../../common/opening.svelte';
import { json2date } from '../../core/server/wireDates';
import type { TimeCardWorkTime, WorkTimeSaveRequest } from '../records';
import {
  afterWorkTimePick,
  anHourFrom,
  fromMidnight,
  periodOfWorkTime,
  timesOf,
  untoldDaysToEnd,
  workTimeDaysToEnd,
  type Period,
  type Picked,
} from '../times';
import { TimeCardForm, type OnChanged } from './timeCardForm';

export class WorkTimeForm extends TimeCardForm {
  readonly input;
  readonly #stored: Period | undefined;
  /** The end that the user has set. It stays whatever becomes of the start. */
  #setEnd: Date | undefined;

  constructor(
    opening: Opening,
    day: Date,
    /** Missing for a new one. */
    readonly workTime: TimeCardWorkTime | undefined,
    onchanged: OnChanged,
  ) {
    super(opening, onchanged);
    // The server knows a start and an end, not these three inputs.
    this.errors.marksInputs = false;
    const [start, end] = [json2date(workTime?.WorkStart), json2date(workTime?.WorkEnd)];
    this.#stored = start && end ? { start, end } : undefined;
    const times = this.#stored ? timesOf(this.#stored) : fromMidnight(1);
    this.input = $state({
      StartWorkDate: start ?? day,
      StartWorkTime: times.start,
      EndWorkTime: times.end,
      daysToEnd: untoldDaysToEnd(this.#stored, workTimeDaysToEnd),
    });
  }

  get #times(): Period {
    return { start: this.input.StartWorkTime, end: this.input.EndWorkTime };
  }

  enterStart(start: Date): void {
    this.input.StartWorkTime = start;
    if (this.#setEnd) this.input.EndWorkTime = this.#setEnd;
    else if (!this.#stored) this.input.EndWorkTime = anHourFrom(start).end;
  }

  enterEnd(end: Date): void {
    this.input.EndWorkTime = this.#setEnd = end;
  }

  correctTimes(picked: Picked): void {
    if (this.input.daysToEnd !== undefined) return;
    if (this.#setEnd && minutesOfDay(this.#times.start) < minutesOfDay(this.#setEnd)) return;
    const { start, end } = afterWorkTimePick(this.#times, picked, this.#stored);
    [this.input.StartWorkTime, this.input.EndWorkTime] = [start, end];
    if (picked === 'end') this.#setEnd = end;
  }

  async saveTimetrackingWorkItem(): Promise<void> {
    await this.send(() => {
      const day = startOfDay(this.input.StartWorkDate);
      const { start, end } = periodOfWorkTime(day, this.#times, this.#stored, this.input.daysToEnd);
      const IdTimeCardWorkTime = this.workTime?.IdTimeCardWorkTime ?? 0;
      const body: WorkTimeSaveRequest = { IdTimeCardWorkTime, WorkStart: start, WorkEnd: end };
      return this.post('Timecard/SaveWorkTime', body, day);
    });
  }

  async deleteTimetrackingWorkTime(): Promise<void> {
    await this.sendDelete(() =>
      this.post(`TimeCard/DeleteWorkTime/${this.workTime?.IdTimeCardWorkTime}`, {}),
    );
  }
}
