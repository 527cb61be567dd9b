import { phone, type PhoneStorage } from '../../platform/phone';
import { App } from '../app.svelte';
import { e_Table } from '../enumerations';
import { pageMessage } from '../pageMessage.svelte';

/** What a login gives the session to keep. */
export interface LogInData {
  access_token: string;
  /** Nothing or 0 when the token has no known end. */
  validUntil?: number;
  refresh_token?: string;
  userName: string;
  /** The phone app of an older server signs in again with it. */
  userPassword?: string;
  saveCredentials: boolean;
  CompanyName: string | null;
  isTimeCardUser: boolean;
}

/** '' when nobody is signed in. */
export function getAccessToken(): string {
  return App.readLocal('accessToken');
}

/** Goes beside the token into the addresses of pictures, downloads and prints. */
export function getAccessKey(): string {
  return App.GlobalWebSettings?.AccessKey ?? '';
}

export function store(key: string, value: string | number | boolean | null): void {
  App.GeneratedLocalStorage.setItem(key, String(value));
}

let endedSessions = 0;
let session = new AbortController();

/** Another one after each log-out; a renewal keeps it. */
export function sessionNumber(): number {
  return endedSessions;
}

/** Aborted when the present session ends, for whatever would outlive its screen and reach the next user. */
export function sessionSignal(): AbortSignal {
  return session.signal;
}

/** This page is done with its session, whatever the storage holds by now. */
export function letSessionGo(): void {
  const ended = session;
  endedSessions++;
  session = new AbortController();
  ended.abort();
  pageMessage.clear();
}

export async function setLogInDataLocalStorage(data: LogInData): Promise<void> {
  store('accessToken', data.access_token);
  store('validUntil', data.validUntil ?? 0);
  const isAnotherUser = App.readLocal('lastUserName') !== data.userName;
  if (isAnotherUser) {
    for (const table of [e_Table.TableAddress, e_Table.TableProject, e_Table.TableItem]) {
      store(`UserFilter_${table}`, 0);
    }
    store('azureIntegration', '');
  }
  store('isTimeCardUser', data.isTimeCardUser);
  store('companyName', data.CompanyName);
  store('lastUseTime', Date.now());
  store('lastUserName', data.userName);
  store('saveCredentials', data.saveCredentials);
  store('refreshToken', data.refresh_token ?? '');
  // A phone keeps the Microsoft tokens there.
  if (isAnotherUser) await atSafePlace((place) => place.set('azureIntegration', ''));
  // A refresh token signs in again without the password.
  if (data.refresh_token || !data.saveCredentials || !data.userPassword) await forgetPassword();
  else await rememberPassword(data.userPassword);
}

const entriesOfSession = [
  'accessToken',
  'validUntil',
  'refreshToken',
  'isTimeCardUser',
  'companyName',
  'lastUseTime',
  'saveCredentials',
];

export async function clearLogInDataLocalStorage(): Promise<void> {
  letSessionGo();
  // A tab that hears late of another's log-out would also end the session that has begun there since.
  if (getAccessToken()) for (const key of entriesOfSession) store(key, null);
  await forgetPassword();
}

/** A phone whose safe place for passwords is out of order still lets its user in and out. */
async function atSafePlace<Result>(work: (place: PhoneStorage) => Promise<Result>) {
  try {
    return phone && (await work(phone.credentials));
  } catch (error) {
    reportError(error);
    return undefined;
  }
}

async function rememberPassword(password: string): Promise<void> {
  await atSafePlace((place) => place.set('lastUserPassword', cryptPassword(password)));
}

export async function forgetPassword(): Promise<void> {
  App.GeneratedLocalStorage.removeItem('lastUserPassword');
  await atSafePlace((place) => place.remove('lastUserPassword'));
}

/** Nothing when none was ever stored. Older installations kept it in the app's own storage. */
export async function getRememberedPassword(): Promise<string | undefined> {
  const kept = await atSafePlace((place) => place.get('lastUserPassword'));
  const text = kept ?? App.readLocal('lastUserPassword');
  return text ? decryptPassword(text) : undefined;
}

const passwordOffset = 23;

/** Keeps a password from being read in passing; what protects it is the store that holds it. */
function cryptPassword(password: string): string {
  return Array.from({ length: password.length }, (_, index) =>
    (password.charCodeAt(index) + passwordOffset).toString(16),
  ).join('-');
}

function decryptPassword(text: string): string {
  if (!text) return '';
  return String.fromCharCode(...text.split('-').map((code) => parseInt(code, 16) - passwordOffset));
}

/** A page in a browser ends its session when nobody has used it for a while. */
const endsWhenIdle = !App.isMobileApp && !App.useAnonymousLogin && App.TCAModeClientType !== 'TCADashboard';

export function lastUseTime(): number {
  return Number(App.readLocal('lastUseTime'));
}

/** Milliseconds until the idle session ends; nothing when there is no session that could. */
export function idleTimeLeft(): number | undefined {
  const lastUse = lastUseTime();
  return endsWhenIdle && lastUse ? lastUse + App.timeOutUserInactive - Date.now() : undefined;
}

export function hasIdledOut(): boolean {
  return (idleTimeLeft() ?? Infinity) <= 0;
}

/** The user has done something. All tabs read the same entry, so work in one of them keeps the others. */
export function noteActivity(): void {
  // In the phone app the entry is the age of the credentials.
  if (App.isMobileApp || !lastUseTime()) return;
  // A tap after the time has run out must not revive the session.
  if (!hasIdledOut() && Date.now() - lastUseTime() > 1000) store('lastUseTime', Date.now());
}
