/*
 * Drives a page with two connected timelines by real mouse and key events, and reads the outcome
 * from its status line, its tooltips and the boxes of its elements. The single test edits, drops,
 * widens and scrolls on one page, so each step starts from the state the last one left.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { componentPage } from '../support/componentPage';

const openPage = componentPage('tests/support/pages/timelinesPage.ts');

const bar = (page: Page, caption: string) => page.getByTitle(caption, { exact: true });
const said = async (page: Page) => (await page.getByRole('status').innerText()).trim();
const boxOf = async (element: Locator) =>
  (await element.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };

/** Presses in the middle of an element, and holds on. */
async function dragBy(element: Locator, dx: number, dy = 0): Promise<void> {
  // The box is relative to the viewport and nothing scrolls here, so the element must already be
  // in view. The caller has to release the button.
  const { x, y, width, height } = await boxOf(element);
  const { mouse } = element.page();
  await mouse.move(x + width / 2, y + height / 2);
  await mouse.down();
  await mouse.move(x + width / 2 + dx, y + height / 2 + dy, { steps: 2 });
}

test('a bar is moved and resized in edit mode, and dragged into the connected timeline', async () => {
  const page = await openPage('/');
  // The page has already loaded with the real date, so it takes the reload to build it around the
  // fixed one.
  await page.clock.setFixedTime('2031-05-05T10:00:00Z');
  await page.reload();
  const day = (await boxOf(page.locator('.day').first())).width;

  await bar(page, 'Cabaret').click();
  expect(await said(page)).toBe('Editing Cabaret');
  await dragBy(page.locator('[data-grip=bar]'), day);
  expect(await page.getByRole('tooltip').allInnerTexts()).toEqual(['08/05/2031 02:00', '09/05/2031 18:00']);
  await page.mouse.up();
  await dragBy(page.locator('[data-grip=end]'), day / 2);
  await page.mouse.up();
  // Half a day on the end grip adds 12 hours: 18:00 on the 9th becomes 06:00 on the 10th, while
  // the start stays.
  expect(await said(page)).toMatch(/^Cabaret: .*8.* 02:00.*10.* 06:00$/);
  await page.keyboard.press('Alt+ArrowRight');
  expect(await said(page)).toMatch(/ 03:00.* 06:00$/);
  await page.keyboard.press('Escape');
  expect([await said(page), await page.locator('[data-grip]').count()]).toEqual(['Left Cabaret', 0]);

  await page.getByLabel('Edit mode').uncheck();
  await page.getByLabel('Drag and drop').check();
  await bar(page, 'Concert').click({ button: 'right' });
  expect(await said(page)).toBe('Menu of Concert');
  const [concert, light] = [await boxOf(bar(page, 'Concert')), await boxOf(bar(page, 'Light'))];
  // The difference of the two tops puts the pointer on Light's row without a change of time.
  await dragBy(bar(page, 'Concert'), 0, light.y - concert.y);
  expect(await said(page)).toBe('Concert is over Crew B');
  await page.mouse.up();
  expect(await said(page)).toBe('Dropped Concert on Crew B');

  // The other one follows in the width of its days, and when it is scrolled.
  await page.getByRole('button', { name: 'Wider days' }).click();
  expect((await boxOf(bar(page, 'Light'))).width).toBeCloseTo(1.5 * light.width, 0);
  await page.getByRole('region', { name: 'Stages' }).evaluate((timeline) => timeline.scrollTo(200, 0));
  const crews = page.getByRole('region', { name: 'Crews' });
  await expect.poll(() => crews.evaluate((timeline) => timeline.scrollLeft)).toBe(200);
});
