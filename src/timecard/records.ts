import type { SaveResponse } from '../core/records';

type Text = string | null;

/** What an entry or a template is booked on. An id of 0 stands for none. */
export interface Booking {
  IdTimeCardWorkType?: number | null;
  IdTable?: number | null;
  IdObject?: number | null;
  Comment?: Text;
}

interface Entry extends Booking {
  /** Of the object. */
  Caption?: Text;
  /** The caption of the work type. */
  Type?: Text;
  Color?: number | string | null;
  IdT?: number;
}

/** From arrival to departure. */
export interface TimeCardWorkTime {
  IdTimeCardWorkTime: number;
  WorkStart: Text;
  /** Null until the departure. */
  WorkEnd?: Text;
}

/** A recording: time that is booked on an object. */
export interface TimeCardWorkTrace extends Entry {
  IdTimeCardWorkTrace: number;
  TraceStart: Text;
  /** Null while it runs. */
  TraceEnd?: Text;
  /** What the running one has in place of `Caption`. */
  TraceObject?: Text;
}

/** Minutes that are booked without a start and an end. */
export interface TimeCardWorkQualification extends Entry {
  IdTimeCardWorkQualification: number;
  WorkingMinutes: number | null;
}

export interface TimeCardResourceAllocation extends Entry {
  IdResourceAllocation: number;
  DateStart: Text;
  DateEnd: Text;
}

export interface TimeCardActivity extends Entry {
  IdActivity?: number;
  StartDate: Text;
  EndDate: Text;
}

export interface TimeCardWorkTraceTemplate extends Booking {
  Caption: Text;
  ObjectCaption?: Text;
  Color?: number | null;
}

export interface TimeCardWorkQualificationTemplate extends TimeCardWorkTraceTemplate {
  /** 0 leaves them open. */
  WorkingMinutes?: number | null;
}

export interface TimeCardExpense {
  IdTimeCardExpense: number;
  IdTimeCardExpenseType: number | null;
  Type?: Text;
  /** Caption and id of the project. */
  Caption?: Text;
  IdObject?: number | null;
  Comment?: Text;
  Costs?: number | null;
  /** Kilometres, from 6.6. */
  Distance?: number | null;
}

/** What the time clock shows, whichever day was asked for. It is all that `TimeCard/Details` tells with `light`. */
export interface TimeClock {
  /** The user clocks in and out, and starts and ends recordings. */
  AllowStartEndWorkTime?: boolean;
  /** The clock offers the next allocation, and tells since when the user is at work. */
  AllowWorkTraceStartEnd?: boolean;
  CurrentWorkTime?: TimeCardWorkTime | null;
  /** Up to 6.2, in place of `CurrentWorkTime`. */
  CurrentWorkTimeIsOpen?: boolean;
  CurrentWorkTrace?: TimeCardWorkTrace | null;
  NextResourceAllocation?: TimeCardResourceAllocation[] | null;
}

/** The answer of `TimeCard/Details`: one day of one person. */
export interface TimeCardDetails extends TimeClock {
  Date?: Text;
  IdTimeCardUser?: number;
  WorkMinutes?: number | null;
  WorkMinutesPlaned?: number | null;
  QualifiedMinutes?: number | null;
  TotalWorkMinutes?: number | null;
  /** Days. */
  Holidays?: number | null;
  WorkTimes?: TimeCardWorkTime[] | null;
  WorkTraces?: TimeCardWorkTrace[] | null;
  WorkQualifications?: TimeCardWorkQualification[] | null;
  ResourceAllocations?: TimeCardResourceAllocation[] | null;
  Activities?: TimeCardActivity[] | null;
  WorkTraceTemplates?: TimeCardWorkTraceTemplate[] | null;
  WorkQualificationTemplates?: TimeCardWorkQualificationTemplate[] | null;
  PendingQualifications?: { Date: Text }[] | null;
  /** Null where the company records none. */
  Expenses?: TimeCardExpense[] | null;
  /** Both up to 6.2. */
  ShowWorkTraces?: boolean;
  ShowWorkQualifications?: boolean;
  AllowWorkTraceEdit?: boolean;
  AllowWorkQualificationEdit?: boolean;
  AllowWorkTimeEdit?: boolean;
  AllowExpensesEdit?: boolean;
  AllowViewSummary?: boolean;
}

/** A refused departure may ask when the work has really ended, and propose an end. */
export interface CloseWorkTimeResponse extends SaveResponse {
  DoEndDateCorrection?: boolean;
  WorkStart?: Text;
  WorkEnd?: Text;
}

export interface TimeCardChoice {
  Id: number;
  Caption: string;
}

export interface TimeCardExpenseType extends TimeCardChoice {
  /** For travel it is the rate of a kilometre. */
  DefaultCost?: number | null;
  IsTravelExpense?: boolean;
}

/** The answer of `TimeCard/GetFormData`. */
export interface TimeCardFormData {
  WorkTypes?: TimeCardChoice[] | null;
  /** Those that the work type of the request allows. */
  Tables?: TimeCardChoice[] | null;
  /** With `expensemode`. */
  ExpenseTypes?: TimeCardExpenseType[] | null;
}

/** The body of `TimeCard/StartWorkTrace`. */
export interface WorkTraceStartRequest<Moment = Date> extends Booking {
  Lat?: number;
  Long?: number;
  /** A crew's leader starts the recording of the allocation's person, at a moment of the leader's choice. */
  StartDate?: Moment;
}

export interface WorkTraceSaveRequest<Moment = Date> extends Booking {
  IdTimeCardWorkTrace?: number;
  /** What the id is called up to 6.2. */
  ID?: number;
  TraceStart: Moment;
  TraceEnd: Moment;
}

export interface WorkQualificationSaveRequest<Moment = Date> extends Booking {
  ID?: number;
  WorkingMinutes: number | null;
  WorkingDay: Moment;
}

export interface WorkTimeSaveRequest<Moment = Date> {
  /** 0 for a new one. */
  IdTimeCardWorkTime: number;
  WorkStart: Moment;
  WorkEnd: Moment;
}

export interface TimeCardExpenseSaveRequest<Moment = Date> {
  /** 0 for a new one. */
  IdTimeCardExpense: number;
  IdTimeCardExpenseType: number | null;
  /** One of the two, never both. */
  Costs?: number | null;
  Distance?: number | null;
  Comment: string;
  WorkingDay: Moment;
  IdProject?: number;
}

/** One row of `Timecard/TimeCardUsers2JobList`. Those of one function follow each other. */
export interface TimeCardUser2Job {
  IdResourceFunctionAllocation: number;
  ResourceFunction: Text;
  DateStart: Text;
  DateEnd: Text;
  IdResourceAllocation: number;
  IdTimeCardUser: number;
  /** Above 0 for somebody who has arrived. */
  IdTimeCardWorkTrace?: number | null;
  IdShortCutDefaultPicture?: number | null;
  Name: Text;
}
