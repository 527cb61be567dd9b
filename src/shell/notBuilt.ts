import { router, type Screen } from '../core/router.svelte';
import { captionOf } from './menu';

export { default as view } from './NotBuilt.svelte';

export const controller: Screen = {
  get title() {
    return captionOf(router.current?.route.name);
  },
};
