import { DecimalColorToHTMLcolor } from '../../common/colors';
import { isSameDate } from '../../common/time/dates';
import { periodText } from '../../common/time/dateTexts';
import { getNumberDurationString } from '../../common/time/durations';
import { e_Table } from '../../core/enumerations';
import { json2date } from '../../core/server/wireDates';
import type { TimeCardDetails, TimeCardWorkTraceTemplate } from '../records';
import { rules } from '../rules';

export type Day = ReturnType<typeof timeCardDetailComplete>;

const kinds = {
  trace: 40,
  qualification: 39,
  allocation: -20,
  activity: e_Table.TableActivity,
  traceTemplate: -40,
  qualificationTemplate: -39,
  expense: 93,
};

const difference = (one: number | null | undefined, other: number | null | undefined) =>
  one == null || other == null ? null : one - other;

/** The older layout shows the kinds that the server names, if any. */
const ofKind = (IdT: number) => (rules.hasDayPanel ? { IdT } : {});

/** The row of a recording's template is sent as the body of its start, so no flags of the screen may be added to it. */
const templateRow = <Template extends TimeCardWorkTraceTemplate>(template: Template, IdT: number) => ({
  ...template,
  PreCaption: template.ObjectCaption,
  Color: DecimalColorToHTMLcolor(template.Color),
  IdT,
});

function listsOf(details: TimeCardDetails, now: Date) {
  const { AllowStartEndWorkTime, AllowWorkTraceEdit, AllowWorkTimeEdit, CurrentWorkTrace: running } = details;
  const mayStartToday = AllowStartEndWorkTime && isSameDate(json2date(details.Date), now);
  const runningAllocation =
    running?.IdTable === e_Table.TableResourceAllocation ? running.IdObject : undefined;
  return {
    WorkTimes: (details.WorkTimes ?? []).map((workTime) => ({
      ...workTime,
      allowEdit: Boolean(AllowWorkTimeEdit && workTime.WorkEnd),
    })),
    WorkTraces: (details.WorkTraces ?? []).map((trace) => ({
      ...trace,
      ...ofKind(kinds.trace),
      PreCaption: trace.Type,
      PostCaption: periodText(trace.TraceStart, trace.TraceEnd),
      showCloseWorkTrace: Boolean(AllowStartEndWorkTime && !trace.TraceEnd),
      // In the older layout a running recording can be edited too, since there is no other way to end it.
      allowEdit: Boolean(AllowWorkTraceEdit && (trace.TraceEnd || !rules.hasDayPanel)),
    })),
    WorkQualifications: (details.WorkQualifications ?? []).map((qualification) => ({
      ...qualification,
      ...ofKind(kinds.qualification),
      PreCaption: qualification.Type,
      PostCaption: getNumberDurationString(qualification.WorkingMinutes),
    })),
    ResourceAllocations: (details.ResourceAllocations ?? []).map((allocation) => ({
      ...allocation,
      ...ofKind(kinds.allocation),
      PreCaption: allocation.Type,
      PostCaption: periodText(allocation.DateStart, allocation.DateEnd),
      allowShowStartWorkTrace:
        Boolean(mayStartToday) && allocation.IdResourceAllocation !== runningAllocation,
    })),
    Activities: ((rules.hasActivities && details.Activities) || []).map((activity) => ({
      ...activity,
      IdT: kinds.activity,
      PreCaption: activity.Type,
      PostCaption: periodText(activity.StartDate, activity.EndDate),
    })),
    WorkTraceTemplates: (details.WorkTraceTemplates ?? []).map((template) =>
      templateRow(template, kinds.traceTemplate),
    ),
    WorkQualificationTemplates: (details.WorkQualificationTemplates ?? []).map((template) => ({
      ...templateRow(template, kinds.qualificationTemplate),
      PostCaption: getNumberDurationString(template.WorkingMinutes),
    })),
    Expenses: (details.Expenses ?? []).map((expense) => ({
      ...expense,
      IdT: kinds.expense,
      PreCaption: expense.Type,
      PostCaption: expense.Comment,
    })),
    PendingQualifications: (details.PendingQualifications ?? []).flatMap(({ Date }) => json2date(Date) ?? []),
  };
}

/** A day's record as rows, and what its rights let the screen show. The record stays as it is. */
export function timeCardDetailComplete(details: TimeCardDetails, now: Date, isTCADashboard: boolean) {
  const { Expenses, AllowExpensesEdit, AllowWorkTraceEdit, AllowWorkQualificationEdit } = details;
  return {
    ...details,
    ...listsOf(details, now),
    WorkTimeDifference: difference(details.WorkMinutes, details.WorkMinutesPlaned),
    QualificationDifference: difference(details.QualifiedMinutes, details.WorkMinutes),
    isTCADashboard,
    showsClock: Boolean(details.AllowStartEndWorkTime || !rules.clockNeedsRight),
    showsWorkTimes: Boolean(details.AllowViewSummary || !rules.workTimesNeedSummary),
    AllowViewExpenses: Boolean(rules.hasExpenses && Expenses && (Expenses.length > 0 || AllowExpensesEdit)),
    // The desktop program checks the rights itself. On the page, a template opens only if its save would be allowed.
    AllowWorkTraceTemplateClick: Boolean(isTCADashboard || AllowWorkTraceEdit),
    AllowWorkQualificationTemplateClick: Boolean(isTCADashboard || AllowWorkQualificationEdit),
    showsQualificationTemplatesEdit:
      isTCADashboard && Boolean(AllowWorkQualificationEdit || !rules.templatesEditNeedsRight),
  };
}
