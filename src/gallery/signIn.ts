import { completeLogin } from '../core/session/alive';
import { App } from '../core/app.svelte';
import { LoginRequest } from '../core/session/grants';
import { getAccessToken } from '../core/session/session';

/** For what asks a server: the demonstration server stands beside this page. */
export async function signIn(): Promise<void> {
  // Requests go out only once a screen has been entered.
  App.currentRouterActive ??= { name: 'gallery', path: '/', forward: () => '/' };
  if (!getAccessToken()) await completeLogin(await LoginRequest('anna', 'anna-2468'));
}
