import './ui/theme.css';
import './core/globals';
import { mount } from 'svelte';
import { beforeModelFunction } from './core/guard';
import { registerErrorHandler } from './core/pageErrors.svelte';
import { router } from './core/router.svelte';
import { watchSession } from './core/sessionWatch.svelte';
import { start } from './core/start';
import { routes } from './routes';
import Page from './shell/Page.svelte';

registerErrorHandler();
mount(Page, { target: document.body });
if (await start()) {
  watchSession();
  router.start(routes, beforeModelFunction);
}
