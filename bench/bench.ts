/**
 * The client beside pages written by hand without any framework, in turns and on a slowed processor. Runs every file
 * in `measures/`, or those with one of the given words in their name. A benchmark to read: it fails on no figure.
 */
import { readdirSync } from 'node:fs';
import { availableParallelism, loadavg } from 'node:os';
import { chromium, type Browser } from 'playwright-core';
import { buildClient } from '../build/client';
import { installChromium, installedChromium } from '../scripts/chromium';
import { serve, type Served } from '../scripts/serve';
import { fillStorage, sessionOf } from '../tests/support/session';
import type { Figure, Measure } from './measure';

const slowdown = 4;
const rounds = 5;
/** What everybody meets heads the table; the others follow by their names. */
const first = ['dashboard', 'addressBook', 'table'];

async function runOnce(browser: Browser, server: Served, measure: Measure, path: string): Promise<Figure[]> {
  const context = await browser.newContext({ viewport: { width: 1280, height: 800 } });
  await context.addInitScript(fillStorage, sessionOf(server.demo, 'anna'));
  await context.addInitScript({ path: 'bench/inPage.js' });
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  await page.goto(server.address + path, { waitUntil: 'commit' });
  const figures = await measure.run(page);
  await context.close();
  return figures;
}

function middle(figures: Figure[], name: string): number | undefined {
  const values = figures.filter((figure) => figure.name === name).map(({ value }) => value);
  return values.sort((one, other) => one - other)[values.length >> 1];
}

function describe(aim: Figure['aim'], value: number, ratio = NaN): [aim: string, isMet: boolean] {
  if (!aim) return ['', true];
  if ('ratio' in aim) return [`${aim.ratio} times`, ratio <= aim.ratio];
  if ('atMost' in aim) return [`≤ ${aim.atMost}`, value <= aim.atMost];
  return [`≥ ${aim.atLeast}`, value >= aim.atLeast];
}

function print(name: string, ...cells: (string | undefined)[]): void {
  console.log((name.padEnd(46) + cells.map((cell = '') => cell.padStart(11)).join('')).trimEnd());
}

async function compare(browser: Browser, measure: Measure): Promise<void> {
  const server = await serve(0, measure.server, 'bench/byHand');
  const byHand: Figure[] = [];
  const client: Figure[] = [];
  for (let round = 0; round < rounds; round++) {
    if (measure.byHand) byHand.push(...(await runOnce(browser, server, measure, `/${measure.byHand}`)));
    client.push(...(await runOnce(browser, server, measure, measure.client)));
  }
  await server.close();
  print(measure.title);
  for (const [name, aim] of new Map(client.map(({ name, aim }) => [name, aim]))) {
    const hand = middle(byHand, name);
    const own = middle(client, name) ?? NaN;
    const ratio = hand ? own / hand : undefined;
    const [aimText, isMet] = describe(aim, own, ratio);
    print(`  ${name}`, hand?.toFixed(), own.toFixed(), ratio?.toFixed(2), aimText, isMet ? '' : 'missed');
  }
}

const words = process.argv.slice(3).map((word) => word.toLowerCase());
const files = readdirSync('bench/measures').map((file) => file.replace(/\.ts$/, ''));
const names = [...new Set([...first, ...files])];
const chosen = names.filter(
  (name) => !words.length || words.some((word) => name.toLowerCase().includes(word)),
);
if (chosen.length === 0) {
  console.error(`Measures: ${names.join(', ')}.`);
  process.exit(1);
}

await installChromium();
buildClient();
const browser = await chromium.launch({ executablePath: installedChromium() });
console.log(`On a processor slowed ${slowdown} times; middle of ${rounds} rounds\n`);
print('measure', 'by hand', 'client', 'ratio', 'aim');
for (const name of chosen) {
  const { default: measure } = (await import(`./measures/${name}.ts`)) as { default: Measure };
  await compare(browser, measure);
}
await browser.close();

const [, load = 0] = loadavg();
if (load > availableParallelism() / 2) {
  console.log(
    `\nThe machine was busy (load ${load.toFixed()}): times and frames are worse than they would be.`,
  );
}
