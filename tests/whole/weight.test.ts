import { gzipSync } from 'node:zlib';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { Demo } from '../../demo/server';
import { button, tab } from '../support/find';
import { openPage, watchRequests } from '../support/page';
import { tour } from '../support/project';
import { isAtRest, sampleLocations } from '../support/routes';

/** Each by a text that only its code has, whichever file that ends up in. */
const heavyParts = {
  editor: 'ProseMirror-focused',
  chart: 'invalid format: ',
  microsoft: 'graph.microsoft.com',
};

/** Gives a function that tells which of them the page has fetched since the last call, also while it was idle. */
function watchHeavyParts(page: Page): () => Promise<string[]> {
  const scripts = watchRequests(page, (request) => /.*\.js$/.exec(request.url())?.[0]);
  page.on('framenavigated', (frame) => {
    // On a busy machine the page before may have asked for one after it was looked at.
    if (frame === page.mainFrame() && frame.url() === 'about:blank') scripts.splice(0);
  });
  return async () => {
    await page.waitForFunction(isAtRest);
    // The next screens' files are fetched once nothing has scrolled for 300 ms.
    await page.waitForTimeout(350);
    await page.evaluate(() => new Promise((idle) => requestAnimationFrame(() => requestIdleCallback(idle))));
    const texts = await Promise.all(scripts.splice(0).map(async (script) => (await fetch(script)).text()));
    const parts = Object.entries(heavyParts);
    return parts.filter(([, code]) => texts.some((text) => text.includes(code))).map(([name]) => name);
  };
}

async function goTo(page: Page, path: string): Promise<void> {
  // A new page, since one that has a part already would not fetch it again.
  const address = new URL(path, page.url()).href;
  await page.goto('about:blank');
  await page.goto(address);
}

test.each([
  ['/#/dashboard', 'dashboard/list', '.lists [role=listitem]'],
  ['/#/addressbook', 'addresses/list', 'a[href^="#/address/"]'],
])('%s shows its rows with 75 KB of compressed scripts', async (path, listPath, row) => {
  const page = await openPage('/#/error/notallowed');
  await page.waitForFunction(isAtRest);
  // By their addresses: a page with a route has no cache, from which the import takes what has been fetched.
  const scripts = new Map<string, number>();
  let isListAsked = false;
  page.on('request', (request) => (isListAsked ||= request.url().includes(listPath)));
  await page.route('**/assets/*.js', async (route) => {
    // A script that is asked for later never arrives, so the rows can't be owed to it.
    if (isListAsked) return;
    const response = await route.fetch();
    scripts.set(route.request().url(), gzipSync(await response.body()).length);
    await route.fulfill({ response });
  });
  await goTo(page, path);
  await page.locator(row).first().waitFor();
  const kilobytes = [...scripts.values()].reduce((sum, bytes) => sum + bytes, 0) / 1024;
  expect(kilobytes).toBeGreaterThan(30);
  expect(kilobytes).toBeLessThanOrEqual(75);
});

test('no screen loads the editor, the chart or the Microsoft code unseen', { timeout: 300_000 }, async () => {
  const page = await openPage('/#/error/notallowed');
  const fetchedParts = watchHeavyParts(page);
  const locations = await sampleLocations(new Demo().data);
  for (const { path } of locations.filter(({ options }) => options.user)) {
    await goTo(page, path);
    for (const part of await fetchedParts()) {
      expect(part, path).not.toBe('microsoft');
      const shown = page.locator(part === 'editor' ? '.ProseMirror' : '.chart');
      await expect.poll(() => shown.count(), { message: `${part} at ${path}` }).toBeGreaterThan(0);
    }
  }
});

test('each of them comes when it shows, and without the others', async () => {
  const page = await openPage('/#/error/notallowed', { user: 'clara' });
  const fetchedParts = watchHeavyParts(page);
  await page.addInitScript('window.open = () => null');
  await goTo(page, `/${tour}`);
  await tab(page, 'Activities').click();
  await button(page, 'Add').waitFor();
  expect(await fetchedParts()).toEqual([]);
  await button(page, 'Add').click();
  await page.locator('.ProseMirror').waitFor();
  expect(await fetchedParts()).toEqual(['editor']);
  await page.keyboard.press('Escape');

  await tab(page, 'Dashboard').click();
  await button(page, 'Team').waitFor();
  expect(await fetchedParts()).toEqual([]);
  await button(page, 'Team').click();
  await button(page, 'Sign in').waitFor();
  expect(await fetchedParts()).toEqual(['microsoft']);

  await goTo(page, '/layoutview.html#/address/1001');
  await page.locator('.chart').first().waitFor();
  expect(await fetchedParts()).toEqual(['chart']);
});
