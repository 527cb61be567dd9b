import { e_Table } from '../core/enumerations';
import { byVersion } from '../core/versions';

interface Rules {
  /** The day panel with the date bar, in place of week strip and calendar. */
  hasDayPanel: boolean;
  clockNeedsRight: boolean;
  sendsPosition: boolean;
  /** Arrival and departure tell the device's time. */
  sendsClockingTime: boolean;
  /** A corrected end lies neither after today nor more than a day after the start. */
  limitsCorrection: boolean;
  hasActivities: boolean;
  hasExpenses: boolean;
  hasTravelExpenses: boolean;
  /** Otherwise only the figures need `AllowViewSummary`. */
  workTimesNeedSummary: boolean;
  /** Whether "Edit Templates" above the qualifications needs the right to edit them. */
  templatesEditNeedsRight: boolean;

  /** The entry form's first request names the entry's work type. */
  opensWithWorkType: boolean;
  /** Its title tells a new entry from a stored one. */
  titleTellsMode: boolean;
  showsEmptyTemplates: boolean;
  /** A recording may be booked on no table. */
  hasEmptyTable: boolean;
  /** Their objects can't be searched for. */
  lockedTables: number[];
  namesAllocationWithType: boolean;
  traceIdField: 'ID' | 'IdTimeCardWorkTrace';
  newTraceMinutes: number;
  /** Older servers get a day as a moment, and midnight here may be the day before where they are. */
  hourOfChosenDay: 0 | 12;
  traceEnds: 'sameDay' | 'atMidnight' | 'nextDay';
  /** A work time whose end is the time of its start lasts until the next day. */
  workTimeMayLastADay: boolean;
}

export const rules = byVersion<Rules>({
  '6.0': {
    hasDayPanel: false,
    clockNeedsRight: false,
    sendsPosition: false,
    sendsClockingTime: false,
    limitsCorrection: false,
    hasActivities: false,
    hasExpenses: false,
    hasTravelExpenses: false,
    workTimesNeedSummary: true,
    templatesEditNeedsRight: false,
    opensWithWorkType: false,
    titleTellsMode: false,
    showsEmptyTemplates: true,
    hasEmptyTable: false,
    lockedTables: [],
    namesAllocationWithType: false,
    traceIdField: 'ID',
    newTraceMinutes: 0,
    hourOfChosenDay: 12,
    traceEnds: 'sameDay',
    workTimeMayLastADay: false,
  },
  '6.2': { clockNeedsRight: true, sendsPosition: true, showsEmptyTemplates: false, traceEnds: 'atMidnight' },
  '6.3': {
    hasDayPanel: true,
    opensWithWorkType: true,
    titleTellsMode: true,
    lockedTables: [e_Table.TableResourceAllocation],
    namesAllocationWithType: true,
    traceIdField: 'IdTimeCardWorkTrace',
    traceEnds: 'nextDay',
  },
  '6.4': { workTimeMayLastADay: true },
  '6.5': { hasExpenses: true, newTraceMinutes: 60, hourOfChosenDay: 0 },
  '6.6': {
    hasTravelExpenses: true,
    workTimesNeedSummary: false,
    templatesEditNeedsRight: true,
    hasEmptyTable: true,
  },
  '6.7': {
    sendsClockingTime: true,
    limitsCorrection: true,
    hasActivities: true,
    lockedTables: [e_Table.TableResourceAllocation, e_Table.TableActivity],
  },
});
