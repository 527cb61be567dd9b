import { App } from '../app.svelte';
import { e_Table } from '../enumerations';
import { pageMessage } from '../pageMessage.svelte';
import { atSafePlace, forgetPassword, rememberPassword } from './password';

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

class Session extends AbortController {
  readonly objects = new Map<new () => unknown, unknown>();
}

let endedSessions = 0;
let session = new Session();

/** A number that changes with each log-out, but not with a renewal. */
export function sessionNumber(): number {
  return endedSessions;
}

/** Aborted when the present session ends, for whatever would outlive its screen and reach the next user. */
export function sessionSignal(): AbortSignal {
  return session.signal;
}

/**
 * The one object of this class that the present session has, for what several screens share and the next user must not
 * get.
 */
export function ofSession<Shared>(Class: new () => Shared): Shared {
  const object = (session.objects.get(Class) as Shared | undefined) ?? new Class();
  session.objects.set(Class, object);
  return object;
}

/** Whoever signs in after a log-out on purpose begins anew. */
export const userNow = () =>
  [App.AccessServer, App.readLocal('lastUserName'), App.readLocal('signedOutAt')].join(' ');

/**
 * Ends the session for this page alone: late answers are dropped, and what takes `sessionSignal` stops. The storage is
 * left as it is, since another tab may have begun the next session there.
 */
export function letSessionGo(): void {
  const ended = session;
  endedSessions++;
  session = new Session();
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
  }
  store('isTimeCardUser', data.isTimeCardUser);
  store('companyName', data.CompanyName);
  store('lastUseTime', Date.now());
  store('lastUserName', data.userName);
  store('saveCredentials', data.saveCredentials);
  store('refreshToken', data.refresh_token ?? '');
  if (isAnotherUser) await forgetMicrosoftTokens();
  // A refresh token signs in again without the password.
  if (data.refresh_token || !data.saveCredentials || !data.userPassword) await forgetPassword();
  else await rememberPassword(data.userPassword);
}

/** A phone keeps them at its safe place. */
export async function forgetMicrosoftTokens(): Promise<void> {
  store('azureIntegration', '');
  await atSafePlace((place) => place.set('azureIntegration', ''));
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
