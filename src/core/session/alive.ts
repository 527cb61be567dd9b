import { exclusively } from '../../platform/locks';
import { App } from '../app.svelte';
import { beginSession } from './beginSession';
import { LoginRequest, RefreshTokenLoginRequest, type GrantOptions, type TokenResponse } from './grants';
import type { GlobalWebSettings } from '../records';
import { hasIdledOut, idleTimeLeft, lastUseTime, RunKeepAliveTimer } from './idleTime';
import { getAccessToken, sessionSignal, store } from './loginData';
import { LoggedOut, longestWait, RequestFailure, sendToApi } from '../server/transport';
import { forgetPassword, getRememberedPassword } from './password';

/**
 * Before every request and every screen: is there a session, renewed on the way where that is due? A renewal for
 * a request in the background is no sign of a user at work.
 */
export async function isAccesTokenAlive({ isBackground = false } = {}): Promise<boolean> {
  if (!lastUseTime()) return App.useAnonymousLogin && (await LoginAnonymousWait());
  // First of all: a renewal would open the account to whoever comes to the device hours later.
  if (hasIdledOut()) return false;

  const refreshToken = App.readLocal('refreshToken');
  const validUntil = Number(App.readLocal('validUntil'));
  if (validUntil > 0 && Date.now() > validUntil && refreshToken) return renewSession(isBackground);
  if (!App.currentRouterActive) return false;

  if (Date.now() - lastUseTime() >= App.timeOutCredentials) {
    const signsInAgain = App.isMobileApp && App.readLocal('saveCredentials') === 'true';
    if (signsInAgain || refreshToken) return renewSession(isBackground);
    return App.useAnonymousLogin && (await LoginAnonymousWait());
  }
  if (!App.useAnonymousLogin) RunKeepAliveTimer();
  return true;
}

let renewal: Promise<boolean> | undefined;

/**
 * One renewal at a time, whoever asks and in whichever tab: a refresh token serves once. Throws when the server
 * cannot be reached, since that is no reason to end the session.
 */
function renewSession(isBackground: boolean): Promise<boolean> {
  renewal ??= renewInTurn(isBackground).finally(() => (renewal = undefined));
  return renewal;
}

/** The time limit includes the wait for other tabs. Otherwise, with a silent server, the tabs' waits would add up. */
async function renewInTurn(isBackground: boolean): Promise<boolean> {
  const token = getAccessToken();
  const session = sessionSignal();
  const patience = new AbortController();
  const { signal } = patience;
  const giveUp = () => patience.abort();
  const timer = setTimeout(giveUp, longestWait);
  session.addEventListener('abort', giveUp);
  const renew = async () => {
    // Another tab was first.
    if (getAccessToken() !== token) return getAccessToken() !== '';
    return AutoReEnterLogin(token, { isBackground, signal });
  };
  try {
    return await exclusively('renewal', App.GeneratedLocalStorage, signal, renew);
  } catch (failure) {
    if (session.aborted) throw new LoggedOut();
    throw signal.aborted ? new RequestFailure(0, 'timeout') : failure;
  } finally {
    clearTimeout(timer);
    session.removeEventListener('abort', giveUp);
  }
}

/** Nothing when the server has refused. Any other failure, such as a portal's page for an answer, is thrown on. */
async function unlessRefused<Answer>(request: Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await request;
  } catch (failure) {
    if (failure instanceof RequestFailure && [400, 401, 403].includes(failure.status)) return undefined;
    throw failure;
  }
}

async function AutoReEnterLogin(token: string, options: GrantOptions): Promise<boolean> {
  const grant = await unlessRefused(requestNewToken(options));
  // By plain http two tabs may have had their turn at once, with the same refresh token: the other's new one is on its way.
  if (!grant) await new Promise((resolve) => setTimeout(resolve, 1000));
  // Whoever has logged out meanwhile stays logged out.
  if (getAccessToken() !== token) return getAccessToken() !== '';
  if (!grant) return false;

  // The old refresh token is spent: whatever happens next, only these can renew the session.
  store('accessToken', grant.access_token);
  store('validUntil', grant.validUntil ?? 0);
  // Where nobody is signed out for being idle, the entry is the age of the credentials.
  if (!options.isBackground || idleTimeLeft() === undefined) store('lastUseTime', Date.now());
  if (grant.refresh_token) {
    store('refreshToken', grant.refresh_token);
    await forgetPassword();
  }
  const user = await unlessRefused(
    sendToApi<GlobalWebSettings | null>('common/getwebsettings', grant.access_token, options),
  );
  if (user === undefined || !getAccessToken()) return false;
  store('isTimeCardUser', user?.IsTimeCardUser ?? false);
  return true;
}

async function requestNewToken(options: GrantOptions): Promise<TokenResponse | undefined> {
  const refreshToken = App.readLocal('refreshToken');
  if (refreshToken) return RefreshTokenLoginRequest(refreshToken, options);
  const password = await getRememberedPassword();
  return password === undefined
    ? undefined
    : LoginRequest(App.readLocal('lastUserName'), password, '', options);
}

let guestLogin: Promise<boolean> | undefined;

/**
 * The room plan signs in as the server's guest, with the password that the deployment writes into its page. Throws when
 * that fails: nobody else could sign in there.
 */
export function LoginAnonymousWait(): Promise<boolean> {
  guestLogin ??= (async () => {
    const password = document.documentElement.dataset['guestLoginPassword'] ?? '';
    const { access_token } = await LoginRequest('raZevIdaZadev', password);
    // The guest is never renewed, only signed in again.
    await beginSession({ access_token });
    return true;
  })().finally(() => (guestLogin = undefined));
  return guestLogin;
}
