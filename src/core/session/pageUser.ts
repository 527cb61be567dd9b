import { App } from '../app.svelte';
import type { GlobalWebSettings } from '../records';
import { router } from '../routing/router.svelte';

/** Whose screens this page holds. Not the stored name, which another tab may have changed long ago. */
let pageUser: string | undefined;

/**
 * Called before any screen of this user shows. If the page was somebody else's until now, their screens are dropped.
 */
export function passPageTo({ IdUser, UserName }: GlobalWebSettings): void {
  const user = `${App.AccessServer} ${IdUser} ${UserName}`;
  if (pageUser !== undefined && pageUser !== user) router.forgetScreens();
  pageUser = user;
}
