/** A text that the server may leave out, send as null or send empty. */
export type OptionalText = string | null | undefined;

/** An address, a contact or a lead, as `addresses/list` has it. */
export interface AddressListEntry {
  Id: number;
  /** `TableAddress`, `TableContact` or `TableLead` of `e_Table`. */
  IdT: number;
  /** The address that a contact belongs to. */
  IdAddress?: number;
  // For a table, style 1:
  Number?: OptionalText;
  Company?: OptionalText;
  FirstName?: OptionalText;
  LastName?: OptionalText;
  City?: OptionalText;
  // For a list, style 2:
  Caption?: OptionalText;
  PreCaption?: OptionalText;
  PostCaption?: OptionalText;
}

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
  ProjectsPerYear?: number | null;
  BudgetPerYear?: number | null;
  Employees?: number | null;
  Income?: number | null;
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

/** The answer of `Leads/GetFormData/`: what the lead's form offers to choose from. */
export interface LeadFormData {
  SalutationSelection?: { IdSalutation: number; Caption: string }[] | null;
  CountrySelection?: { IdCountry: number; Caption: string }[] | null;
  IndustrySelection?: { IdIndustry: number; Caption: string }[] | null;
  CRMCategorySelection?: { IdCRMCategory: number; Caption: string }[] | null;
}

type LeadTexts =
  | 'Company'
  | 'Name2'
  | 'FirstName'
  | 'Surname'
  | 'Street'
  | 'Zip'
  | 'City'
  | 'Phone'
  | 'Mobile'
  | 'Fax'
  | 'EMail'
  | 'WWWAdress'
  | 'Department'
  | 'Position'
  | 'Comment';

/** The body of `Leads/Save/`. What it does not name stays as it is on the server. */
export interface LeadSaveRequest extends Record<LeadTexts, string | null> {
  /** Only of a lead that exists. */
  IdLead?: number;
  Salutation: { IdSalutation: number; ID: number } | null;
  Country: { IdCountry: number; ID: number } | null;
  Industry: { IdIndustry: number; ID: number } | null;
  CRMCategory: { IdCRMCategory: number; ID: number } | null;
  CRMExtension: {
    IdCRMExtension?: number;
    ID?: number;
    NextBigThing: string | null;
    Source: string | null;
    Recommendation: string | null;
    BudgetPerYear: number | null;
    Income: number | null;
    /** The two counts travel as texts. */
    ProjectsPerYear: string | null;
    Employees: string | null;
  };
}
