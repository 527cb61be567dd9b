import { phone } from '../platform/phone';
import { App } from './app.svelte';
import { e_Table } from './enumerations';

/** What a login gives the session to keep. */
export interface LogInData {
  access_token: string;
  /** Seconds; nothing or 0 when the token has no known end. */
  expires_in?: number;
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

/** The moment at which a token that lives so many seconds from now on ends; 0 when that is not known. */
export function endOfToken(seconds = 0): number {
  return seconds > 0 ? Date.now() + seconds * 1000 : 0;
}

export async function setLogInDataLocalStorage(data: LogInData): Promise<void> {
  store('accessToken', data.access_token);
  store('validUntil', endOfToken(data.expires_in));
  if (App.readLocal('lastUserName') !== data.userName) {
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
  // A refresh token signs in again without the password.
  if (data.refresh_token || !data.saveCredentials || !data.userPassword) await forgetPassword();
  else await phone?.credentials.set('lastUserPassword', cryptPassword(data.userPassword));
}

export async function clearLogInDataLocalStorage(): Promise<void> {
  const entries = [
    'accessToken',
    'validUntil',
    'refreshToken',
    'isTimeCardUser',
    'companyName',
    'lastUseTime',
  ];
  for (const key of [...entries, 'saveCredentials']) store(key, null);
  await forgetPassword();
}

export async function forgetPassword(): Promise<void> {
  App.GeneratedLocalStorage.removeItem('lastUserPassword');
  await phone?.credentials.remove('lastUserPassword');
}

/** Nothing when none was ever stored; installations of old kept it in the app's own storage. */
export async function getRememberedPassword(): Promise<string | undefined> {
  const text = (await phone?.credentials.get('lastUserPassword')) ?? App.readLocal('lastUserPassword');
  return text ? decryptPassword(text) : undefined;
}

const passwordOffset = 23;

/** Keeps a password from being read in passing; what protects it is the store that holds it. */
export function cryptPassword(password: string): string {
  return Array.from({ length: password.length }, (_, index) =>
    (password.charCodeAt(index) + passwordOffset).toString(16),
  ).join('-');
}

export function decryptPassword(text: string): string {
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

/** The user has done something. All tabs read the same entry, so work in one of them keeps the others. */
export function noteActivity(): void {
  // In the phone app the entry is the age of the credentials.
  if (App.isMobileApp || !lastUseTime()) return;
  // A tap after the time has run out must not revive the session.
  if ((idleTimeLeft() ?? Infinity) > 0 && Date.now() - lastUseTime() > 1000) store('lastUseTime', Date.now());
}
