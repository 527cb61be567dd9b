/**
 * Nobody presses "Try again" on a wall or at a terminal that stands idle, so these pages do it themselves. Each function
 * gives the one that ends it, for the effect of whatever shows such a button.
 */
import { App } from './app.svelte';
import { getAccessToken } from './session/loginData';

export function retryTwiceAMinute(retry: () => unknown): () => void {
  const timer = setInterval(retry, 30_000);
  return () => clearInterval(timer);
}

/**
 * Only for the room plan's guest and at a terminal that is free. Anywhere else there is somebody to decide, or has left
 * and is to be signed out, from which each try would keep the page.
 */
export const retryUnattended = (retry: () => unknown) =>
  App.useAnonymousLogin || (App.isTCAHtml && !getAccessToken()) ? retryTwiceAMinute(retry) : undefined;
