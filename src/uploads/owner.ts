/** Files belong to whoever has chosen them, also when the session ends by itself and that user signs in again. */
import { App } from '../core/app.svelte';
import { getAccessToken, sessionSignal } from '../core/session/loginData';
import { onSettings } from '../core/settings';

/** Log-outs on purpose: whoever signs in after one begins anew. */
let logouts = 0;
function countLogouts(): void {
  sessionSignal().addEventListener('abort', () => {
    if (App.hasLoggedOut) logouts++;
    countLogouts();
  });
}
countLogouts();

const waiting: (() => void)[] = [];
onSettings(() => {
  for (const goOn of waiting.splice(0)) goOn();
});

export const userNow = () => `${App.AccessServer} ${App.readLocal('lastUserName')} ${logouts}`;

/** Waits for the login of a user whose session has ended. False for one who has gone. */
export async function isAtWork(user: string): Promise<boolean> {
  await Promise.resolve(); // the end of a session is told right before its token goes
  if (userNow() === user && !getAccessToken()) await new Promise<void>((goOn) => waiting.push(goOn));
  return userNow() === user;
}
