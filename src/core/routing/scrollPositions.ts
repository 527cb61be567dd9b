import { App } from '../app.svelte';

/** So many frames may a screen take to draw its last answer. */
const framesToDraw = 12;

/** The number of the browser's history entry that shows. Until the router has entered the first screen, there is none. */
export const historyEntry = (): number | undefined => (history.state as { entry?: number } | null)?.entry;

/** How far down the user was at each entry of the browser's history, which gets a number in its state for that. */
export class ScrollPositions {
  readonly #positions = new Map<number, number>();
  #entry: number | undefined;
  #wasScrolled = false;

  /** Before an entry is left. Asking makes the browser lay out the page, which the first screen can do without. */
  keep(): void {
    if (this.#entry === undefined) return;
    this.#positions.set(this.#entry, scrollY);
    this.#wasScrolled = scrollY > 0;
  }

  /** The history's current entry is the one that shows from now on. */
  markEntry(): void {
    const entry = historyEntry();
    this.#entry = entry ?? Math.random();
    if (!entry) history.replaceState({ ...history.state, entry: this.#entry }, '');
  }

  /** Once the entry's screen is drawn. */
  restore(): void {
    const top = this.#positions.get(this.#entry ?? 0) ?? 0;
    if (top > 0) this.#holdAt(top);
    else if (this.#wasScrolled) scrollTo(0, 0);
  }

  /**
   * The screen may yet wait for its lists, and a long list learns how high its rows are while it draws them: the browser
   * then scrolls as the page grows. Any other scrolling is somebody's, and ends it, as does the wish to scroll a page that
   * is still short.
   */
  #holdAt(top: number): void {
    const entry = this.#entry;
    const page = document.documentElement;
    const hold = new AbortController();
    const end = () => hold.abort();
    for (const type of ['wheel', 'pointerdown', 'keydown']) {
      addEventListener(type, end, { capture: true, signal: hold.signal });
    }
    const scroll = (frames: number): void => {
      scrollTo(0, top);
      const [place, height] = [scrollY, page.scrollHeight];
      requestAnimationFrame(() => {
        const isScrolled = scrollY !== place && page.scrollHeight === height;
        if (isScrolled || frames === 0 || entry !== this.#entry) end();
        if (!hold.signal.aborted) scroll(App.currentOpenConnections > 0 ? frames : frames - 1);
      });
    };
    scroll(framesToDraw);
  }
}
