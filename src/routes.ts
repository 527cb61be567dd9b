import type { Route } from './core/router.svelte';

/** Every screen of the main page. */
export const routes: Route[] = [];
