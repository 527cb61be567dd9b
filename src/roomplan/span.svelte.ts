import { addDay, addMonth, daysBetween, isSameDate, startOfDay } from '../common/time/dates';

/** From one midnight to another. The day of `end` is not included. */
export interface Range {
  start: Date;
  end: Date;
}

/** The days that a plan is asked for. Those that begin today move on with the day, until `end` fires. */
export class Span {
  range: Range;
  /** What the two fields hold. It changes with every key, and counts once the user has left the field. */
  from = $state<Date | null>();
  until = $state<Date | null>();

  #today = startOfDay(new Date());

  constructor(
    days: number,
    readonly onchange: () => unknown,
    end: AbortSignal,
  ) {
    this.range = $state.raw({ start: this.#today, end: addDay(this.#today, days) });
    this.#fillFields();
    const timer = setInterval(() => this.#moveOn(), 60_000);
    end.addEventListener('abort', () => clearInterval(timer));
  }

  #moveOn(): void {
    const { start, end } = this.range;
    const days = daysBetween(this.#today, new Date());
    if (days === 0) return;
    const beganToday = isSameDate(start, this.#today);
    this.#today = startOfDay(new Date());
    if (beganToday) this.#change({ start: this.#today, end: addDay(end, days) });
  }

  changeStart(day: Date | null): unknown {
    if (!day) return this.#fillFields();
    const start = startOfDay(day);
    const days = daysBetween(start, this.range.end);
    if (Math.abs(days) > 365) return this.#change({ start, end: addMonth(start, 1) });
    return this.#change({ start, end: days > 0 ? this.range.end : addDay(start, 1) });
  }

  changeEnd(day: Date | null): unknown {
    if (!day) return this.#fillFields();
    const { start } = this.range;
    const end = startOfDay(day);
    // A plan that would have no days shows the one that was asked for.
    return this.#change(start < end ? { start, end } : { start: end, end: addDay(end, 1) });
  }

  #change(range: Range): unknown {
    this.range = range;
    this.#fillFields();
    return this.onchange();
  }

  /** Writes the range into the fields. An emptied date so gets its old value back, since a plan always needs both. */
  #fillFields(): void {
    [this.from, this.until] = [this.range.start, this.range.end];
  }
}
