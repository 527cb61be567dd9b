/**
 * Keeps the keyboard's place. The focused element is often removed by its own action, as "Try again", a row's "Delete"
 * and the link to another screen are. The browser then gives the focus to the body. Here it goes to the nearest
 * element around the removed one instead.
 */

/** Where the focus was last on the page and in each pane, the latest first: the element and all around it. */
let trails: HTMLElement[][] = [];

// Not every browser tells of a focus that goes with its element.
const changes = new MutationObserver((records) => {
  const removed = records.flatMap(({ removedNodes }) => [...removedNodes]);
  const [trail = []] = trails;
  const isGone = trail[0]?.matches(':disabled') || trail.some((element) => removed.includes(element));
  // Later, so that the code which has removed the element can first put the focus in a better place.
  if (isGone) setTimeout(restoreFocus);
});

export function keepFocus(): void {
  addEventListener('focusin', followFocus);
  addEventListener('keydown', ({ key }) => key === 'Tab' && requestAnimationFrame(showFocus));
  followFocus();
}

/** The browser does not scroll to what it takes to be partly in view, although that part may lie under a column. */
function showFocus(): void {
  const { activeElement, body } = document;
  if (activeElement !== body) activeElement?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
}

function followFocus(): void {
  releaseHolders();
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
  [...trails.flatMap(withNextRow), ...document.querySelectorAll('main')].some(takesFocus);
}

/**
 * A deleted row leaves the focus to the next one, or the last to the one before it. It is that of the row as a whole:
 * Enter must not open another record in place of the one that is gone.
 */
function withNextRow(trail: HTMLElement[]): HTMLElement[] {
  const deleted = trail.find((element) => !element.isConnected && element.dataset['row']);
  const index = Number(deleted?.dataset['row']);
  // With the whole screen its list goes too, and the next screen has rows of its own.
  const list = trail.find((element) => element.matches('[role=list], [role=table], [role=treegrid]'));
  const rowAt = (place: number) => list?.querySelector<HTMLElement>(`[data-row="${place}"]`);
  return [rowAt(index) ?? rowAt(index - 1) ?? [], trail].flat();
}

function takesFocus(element: HTMLElement): boolean {
  if (!element.isConnected || element.matches(':disabled')) return false;
  const isLent = element.tabIndex < 0 && !element.hasAttribute('tabindex') && !element.isContentEditable;
  if (isLent) {
    element.tabIndex = -1;
    element.toggleAttribute('data-holds-focus', true);
  }
  element.focus({ preventScroll: true });
  if (document.activeElement === element) return true;
  releaseHolders();
  return false;
}

/** A container can take the focus only while it holds it. */
function releaseHolders(): void {
  for (const holder of document.querySelectorAll('[data-holds-focus]')) {
    if (holder === document.activeElement) continue;
    holder.removeAttribute('tabindex');
    holder.removeAttribute('data-holds-focus');
  }
}
