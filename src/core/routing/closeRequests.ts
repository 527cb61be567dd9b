/**
 * Back and Escape close what lies open over the screen, the topmost first. For that, whatever opens gets an entry of its
 * own in the history, above that of the screen. The entries of what has been closed in another way stay: the next to open
 * takes them over, and Back and forward pass them, like any other entry whose location already shows.
 */

/** What the state of each entry in the history says: by itself, no browser tells which of two is the later one. */
interface Entry {
  /** One more than that of the entry below. */
  place: number;
  /** How many entries of the same screen lie below. */
  above: number;
}

/** What lies open over the screen hears by this that it is to close, the topmost last. */
type Closer = (byKey: boolean) => void;
const closers: Closer[] = [];
/** The location that takes the place of the screen's own entry, once the history is back there. */
let replacement: string | undefined;
/** The direction in which the history is on its way past an entry. */
let passing = 0;

/** Nothing at a new entry; without a place at one that an older release of the client has left. */
const entryNow = () => history.state as Partial<Entry> | null;
/** The entry that shows. Where a page begins, it may lie above entries that it can't see: by the clock it is the latest. */
let shown = { hash: location.hash, place: Date.now(), above: 0, ...entryNow() };
keepEntry();
// Firefox forgets an entry's state when a link or a bookmark leads to it again.
addEventListener('click', keepEntry, true);

function keepEntry(): void {
  if (entryNow()?.place === undefined) writeEntry(shown);
}

function writeEntry({ place, above }: Entry, url?: string): void {
  history.replaceState({ place, above }, '', url);
  shown = { hash: location.hash, place, above };
}

/** From now on Back and Escape call this, until something else opens above it or the returned function ends it. */
export function onCloseRequest(close: Closer): () => void {
  closers.push(close);
  // Made right after the user's tap: browsers pass entries that a page makes by itself.
  addEntries();
  return () => void closers.splice(closers.indexOf(close), 1);
}

/** Whether a pane, a menu or the like lies open over the screen. */
export const isCovered = () => closers.length > 0;

/** Also called when the screen has got a new entry while something lies open over it. */
export function addEntries(count = closers.length): void {
  while (shown.above < count) addEntry({ ...entryNow(), above: shown.above + 1 });
}

/** Above the one that shows. */
function addEntry(state: Pick<Entry, 'above'>, url?: string): void {
  const place = shown.place + 1;
  history.pushState({ ...state, place }, '', url);
  shown = { hash: location.hash, place, above: state.above };
}

/** A new entry for another location, without a visit. */
export const addLocation = (path: string) => addEntry({ above: 0 }, `#${path}`);

/** The entry that shows gets another location, without a visit. */
export const changeLocation = (path: string) => writeEntry({ ...shown, above: 0 }, `#${path}`);

/** Goes on to this location, and the Back button does not return to the screen that shows. */
export function replaceScreen(path: string): void {
  const { above } = shown;
  if (above === 0) return replaceLocation(path);
  if (replacement === undefined) history.go(-above);
  replacement = path;
}

function replaceLocation(path: string): void {
  const entry = { ...shown, above: 0 };
  location.replace(`#${path}`);
  // The browser has taken it for a new one.
  writeEntry(entry);
}

/** The location as it is, or as it is about to be replaced. */
export const hashAhead = () => (replacement === undefined ? location.hash : `#${replacement}`);

addEventListener('popstate', arrive);
// While the page loads, Chromium keeps the other event back.
addEventListener('hashchange', arrive);

/** The history has gone on to another entry, new or old. */
function arrive(): void {
  const before = shown;
  const cameBy = passing;
  passing = 0;
  const entry = entryNow();
  const isShowing = location.hash === before.hash;
  if (entry) shown = { hash: location.hash, place: before.place, above: 0, ...entry };
  // A new one, or one whose state the browser has forgotten: what lies below it can't be known.
  else writeEntry({ place: before.place + 1, above: 0 });
  if (replacement !== undefined) {
    const path = replacement;
    replacement = undefined;
    return replaceLocation(path);
  }
  if (!entry || !isShowing || shown.place === before.place) return;
  const isBack = shown.place < before.place;
  const top = closers.length - 1;
  if (top < 0) {
    const onwards = isBack ? -1 : 1;
    // After a forgotten place, each of two entries may seem to be the later one: it would go to and fro for ever.
    if (cameBy !== -onwards) pass(onwards);
  } else if (isBack) {
    closers[top]?.(false);
    addEntries(top); // the browser may have passed some
  }
}

function pass(direction: number): void {
  history.go(direction);
  passing = direction;
  // Beyond its last entry the history stays where it is, and tells nobody.
  setTimeout(() => (passing = 0), 500);
}

// On the window, so that whatever has the focus may use the key for itself.
addEventListener('keydown', (event) => {
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing || closers.length === 0) return;
  event.preventDefault();
  closers.at(-1)?.(true);
});
