import { forgetHostWebSettings } from '../../platform/desktopHost';
import { LoginAnonymousWait } from './alive';
import { App, setDefaultSettings } from '../app.svelte';
import { sendErrorReport } from '../errorReport';
import { getAjaxErrorText } from '../server/failures';
import { signInAtHost } from './hostLogin.svelte';
import { StoppKeepAliveTimer } from './idleTime';
import {
  clearLogInDataLocalStorage,
  forgetMicrosoftTokens,
  getAccessToken,
  sessionSignal,
  store,
} from './loginData';
import { router } from '../routing/router.svelte';
import { stepsUnderWay } from './steps';
import { RequestFailure, requestRules, sendToApi } from '../server/transport';
import { byVersion } from '../versions';

const rules = byVersion({
  '6.0': { tellsLogout: false, tellsReason: false },
  '6.1': { tellsLogout: true },
  '6.5': { tellsReason: true },
});

/** Ends the session where the user is; the next screen that needs one leads to the login. */
export async function LogMeOut(withReferLink: boolean): Promise<void> {
  App.hasLoggedOut = !withReferLink && getAccessToken() !== '';
  StoppKeepAliveTimer();
  RegisterLogout();
  const cleared = clearLogInDataLocalStorage();
  // The login itself is no place to return to, and its address may hold a code.
  if (withReferLink && !location.hash.includes('login')) App.ReferLink = placeOfUser();
  setDefaultSettings();
  forgetHostWebSettings();
  if (App.hasLoggedOut) {
    // Nothing of this user stays for whoever comes next. Only a session that ended by itself keeps its drafts.
    router.forgetScreens();
    store('signedOutAt', Date.now());
    await forgetMicrosoftTokens();
  }
  await cleared;
}

/** The first screen also shows without any location, as at every start of the phone app. */
const placeOfUser = () => location.hash || (router.current?.view ? '#/' : null);

/** Whether or not the session is still alive; the token goes along before it is cleared. */
function RegisterLogout(): void {
  const token = getAccessToken();
  if (!token || !rules.tellsLogout) return;
  const exchange = { method: 'POST', body: '{}', timeOut: requestRules.timeOut } as const;
  sendToApi('Common/Logout', token, exchange).catch((failure: unknown) =>
    sendErrorReport('Error occured when call common/logout', String(getAjaxErrorText(failure))),
  );
}

let returning: Promise<void> | undefined;

/** Several requests may find at the same time that the session is over. */
export function LogMeOutAndReferToLogin(withReferLink: boolean): Promise<void> {
  returning ??= returnToLogin(withReferLink).finally(() => (returning = undefined));
  return returning;
}

/** The user's own log-out. People tap it right after their departure, which must not get lost. */
export async function signOut(): Promise<void> {
  const session = sessionSignal();
  const step = stepsUnderWay('clocking');
  await Promise.allSettled([step]);
  if (session.aborted) return;
  await LogMeOutAndReferToLogin(false);
  // If it has failed, the login says so: nobody else would.
  await step;
}

/** For a session that ended by itself: the next login continues where the user was. */
export function referToLoginExpiredToken(): Promise<void> {
  return LogMeOutAndReferToLogin(true);
}

/** The terminal's login and that of a hosted page say why they show. */
export function replaceByLogin(path: '/login' | '/tcalogin', reason: string): void {
  router.replace(rules.tellsReason ? `${path}?reason=${encodeURIComponent(reason)}` : path);
}

/** The room plan on a wall shows on meanwhile, as its visitors have set it. */
async function signInGuest(): Promise<void> {
  const plan = router.current?.view && !router.current.route.open ? router.current.controller : undefined;
  try {
    await LoginAnonymousWait();
    await (plan ? plan.refreshContent?.() : router.follow());
  } catch (failure) {
    if (!(failure instanceof RequestFailure)) throw failure;
    // Beside a plan the next keep-alive tries again.
    if (plan) return;
    App.ReferLink = placeOfUser();
    router.replace('/error/anonymouserror');
  }
}

async function returnToLogin(withReferLink: boolean): Promise<void> {
  if (App.useAnonymousLogin) return signInGuest();
  await LogMeOut(withReferLink);
  if (App.isTCAMode || App.IszvObjectView) {
    const login = signInAtHost();
    if (!login) replaceByLogin(App.isTCAMode ? '/tcalogin' : '/login', 'NoAccessToken');
    else if (await login) await router.follow();
    return;
  }
  router.replace(App.isTCAHtml || App.isTerminalLogin ? '/tcalogin' : '/login');
}
