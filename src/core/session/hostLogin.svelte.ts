import { getHostWebSettings } from '../../platform/desktopHost';
import { beginSession } from './beginSession';
import { App } from '../app.svelte';
import { sendErrorReport } from '../errorReport';
import { textOrRethrow, type Reason } from '../server/failures';
import { LoginRequestAuthCode, type TokenResponse } from './grants';
import { changeLocation } from '../routing/closeRequests';
import { Aborted } from '../server/transport';
import { byVersion } from '../versions';

const rules = byVersion({
  '6.0': { hasCodes: false },
  '6.7': { hasCodes: true },
});

/** What covers the page while the desktop host signs its user in. */
class HostLogin {
  /** The login under way, with the code or token that the host has handed over for it. */
  attempt = $state.raw<{ ticket: string; requests: AbortController }>();
  readonly isRunning = $derived(this.attempt !== undefined);
  failureText = $state.raw<Reason>('');
}

export const hostLogin = new HostLogin();

/** With whatever the host hands over. Nothing when that is nothing: the page then has to show its login. */
export function signInAtHost(): Promise<boolean> | undefined {
  if (hostLogin.isRunning) return Promise.resolve(false);
  hostLogin.failureText = '';
  const { authcode, token } = getHostWebSettings();
  if (rules.hasCodes) return authcode ? DoLoginWithAuthCodeTicket(authcode) : undefined;
  return token ? LoginWithTCATicket(token) : undefined;
}

export function DoLoginWithAuthCodeTicket(code: string): Promise<boolean> {
  return signIn(code, (signal) => LoginRequestAuthCode(code, { signal }));
}

/** With a token that is ready for use. */
function LoginWithTCATicket(token: string): Promise<boolean> {
  return signIn(token, () => Promise.resolve({ access_token: token }));
}

/** Leaves the location at the session's first screen; the caller has the router enter it. */
async function signIn(
  ticket: string,
  requestGrant: (signal: AbortSignal) => Promise<TokenResponse>,
): Promise<boolean> {
  if (hostLogin.attempt?.ticket === ticket) return false;
  // The host has gone on to somebody else, who must not end up in the session of the one before.
  hostLogin.attempt?.requests.abort();
  const attempt = (hostLogin.attempt = { ticket, requests: new AbortController() });
  const { signal } = attempt.requests;
  hostLogin.failureText = '';
  try {
    // Nobody has typed a name: the session takes that of the user's settings.
    const user = await beginSession({ ...(await requestGrant(signal)), userName: undefined }, { signal });
    const isTimeCardUser = user?.IsTimeCardUser ?? false;
    App.isTerminalLogin = isTimeCardUser;
    changeLocation(firstPlace(isTimeCardUser));
    return true;
  } catch (failure) {
    if (failure instanceof Aborted) return false;
    hostLogin.failureText = textOrRethrow(failure);
    sendErrorReport(String(hostLogin.failureText));
    return false;
  } finally {
    if (hostLogin.attempt === attempt) hostLogin.attempt = undefined;
  }
}

function firstPlace(isTimeCardUser: boolean): string {
  if (App.IszvObjectView) return '/objectdetails';
  if (isTimeCardUser) return '/timetracking';
  // The terminal's page has no dashboard. Its login ends the session again, and says why.
  return App.isTCAHtml ? '/tcalogin?reason=UserNotAllowed' : '/dashboard';
}
