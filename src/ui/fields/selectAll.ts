import { on } from 'svelte/events';

/** The click that enters an input selects all of it, as the Tab key does. The next one places the caret. */
export function selectAll(input: HTMLInputElement): () => void {
  let hadFocus = false;
  const stops = [
    on(input, 'mousedown', () => {
      hadFocus = document.activeElement === input;
      // A text that was selected before the user went to a check box still is. Chromium takes the selection away behind
      // the click that hits it.
      if (!hadFocus) getSelection()?.removeAllRanges();
    }),
    on(input, 'click', () => {
      // A tap may have opened a picker instead: selecting would call the phone's keyboard.
      if (!hadFocus && document.activeElement === input) input.select();
    }),
  ];
  return () => stops.forEach((stop) => stop());
}
