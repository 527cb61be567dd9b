import { getHostWebSettings } from '../../platform/desktopHost';
import { completeLogin } from './alive';
import { App } from '../app.svelte';
import { sendErrorReport } from '../errorReport';
import { getAjaxErrorText } from '../failures';
import { LoginRequestAuthCode, type TokenResponse } from './grants';
import { setCustomizing, SettingsAfterInitialize } from '../settings';
import { RequestFailure } from '../transport';
import { byVersion } from '../versions';

const rules = byVersion({
  '6.0': { hasCodes: false },
  '6.7': { hasCodes: true },
});

/** What covers the page while the desktop host signs its user in. */
class HostLogin {
  isRunning = $state(false);
  failureText = $state('');
}

export const hostLogin = new HostLogin();

/** With whatever the host hands over. Nothing when that is nothing: the page then has to show its login. */
export function signInAtHost(): Promise<boolean> | undefined {
  const { authcode, token } = getHostWebSettings();
  if (rules.hasCodes) return authcode ? DoLoginWithAuthCodeTicket(authcode) : undefined;
  return token ? LoginWithTCATicket(token) : undefined;
}

export function DoLoginWithAuthCodeTicket(code: string): Promise<boolean> {
  return signIn(() => LoginRequestAuthCode(code));
}

/** With a token that is ready for use. */
function LoginWithTCATicket(token: string): Promise<boolean> {
  return signIn(() => Promise.resolve({ access_token: token }));
}

/** Leaves the location at the session's first screen; the caller has the router enter it. */
async function signIn(requestGrant: () => Promise<TokenResponse>): Promise<boolean> {
  if (hostLogin.isRunning) return false;
  hostLogin.isRunning = true;
  hostLogin.failureText = '';
  try {
    const { server, user } = await completeLogin(await requestGrant());
    const isTimeCardUser = user.IsTimeCardUser ?? false;
    App.isTerminalLogin = isTimeCardUser;
    setCustomizing(server);
    SettingsAfterInitialize(server, user);
    const first = App.IszvObjectView ? 'objectdetails' : isTimeCardUser ? 'timetracking' : 'dashboard';
    history.replaceState(null, '', `#/${first}`);
    return true;
  } catch (failure) {
    if (!(failure instanceof RequestFailure)) throw failure;
    hostLogin.failureText = getAjaxErrorText(failure);
    sendErrorReport(hostLogin.failureText);
    return false;
  } finally {
    hostLogin.isRunning = false;
  }
}
