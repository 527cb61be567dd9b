/**
 * Back and Escape in browsers without a `CloseWatcher`, as all are on an iPhone. Whatever opens gets an entry of its own
 * in the history, above that of the screen, so that Back comes by here. Those of what has been closed in another way stay:
 * the next to open takes them over, and Back passes them.
 */
import { entriesAbove } from '../../core/routing/scrollPositions';
import { closers } from './closeRequests';

const placeNow = () => ({ hash: location.hash, above: entriesAbove() });
let place = placeNow();

/** Also called when something has closed, which needs no more entries. */
export function watchBack(): void {
  // One for each, made right after the user's tap: WebKit passes entries that a page makes by itself.
  if (entriesAbove() < closers.length) {
    history.pushState({ ...history.state, above: entriesAbove() + 1 }, '');
  }
  place = placeNow();
}

addEventListener('popstate', () => {
  const before = place;
  place = placeNow();
  if (place.hash !== before.hash || place.above >= before.above) return;
  if (closers.length > 0) closers.at(-1)?.();
  else history.go(-1 - place.above);
});
addEventListener('hashchange', () => (place = placeNow()));

// On the window, so that whatever has the focus may use the key for itself.
addEventListener('keydown', (event) => {
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing || closers.length === 0) return;
  event.preventDefault();
  closers.at(-1)?.();
});
