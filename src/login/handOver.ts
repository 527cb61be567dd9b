/** What every way in ends with. */
import { App } from '../core/app.svelte';
import type { TokenResponse } from '../core/session/grants';
import { keepLogin, type LogInData } from '../core/session/loginData';
import type { GlobalServerWebSettings, GlobalWebSettings } from '../core/records';
import type { RequestFailure } from '../core/requests';
import { router } from '../core/router.svelte';
import { SettingsAfterInitialize } from '../core/settings';

/**
 * The session is stored and both records are in place before the first screen starts: its guard would throw the
 * user out again.
 */
export async function beginSession(
  grant: TokenResponse,
  server: GlobalServerWebSettings,
  user: GlobalWebSettings,
  credentials?: Pick<LogInData, 'saveCredentials' | 'userPassword'>,
): Promise<void> {
  await keepLogin(grant, server, user, credentials);
  SettingsAfterInitialize(server, user);
}

/** Another screen takes this one's place, in the history too. */
export function forward(path: string): Promise<never> {
  router.replace(path);
  return untilLeft();
}

/** The screens keep what they have found and shown for the page's life: somebody else gets a new page. */
export function startAnew(path: string): Promise<never> {
  // A session that is stored nowhere would not outlive that.
  if (!App.NonPrivateBrowsingMode) return forward(path);
  history.replaceState(null, '', `#${path}`);
  location.reload();
  return untilLeft();
}

/**
 * For the moment between a change of the location and the next screen: nothing behind it runs, and whatever
 * shows that the user has to wait stays.
 */
export function untilLeft(): Promise<never> {
  return new Promise(() => undefined);
}

/** The server wants the second factor too. */
export function isCodeMissing(failure: RequestFailure): boolean {
  return (failure.responseJSON as { error?: string } | undefined)?.error === 'missing_totp';
}

/** Takes a code or token out of the address, and so out of the browser's history. */
export function hideSecret(path: string): void {
  history.replaceState(history.state, '', `#${path}`);
}
