/**
 * The client's address book beside one written by hand without any framework, in turns and on a slowed processor.
 * A benchmark to read: it fails on nothing.
 */
import { gzipSync } from 'node:zlib';
import { chromium, type Browser } from 'playwright-core';
import { buildClient } from '../build/client';
import { installChromium, installedChromium } from '../scripts/chromium';
import { serve, type Served } from '../scripts/serve';
import { fillStorage, sessionOf } from '../tests/support/session';

const slowdown = 4;
const rounds = 5;

interface Figures {
  list: number;
  /** Kilobytes of the scripts loaded until then, compressed. */
  scripts: number;
  form: number;
  framesPerSecond: number;
  longestFrame: number;
}

declare global {
  interface Window {
    measures: {
      list(): Promise<number>;
      form(): Promise<number>;
      scroll(): Promise<Pick<Figures, 'framesPerSecond' | 'longestFrame'>>;
    };
  }
}

async function measure(browser: Browser, { address, demo }: Served, path: string): Promise<Figures> {
  const context = await browser.newContext({ viewport: { width: 1280, height: 800 } });
  await context.addInitScript(fillStorage, sessionOf(demo, 'anna'));
  await context.addInitScript({ path: 'bench/measures.js' });
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });

  await page.goto(address + path, { waitUntil: 'commit' });
  const list = await page.evaluate(() => window.measures.list());
  const loaded = await page.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name));
  let scripts = 0;
  for (const name of loaded.filter((name) => name.includes('/assets/') && name.endsWith('.js'))) {
    const script = await (await fetch(name)).arrayBuffer();
    scripts += gzipSync(script).length / 1024;
  }
  const scroll = await page.evaluate(() => window.measures.scroll());
  const form = await page.evaluate(() => window.measures.form());
  await context.close();
  return { list, scripts, form, ...scroll };
}

function middle(runs: Figures[], figure: keyof Figures): number {
  return runs.map((run) => run[figure]).sort((one, other) => one - other)[runs.length >> 1] ?? NaN;
}

/** Prints a row for each figure asked for: by hand, by the client, and how often the one goes into the other. */
async function compare(
  browser: Browser,
  scale: number,
  rows: [keyof Figures, string, string][],
): Promise<void> {
  const server = await serve(0, { scale }, 'bench');
  const byHand: Figures[] = [];
  const client: Figures[] = [];
  for (let round = 0; round < rounds; round++) {
    byHand.push(await measure(browser, server, '/plain.html'));
    client.push(await measure(browser, server, '/#/addressbook'));
  }
  await server.close();
  for (const [figure, name, aim] of rows) {
    const [hand, own] = [middle(byHand, figure), middle(client, figure)];
    print(name, hand.toFixed(), own.toFixed(), hand ? (own / hand).toFixed(2) : '', aim);
  }
}

function print(name: string, ...cells: string[]): void {
  console.log(name.padEnd(44) + cells.map((cell) => cell.padStart(9)).join(''));
}

await installChromium();
buildClient();
const browser = await chromium.launch({ executablePath: installedChromium() });
console.log(`The address book, on a processor slowed ${slowdown} times; middle of ${rounds} rounds\n`);
print('', 'by hand', 'client', 'ratio', 'aim');
await compare(browser, 1, [
  ['list', 'first list, 2,500 rows (ms)', '1.3'],
  ['scripts', 'scripts until then, compressed (KB)', '70 KB'],
  ['form', 'open form (ms)', '2'],
]);
await compare(browser, 4, [
  ['list', 'grid of 10,000 rows (ms)', '1.3'],
  ['framesPerSecond', 'scrolling it: frames a second', ''],
  ['longestFrame', 'scrolling it: longest frame (ms)', ''],
]);
await browser.close();
