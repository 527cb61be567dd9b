/** Where a text is entered, be it by hand or by a scanner that nobody has aimed. */
export const textInputs = 'input:not([type=checkbox], [type=radio], [type=file])';

const takesText = `${textInputs}, select, textarea, [contenteditable]`;

/** In milliseconds. Scanners pause for up to 160. */
export const longestPauseInCode = 250;

/**
 * A scanner types into whatever has the focus, and ends its code with Enter. On a button, a link or a box that presses
 * it, though nobody has meant to. A hand types no text there, so what follows one so closely presses nothing.
 */
export function dropScannedEnter(): void {
  let typedAt = -Infinity;

  function judge(event: KeyboardEvent): void {
    const { key, target, timeStamp } = event;
    const isPress = key === 'Enter' || key === ' ';
    if ((key.length > 1 && !isPress) || (target instanceof Element && target.matches(takesText))) return;
    if (isPress) {
      if (timeStamp - typedAt > longestPauseInCode) return;
      event.preventDefault();
      event.stopPropagation();
    }
    // Some devices send a second Enter.
    typedAt = timeStamp;
  }

  addEventListener('keydown', judge, true);
}
