import type { AddressDetails, ContactDetails, LeadDetails } from '../addresses/records';

/** The answer of `Activities/Details/`. */
export interface ActivityDetails {
  IdActivity: number;
  /** 4 is a task and has a task type. */
  IdActivityType: number;
  ActivityType: string;
  IdTaskType?: number;
  TaskType?: string;
  Caption: string;
  StartDate: string;
  EndDate: string;
  /** The responsible user. */
  IdUser: number;
  User: string;
  /** Caption of the object that the activity is about. */
  ActivityObject?: string;
  IdRefObject?: number;
  /** Table id of that object. */
  IdRefType?: number;
  /** The party is an address, alone or with one of its contacts, or a lead. */
  Address: AddressDetails | null;
  Contact: ContactDetails | null;
  Lead?: LeadDetails | null;
  /** HTML. */
  Body: string;
  Finalized: boolean;
  AllowEdit?: boolean;
  AllowBodyEdit?: boolean;
}
