import type { Measure } from '../measure';

const codes = ['116-053', '116-052', '107-022', '116-053', '116-052', '107-022'];

/** Runs in the page: scans all codes at once, and gives the waits before their requests. */
function scanInPage(codes: string[]): Promise<number[]> {
  const field = document.activeElement as HTMLInputElement;
  const send = window.fetch;
  const waits: number[] = [];
  let since = performance.now();
  return new Promise((resolve) => {
    window.fetch = async (address, request) => {
      if (!String(address).includes('Load/Process')) return send(address, request);
      if (waits.push(performance.now() - since) === codes.length) resolve(waits);
      const answer = await send(address, request);
      since = performance.now();
      return answer;
    };
    for (const code of codes) {
      field.value = code;
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    }
  });
}

export default {
  title: 'Scanning',
  client: '/#/load/job',
  server: { scale: 34 },
  async run(page) {
    await page.getByRole('searchbox').fill('Whole catalogue');
    await page.getByRole('link', { name: 'Whole catalogue' }).click();
    await page.getByRole('table', { name: 'Item Name' }).waitFor();
    await page.waitForTimeout(2000);
    const [first = NaN, ...later] = await page.evaluate(scanInPage, codes);
    return [
      { name: '2,000 rows: Enter to its request (ms)', value: first, aim: { atMost: 50 } },
      { name: 'an answer to the next request (ms)', value: Math.max(...later), aim: { atMost: 50 } },
    ];
  },
} satisfies Measure;
