import { framesWhileScrolling, timeUntil, type Measure } from '../measure';

/** The client draws a row unseen until it knows its height. */
const item = ':not([style*=hidden]) > [data-row] .aTreeViewItem';

export default {
  title: 'Item tree',
  client: '/#/items',
  byHand: 'itemTree.html',
  server: { scale: 170 },
  async run(page) {
    await timeUntil(page, '.liCategory');
    await page.waitForTimeout(2000);
    // Every item's number has a hyphen.
    const shown = await page.locator('[type=search]').evaluate(async (input: HTMLInputElement, item) => {
      const start = performance.now();
      input.value = '-';
      input.dispatchEvent(new Event('input', { bubbles: true }));
      input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
      return (await window.probes.painted(item)) - start;
    }, item);
    const { framesPerSecond, longestFrame } = await framesWhileScrolling(page, item);
    return [
      { name: 'tree of 10,000 items (ms)', value: shown, aim: { ratio: 1.3 } },
      { name: 'scrolling it: frames a second', value: framesPerSecond, aim: { atLeast: 55 } },
      { name: 'scrolling it: longest frame (ms)', value: longestFrame },
    ];
  },
} satisfies Measure;
