/** What comes by itself, such as a question of the server's, takes nothing from a user who is entering something. */
import { isCovered } from '../core/routing/closeRequests';

/** The field that has been typed into, until its text is taken or the user leaves it. */
const typed = new WeakSet<EventTarget>();
addEventListener('input', ({ target }) => target && typed.add(target), true);
for (const type of ['change', 'focusout']) {
  addEventListener(type, ({ target }) => target && typed.delete(target), true);
}

/** Losing the focus, a half-typed text would be read, and perhaps stored, as it stands. */
function isTyping(): boolean {
  const field = document.activeElement as HTMLInputElement | null;
  return field !== null && typed.has(field) && field.value !== '';
}

/** What leads to another screen would also take the forms of this one along. */
export const hasUnsavedForm = (within: ParentNode = document) =>
  within.querySelector('form[data-unsaved]') !== null;

/** Long enough to see that a form or a question has gone and another one comes. */
const pause = 700;

/**
 * Settles at once, or when for a moment no pane or menu has been open, no text half typed, and `isHeld` has given false.
 * Whatever opens without a tap of the user's waits for this.
 */
export async function whenFree(isHeld = () => false): Promise<void> {
  const isBusy = () => isCovered() || isTyping() || isHeld();
  if (!isBusy()) return;
  // Looks twice, since the user may just be on the way from one field to the next.
  for (let looks = 0; looks < 2; looks = isBusy() ? 0 : looks + 1) {
    await new Promise((resolve) => setTimeout(resolve, pause));
  }
}
