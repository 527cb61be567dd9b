/**
 * Nobody presses "Try again" on a wall or at a terminal that stands idle, so these pages do it themselves. Each function
 * gives the one that ends it, for the effect of whatever shows such a button.
 */
import { App } from './app.svelte';
import { idleTimeLeft } from './session/idleTime';

export function retryTwiceAMinute(retry: () => unknown): () => void {
  const timer = setInterval(retry, 30_000);
  return () => clearInterval(timer);
}

/**
 * Only for the room plan and on the time card's page. Not while somebody there could be signed out for being idle: each
 * try would keep the session of whoever has left.
 */
export const retryUnattended = (retry: () => unknown) =>
  (App.useAnonymousLogin || App.isTCAHtml) && idleTimeLeft() === undefined
    ? retryTwiceAMinute(retry)
    : undefined;

/** Without a line the browser's own message would take the page's place, and stay. */
export async function reloadWhenThere(): Promise<void> {
  const page = await fetch(location.href, { cache: 'no-store' }).catch(() => undefined);
  if (page?.ok) location.reload();
}
