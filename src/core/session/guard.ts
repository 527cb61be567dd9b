import { isAccesTokenAlive } from './alive';
import { App, setDefaultSettings } from '../app.svelte';
import { openPageOfVersion } from '../bundles';
import { getAjaxErrorText } from '../server/failures';
import { StoppKeepAliveTimer } from './idleTime';
import { clearLogInDataLocalStorage, getAccessToken } from './loginData';
import { newestVersion } from '../packagedVersions';
import type { GlobalServerWebSettings } from '../records';
import { getData, isSessionOver } from '../server/requests';
import { reloadIfDue, RequestFailure, requestRules } from '../server/transport';
import { router, type Visit } from '../routing/router.svelte';
import { LogMeOutAndReferToLogin, referToLoginExpiredToken, replaceByLogin } from './session';
import { loadServerSettings, loadUserSettings, setCustomizing, SettingsAfterInitialize } from '../settings';

/**
 * Before every screen that needs a session. False when the user is on the way to a login instead. Throws while the
 * server is out of reach, since that is no reason to end the session.
 */
export async function beforeModelFunction(visit: Visit): Promise<boolean> {
  // Behind a login the user's form may wait, which a reload would lose: the screen after it is soon enough.
  if (!router.current?.route.open) await reloadIfDue();
  // A failure before the user's settings are there shows in the language of the login.
  if (!App.GlobalWebSettings) setDefaultSettings();
  App.currentRouterActive = visit.route;
  if (!getAccessToken() || !(await Promise.race([isAccesTokenAlive(), endOfPatience()]))) {
    await referToLoginExpiredToken();
    return false;
  }
  return App.isSetGlobalWebSettings || setGlobalWebSettings(visit.route.name === 'index.timetracking');
}

/** The renewal goes on, since its answer brings the next refresh token: another try waits for the same one. */
const endOfPatience = () =>
  new Promise<never>((_, giveUp) =>
    setTimeout(() => giveUp(new RequestFailure(0, 'timeout')), requestRules.timeOut),
  );

async function setGlobalWebSettings(isTimeCard: boolean): Promise<boolean> {
  let reason = 'UserNotAllowed';
  try {
    const server = await loadServerSettings(getData);
    if (!isOnPageOf(server)) return false;
    setCustomizing(server);
    const user = await loadUserSettings(getData);
    SettingsAfterInitialize(server, user);
    if (!isTimeCard || user.IsTimeCardUser) return true;
  } catch (failure) {
    if (!isSessionOver(failure)) throw failure;
    App.ReferLink = location.hash;
    reason = String(getAjaxErrorText(failure));
  }
  await endFailedStart(reason);
  return false;
}

/**
 * Whether the phone app has the page of its server's version open. The newest one goes on with a server that has been
 * updated since, until the next login.
 */
function isOnPageOf(server: GlobalServerWebSettings): boolean {
  const isSettled = !App.isMobileApp || App.readLocal('serverApiVersion') === newestVersion;
  if (isSettled || !server.WebApiVersion) return true;
  const page = openPageOfVersion(String(server.WebApiVersion));
  if (page === 'update') router.replace('/versioncontrol/updateApp');
  return page === 'this';
}

async function endFailedStart(reason: string): Promise<void> {
  // The room plan has no login to show.
  if (App.useAnonymousLogin) return LogMeOutAndReferToLogin(false);
  App.hasLoggedOut = false;
  StoppKeepAliveTimer();
  setDefaultSettings();
  await clearLogInDataLocalStorage();
  if (App.isTCAHtml || App.isTerminalLogin) replaceByLogin('/tcalogin', reason);
  else router.replace('/login');
}
