import type { AddressDetails, ContactDetails, LeadDetails } from '../addresses';

/** One row of `Activities/List/`. */
export interface ActivityListEntry {
  IdActivity: number;
  Caption?: string | null;
  // For a table, the style "list":
  ActivityType?: string | null;
  StartDate?: string | null;
  EndDate?: string | null;
  /** The party. */
  Address?: string | null;
  /** What the activity is about. */
  Object?: string | null;
  // For a list, the style "compact":
  IdT?: number;
  PreCaption?: string | null;
  PostCaption?: string | null;
}

/** The answer of `Activities/Details/`. */
export interface ActivityDetails {
  IdActivity: number;
  /** 4 is a task and has a task type. */
  IdActivityType: number;
  ActivityType: string;
  IdTaskType?: number | null;
  TaskType?: string | null;
  Caption: string;
  StartDate: string | null;
  EndDate: string | null;
  /** The responsible user. */
  IdUser: number | null;
  User: string;
  /** Caption of the object that the activity is about. */
  ActivityObject?: string | null;
  IdRefObject?: number;
  /** Table id of that object. */
  IdRefType?: number;
  /** The party is an address, alone or with one of its contacts, or a lead. */
  Address: AddressDetails | null;
  Contact: ContactDetails | null;
  Lead?: LeadDetails | null;
  /** HTML, or plain text where it may not be edited. */
  Body: string | null;
  Finalized: boolean;
  AllowEdit?: boolean;
  AllowBodyEdit?: boolean;
}

/** The answer of `Activities/GetFormdata/`: what the form offers to choose from. */
export interface ActivityFormData {
  ActivityTypes?: { IdActivityType: number; Caption: string }[] | null;
  TaskTypes?: { IdTaskType: number; Caption: string }[] | null;
  Users?: { IdUser: number; Caption: string }[] | null;
  /** Where the object that an activity is about can be searched for. */
  Tables?: { Id: number; Caption: string }[] | null;
}

/** The body of `Activities/Save`, with its dates still as dates. */
export interface ActivitySaveRequest {
  /** Only of an activity that exists. */
  IdActivity?: number;
  IdActivityType: number | null;
  IdTaskType?: number | null;
  Caption: string;
  StartDate: Date | null;
  EndDate: Date | null;
  IdUser: number | null;
  IdRefType?: number;
  IdRefObject?: number;
  AllowBodyEdit?: boolean;
  /** Left out where it may not be edited. */
  Body?: string;
  Address: { IdAddress: number } | null;
  Contact: { IdContact: number } | null;
  Lead?: { IdLead: number } | null;
  Finalized: boolean;
}
