/**
 * What has the focus often goes with the step that it starts: "Try again", a row's "Delete", the link to another
 * screen. The browser then gives the focus to the body, and whoever works by keys or by ear has lost his place. Here
 * it goes to the nearest thing around that is left.
 */

/** Where the focus was last on the page and in each pane, the latest first: the element and all around it. */
let trails: HTMLElement[][] = [];

// Not every browser tells of a focus that goes with its element.
const changes = new MutationObserver((records) => {
  const removed = records.flatMap(({ removedNodes }) => [...removedNodes]);
  const [trail = []] = trails;
  const isGone = trail[0]?.matches(':disabled') || trail.some((element) => removed.includes(element));
  // Whoever knows a better place has the first turn.
  if (isGone) setTimeout(restoreFocus);
});

export function keepFocus(): void {
  addEventListener('focusin', followFocus);
  followFocus();
}

function followFocus(): void {
  const trail: HTMLElement[] = [];
  let element = document.activeElement;
  for (; element && element !== document.body; element = element.parentElement) {
    if (element instanceof HTMLElement) trail.push(element);
  }
  const layer = trail.at(-1);
  if (!layer) return;
  trails = [trail, ...trails.filter((other) => other.at(-1) !== layer && other.at(-1)?.isConnected)];
  changes.disconnect();
  for (const each of [...trail, document.body]) {
    changes.observe(each, { childList: true, attributeFilter: ['disabled'] });
  }
}

function restoreFocus(): void {
  const { activeElement, body } = document;
  if (activeElement !== body && !activeElement?.matches(':disabled')) return;
  // A pane that has opened by itself has nothing to go back to but the screen.
  [...trails.flat(), ...document.querySelectorAll('main')].some(takesFocus);
}

function takesFocus(element: HTMLElement): boolean {
  if (!element.isConnected || element.matches(':disabled')) return false;
  // It takes the focus this once, and is no stop of the Tab key.
  const isLent = element.tabIndex < 0 && !element.hasAttribute('tabindex') && !element.isContentEditable;
  const giveBack = () => {
    element.removeAttribute('tabindex');
    element.removeAttribute('data-holds-focus');
  };
  if (isLent) {
    element.tabIndex = -1;
    element.toggleAttribute('data-holds-focus', true);
  }
  element.focus({ preventScroll: true });
  const hasFocus = document.activeElement === element;
  if (isLent && hasFocus) element.addEventListener('blur', giveBack, { once: true });
  else if (isLent) giveBack();
  return hasFocus;
}
