/*
 * Checks how a day's record becomes rows and flags under different server versions, what the clock
 * shows, and how a week is cut out around a date. The fixtures share one fixed `now`, so the
 * results do not depend on the day of the run. The table of cases spreads small fragments into
 * partial records and names only the fields that each case is about.
 */
import { expect, test } from 'vitest';
import { unbroken } from '../../common/time/dateTexts';
import { importAt } from '../../testing/setup';
import { clockFaceOf } from '../clock/face';
import type { TimeCardDetails } from '../records';
import { makeWeekView } from './week';

/**
 * Months count from 0, so this is noon on 5 March, the day in `clocks`. The case for another day
 * changes nothing but `Date`.
 */
const now = new Date(2026, 2, 5, 12);
const [morning, evening] = ['2026-03-05T08:00:00', '2026-03-05T17:00:00'];
const allocation = (IdResourceAllocation: number) => ({
  IdResourceAllocation,
  DateStart: morning,
  DateEnd: evening,
});
/**
 * Table 20 with object 7 points at `allocation(7)`, which is why that one cannot be started a
 * second time while 8 can.
 */
const running = { IdTimeCardWorkTrace: 1, TraceStart: morning, IdTable: 20, IdObject: 7 };
const ended = { IdTimeCardWorkTrace: 2, TraceStart: morning, TraceEnd: evening };
const expense = { IdTimeCardExpense: 1, IdTimeCardExpenseType: 1 };
const clocks = { AllowStartEndWorkTime: true, Date: '2026-03-05T00:00:00' };
const allocations = { ResourceAllocations: [allocation(7), allocation(8)], CurrentWorkTrace: running };
/**
 * Expected rows, one flag for each allocation in the order of the record.
 */
const starts = (...flags: boolean[]) => ({
  ResourceAllocations: flags.map((allowShowStartWorkTrace) => ({ allowShowStartWorkTrace })),
});

// The last value of a row is `isTCADashboard`, false where it is left out. In the final case 480 -
// 450 gives 30, while the missing figure gives null; counted as 0 it would give -480.
test.each<[version: string, what: string, TimeCardDetails, expected: object, inHost?: boolean]>([
  ['6.7', 'starts all allocations but the running one', { ...clocks, ...allocations }, starts(false, true)],
  [
    '6.7',
    'starts none on another day',
    { ...clocks, ...allocations, Date: '2026-03-04T00:00:00' },
    starts(false, false),
  ],
  [
    '6.7',
    'ends a running recording and edits an ended one',
    { ...clocks, AllowWorkTraceEdit: true, WorkTraces: [running, ended] },
    {
      WorkTraces: [
        { showCloseWorkTrace: true, allowEdit: false },
        { showCloseWorkTrace: false, allowEdit: true },
      ],
    },
  ],
  [
    '6.2',
    'edits a running one',
    { AllowWorkTraceEdit: true, WorkTraces: [running] },
    { WorkTraces: [{ allowEdit: true }] },
  ],
  [
    '6.7',
    'edits no open work time',
    { AllowWorkTimeEdit: true, WorkTimes: [{ IdTimeCardWorkTime: 1, WorkStart: morning }] },
    { WorkTimes: [{ allowEdit: false }] },
  ],
  ['6.7', 'hides expenses without a list', { AllowExpensesEdit: true }, { AllowViewExpenses: false }],
  [
    '6.7',
    'shows an empty list to its editor',
    { AllowExpensesEdit: true, Expenses: [] },
    { AllowViewExpenses: true },
  ],
  ['6.5', 'shows expenses to their reader', { Expenses: [expense] }, { AllowViewExpenses: true }],
  ['6.4', 'has no expenses', { Expenses: [expense] }, { AllowViewExpenses: false }],
  [
    '6.6',
    'has no activities',
    { Activities: [{ StartDate: morning, EndDate: evening }] },
    { Activities: [] },
  ],
  ['6.1', 'clocks without a right', {}, { showsClock: true }],
  ['6.2', 'needs one to clock', {}, { showsClock: false }],
  ['6.5', 'without rights', {}, { showsWorkTimes: false, showsQualificationTemplatesEdit: true }, true],
  ['6.6', 'without rights', {}, { showsWorkTimes: true, showsQualificationTemplatesEdit: false }, true],
  ['6.7', 'opens no template that cannot be saved', {}, { AllowWorkTraceTemplateClick: false }],
  [
    '6.7',
    'has no difference to a missing figure',
    { WorkMinutes: 480, WorkMinutesPlaned: 450, QualifiedMinutes: null },
    { WorkTimeDifference: 30, QualificationDifference: null },
  ],
])('%s %s', async (version, _what, details, expected, inHost = false) => {
  // The rules reach `day.ts` through an import and not as an argument, so the version has to be
  // set while the module is loaded.
  const { timeCardDetailComplete } = await importAt(version, () => import('./day'));
  // The function gets a copy, so that the last check can compare it with the untouched original
  // and notice a changed record.
  const answer = structuredClone(details);
  // Fields that are not named are ignored, but arrays must agree in length, so `Activities: []`
  // really demands an empty list.
  expect(timeCardDetailComplete(answer, now, inHost)).toMatchObject(expected);
  expect(answer).toEqual(details);
});

test('the clock names a day only where it is not today, and offers an allocation only before the arrival', () => {
  const NextResourceAllocation = [{ ...allocation(7), DateEnd: '2026-03-06T10:00:00' }];
  const clock = { AllowWorkTraceStartEnd: true, NextResourceAllocation };
  // The start lies on the day of `now` and shows its time alone; the end is on the next day and
  // carries its date.
  expect(clockFaceOf(clock, now).MyFirstResourceAllocation?.PostCaption).toBe(
    `${unbroken('8:00 AM')} - ${unbroken('3/6/26 10:00 AM')}`,
  );
  // An arrival late on the evening before `now`: it takes the offered allocation away, and its
  // text needs the date.
  const CurrentWorkTime = { IdTimeCardWorkTime: 1, WorkStart: '2026-03-04T22:00:00' };
  expect(clockFaceOf({ ...clock, CurrentWorkTime }, now)).toMatchObject({
    MyFirstResourceAllocation: undefined,
    CurrentWorkTimeViewWorkStart: unbroken('3/4/26 10:00 PM'),
  });
});

// 31 March 2024 is a Sunday and still belongs to the week from the 25th. 1 January 2021 is a
// Friday, so its week begins on 28 December and counts as week 53 of the old year.
test.each([
  ['2024-03-31', 25, 13, 'March'],
  ['2024-05-02', 29, 18, 'April / May'],
  ['2021-01-01', 28, 53, 'December / January'],
])('the week of %s begins on day %i', (date, monday, weekNumber, weekMonth) => {
  // With a time the text is read as local time. A bare date would be read as UTC and could fall on
  // the day before.
  const { days, ...week } = makeWeekView(new Date(`${date}T12:00`));
  expect({ monday: days[0]?.getDate(), ...week }).toEqual({ monday, weekNumber, weekMonth });
});
