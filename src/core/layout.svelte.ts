import { MediaQuery } from 'svelte/reactivity';
import { App } from './app.svelte';

const small = new MediaQuery(`(max-width: ${App.minWidthDevice}px)`);

/** Which of the two layouts the window is wide enough for. */
export const layout = {
  get isSmall(): boolean {
    return small.current;
  },
};
