import { on } from 'svelte/events';
import { App } from './app.svelte';

const query = `(max-width: ${App.minWidthDevice}px)`;
const small = matchMedia(query);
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
  return on(matchMedia(query), 'change', () => {
    if (wasSmall === isSmall) return;
    wasSmall = isSmall;
    listener();
  });
}
