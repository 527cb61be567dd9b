import { addDay, addHour } from '../../common/time/dates';
import { correctDateTimepicker, EndOfStart } from '../../common/time/periods';
import { rules } from '../rules';
import { fromMidnight, timeOf, untoldDaysToEnd, type DaysToEnd, type Period, type Picked } from '../times';

interface Options {
  /** Nobody has entered the times with which the form opens. */
  isNew: boolean;
  stored: Period | undefined;
  tell: DaysToEnd;
}

const sameTime = <Time extends Date | null>(time: Time) => (time && timeOf(time)) as Time;

/**
 * The times of an entry's form. The end belongs to the start that stood there when it was set: once a later start passes
 * it, the entry keeps its length. Until then that of a new entry is an hour behind every start.
 */
export class EntryTimes<Time extends Date | null> {
  #start: Time;
  #end: Time;
  /** As in `untoldDaysToEnd`. */
  daysToEnd: number | undefined;
  /** With these a new entry opens, and nobody has entered them. */
  readonly #proposed: Record<Picked, Time> | undefined;
  #endOfStart: EndOfStart;
  /** By the user. */
  #isEndSet = false;

  constructor(
    { start, end }: Record<Picked, Time>,
    private readonly options: Options,
  ) {
    const { isNew, stored, tell } = options;
    this.#start = $state.raw(start);
    this.#end = $state.raw(end);
    this.daysToEnd = $state.raw(untoldDaysToEnd(stored, tell));
    this.#proposed = isNew ? { start, end } : undefined;
    this.#endOfStart = isNew
      ? new EndOfStart(fromMidnight(60), { goesAlong: true, keepsLength: true })
      : this.#endOfThisStart();
  }

  get start(): Time {
    return this.#start;
  }

  set start(start: Time) {
    const { start: first, end } = this.#endOfStart.first;
    const time = start && timeOf(start);
    // Without a day, 23:30 lies before a start of 0:30, and 20:00 before an end of 8:00 that the user has set.
    const evenings = [first && addHour(first, 21), this.#isEndSet && end && addHour(end, 12)];
    const isEveBefore = time && evenings.some((evening) => evening && time >= evening);
    this.#show(start, this.#endOfStart.at(isEveBefore ? addDay(time, -1) : time));
  }

  get proposedEnd(): Time | undefined {
    return this.#proposed?.end;
  }

  /** Also if that is the very midnight with which a new entry opens. */
  get enteredStart(): Time | undefined {
    return this.#start === this.#proposed?.start ? undefined : this.#start;
  }

  get end(): Time {
    return this.#end;
  }

  set end(end: Time) {
    this.#end = sameTime(end);
    this.#isEndSet = true;
    this.#endOfStart = this.#endOfThisStart();
  }

  /** After the pick of one of them. Up to 6.2 an entry can't run into the next day, so its end is put behind its start. */
  correct(picked: Picked): void {
    if (rules.traceEnds === 'nextDay' || this.daysToEnd !== undefined) return;
    this.#show(...correctDateTimepicker<Date | null>(this.#start, this.#end, { oneDayOnly: true }));
    if (picked === 'end') this.end = this.#end;
  }

  /** The calendar days from the start to the end, whether the times tell them or not. */
  get allDaysToEnd(): number {
    const { stored, tell } = this.options;
    const [start, end] = [this.#start, this.#end];
    return this.daysToEnd ?? (start && end ? tell({ start, end }, stored) : 0);
  }

  /** Before any start is entered, the end belongs to none, and stays. */
  #endOfThisStart(): EndOfStart {
    const end = this.#end && addDay(this.#end, this.allDaysToEnd);
    return new EndOfStart({ start: this.enteredStart ?? null, end }, { goesAlong: false, keepsLength: true });
  }

  #show(start: Date | null, end: Date | null): void {
    [this.#start, this.#end] = [sameTime(start as Time), sameTime(end as Time)];
  }
}
