import type { Screen } from '../core/router.svelte';

export { default as view } from './NotBuilt.svelte';
export const controller: Screen = {};
