import { on } from 'svelte/events';

/** The click that enters an input selects all of it, as the Tab key does. The next one places the caret. */
export function selectAll(input: HTMLInputElement): () => void {
  let hadFocus = false;
  const select = () => input.select();
  const stops = [
    on(input, 'mousedown', () => {
      hadFocus = document.activeElement === input;
      // A text that was selected before the user went to a check box still is. Chromium takes the selection away behind
      // the click that hits it.
      if (!hadFocus) getSelection()?.removeAllRanges();
    }),
    on(input, 'blur', () => (hadFocus = false)),
    on(input, 'click', () => {
      if (hadFocus) return;
      if (document.activeElement === input) select();
      // The focus may be on its way: WebKit passes the click on a label on before it. Or a tap has opened a picker
      // instead, and selecting now would call the phone's keyboard.
      else input.addEventListener('focus', select, { once: true });
    }),
  ];
  return () => stops.forEach((stop) => stop());
}
