import { atTime, mergeTime, startOfDay } from '../../common/time/dates';
import { correctDateTimepicker, EndOfStart } from '../../common/time/periods';

/** Start and end of a job, by the names of their inputs. Day and time are apart, since each may be missing. */
export type Period = Record<'DayTimeOut' | 'DayTimeOutTime' | 'DayTimeIn' | 'DayTimeInTime', Date | null>;

export const periodOf = (start: Date | null, end: Date | null): Period => ({
  DayTimeOut: start,
  DayTimeOutTime: start,
  DayTimeIn: end,
  DayTimeInTime: end,
});

/** A time that is left open is midnight. An unchanged moment stays what it was, also in an hour that October has twice. */
function join(day: Date | null, time: Date | null): Date | null {
  if (day?.getTime() === time?.getTime()) return day;
  return day && mergeTime(startOfDay(day), time ?? startOfDay(day));
}

export const startOf = ({ DayTimeOut, DayTimeOutTime }: Period) => join(DayTimeOut, DayTimeOutTime);
export const endOf = ({ DayTimeIn, DayTimeInTime }: Period) => join(DayTimeIn, DayTimeInTime);

/** Keeps the end behind the start, after each pick of one of them. */
export function correctPeriod(period: Period, triggeredByStartDatepicker = false): void {
  const [start, end] = [startOf(period), endOf(period)];
  if (!start || !end) return;
  if (period.DayTimeOutTime && period.DayTimeInTime) {
    Object.assign(period, periodOf(...correctDateTimepicker(start, end, { triggeredByStartDatepicker })));
  } else if (triggeredByStartDatepicker && end < start) {
    // A time that has yet to be entered says nothing about the order within a day.
    period.DayTimeIn = start;
  }
}

/** A period while it is being entered. */
export class PeriodEntry {
  readonly #endOfStart: EndOfStart;

  constructor(
    readonly period: Period,
    isNew: boolean,
  ) {
    this.#endOfStart = new EndOfStart(this.#pair, { goesAlong: isNew });
  }

  enter(name: keyof Period, value: Date | null): void {
    const { period } = this;
    period[name] = value;
    if (this.#noteEnd(name) || !value) return;
    const end = this.#endOfStart.at(startOf(period));
    // A time that is left open stays so.
    Object.assign(period, { DayTimeIn: end, DayTimeInTime: period.DayTimeInTime && end });
  }

  /** After the pick of this input. */
  correct(name: keyof Period): void {
    correctPeriod(this.period, name === 'DayTimeOut');
    this.#noteEnd(name);
  }

  #noteEnd(name: keyof Period): boolean {
    const isEnd = name === 'DayTimeIn' || name === 'DayTimeInTime';
    if (isEnd) this.#endOfStart.set(name === 'DayTimeIn' ? 'day' : 'time', this.#pair);
    return isEnd;
  }

  /** An end whose time is left open may be any of its day. */
  get #pair() {
    const { DayTimeIn, DayTimeInTime } = this.period;
    const end = DayTimeInTime ? endOf(this.period) : DayTimeIn && atTime(DayTimeIn, 23, 59);
    return { start: startOf(this.period), end };
  }
}
