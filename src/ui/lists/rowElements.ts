/** What long lists and tables do with the elements of their rows, each of which has its index in `data-row`. */

/** The index of the row in which an element stands. */
export function rowIndexOf(element: EventTarget | null): number {
  return Number((element as HTMLElement).closest<HTMLElement>('[data-row]')?.dataset['row']);
}

/**
 * The row to which an arrow key, Home or End leads, and the step by which to go on where a row opens nothing. Such a key
 * then does nothing else.
 */
export function takeRowKey(
  event: KeyboardEvent,
  rowCount: number,
): [index: number, step: 1 | -1] | undefined {
  const target = event.target as HTMLElement;
  if (event.defaultPrevented || target.matches('input, select, textarea')) return undefined;
  const current = rowIndexOf(target);
  const ways: Record<string, [number, 1 | -1]> = {
    ArrowUp: [current - 1, -1],
    ArrowDown: [current + 1, 1],
    Home: [0, 1],
    End: [rowCount - 1, -1],
  };
  const way = ways[event.key];
  if (way) event.preventDefault();
  return way;
}

/** A row's link or button. */
export const openerIn = (row: Element | null): HTMLElement | null | undefined =>
  row?.querySelector<HTMLElement>('a, button');

/** What scrolls an element: the window, or a box around it. One that only scrolls sideways is `overflow: auto hidden`. */
export function scrollerOf(element: HTMLElement): HTMLElement | Window {
  for (let box = element.parentElement; box && box !== document.body; box = box.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(box).overflowY)) return box;
  }
  return window;
}

/** How far an element has gone out of the top of the box that scrolls it. */
export function scrolledOutOf(scroller: HTMLElement | Window, element: HTMLElement): number {
  const top = scroller instanceof HTMLElement ? scroller.getBoundingClientRect().top : 0;
  return top - element.getBoundingClientRect().top;
}

/** Puts the rows into the order in which they show, by which the Tab key, screen readers and a selection go. */
export function sortRowElements(container: HTMLElement): void {
  const elements = [...container.children];
  const sorted = [...elements].sort((one, other) => rowIndexOf(one) - rowIndexOf(other));
  if (sorted.every((element, position) => element === elements[position])) return;
  // An element that is moved loses the focus, and a click that has begun on it.
  const fixed =
    sorted.find((element) => element.contains(document.activeElement)) ??
    sorted.find((element) => element.matches(':hover')) ??
    sorted[0];
  if (!fixed) return;
  const position = sorted.indexOf(fixed);
  fixed.before(...sorted.slice(0, position));
  fixed.after(...sorted.slice(position + 1));
}
