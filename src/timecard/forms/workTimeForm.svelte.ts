/*
 * Edits one span from arrival to departure. The day is an input of its own, while `EntryTimes`
 * holds the start and the end as mere times; saving joins them into a period again.
 */
import { startOfDay } from '../../common/time/dates';
import type { Opening } from '../../common/opening.svelte';
import { json2date } from '../../core/server/wireDates';
import type { TimeCardWorkTime, WorkTimeSaveRequest } from '../records';
import { fromMidnight, periodOfWorkTime, timesOf, workTimeDaysToEnd, type Period } from '../times';
import { EntryTimes } from './entryTimes.svelte';
import { TimeCardForm, type OnChanged } from './timeCardForm';

export class WorkTimeForm extends TimeCardForm {
  readonly input;
  readonly times: EntryTimes<Date>;
  readonly #stored: Period | undefined;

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
    // Only both ends make a stored period. Otherwise the times open as for a new entry, with one
    // minute from midnight.
    this.#stored = start && end ? { start, end } : undefined;
    this.times = new EntryTimes(this.#stored ? timesOf(this.#stored) : fromMidnight(1), {
      isNew: !this.#stored,
      stored: this.#stored,
      tell: workTimeDaysToEnd,
    });
    this.input = $state({ StartWorkDate: start ?? day });
  }

  async saveTimetrackingWorkItem(): Promise<void> {
    await this.send(() => {
      const day = startOfDay(this.input.StartWorkDate);
      // The times alone don't tell on which day the work ends, so the stored period and
      // `daysToEnd` go along.
      const { start, end } = periodOfWorkTime(day, this.times, this.#stored, this.times.daysToEnd);
      const IdTimeCardWorkTime = this.workTime?.IdTimeCardWorkTime ?? 0;
      const body: WorkTimeSaveRequest = { IdTimeCardWorkTime, WorkStart: start, WorkEnd: end };
      // Unlike an expense, a saved work time leads to its day: `post` hands the day on, and a
      // reload names it too.
      return this.post('Timecard/SaveWorkTime', body, day);
    });
  }

  async deleteTimetrackingWorkTime(): Promise<void> {
    await this.sendDelete(() =>
      this.post(`TimeCard/DeleteWorkTime/${this.workTime?.IdTimeCardWorkTime}`, {}),
    );
  }
}
