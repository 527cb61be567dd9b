import { phone } from '../../platform/phone';
import { App, setDefaultSettings } from '../app.svelte';
import { hasIdledOut, idleTimeLeft, noteActivity } from './idleTime';
import { getAccessToken, letSessionGo } from './loginData';
import { isSessionOver, RequestFailure, saveData } from '../server/requests';
import { router } from '../routing/router.svelte';
import { LogMeOutAndReferToLogin, referToLoginExpiredToken } from './session';
import { byVersion } from '../versions';

const rules = byVersion({
  '6.0': { hasKeepAlive: false },
  '6.1': { hasKeepAlive: true },
});

/** For the page's life: keeps the server's session alive, ends an idle one, follows the other tabs. */
export function watchSession(): void {
  if (rules.hasKeepAlive) $effect.root(keepAlive);
  for (const event of ['pointerdown', 'keydown', 'input', 'wheel']) {
    addEventListener(event, noteActivity, { capture: true, passive: true });
  }
  endWhenIdle();
  // A session that lies in memory is this page's alone.
  if (App.NonPrivateBrowsingMode) followOtherTabs();
}

function followOtherTabs(): void {
  addEventListener('storage', ({ key }) => {
    // A tab that slept hears of a log-out when the next session has begun.
    if (key === 'lastUserName' || (key === 'signedOutAt' && getAccessToken())) takeUpNextSession();
    else if (key === 'signedOutAt') {
      App.hasLoggedOut = true;
      router.forgetScreens();
    } else if (key === 'accessToken' && !getAccessToken()) leaveEndedSession();
    else if (key === 'refreshToken' && getAccessToken()) {
      // A login writes this entry last, so the session is whole.
      leaveLogin();
    }
  });
  // A page that the back button brings back has heard nothing while it was away.
  const lastChange = () => App.readLocal('lastUserName') + App.readLocal('signedOutAt');
  let changeWhenLeft = '';
  addEventListener('pagehide', () => (changeWhenLeft = lastChange()));
  addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    if (lastChange() !== changeWhenLeft) takeUpNextSession();
    else if (!getAccessToken() || hasIdledOut()) leaveEndedSession();
  });
}

function leaveEndedSession(): void {
  if (router.current && !router.current.route.open) void referToLoginExpiredToken();
}

/** The same user has signed in again, in another tab: this one returns to where its session has ended. */
function leaveLogin(): void {
  if (router.current?.route.name !== 'login' || !App.ReferLink) return;
  const place = App.ReferLink.slice(1);
  App.ReferLink = null;
  router.replace(place);
}

/** Somebody has signed in, in another tab, and perhaps somebody else. The guard then loads that user's settings. */
function takeUpNextSession(): void {
  letSessionGo();
  setDefaultSettings();
  App.ReferLink = null;
  if (router.current?.route.open) return;
  // At once: whatever the screen still sent would carry the new user's token.
  router.forgetScreens();
  void router.follow();
}

function keepAlive(): void {
  let isInForeground = $state(true);
  phone?.onPause(() => (isInForeground = false));
  phone?.onResume(() => (isInForeground = true));
  $effect(() => {
    if (!App.keepAliveTimerActive || !isInForeground) return;
    const timer = setInterval(() => void tellServer(), App.timeOutKeepAlive);
    return () => clearInterval(timer);
  });
}

async function tellServer(): Promise<void> {
  // A Teams tab stays signed in for as long as it is open.
  if (App.isMSTeamsApp) noteActivity();
  try {
    await saveData('common/keepalive', {}, { isBackground: true, givesUpEarly: true });
  } catch (failure) {
    if (!(failure instanceof RequestFailure)) throw failure;
    if (isSessionOver(failure)) await LogMeOutAndReferToLogin(true);
    // Otherwise the line is down for a while; the next one will tell.
  }
}

/**
 * Ends the session once it has been idle too long. A session that is over at the start is left to the guard, which may
 * renew it. One that begins later cannot run out before the next check, which comes within the idle time.
 */
function endWhenIdle(left = idleTimeLeft()): void {
  const nextLook = left !== undefined && left > 0 ? left : App.timeOutUserInactive;
  setTimeout(() => {
    // The clock is read once: a session that ran out between two readings would show for another ten minutes.
    const leftNow = idleTimeLeft();
    if (leftNow !== undefined && leftNow <= 0) void referToLoginExpiredToken();
    endWhenIdle(leftNow);
  }, nextLook);
}
