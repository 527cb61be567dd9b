import { on } from 'svelte/events';
import { App } from './app.svelte';

const small = matchMedia(`(max-width: ${App.minWidthDevice}px)`);
let isSmall = $state(small.matches);

// Printing makes the page narrow too. Switching then would print the other layout half loaded and lose this one's
// state.
small.addEventListener('change', () => {
  if (!matchMedia('print').matches) isSmall = small.matches;
});

/** Which of the two layouts the window is wide enough for. */
export const layout = {
  get isSmall(): boolean {
    return isSmall;
  },
};

/** Calls `listener` each time the window has crossed the width. Returns the function that ends this. */
export function onLayoutChange(listener: () => unknown): () => void {
  let wasSmall = isSmall;
  // Not a query of its own: one made between the change and its event would never hear of it.
  return on(small, 'change', () => {
    if (wasSmall === isSmall) return;
    wasSmall = isSmall;
    listener();
  });
}
