/*
 * Turns the clock's record into what its face shows: whether work is running, since when, and
 * otherwise the next planned allocation with its period as text. The caller passes the present
 * moment, which decides how dates are written.
 */
import { isSameDate } from '../../common/time/dates';
import { unbroken } from '../../common/time/dateTexts';
import { getFormatedString } from '../../core/language/culture';
import { json2date } from '../../core/server/wireDates';
import type { TimeClock } from '../records';
import { rules } from '../rules';

/** What the time clock says and offers. */
export function clockFaceOf(clock: TimeClock, now: Date) {
  function write(text: string | null | undefined): string {
    const moment = json2date(text);
    // A moment of today shows its time alone, any other its date too.
    return unbroken(getFormatedString(moment, isSameDate(moment, now) ? 't' : 'g'));
  }

  const isAtWork = Boolean(rules.hasDayPanel ? clock.CurrentWorkTime : clock.CurrentWorkTimeIsOpen);
  // An empty or absent list gives undefined, which MyFirstResourceAllocation then passes on.
  const next = !isAtWork && clock.AllowWorkTraceStartEnd ? clock.NextResourceAllocation?.[0] : undefined;
  return {
    isAtWork,
    CurrentWorkTimeViewWorkStart: clock.AllowWorkTraceStartEnd ? write(clock.CurrentWorkTime?.WorkStart) : '',
    CurrentWorkTrace: clock.CurrentWorkTrace,
    MyFirstResourceAllocation: next && {
      ...next,
      PreCaption: next.Type,
      PostCaption: `${write(next.DateStart)} - ${write(next.DateEnd)}`,
    },
  };
}
