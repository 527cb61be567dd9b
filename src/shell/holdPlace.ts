/**
 * Keeps what the user reads in its place while something above it comes or goes, such as the row of a request that was
 * confirmed further down. Other browsers do so by themselves (`overflow-anchor`), WebKit leaves it to the page.
 */
import { afterScrolling } from '../platform/idle';

const restTime = 120;

interface Anchor {
  element: Element;
  top: number;
  scrolled: number;
}

/** What stands at the window's upper edge. There is none at the head of the page, nor while it is scrolled. */
let anchor: Anchor | undefined;
let isScrolling = false;

const topOf = (element: Element) => element.getBoundingClientRect().top;

export function holdPlace(): void {
  addEventListener('scroll', followScrolling);
  followScrolling();
  // Tells of a change once it is laid out and before it is painted.
  new ResizeObserver(hold).observe(document.body);
}

function followScrolling(): void {
  // Its own scrolling too.
  if (isScrolling || anchor?.scrolled === scrollY) return;
  isScrolling = true;
  anchor = undefined;
  afterScrolling(() => {
    isScrolling = false;
    castAnchor();
  }, restTime);
}

function castAnchor(): void {
  const main = document.querySelector('main');
  const element = main && scrollY > 0 ? firstInView(main) : undefined;
  anchor = element && { element, top: topOf(element), scrolled: scrollY };
}

function hold(): void {
  // Whoever has scrolled since then knows a better place.
  if (anchor?.scrolled !== scrollY) return;
  const { element, top } = anchor;
  if (element.getClientRects().length === 0) return castAnchor();
  scrollBy(0, topOf(element) - top);
  anchor = { element, top: topOf(element), scrolled: scrollY };
}

function firstInView(parent: Element): Element | undefined {
  for (const child of parent.children) {
    const { top, bottom } = child.getBoundingClientRect();
    // The rows of a long list are placed one by one, and it holds them itself.
    if (bottom <= 0 || !/static|relative/.test(getComputedStyle(child).position)) continue;
    return (top < 0 && firstInView(child)) || child;
  }
  return undefined;
}
