import axe from 'axe-core';
import type { Page } from 'playwright-core';

/** Runs in the page. */
async function findViolations(): Promise<string[]> {
  const { violations } = await (window as unknown as { axe: typeof axe }).axe.run({
    runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
    resultTypes: ['violations'],
    // Frames show the HTML of others, and run no script that could answer.
    iframes: false,
    preload: false,
    selectors: false,
  });
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, failureSummary }) => `${id}: ${html.slice(0, 200)} ${failureSummary}`),
  );
}

/** Runs in the page: what offers itself to the mouse, but neither is nor holds anything that takes the focus. */
function findMouseOnly(): string[] {
  const control = 'a[href], button, input, select, textarea, label, summary, [tabindex], [role=option]';
  return [...document.querySelectorAll('body *')]
    .filter((element) => !element.closest(control.replace('[tabindex]', '[tabindex="0"]')))
    .filter((element) => getComputedStyle(element).cursor === 'pointer')
    .filter(({ parentElement: parent }) => !parent || getComputedStyle(parent).cursor !== 'pointer')
    .filter((element) => !element.matches(control) && !element.querySelector(control))
    .map((element) => `mouse only: ${element.outerHTML.slice(0, 200)}`);
}

/** What keeps somebody from using the page as it stands: against WCAG 2.2 AA, or out of the keyboard's reach. */
export async function findBarriers(page: Page): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  return [...(await page.evaluate(findViolations)), ...(await page.evaluate(findMouseOnly))];
}
