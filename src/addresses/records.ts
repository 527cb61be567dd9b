/** A text that the server may leave out, send as null or send empty. */
export type OptionalText = string | null | undefined;

export interface Country {
  IdCountry: number;
  Caption: string;
  /** 2 puts a place as city, county and zip, 3 as city, state and zip, any other as zip and city. */
  IdAddressFormat: number;
}

export interface ContactDetails {
  IdContact: number;
  FirstName?: OptionalText;
  MiddleName?: OptionalText;
  Surname?: OptionalText;
  Phone?: OptionalText;
  Mobile?: OptionalText;
  PhonePrivate?: OptionalText;
  Fax?: OptionalText;
  /** Written unlike the address's `EMail`. */
  Email?: OptionalText;
}

/** What the server knows of an address or a lead as a customer. */
export interface CRMExtension {
  IdCRMExtension: number;
  ID: number;
  CRMState?: OptionalText;
  ContactMethod?: OptionalText;
  NextBigThing?: OptionalText;
  Source?: OptionalText;
  Recommendation?: OptionalText;
  ProjectsPerYear?: number;
  BudgetPerYear?: number;
  Employees?: number;
  Income?: number;
}

/** What addresses and leads have in common. */
interface PartyDetails {
  Company?: OptionalText;
  Name2?: OptionalText;
  Street?: OptionalText;
  Street2?: OptionalText;
  Zip?: OptionalText;
  City?: OptionalText;
  County?: OptionalText;
  State?: OptionalText;
  Country?: Country | null;
  Phone?: OptionalText;
  Mobile?: OptionalText;
  PhoneCompany?: OptionalText;
  Fax?: OptionalText;
  EMail?: OptionalText;
  WWWAdress?: OptionalText;
  Department?: OptionalText;
  Position?: OptionalText;
  Comment?: OptionalText;
  Industry?: { IdIndustry: number; ID: number; Caption: string } | null;
  CRMCategory?: { IdCRMCategory: number; ID: number; Caption: string } | null;
  CRMExtension?: CRMExtension | null;
  AllowActivitiesView?: boolean;
  AllowTimelineView?: boolean;
  AllowCRMView?: boolean;
  AllowCRMDashboard?: boolean;
}

export interface AddressDetails extends PartyDetails {
  IdAddress: number;
  Number?: string | number;
  PrimaryContact?: ContactDetails | null;
  /** Begins with the contact that the request named. */
  Contacts?: ContactDetails[] | null;
}

export interface LeadDetails extends PartyDetails {
  IdLead: number;
  Salutation?: { IdSalutation: number; ID: number } | null;
  FirstName?: OptionalText;
  Surname?: OptionalText;
}
