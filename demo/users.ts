import type { GlobalWebSettings, Right } from '../src/core/records';

/** The signed-in user, as the client gets the record. */
export interface User extends GlobalWebSettings {
  IdUser: number;
  /** The user's own address, 0 for none. */
  IdAddress: number;
  UserName: string;
  UserDisplayName: string;
}

export interface Account {
  user: User;
  password: string;
  /** The code that is asked for beside the password. */
  totp?: string;
  /** Why the server lets the user in no longer. */
  locked?: string;
  /** What the user is there to show, for the list of sign-in names. */
  about: string;
}

const everyRight: Record<Right, boolean> = {
  AllowActivityView: true,
  AllowActivityEdit: true,
  AllowAvailabiltyView: true,
  AllowBarcodeScan: true,
  AllowEditOwnResourceStates: true,
  AllowItemNetValuesView: true,
  AllowLeadEdit: true,
  AllowLoadUnload: true,
  AllowMDAddressView: true,
  AllowMDDocumentView: true,
  AllowMDItemView: true,
  AllowMDOwnerView: true,
  AllowOBUView: true,
  AllowProjectAdd: true,
  AllowProjectDashboardConfig: true,
  AllowProjectView: true,
  AllowPush: true,
  AllowRoomplanView: true,
  AllowServiceAdd: true,
};

const staff = {
  Currencies: [
    { ID: 1, Symbol: '€' },
    { ID: 2, Symbol: 'CHF' },
  ],
  IdCurrencyUser: 1,
  WeightUnit: 'kg',
  LengthUnit: 'cm',
  CategoryBackslashMode: true,
  IszvUser: true,
  IsTimeCardUser: true,
  SendGeoLocationOnTCAStart: false,
  UseAdvancedDashboard: false,
  AvailInclProposal: false,
  UserFilterEnabled: true,
  WorkflowEnabled: true,
};

/** Everybody who can sign in. The passwords open nothing but this demonstration. */
export const accounts: Account[] = [
  {
    password: 'anna-2468',
    about: 'every right, in English',
    user: {
      ...staff,
      ...everyRight,
      IdUser: 1,
      IdAddress: 1,
      IdShortCutUserImage: 1,
      UserName: 'anna',
      UserDisplayName: 'Anna Keller',
      LNG: 1,
      GlobalizeCulture: 'en-GB',
    },
  },
  {
    password: 'jonas-2468',
    about: 'every right, in German',
    user: {
      ...staff,
      ...everyRight,
      IdUser: 2,
      IdAddress: 2,
      IdShortCutUserImage: 2,
      UserName: 'jonas',
      UserDisplayName: 'Jonas Brückner',
      LNG: 0,
      GlobalizeCulture: 'de',
    },
  },
  {
    password: 'marie-2468',
    about: 'every right, in French',
    user: {
      ...staff,
      ...everyRight,
      IdUser: 3,
      IdAddress: 3,
      IdShortCutUserImage: 3,
      UserName: 'marie',
      UserDisplayName: 'Marie Lefèvre',
      LNG: 2,
      GlobalizeCulture: 'fr',
    },
  },
  {
    password: 'clara-2468',
    totp: '135790',
    about: 'every right, signs in with the code 135790',
    user: {
      ...staff,
      ...everyRight,
      IdUser: 4,
      IdAddress: 4,
      IdShortCutUserImage: 4,
      UserName: 'clara',
      UserDisplayName: 'Clara Hoffmann',
      LNG: 1,
      GlobalizeCulture: 'en-US',
    },
  },
  {
    password: 'tom-2468',
    about: 'time card only',
    user: {
      ...staff,
      IdUser: 5,
      IdAddress: 5,
      IdShortCutUserImage: 5,
      UserName: 'tom',
      UserDisplayName: 'Tom Berger',
      LNG: 1,
      GlobalizeCulture: 'en-GB',
    },
  },
  {
    password: 'olivia-2468',
    about: 'a customer from outside, with her own projects',
    user: {
      ...staff,
      IdUser: 6,
      IdAddress: 101,
      UserName: 'olivia',
      UserDisplayName: 'Olivia Sommer',
      LNG: 1,
      GlobalizeCulture: 'en-GB',
      IszvUser: false,
      IsTimeCardUser: false,
      AllowProjectView: true,
      AllowProjectAdd: true,
      AllowMDItemView: true,
      AllowAvailabiltyView: true,
    },
  },
  {
    password: 'Foyer+Saal.2468-DE',
    about: 'the guest of the room-plan page',
    user: {
      ...staff,
      IdUser: 7,
      IdAddress: 0,
      UserName: 'raZevIdaZadev',
      UserDisplayName: 'Room plan',
      LNG: 1,
      GlobalizeCulture: 'en-GB',
      IsTimeCardUser: false,
      AllowRoomplanView: true,
    },
  },
  {
    password: 'peter-2468',
    locked: 'This account is locked. Please ask your administrator.',
    about: 'an account that the server refuses',
    user: {
      ...staff,
      IdUser: 8,
      IdAddress: 6,
      UserName: 'peter',
      UserDisplayName: 'Peter Wolf',
      LNG: 1,
      GlobalizeCulture: 'en-GB',
    },
  },
];
