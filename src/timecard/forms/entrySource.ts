import { e_Table } from '../../core/enumerations';
import { json2date } from '../../core/server/wireDates';
import type { HostCall } from '../host';
import type {
  Booking,
  TimeCardActivity,
  TimeCardResourceAllocation,
  TimeCardWorkQualification,
  TimeCardWorkQualificationTemplate,
  TimeCardWorkTrace,
} from '../records';
import { rules } from '../rules';

/** A recording's template is one without minutes, and a row of the day has its colour as a text. */
export type Template = Omit<TimeCardWorkQualificationTemplate, 'Color'>;

/** What the entry form is opened with. With `liveTemplate` it starts a recording in place of saving one. */
export type EntrySource =
  | { kind: 'trace'; entry?: TimeCardWorkTrace }
  | { kind: 'qualification'; entry?: TimeCardWorkQualification }
  | { kind: 'allocation'; entry: TimeCardResourceAllocation }
  | { kind: 'activity'; entry: TimeCardActivity }
  | { kind: 'traceTemplate' | 'qualificationTemplate' | 'liveTemplate'; entry: Template };

/** What the form begins with. */
export interface Preset extends Booking {
  isTrace: boolean;
  /** Of a stored entry. */
  id?: number;
  /** The caption of the work type. */
  Type?: string | null | undefined;
  objectCaption?: string | null | undefined;
  start?: Date | null;
  end?: Date | null;
  WorkingMinutes?: number | null | undefined;
  /** The form was not opened from an entry of the day, so the user may choose a template. */
  isBlank?: boolean;
  template?: Template;
}

function bookingOf(entry: Booking & Pick<TimeCardWorkTrace, 'Caption' | 'Type'>) {
  const { IdTimeCardWorkType, IdTable, IdObject, Comment, Caption, Type } = entry;
  const withType = rules.namesAllocationWithType && IdTable === e_Table.TableResourceAllocation;
  const objectCaption = withType ? [Caption, Type].filter(Boolean).join(' - ') : Caption;
  return { IdTimeCardWorkType, IdTable, IdObject, Comment, Type, objectCaption };
}

const traceOf = (
  entry: Parameters<typeof bookingOf>[0],
  start: string | null,
  end: string | null | undefined,
) => ({
  ...bookingOf(entry),
  isTrace: true,
  start: json2date(start),
  end: json2date(end),
});

export function presetOf({ kind, entry }: EntrySource): Preset {
  if (!entry) return { isTrace: kind === 'trace', isBlank: true, WorkingMinutes: 1 };
  switch (kind) {
    case 'trace':
      return { ...traceOf(entry, entry.TraceStart, entry.TraceEnd), id: entry.IdTimeCardWorkTrace };
    case 'allocation':
      return traceOf(entry, entry.DateStart, entry.DateEnd);
    case 'activity': {
      const object = { IdTable: e_Table.TableActivity, IdObject: entry.IdObject || entry.IdActivity };
      return traceOf({ ...entry, ...object }, entry.StartDate, entry.EndDate);
    }
    case 'qualification': {
      const { IdTimeCardWorkQualification: id, WorkingMinutes } = entry;
      return { ...bookingOf(entry), isTrace: false, id, WorkingMinutes };
    }
    default: {
      const { IdTimeCardWorkType, IdTable, IdObject, ObjectCaption: objectCaption, WorkingMinutes } = entry;
      const isTrace = kind !== 'qualificationTemplate';
      const values = { IdTimeCardWorkType, IdTable, IdObject, objectCaption, WorkingMinutes };
      return { ...values, isTrace, isBlank: true, template: entry };
    }
  }
}

/** What the desktop program's dashboard gets in place of the form. It has nothing for a live template. */
export function hostCallOf(
  { kind, entry }: EntrySource,
  user: number | undefined,
  day: Date,
): HostCall | undefined {
  switch (kind) {
    case 'trace':
      return entry ? ['TraceEdit', entry.IdTimeCardWorkTrace] : ['TraceNew', user, day];
    case 'qualification':
      return entry ? ['QualiEdit', entry.IdTimeCardWorkQualification] : ['QualiNew', user, day];
    case 'allocation':
      return ['TraceNewByRA', user, entry.IdResourceAllocation];
    case 'activity':
      return ['TraceNew', user, day];
    case 'traceTemplate':
      return ['TraceNew', user, day, entry.Caption];
    case 'qualificationTemplate':
      return ['QualiNew', user, day, entry.Caption];
    case 'liveTemplate':
      return undefined;
  }
}
