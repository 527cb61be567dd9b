/** The names that customizing scripts and the desktop host know. Everything global stands here. */
import { App } from './app.svelte';
import { DoLoginWithAuthCodeTicket } from './session/hostLogin.svelte';
import { router } from './routing/router.svelte';
import type { CustomRoute } from './customScreen';
import { LogMeOut, LogMeOutAndReferToLogin } from './session/session';
import { addScriptFile } from './settings';

type Hook = (...values: unknown[]) => unknown;

const nothing: Hook = () => undefined;
const goOn: Hook = () => true;

const defaults = {
  templateCustomElement: nothing,
  customProjectViewAfterRenderEffect: nothing,
  customProjectOpenNewJob: nothing,
  customProjectSaveJobHead: nothing,
  customJobItemEditControllerBeforeShowModal: nothing,
  customJobItemEditControllerBeforeShowFreeLineModal: nothing,
  /** The editor handles the answer of the save only if this returns true. */
  customJobItemEditControllerAfterSaveItem: goOn,
  customJobItemEditControllerAfterSaveFreeLine: goOn,
  customItemsControllerAfterItemModelSet: nothing,
  customItemsControllerLoadItemDetails: nothing,
  customItemsViewAfterRender: nothing,
};

/** Called as `hooks.customProjectOpenNewJob(controller)`: a customizing script replaces them at any time. */
export const hooks: typeof defaults = Object.assign(window, defaults);

Object.assign(window, {
  App,
  /** A customizing script loads further ones. */
  addScriptFile,
  /** A customizing script brings a screen of its own. */
  addRoute(route: CustomRoute): void {
    const screen = async () => (await import('./customScreen')).screenOf(route);
    router.add({ name: `index.${route.name}`, path: route.path, screen });
  },
  /** The host has another user, or the same one again. */
  async SignIn(code: string): Promise<void> {
    await LogMeOut(false);
    if (await DoLoginWithAuthCodeTicket(code)) await router.follow();
  },
  SignOut: () => LogMeOutAndReferToLogin(false),
  /** The host has changed something that the open screen shows. */
  RefreshContent: () => router.current?.controller?.refreshContent?.(),
});
