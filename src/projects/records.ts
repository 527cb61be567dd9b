import type { AddressDetails, ContactDetails } from '../addresses/records';

export interface Stock {
  IdStock: number;
  Caption: string;
}

export interface Category {
  IdCategory: number;
  Caption: string;
  /** A 32-bit ARGB number. */
  Color: number;
}

export interface JobEntry {
  IdJob: number;
  Number: string;
  Caption: string;
}

/** The answer of `projects/details/`. */
export interface ProjectDetails {
  IdProject: number;
  ID: number;
  Number: string;
  Caption: string;
  /** The project's own number. */
  CustomNumber?: string | null;
  StartDate: string;
  EndDate: string;
  ProjectState: { Caption: string };
  Stock: Stock;
  Address_Customer: AddressDetails | null;
  Contact_Customer: ContactDetails | null;
  CurrencySymbol: string;
  /** In the order of the tabs. */
  Jobs: JobEntry[] | null;
  Arranger?: { DisplayName: string } | null;
  Comment?: string | null;
  Category?: Category | null;
  TeamsTeamID?: string;
  TeamsChannelID?: string;
  AllowHeadEdit?: boolean;
  AllowJobAdd?: boolean;
  AllowTimeCardView?: boolean;
  AllowDocumentView?: boolean;
  AllowActivityView?: boolean;
  AllowCostplanView?: boolean;
  AllowCostplanEdit?: boolean;
  AllowDashboardView?: boolean;
}

/** The answer of `Jobs/Details/`. */
export interface JobDetails {
  IdJob: number;
  Number: string;
  Caption: string;
  /** Start of the job. */
  DayTimeOut: string;
  /** End of the job. */
  DayTimeIn: string;
  /** A job of type 3 sells its items. */
  JobState: { Caption: string; IdJobType?: number };
  Stock: Stock;
  Project: { IdProject: number };
  Address_Delivery: AddressDetails | null;
  Contact_Delivery: ContactDetails | null;
  Address_Customer?: AddressDetails | null;
  Contact_Customer?: ContactDetails | null;
  CurrencySymbol: string;
  DeliveryAddressNote?: string | null;
  /** Absolute, or a path on the server. */
  DeliveryNoteSignUrl?: string;
  Arranger?: { DisplayName: string } | null;
  Comment?: string | null;
  Category?: Category | null;
  AllowHeadEdit?: boolean;
  AllowItemView?: boolean;
  AllowItemEdit?: boolean;
  AllowPriceView?: boolean;
  AllowResourceView?: boolean;
  AllowResourceEdit?: boolean;
  AllowResourceAllocationView?: boolean;
  AllowActivityView?: boolean;
  AllowFixedCostView?: boolean;
  AllowFixedCostEdit?: boolean;
  AllowCostplanView?: boolean;
  AllowCostplanEdit?: boolean;
  AllowEditFreeLines?: boolean;
  /** Spelled so by the server. */
  AllowStaffTimeRecoring?: boolean;
}
