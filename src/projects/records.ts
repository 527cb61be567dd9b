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
  /** Not every server names its id. */
  ProjectState: { Caption: string; IdProjectState?: number };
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
  JobState: { Caption: string; IdJobState?: number; IdJobType?: number };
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

/** An entry of a list to choose from. */
export interface SelectionEntry {
  Id: number;
  Caption: string;
}

/** A record knows it by `IdCategory`, a save by `Id`. */
interface CategoryEntry extends SelectionEntry {
  IdCategory: number;
  /** As CSS reads it. */
  Color?: string | null;
}

/** What the heads of projects and jobs both offer. */
export interface HeadFormData {
  StockSelection?: SelectionEntry[] | null;
  CategorySelection?: CategoryEntry[] | null;
}

/** The answer of `Projects/GetFormData/`. */
export interface ProjectFormData extends HeadFormData {
  ProjectStateSelection?: SelectionEntry[] | null;
}

/** The answer of `jobs/GetFormData/` for a job that exists. */
export interface JobFormData extends HeadFormData {
  JobStateSelection?: SelectionEntry[] | null;
  VatTypeSelection?: { IdVatType: number; Caption: string }[] | null;
}

/** The answer of `jobs/getformdata/` for a new job. */
export interface NewJobFormData extends Pick<JobFormData, 'JobStateSelection' | 'StockSelection'> {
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
  /** With a new job the id is a number. With a new project it travels as a text, up to 6.4 on its own. */
  Country: { IdCountry: string | null } | string | number | null;
  Phone: string;
  Fax: string;
  EMail: string;
  WWWAdress: string;
  PrimaryContact: { FirstName: string; Surname: string };
}

/** What the saves of projects and jobs have in common. */
export interface HeadSaveRequest {
  Caption: string;
  /** Where there is no site, a head sends it empty and a new job not at all. */
  Stock?: { IdStock?: number; ID?: number };
  Category?: { IdCategory: number };
}

interface Customer {
  Address_Customer: { IdAddress: number } | null;
  Contact_Customer: { IdContact: number } | null;
}

/** The body of `Projects/Save/`. */
export interface ProjectSaveRequest extends HeadSaveRequest, Customer {
  IdProject: number;
  ProjectState: { IdProjectState: number | null; ID: number | null };
}

/**
 * The body of `Jobs/Save/`: a job's head, a new job, or a new project with its first job. `Day` is a date, or its text
 * on arrival.
 */
export interface JobSaveRequest<Day = Date | null> extends HeadSaveRequest {
  /** Only of a job that exists. */
  IdJob?: number;
  JobState: { IdJobState: number | null; ID: number | null };
  DayTimeOut: Day;
  DayTimeIn: Day;
  Address_Delivery: { IdAddress: number } | NewAddress | null;
  Contact_Delivery: { IdContact: number } | null;
  Project: { IdProject: number; ID?: number } | (Customer & { Caption: string });
}

/** One row of `TimeCard/List2Object/`. */
export interface ProjectTimeRecordEntry {
  WorkingDate?: string | null;
  /** Ready to be shown. */
  Duration?: string | number | null;
  /** The person. */
  Name?: string | null;
  WorkType?: string | null;
  Comment?: string | null;
}

/** One row of `Appointments/List/`. */
export interface JobAppointmentEntry {
  Caption?: string | null;
  StartDate?: string | null;
  EndDate?: string | null;
  /** For a table, the style "list". */
  Type?: string | null;
  /** For a list, the style "compact". */
  PreCaption?: string | null;
}

/** One row of `Reports/List/`. */
export interface ReportListEntry {
  IdReport: number;
  Caption?: string | null;
  PreCaption?: string | null;
  PostCaption?: string | null;
}

/** The answer of `DMS/Details`: where a project's documents lie. */
export interface DMSDetails {
  /** 1 is a SharePoint library, which the parameters name: site, drive and folder. */
  ProviderType: number;
  Parameter1?: string | null;
  Parameter2?: string | null;
  Parameter3?: string | null;
}
