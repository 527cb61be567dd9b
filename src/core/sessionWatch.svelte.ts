import { phone } from '../platform/phone';
import { App } from './app.svelte';
import { getAccessToken, idleTimeLeft, noteActivity } from './loginData';
import { AccTErr, RequestFailure, saveData } from './requests';
import { router } from './router.svelte';
import { LogMeOutAndReferToLogin, referToLoginExpiredToken } from './session';
import { byVersion } from './versions';

const rules = byVersion({
  '6.0': { hasKeepAlive: false },
  '6.1': { hasKeepAlive: true },
});

/** For the page's life: keeps the server's session alive, ends an idle one, follows a log-out in another tab. */
export function watchSession(): void {
  if (rules.hasKeepAlive) $effect.root(keepAlive);
  for (const event of ['pointerdown', 'keydown', 'input']) {
    addEventListener(event, noteActivity, { capture: true, passive: true });
  }
  endWhenIdle();
  addEventListener('storage', ({ key }) => {
    const needsSession = router.current !== undefined && !router.current.route.open;
    if (key === 'accessToken' && needsSession && !getAccessToken()) void referToLoginExpiredToken();
  });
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
    await saveData('common/keepalive', {}, { isBackground: true });
  } catch (failure) {
    if (failure instanceof AccTErr) await referToLoginExpiredToken();
    else if (!(failure instanceof RequestFailure)) throw failure;
    else if (failure.status === 401 || failure.status === 403) await LogMeOutAndReferToLogin(true);
    // Otherwise the line is down for a while; the next one will tell.
  }
}

/** A session that begins later cannot be over before the next look at it. */
function endWhenIdle(): void {
  const left = idleTimeLeft();
  if (left !== undefined && left <= 0) void referToLoginExpiredToken();
  setTimeout(endWhenIdle, left && left > 0 ? left : App.timeOutUserInactive);
}
