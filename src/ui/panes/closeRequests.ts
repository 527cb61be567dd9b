/** Reports the Escape key, and a phone's back button or gesture, which would otherwise leave the screen. */
interface Watcher {
  onclose: (() => void) | null;
  destroy(): void;
}

/** How to close what lies open over the screen, the topmost last. */
const open: (() => void)[] = [];
let watcher: Watcher | undefined;

/** From now on back and Escape call this, until something else opens above it or the returned function ends it. */
export function onCloseRequest(close: () => void): () => void {
  const entry = () => close();
  open.push(entry);
  watch();
  return () => {
    open.splice(open.indexOf(entry), 1);
    watch();
  };
}

/** All share one watcher, because the browser may group several and close them all at one request. */
function watch(): void {
  const { CloseWatcher } = globalThis as { CloseWatcher?: new () => Watcher };
  if (open.length === 0) {
    watcher?.destroy();
    watcher = undefined;
    removeEventListener('keydown', closeOnEscape);
  } else if (!CloseWatcher) {
    addEventListener('keydown', closeOnEscape);
  } else if (!watcher) {
    watcher = new CloseWatcher();
    watcher.onclose = () => {
      watcher = undefined; // it serves once
      open.at(-1)?.();
      watch();
    };
  }
}

/** On the window, so that whatever has the focus may use the key for itself. */
function closeOnEscape(event: KeyboardEvent): void {
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
  event.preventDefault();
  open.at(-1)?.();
}
