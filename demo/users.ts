import type { GlobalWebSettings, Right } from '../src/core/records';
import type { Address } from './data/addresses';
import { AzureSettings } from './standIn.ts';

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

/** Staff have the same id as users, in the address book and for their picture. */
const employee = (id: number, UserName: string, UserDisplayName: string) => ({
  IdUser: id,
  IdAddress: id,
  IdShortCutUserImage: id,
  UserName,
  UserDisplayName,
  LNG: 1,
  GlobalizeCulture: 'en-GB',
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
});

/** Whoever serves the client with this server also writes it into the room plan's page, which signs in by itself. */
export const guestLoginPassword = process.env['GUEST_LOGIN_PASSWORD'] || 'Foyer+Saal.2468-DE';

/** Those who are there to be signed in with. The passwords open nothing but this demonstration. */
export const accounts: Account[] = [
  {
    password: 'anna-2468',
    about: 'every right, in English',
    user: { ...employee(1, 'anna', 'Anna Keller'), ...everyRight },
  },
  {
    password: 'jonas-2468',
    about: 'every right, in German',
    user: { ...employee(2, 'jonas', 'Jonas Brückner'), ...everyRight, LNG: 0, GlobalizeCulture: 'de' },
  },
  {
    password: 'marie-2468',
    about: 'every right, in French; clocks with her position',
    user: {
      ...employee(3, 'marie', 'Marie Lefèvre'),
      ...everyRight,
      LNG: 2,
      GlobalizeCulture: 'fr',
      SendGeoLocationOnTCAStart: true,
    },
  },
  {
    password: 'clara-2468',
    totp: '135790',
    about: 'every right, with the code 135790, a 12-hour clock, a dashboard of views, Teams and SharePoint',
    user: {
      ...employee(4, 'clara', 'Clara Hoffmann'),
      ...everyRight,
      GlobalizeCulture: 'en-US',
      UseAdvancedDashboard: true,
      AzureSettings,
    },
  },
  {
    password: 'tom-2468',
    about: 'time card only',
    user: employee(5, 'tom', 'Tom Berger'),
  },
  {
    password: 'peter-2468',
    locked: 'This account is locked. Please ask your administrator.',
    about: 'refused, since the account is locked',
    user: employee(6, 'peter', 'Peter Wolf'),
  },
  {
    password: 'olivia-2468',
    about: 'a customer, who sees the projects of her own company',
    user: {
      ...employee(1001, 'olivia', 'Olivia Sommer'),
      IdShortCutUserImage: 0,
      IszvUser: false,
      IsTimeCardUser: false,
      AllowProjectView: true,
      AllowProjectAdd: true,
      AllowMDItemView: true,
      AllowAvailabiltyView: true,
    },
  },
  {
    password: guestLoginPassword,
    about: 'the guest of the room-plan page',
    user: {
      ...employee(2001, 'raZevIdaZadev', 'Room plan'),
      IdAddress: 0,
      IdShortCutUserImage: 0,
      IszvUser: false,
      IsTimeCardUser: false,
      AllowRoomplanView: true,
    },
  },
];

/** The rest of the staff clock in at the terminal, whose keypad has digits only. */
export function timeCardAccount({ IdAddress, PrimaryContact }: Address): Account {
  const [name = ''] = PrimaryContact?.Email?.split('@') ?? [];
  return {
    password: '2468',
    about: 'time card only',
    user: employee(IdAddress, name, `${PrimaryContact?.FirstName} ${PrimaryContact?.Surname}`),
  };
}
