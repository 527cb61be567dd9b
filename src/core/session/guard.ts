import { isAccesTokenAlive, StoppKeepAliveTimer } from './alive';
import { App, setDefaultSettings } from '../app.svelte';
import { getAjaxErrorText } from '../server/failures';
import { clearLogInDataLocalStorage, getAccessToken } from './loginData';
import type { GlobalServerWebSettings, GlobalWebSettings } from '../records';
import { AccTErr, getDataWait, RequestFailure } from '../server/requests';
import { router, type Visit } from '../routing/router.svelte';
import { LogMeOutAndReferToLogin, referToLoginExpiredToken, replaceByLogin } from './session';
import { setCustomizing, SettingsAfterInitialize } from '../settings';

/** Before every screen that needs a session. False when the user is on the way to a login instead. */
export async function beforeModelFunction(visit: Visit): Promise<boolean> {
  App.currentRouterActive = visit.route;
  if (!getAccessToken() || !(await isSessionAlive())) {
    await referToLoginExpiredToken();
    return false;
  }
  return App.isSetGlobalWebSettings || setGlobalWebSettings(visit.route.name === 'index.timetracking');
}

async function isSessionAlive(): Promise<boolean> {
  try {
    return await isAccesTokenAlive();
  } catch (failure) {
    // The server is out of reach: the screen's own requests will say so.
    if (failure instanceof RequestFailure) return true;
    throw failure;
  }
}

async function setGlobalWebSettings(isTimeCard: boolean): Promise<boolean> {
  try {
    const server = await getDataWait<GlobalServerWebSettings>('Common/GetGlobalWebSettings');
    setCustomizing(server);
    const user = await getDataWait<GlobalWebSettings>('common/getwebsettings');
    SettingsAfterInitialize(server, user);
    if (!isTimeCard || user.IsTimeCardUser) return true;
    await endFailedStart('UserNotAllowed');
  } catch (failure) {
    if (!(failure instanceof AccTErr || failure instanceof RequestFailure)) throw failure;
    await endFailedStart(failure);
  }
  return false;
}

async function endFailedStart(reason: AccTErr | RequestFailure | 'UserNotAllowed'): Promise<void> {
  // The room plan has no login to show.
  if (App.useAnonymousLogin) return LogMeOutAndReferToLogin(false);
  App.hasLoggedOut = false;
  // This page has no first screen to lead to after the login.
  if (App.isLayoutView) App.ReferLink = location.hash;
  StoppKeepAliveTimer();
  setDefaultSettings();
  await clearLogInDataLocalStorage();
  if (!App.isTCAHtml && !App.isTerminalLogin) {
    return router.replace('/login');
  }
  replaceByLogin('/tcalogin', reason === 'UserNotAllowed' ? reason : getAjaxErrorText(reason));
}
