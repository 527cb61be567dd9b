import { phone } from '../../platform/phone';
import { App } from '../app.svelte';
import { getAccessToken, idleTimeLeft, noteActivity } from './loginData';
import { RequestFailure, saveData } from '../requests';
import { router } from '../router.svelte';
import { LogMeOutAndReferToLogin, referToLoginExpiredToken } from './session';
import { byVersion } from '../versions';

const rules = byVersion({
  '6.0': { hasKeepAlive: false, endsWhenRefused: false },
  '6.1': { hasKeepAlive: true },
  '6.4': { endsWhenRefused: true },
});

/** For the page's life: keeps the server's session alive, ends an idle one, follows a log-out in another tab. */
export function watchSession(): void {
  if (rules.hasKeepAlive) $effect.root(keepAlive);
  for (const event of ['pointerdown', 'keydown', 'input', 'wheel']) {
    addEventListener(event, noteActivity, { capture: true, passive: true });
  }
  endWhenIdle();
  addEventListener('storage', ({ key }) => {
    if (!router.current || router.current.route.open) return;
    if (key === 'accessToken' && !getAccessToken()) void referToLoginExpiredToken();
    // Somebody else has signed in: nothing on this page is his.
    else if (key === 'lastUserName') location.reload();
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
    if (!(failure instanceof RequestFailure)) throw failure;
    const isRefused = failure.status === 401 || failure.status === 403;
    if (isRefused && rules.endsWhenRefused) await LogMeOutAndReferToLogin(true);
    // Otherwise the line is down for a while; the next one will tell.
  }
}

/**
 * At the page's start the guard decides: it renews a session whose token has expired while nobody was here. One that
 * begins later cannot be over before the next look at it.
 */
function endWhenIdle(): void {
  const left = idleTimeLeft() ?? 0;
  const nextLook = left > 0 ? left : App.timeOutUserInactive;
  setTimeout(() => {
    if ((idleTimeLeft() ?? 1) <= 0) void referToLoginExpiredToken();
    endWhenIdle();
  }, nextLook);
}
