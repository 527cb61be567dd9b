/** What every save answers. `ErrorMessages` names the refused inputs by their `data-serialize` names. */
export interface SaveResponse {
  Success: boolean;
  Message?: string | null;
  ErrorMessages?: Record<string, string> | null;
  ID?: number | null;
}

/** The server's settings, given to anybody by `Common/GetGlobalWebSettings`. */
export interface GlobalServerWebSettings {
  WebApiVersion?: string;
  CompanyName?: string | null;
  WebAppEnabled?: boolean;
  TimeCardEnabled?: boolean;
  OnlyRFIDTimeCardLogin?: boolean;
  ShowTimeCardUserList?: boolean;
  SAMLAuthEnabled?: boolean;
  CustomizingEnabled: boolean;
  MultisiteEnabled?: boolean;
}

export interface Currency {
  ID: number;
  Symbol: string;
}

/** The rights of a user. One that is missing counts as false. */
export type Right =
  | 'AllowActivityView'
  | 'AllowActivityEdit'
  | 'AllowAvailabiltyView'
  | 'AllowBarcodeScan'
  | 'AllowEditOwnResourceStates'
  | 'AllowItemNetValuesView'
  | 'AllowLeadEdit'
  | 'AllowLoadUnload'
  | 'AllowMDAddressView'
  | 'AllowMDDocumentView'
  | 'AllowMDItemView'
  | 'AllowMDOwnerView'
  | 'AllowOBUView'
  | 'AllowProjectAdd'
  | 'AllowProjectDashboardConfig'
  | 'AllowProjectView'
  | 'AllowPush'
  | 'AllowRoomplanView'
  | 'AllowServiceAdd';

/** The signed-in user's settings from `common/getwebsettings`; before a login only language and culture. */
export interface GlobalWebSettings extends Partial<Record<Right, boolean>> {
  /** 0 German, 1 English, 2 French, anything above English. */
  LNG: number;
  GlobalizeCulture: string | null;
  UserDisplayName?: string;
  UserName?: string;
  IdUser?: number;
  IdAddress?: number;
  AccessKey?: string;
  IdShortCutUserImage?: number;
  Currencies?: Currency[];
  IdCurrencyUser?: number;
  WeightUnit?: string;
  LengthUnit?: string;
  CategoryBackslashMode?: boolean;
  IsTimeCardUser?: boolean;
  IszvUser?: boolean;
  SendGeoLocationOnTCAStart?: boolean;
  UseAdvancedDashboard?: boolean;
  AvailInclProposal?: boolean;
  UserFilterEnabled?: boolean;
  WorkflowEnabled?: boolean;
  AzureSettings?: { TenantID: string; ApplicationID: string };
}
