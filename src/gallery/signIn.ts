import { App } from '../core/app.svelte';
import { beginSession } from '../core/session/beginSession';
import { LoginRequest } from '../core/session/grants';
import { getAccessToken } from '../core/session/loginData';

/** For what asks a server: the demonstration server stands beside this page. */
export async function signIn(): Promise<void> {
  // Requests go out only once a screen has been entered.
  App.currentRouterActive ??= { name: 'gallery', path: '/', forward: () => '/' };
  if (getAccessToken()) return;
  const grant = await LoginRequest('anna', 'anna-2468');
  // The gallery keeps the language that was chosen in it.
  const chosen = App.GlobalWebSettings;
  await beginSession(grant);
  App.GlobalWebSettings = chosen;
}
