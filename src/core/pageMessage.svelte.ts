import type { Reason } from './server/failures';
import { hashAhead } from './routing/closeRequests';

/** The text of a failed request that no screen has taken care of. The shell shows it over the page. */
class PageMessage {
  text = $state.raw<Reason>('');
  #place = '';
  #isOfPane = false;

  /** `isOfPane` is for a text that says why a pane has not opened. */
  show(text: Reason, { isOfPane = false } = {}): void {
    this.text = text;
    this.#place = hashAhead();
    this.#isOfPane = isOfPane;
  }

  clear(): void {
    this.text = '';
  }

  /** A pane has opened, so it no longer matters that the last one did not. The text would cover its buttons. */
  clearOfPane(): void {
    if (this.#isOfPane) this.clear();
  }

  /** Called when a screen is entered. A message that came up on the way there stays, since it has not been read yet. */
  leaveBehind(): void {
    if (this.#place !== location.hash) this.clear();
  }
}

export const pageMessage = new PageMessage();
