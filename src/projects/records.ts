import type { AddressDetails, ContactDetails } from '../addresses';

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

/** One row of `projects/list`. */
export interface ProjectListEntry {
  Id: number;
  /** As CSS reads it. */
  Color?: string | null;
  Caption?: string | null;
  // For a table, style 1:
  Number?: string | null;
  StartDate?: string | null;
  EndDate?: string | null;
  ProjectState?: string | null;
  // For a list, style 2:
  PreCaption?: string | null;
  PostCaption?: string | null;
}

/** The answer of `jobs/getformdata/` for a new job. */
export interface NewJobFormData {
  JobStateSelection?: { Id: number; Caption: string }[] | null;
  StockSelection?: { Id: number; Caption: string }[] | null;
  /** The period that the server proposes. */
  DefaultStartDate?: string | null;
  DefaultEndDate?: string | null;
}

/** An address that was typed in instead of chosen. */
export interface NewAddress {
  Company: string;
  Street: string;
  Zip: string;
  City: string;
  /** The id travels as a text, up to 6.4 on its own. */
  Country: { IdCountry: string | null } | string | null;
  Phone: string;
  Fax: string;
  EMail: string;
  WWWAdress: string;
  PrimaryContact: { FirstName: string; Surname: string };
}

/** The body of `Jobs/Save/` for a new project with its first job. `Day` is a date, or its text on arrival. */
export interface JobSaveRequest<Day = Date> {
  Caption: string;
  JobState: { IdJobState: number | null; ID: number | null };
  /** Left out where there is no site. */
  Stock?: { IdStock: number; ID: number };
  DayTimeOut: Day;
  DayTimeIn: Day;
  Address_Delivery: { IdAddress: number } | NewAddress | null;
  Contact_Delivery: { IdContact: number } | null;
  Project: {
    Caption: string;
    Address_Customer: { IdAddress: number } | null;
    Contact_Customer: { IdContact: number } | null;
  };
}
