/** Goes through a screen as somebody does who has no mouse. */
import type { Page } from 'playwright-core';
import type { Walk } from './walk';

/** Runs in the page: why one cannot see where the focus is. */
export async function findFocusFaults(): Promise<string[]> {
  const element = document.activeElement;
  // Between the last stop and the first the browser's own controls have it. A frame draws its own rings.
  if (!element || element.matches('body, iframe')) return [];

  function shows(element: Element): boolean {
    const box = element.getBoundingClientRect();
    const [left, right] = [Math.max(box.left, 0), Math.min(box.right, innerWidth)];
    const [top, bottom] = [Math.max(box.top, 0), Math.min(box.bottom, innerHeight)];
    return (box.height > 100 ? [0.05, 0.5, 0.95] : [0.5]).some((down) =>
      [0.1, 0.5, 0.9].some((across) => {
        const found = document.elementFromPoint(left + (right - left) * across, top + (bottom - top) * down);
        return element.contains(found);
      }),
    );
  }

  function hasRing(element: Element | null | undefined): boolean {
    if (!element) return false;
    return [undefined, '::after'].some((part) => {
      const { boxShadow, outlineStyle, outlineColor } = getComputedStyle(element, part);
      return / 0px 0px 0px \d/.test(boxShadow) || (outlineStyle !== 'none' && !outlineColor.endsWith(', 0)'));
    });
  }

  // A long list draws its next rows, and a pane comes in.
  let frames = 0;
  do await new Promise(requestAnimationFrame);
  while (!shows(element) && ++frames < 30);
  if (element !== document.activeElement) return [];

  const faults = shows(element) ? [] : ['is hidden'];
  const { parentElement: parent } = element;
  const around = [element, parent, parent?.parentElement, element.closest('[role=row], .field > *')];
  if (!element.matches('[tabindex="-1"]') && !around.some(hasRing)) faults.push('has no ring');
  const pane = [...document.querySelectorAll('[role=dialog]:not([popover])')].at(-1);
  if (pane && !pane.contains(element) && !element.closest('header, [role=alert]')) {
    faults.push('lies behind a pane');
  }
  return faults.map((fault) => `The focus ${fault}: ${element.outerHTML.slice(0, 200)}`);
}

const hasLostFocus = (page: Page) =>
  page
    .waitForFunction(() => document.activeElement !== document.body, undefined, { timeout: 10_000 })
    .then(
      () => false,
      () => true,
    );

/** Backwards, since that leads from the end of the screen to what has been scrolled under its bars. */
export async function tabBackwards(page: Page, stops: number): Promise<string[]> {
  const faults: string[] = [];
  for (let stop = 0; stop < stops; stop++) {
    await page.keyboard.press('Shift+Tab');
    faults.push(...(await page.evaluate(findFocusFaults)));
  }
  return faults;
}

/** What lies open over the screen has the focus, closes on Escape, and leaves the focus somewhere. */
export async function leaveByEscape(walk: Walk): Promise<string[]> {
  const { page } = walk;
  const [pane] = (await page.locator('[role=dialog]:not([popover])').elementHandles()).slice(-1);
  if (!pane) return [];
  await page.keyboard.press('Escape');
  await walk.settle();
  if (await pane.isVisible()) return ['Escape closes nothing.'];
  return (await hasLostFocus(page)) ? ['The focus is lost with the pane.'] : [];
}
