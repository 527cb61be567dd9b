import type { AddressDetails } from '../addresses';

/** One entry of `dashboard/calendar/`. */
export interface DashboardCalendarEntry {
  Id: number;
  /** The kind of object, by its table id. One `Id` comes with several kinds. */
  IdT: number;
  StartDate?: string | null;
  EndDate?: string | null;
  Caption?: string | null;
  PreCaption?: string | null;
  PostCaption?: string | null;
  Color?: string | null;
}

/** One row of `dashboard/list/`. Only an allocation's dates are read. */
export type DashboardListEntry = DashboardCalendarEntry;

/** The answer of `ResourceStates/Details/`: a time in which the user is away, such as a holiday. */
export interface ResourceState {
  IdResourceState: number;
  StartDate: string | null;
  EndDate: string | null;
  IdResourceStateType: number | null;
  ResourceStateType: string | null;
  Description: string | null;
  AllowEdit?: boolean;
  AllowDelete?: boolean;
}

/** The answer of `ResourceStates/GetFormData/`. */
export interface ResourceStateFormData {
  ResourceStateTypeSelection?: { IdResourceStateType: number; Caption: string }[] | null;
  /** What a new state starts from. */
  DefaultStartDate?: string | null;
  DefaultEndDate?: string | null;
}

/** The body of `ResourceStates/Save`, with its dates still as dates. */
export interface ResourceStateSaveRequest {
  StartDate: Date | null;
  EndDate: Date | null;
  /** The id as a text; null where the server offers no type. */
  IdResourceStateType: string | null;
  Description: string | null;
  /** Only of a state that exists. */
  IdResourceState?: number;
  Address: { IdAddress: number | undefined };
}

/** The answer of `Resources/AllocationDetails/`. */
export interface ResourceAllocationDetails {
  IdResourceAllocation: number;
  ResourceAllocationState?: { IdResourceAllocationState: number; Caption: string | null } | null;
  ResourceFunctionAllocation?: {
    /** What the function belongs to, as a rule a job. */
    IdTable?: number | null;
    IdObject?: number | null;
    /** The caption of that object. */
    ResourceObject?: string | null;
    ResourceType?: string | null;
    DateStart?: string | null;
    DateEnd?: string | null;
    // From 6.5:
    ResourceFunction?: string | null;
    Address_Delivery?: AddressDetails | null;
    DeliveryAddressNote?: string | null;
    // From 6.6:
    Appointment?: string | null;
  } | null;
  // From 6.3:
  AllowStateChange?: boolean;
  AllowJobView?: boolean;
}
