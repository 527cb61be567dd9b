/** Reports the Escape key, and a phone's back button or gesture, which would otherwise leave the screen. */
interface Watcher {
  onclose: (() => void) | null;
  destroy(): void;
}

/** How to close what lies open over the screen, the topmost last. */
export const closers: (() => void)[] = [];
let watcher: Watcher | undefined;

/** From now on back and Escape call this, until something else opens above it or the returned function ends it. */
export function onCloseRequest(close: () => void): () => void {
  const entry = () => close();
  closers.push(entry);
  watch();
  return () => {
    closers.splice(closers.indexOf(entry), 1);
    watch();
  };
}

/** All share one watcher, because the browser may group several and close them all at one request. */
function watch(): void {
  const { CloseWatcher } = globalThis as { CloseWatcher?: new () => Watcher };
  if (!CloseWatcher) {
    import('./backButton').then(({ watchBack }) => watchBack()).catch(() => undefined);
  } else if (closers.length === 0) {
    watcher?.destroy();
    watcher = undefined;
  } else if (!watcher) {
    watcher = new CloseWatcher();
    watcher.onclose = () => {
      watcher = undefined; // it serves once
      closers.at(-1)?.();
      watch();
    };
  }
}
