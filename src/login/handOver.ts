/** How a login screen gives way to the next one. */
import { changeLocation } from '../core/routing/closeRequests';
import { router } from '../core/routing/router.svelte';

/** Another screen takes this one's place, in the history too. */
export function forward(path: string): Promise<never> {
  router.replace(path);
  return untilLeft();
}

/**
 * Never settles. Awaited after a change of the location, it keeps the code behind it from running and the screen's
 * waiting state in place until the next screen shows.
 */
export function untilLeft(): Promise<never> {
  return new Promise(() => undefined);
}

/** Takes a code or token out of the address, and so out of the browser's history. */
export const hideSecret = changeLocation;
