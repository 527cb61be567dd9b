/**
 * Back and Escape close what lies open over the screen, the topmost first. For that, whatever opens gets an entry of its
 * own in the history, above that of the screen. The entries of what has been closed in another way stay: the next to open
 * takes them over, and Back and forward pass them.
 */

/** How to close what lies open over the screen, the topmost last. */
const closers: (() => void)[] = [];
/** The location that takes the place of the screen's own entry, once the history is back there. */
let replacement: string | undefined;

const placeNow = () => ({
  hash: location.hash,
  above: (history.state as { above?: number } | null)?.above ?? 0,
});
let place = placeNow();

/** From now on Back and Escape call this, until something else opens above it or the returned function ends it. */
export function onCloseRequest(close: () => void): () => void {
  closers.push(close);
  // Made right after the user's tap: browsers pass entries that a page makes by itself.
  addEntries();
  return () => void closers.splice(closers.indexOf(close), 1);
}

/** Whether a pane, a menu or the like lies open over the screen. */
export const isCovered = () => closers.length > 0;

/** Also called when the screen has got a new entry while something lies open over it. */
export function addEntries(count = closers.length): void {
  // Back to this entry must not pass for a new one.
  if (count > 0 && !history.state) history.replaceState({ above: 0 }, '');
  for (let above = placeNow().above + 1; above <= count; above++) {
    history.pushState({ ...history.state, above }, '');
  }
  place = placeNow();
}

/** Goes on to this location, and the Back button does not return to the screen that shows. */
export function replaceScreen(path: string): void {
  const { above } = placeNow();
  if (above === 0) return location.replace(`#${path}`);
  if (replacement === undefined) history.go(-above);
  replacement = path;
}

/** The location as it is, or as it is about to be replaced. */
export const hashAhead = () => (replacement === undefined ? location.hash : `#${replacement}`);

addEventListener('popstate', () => {
  const before = place;
  // A bookmark of what already shows makes an entry that knows nothing of what lies open.
  if (!history.state && location.hash === before.hash) history.replaceState({ above: before.above }, '');
  place = placeNow();
  if (replacement !== undefined) {
    const path = replacement;
    replacement = undefined;
    return location.replace(`#${path}`);
  }
  if (place.hash !== before.hash || place.above === before.above) return;
  const isBack = place.above < before.above;
  const top = closers.length - 1;
  if (top < 0) history.go(isBack ? -1 - place.above : 1);
  else if (isBack) {
    closers[top]?.();
    addEntries(top); // the browser may have passed some
  }
});
addEventListener('hashchange', () => (place = placeNow()));

// On the window, so that whatever has the focus may use the key for itself.
addEventListener('keydown', (event) => {
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing || closers.length === 0) return;
  event.preventDefault();
  closers.at(-1)?.();
});
