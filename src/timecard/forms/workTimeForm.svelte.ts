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
  /** The end that the user has set. It comes back after a start that was a slip. */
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
    const entered = this.#times;
    // Whoever corrects the start wants to keep the end that was entered before.
    if (this.#setEnd && minutesOfDay(entered.start) < minutesOfDay(entered.end)) return;
    const { start, end } = afterWorkTimePick(entered, picked, this.#stored);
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
