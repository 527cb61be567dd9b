/**
 * Nobody presses "Try again" on a wall or at a terminal that stands idle, so these pages do it themselves. Each function
 * gives the one that ends it, for the effect of whatever shows such a button.
 */
import { App } from './app.svelte';

export function retryTwiceAMinute(retry: () => unknown): () => void {
  const timer = setInterval(retry, 30_000);
  return () => clearInterval(timer);
}

/** Only on the pages of the room plan and the terminal: anywhere else there is somebody to decide. */
export const retryUnattended = (retry: () => unknown) =>
  App.useAnonymousLogin || App.isTCAHtml ? retryTwiceAMinute(retry) : undefined;
