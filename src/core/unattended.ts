import { App } from './app.svelte';

/**
 * Nobody presses "Try again" on a wall or at a terminal that stands idle: the room plan and the terminal do so
 * themselves twice a minute, until the returned function is called. For the effect of whatever shows such a button.
 */
export function retryUnattended(retry: () => unknown): (() => void) | undefined {
  if (!App.useAnonymousLogin && !App.isTCAHtml) return undefined;
  const timer = setInterval(retry, 30_000);
  return () => clearInterval(timer);
}
