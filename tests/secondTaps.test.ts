import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { button, press } from './support/find';
import { openPage } from './support/page';

/** Whether a tap would hit the element, and the second half of a double click press it, as soon as it is there. */
const whenItComes = (page: Page, selector: string) =>
  page.evaluate(
    (selector) =>
      new Promise<{ takesTap: boolean; takesDoubleClick: boolean }>((resolve) => {
        requestAnimationFrame(function look() {
          const element = document.querySelector(selector);
          if (!element) return void requestAnimationFrame(look);
          const { x, y, width, height } = element.getBoundingClientRect();
          const takesTap = element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
          let takesDoubleClick = false;
          const note = () => (takesDoubleClick = true);
          element.addEventListener('click', note, { once: true });
          element.firstChild?.dispatchEvent(
            new MouseEvent('click', { detail: 2, bubbles: true, cancelable: true }),
          );
          element.removeEventListener('click', note);
          resolve({ takesTap, takesDoubleClick });
        });
      }),
    selector,
  );

test.each<{ what: string; path: string; steps?: string[]; opener: string; comes: string }>([
  { what: 'a pane', path: 'timetracking', opener: 'Ask for the final', comes: '.pane .footer button' },
  { what: 'a job', path: 'project/102', opener: 'Sound, light', comes: '#jobTab h2' },
  { what: 'the next screen', path: 'projects', opener: 'Sommer', comes: '#ProjectHead button' },
  { what: 'the menu', path: 'activity', opener: 'Menu', comes: '#menuBar.isOpen a' },
  { what: 'what scanning shows next', path: 'load/job/254', opener: 'Settings', comes: 'main select' },
  { what: 'a list again', path: 'activity', steps: ['Add'], opener: 'Back', comes: 'main:not([inert]) .row' },
])('$what takes no second tap as soon as it comes', async ({ path, steps = [], opener, comes }) => {
  const page = await openPage(`/#/${path}`, { size: 'small' });
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await press(page, ...steps);
  if (steps.length > 0) await page.locator('.pane').waitFor();
  const first = page.getByRole('main').getByText(opener).or(button(page, opener)).first();
  const [state] = await Promise.all([whenItComes(page, comes), first.tap()]);
  expect(state).toEqual({ takesTap: false, takesDoubleClick: false });
  await page.locator(comes).first().tap();
});
