import { on } from 'svelte/events';

/**
 * The first click into an input selects all of it, as the Tab key does. Later ones place the caret, but never before the
 * first character: that is where the room beside a short text leads, and what is typed there would run into the old text.
 */
export function selectAll(input: HTMLInputElement): () => void {
  /** The user has clicked or typed here since the focus came. */
  let isIn = false;
  const select = () => input.select();
  const stops = [
    on(input, 'mousedown', ({ button, detail, shiftKey }) => {
      // Chromium takes a selection away only behind the click that hits it, and what that has selected goes with it. The
      // second half of a double click keeps what the first has selected.
      const selection = getSelection();
      const isFirst = button === 0 && detail === 1;
      if (selection?.type === 'Range' && isFirst && !shiftKey) selection.removeAllRanges();
    }),
    on(input, 'input', () => (isIn = true)),
    on(input, 'blur', () => (isIn = false)),
    on(input, 'click', () => {
      if (isIn && input.selectionEnd !== 0) return;
      isIn = document.activeElement === input;
      if (isIn) select();
      // The focus may be on its way: WebKit passes the click on a label on before it. Or a tap has opened a picker
      // instead, and selecting now would call the phone's keyboard.
      else input.addEventListener('focus', select, { once: true });
    }),
  ];
  return () => stops.forEach((stop) => stop());
}
