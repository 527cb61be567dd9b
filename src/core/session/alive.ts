import { exclusively } from '../../platform/locks';
import { App } from '../app.svelte';
import { LoginRequest, RefreshTokenLoginRequest, type TokenResponse } from './grants';
import type { GlobalServerWebSettings, GlobalWebSettings } from '../records';
import {
  forgetPassword,
  getAccessToken,
  getRememberedPassword,
  idleTimeLeft,
  keepLogin,
  lastUseTime,
  store,
} from './loginData';
import { RequestFailure, sendToApi } from '../transport';

/** Before every request and every screen: is there a session, renewed on the way where that is due? */
export async function isAccesTokenAlive(): Promise<boolean> {
  if (!lastUseTime()) return App.useAnonymousLogin && (await LoginAnonymousWait());

  const refreshToken = App.readLocal('refreshToken');
  const validUntil = Number(App.readLocal('validUntil'));
  if (validUntil > 0 && Date.now() > validUntil && refreshToken) return renewSession();
  if (!App.currentRouterActive) return false;
  if ((idleTimeLeft() ?? 1) <= 0) return false;

  if (Date.now() - lastUseTime() >= App.timeOutCredentials) {
    const signsInAgain = App.isMobileApp && App.readLocal('saveCredentials') === 'true';
    if (signsInAgain || refreshToken) return renewSession();
    return App.useAnonymousLogin && (await LoginAnonymousWait());
  }
  if (!App.useAnonymousLogin) RunKeepAliveTimer();
  return true;
}

/** From now on the server hears every half minute that the user is still there. */
export function RunKeepAliveTimer(): void {
  // The desktop program does so for the time card that it embeds.
  if (App.TCAModeClientType !== 'TCADashboard') App.keepAliveTimerActive = true;
}

export function StoppKeepAliveTimer(): void {
  App.keepAliveTimerActive = false;
}

let renewal: Promise<boolean> | undefined;

/**
 * One renewal at a time, whoever asks and in whichever tab: a refresh token serves once. Throws when the server
 * cannot be reached, since that is no reason to end the session.
 */
function renewSession(): Promise<boolean> {
  const token = getAccessToken();
  renewal ??= exclusively('renewal', App.GeneratedLocalStorage, async () => {
    // Another tab was first.
    if (getAccessToken() !== token) return getAccessToken() !== '';
    return AutoReEnterLogin(token);
  }).finally(() => (renewal = undefined));
  return renewal;
}

/** A grant whose second step has failed, for the next attempt: the refresh token that it took is spent. */
let unfinished: { token: string; grant: TokenResponse | undefined } | undefined;

async function AutoReEnterLogin(token: string): Promise<boolean> {
  try {
    if (unfinished?.token !== token) unfinished = { token, grant: await requestNewToken() };
    const { grant } = unfinished;
    if (!grant) return false;
    const user = await sendToApi<GlobalWebSettings>('common/getwebsettings', grant.access_token);
    // Whoever has logged out meanwhile stays logged out.
    if (getAccessToken() !== token) return getAccessToken() !== '';
    store('accessToken', grant.access_token);
    store('validUntil', grant.validUntil ?? 0);
    store('isTimeCardUser', user.IsTimeCardUser ?? false);
    store('lastUseTime', Date.now());
    if (grant.refresh_token) {
      store('refreshToken', grant.refresh_token);
      await forgetPassword();
    }
    return true;
  } catch (failure) {
    if (failure instanceof RequestFailure && failure.status >= 400 && failure.status < 500) return false;
    throw failure;
  }
}

async function requestNewToken(): Promise<TokenResponse | undefined> {
  const refreshToken = App.readLocal('refreshToken');
  if (refreshToken) return RefreshTokenLoginRequest(refreshToken);
  const password = await getRememberedPassword();
  return password === undefined ? undefined : LoginRequest(App.readLocal('lastUserName'), password);
}

/** Both settings records for a new token, and what the session keeps of them. */
export async function completeLogin(grant: TokenResponse) {
  const user = await sendToApi<GlobalWebSettings>('common/getwebsettings', grant.access_token);
  const server = await sendToApi<GlobalServerWebSettings>('Common/GetGlobalWebSettings', grant.access_token);
  await keepLogin({ ...grant, userName: user.UserName ?? '' }, server, user);
  return { user, server };
}

let guestLogin: Promise<boolean> | undefined;

/** The room plan signs in as the server's guest, with the password that the deployment writes into its page. */
export function LoginAnonymousWait(): Promise<boolean> {
  guestLogin ??= (async () => {
    const password = document.documentElement.dataset['guestLoginPassword'] ?? '';
    try {
      const { access_token } = await LoginRequest('raZevIdaZadev', password);
      // The guest is never renewed, only signed in again.
      await completeLogin({ access_token });
      return true;
    } catch (failure) {
      if (failure instanceof RequestFailure) return false;
      throw failure;
    }
  })().finally(() => (guestLogin = undefined));
  return guestLogin;
}
