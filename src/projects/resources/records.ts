export const e_ResourceType = { Staff: 1, Vehicle: 2, Generic: 3 } as const;

/** One row of `Resources/List2Object/`: something that a job needs, such as two riggers or a van. */
export interface ResourceFunctionListRow {
  IdResourceFunctionAllocation: number;
  /** The name of the kind. */
  Type?: string | null;
  /** The name of the function. */
  Caption?: string | null;
  Qty?: number | null;
  StartDate?: string | null;
  EndDate?: string | null;
  Rate?: string | null;
  // From 6.7:
  TotalPrice?: number | null;
  TotalCosts?: number | null;
}

/** What is billed for a day, an hour and a kilometre, and what each costs the company itself. */
export interface RatePrices {
  DayPayment: number;
  FixedCostDayPayment: number;
  HourPayment: number;
  FixedCostHourPayment: number;
  DistancePayment: number;
  FixedCostDistancePayment: number;
}

export interface RateValues extends RatePrices {
  DaysInAction: number;
  HoursInAction: number;
  DistanceInAction: number;
}

/** Numbers as the server gives them: from 6.7, and only to those who may see prices. */
export type Given<Numbers> = { [Name in keyof Numbers]?: number | null };

/** A person, vehicle or generic resource that is assigned to a function. */
export interface ResourceAllocation {
  IdResourceAllocation: number;
  IdResourceAllocationState?: number | null;
  State?: string | null;
  /** Of the state. */
  Color?: string | null;
  Caption?: string | null;
  Qty?: number | null;
  /** Null or 0 without an address. */
  IdAddress?: number | null;
  /** An address of type 3 can send several people. */
  IdAddressResourceType?: number | null;
}

/** The answer of `Resources/Details/`. */
export interface ResourceFunctionAllocation extends Given<RateValues> {
  IdResourceFunctionAllocation: number;
  /** An `e_ResourceType`. */
  IdResourceType: number;
  ResourceType?: string | null;
  IdResourceFunction?: number | null;
  ResourceFunction?: string | null;
  /** The quantity. */
  Factor?: number | null;
  DateStart?: string | null;
  DateEnd?: string | null;
  IdResourceRate?: number | null;
  ResourceRate?: string | null;
  AllocationList?: ResourceAllocation[] | null;
  TotalPrice?: number | null;
  TotalCosts?: number | null;
  AllowEdit?: boolean;
  AllowAllocationEdit?: boolean;
  AllowPriceView?: boolean;
  AllowPriceEdit?: boolean;
}

export interface ResourceAllocationState {
  IdResourceAllocationState: number;
  Caption: string;
}

interface ResourceRateOption extends Given<RatePrices> {
  IdResourceRate: number;
  Caption: string;
}

/** The answer of `Resources/GetFormData/`. */
export interface ResourceFormData {
  /** Of the kind that was asked for. */
  ResourceFunctionSelection?: { IdResourceFunction: number; Caption: string }[] | null;
  /** Of the function that was asked for, else of the first. */
  ResourceRateSelection?: ResourceRateOption[] | null;
  ResourceAllocationStateSelection?: ResourceAllocationState[] | null;
  DefaultStartDate?: string | null;
  DefaultEndDate?: string | null;
  AllowGenericResource?: boolean;
  AllowPriceEdit?: boolean;
}

/** The body of `Resources/Save/`. `Day` is a date, or its text on arrival. */
export interface ResourceSaveRequest<Day = Date> extends Given<RateValues> {
  // The server takes these three as texts.
  IdResourceFunction: string | null;
  Factor: string;
  IdResourceRate: string | null;
  DateStart: Day;
  DateEnd: Day;
  IdObject: number;
  IdTable: number;
  // Only of an existing function:
  IdResourceType?: number;
  IdResourceFunctionAllocation?: number;
  /** Says that the prices and amounts are sent; without it the server takes those of the rate. */
  SetPrices?: true;
}

export type AssignedResource = { IdAddress: number } | { IdVehicle: number } | { IdGenericResource: number };

/** The body of `Resources/SaveAllocation/`: a new allocation, or another quantity for an existing one. */
export type ResourceAllocationSaveRequest =
  | (AssignedResource & {
      Factor: number;
      ResourceFunctionAllocation: { IdResourceFunctionAllocation: number };
    })
  | { IdResourceAllocation: number; Factor: number; IdAddress: number | null };

/** One row of `vehicle/list/` and `genericresources/list`. */
export interface ResourceListEntry {
  Id: number;
  IdT?: number;
  Caption?: string | null;
  PreCaption?: string | null;
  PostCaption?: string | null;
}
