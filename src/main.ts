import './ui/theme.css';
import './core/globals';
import { mount } from 'svelte';
import { App } from './core/app.svelte';
import { beforeModelFunction } from './core/session/guard';
import HostLogin from './login/HostLogin.svelte';
import { registerErrorHandler } from './core/pageErrors';
import { router } from './core/routing/router.svelte';
import { dropScannedEnter } from './core/scannedEnter';
import { dropSecondTaps } from './core/secondTaps';
import { watchSession } from './core/session/sessionWatch.svelte';
import { onSettings } from './core/settings';
import { start } from './core/start';
import { whenIdle } from './platform/idle';
import { routes } from './routes';
import Page from './shell/Page.svelte';

registerErrorHandler();
dropSecondTaps();
dropScannedEnter();
onSettings(async (user) => {
  if (user.AllowPush) await (await import('./shell/push')).startPush();
});
// Without its file the page works on, and the browser alone looks after the focus.
const keepFocus = () =>
  import('./shell/keepFocus').then(({ keepFocus }) => keepFocus()).catch(() => undefined);
// The first element to get the focus is often that of a form, which shall be drawn first.
addEventListener('focusin', () => whenIdle(keepFocus), { once: true });
if (!CSS.supports('overflow-anchor', 'none')) {
  const holdPlace = () => import('./shell/holdPlace').then(({ holdPlace }) => holdPlace());
  addEventListener('scroll', () => void holdPlace().catch(() => undefined), { once: true });
}
mount(Page, {
  target: document.body,
  props: { barcodeLookup: () => import('./scanning/lookupPane/LookupPane.svelte') },
});
if (App.isTCAMode || App.IszvObjectView) mount(HostLogin, { target: document.body });
// No top-level `await`: with one, WebKit hands out a screen's module before that has run.
void start().then((isStaying) => {
  if (!isStaying) return;
  watchSession();
  router.start(routes, beforeModelFunction);
});
