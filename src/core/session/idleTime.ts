/** How long nobody has used the page. */
import { App } from '../app.svelte';
import { store } from './loginData';

/** A page in a browser ends its session when nobody has used it for a while. */
const endsWhenIdle =
  !App.isMobileApp && !App.useAnonymousLogin && !App.isMSTeamsApp && App.TCAModeClientType !== 'TCADashboard';

export function lastUseTime(): number {
  return Number(App.readLocal('lastUseTime'));
}

/** Milliseconds until the idle session ends; nothing when there is no session that could. */
export function idleTimeLeft(): number | undefined {
  const lastUse = lastUseTime();
  return endsWhenIdle && lastUse ? lastUse + App.timeOutUserInactive - Date.now() : undefined;
}

export function hasIdledOut(): boolean {
  return (idleTimeLeft() ?? Infinity) <= 0;
}

/** The user has done something. All tabs read the same entry, so work in one of them keeps the others. */
export function noteActivity(): void {
  // In the phone app the entry is the age of the credentials.
  if (App.isMobileApp || !lastUseTime()) return;
  // A tap after the time has run out must not revive the session.
  if (!hasIdledOut() && Date.now() - lastUseTime() > 1000) store('lastUseTime', Date.now());
}

/** From now on the server hears every half minute that the user is still there. */
export function RunKeepAliveTimer(): void {
  // The desktop program does so for the time card that it embeds.
  if (App.TCAModeClientType !== 'TCADashboard') App.keepAliveTimerActive = true;
}

export function StoppKeepAliveTimer(): void {
  App.keepAliveTimerActive = false;
}
