import type { Page } from 'playwright-core';
import { framesWhileScrolling, timeAfterClick, type Figure, type Measure } from '../measure';

const cell = '[data-cell="Checked"]';

/** The client shows a page first. */
function timeToShowAll(page: Page): Promise<number> {
  return page.getByLabel('Lines').evaluate(async (select: HTMLSelectElement) => {
    const start = performance.now();
    select.selectedIndex = select.length - 1;
    select.dispatchEvent(new Event('change', { bubbles: true }));
    return (await window.probes.painted('[aria-rowcount="10001"]')) - start;
  });
}

async function longestFrameWhileDragging(page: Page): Promise<Figure> {
  const border = page.locator('[data-column="Caption"] .border');
  await border.hover();
  const { x = 0, y = 0 } = (await border.boundingBox()) ?? {};
  await page.mouse.down();
  const frames = await page.evaluateHandle(() => window.probes.frameTimes());
  await page.mouse.move(x - 90, y + 10, { steps: 45 });
  const times = await frames.jsonValue();
  // Nothing is saved, so the next round finds the same widths.
  await page.keyboard.press('Escape');
  await page.mouse.up();
  const value = Math.max(...times.map((time, index) => time - (times[index - 1] ?? time)));
  return { name: 'dragging a border: longest frame (ms)', value, aim: { atMost: 33 } };
}

export default {
  title: 'Grid',
  client: '/layoutview.html#/address/1001',
  byHand: 'grid.html',
  async run(page) {
    const isClient = page.url().includes('layoutview');
    if (isClient) await page.getByRole('button', { name: 'Statistics' }).click();
    const shown = await timeAfterClick(page.getByRole('button', { name: 'Warehouse' }), cell);
    const all = isClient ? await timeToShowAll(page) : 0;
    const dragging = isClient ? [await longestFrameWhileDragging(page)] : [];
    const { framesPerSecond, longestFrame } = await framesWhileScrolling(page, cell);
    return [
      { name: 'grid of 10,000 rows, 12 columns (ms)', value: shown + all, aim: { ratio: 1.3 } },
      { name: 'scrolling the grid: frames a second', value: framesPerSecond, aim: { atLeast: 55 } },
      { name: 'scrolling the grid: longest frame (ms)', value: longestFrame, aim: { atMost: 33 } },
      ...dragging,
    ];
  },
} satisfies Measure;
