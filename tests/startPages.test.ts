/*
 * Opens the client's start pages against demonstration servers of chosen versions and checks when
 * a page calls itself the wrong one. A test sets the version through `openPage`, or through
 * `tellServer` once the page is open, then looks for a notice or its absence. The last test needs
 * no browser: it sends plain requests to a server it starts itself.
 */
import { get } from 'node:http';
import { expect, onTestFinished, test } from 'vitest';
import { startPages } from '../build/startPages';
import { serve } from '../scripts/serve';
import { newestVersion } from '../src/core/packagedVersions';
import { button, visit } from './support/find';
import { hashOf, openPage, tellServer, type PageOptions } from './support/page';
import { isAtRest } from './support/routes';
import { findBarriers } from './support/walk/accessibility';

test.each(startPages)('$path starts', async ({ path, version, flags }) => {
  // This page learns its server from the desktop program around it, and from nobody else.
  const page = await openPage(`/${path}`, flags.includes('IszvObjectView') ? { desktopHost: {} } : {});
  // Beyond the checks here, `openPage` fails the test at its end if the page reported a script
  // error.
  await page.locator('body *:visible').first().waitFor();
  expect(await page.locator('html').getAttribute('data-version')).toBe(version);
});

// Pages for the newest version lie at the root, so the last row loses its folder.
test.each([
  ['/index.html?site=2', '6.3', '/V6.3/index.html?site=2#/login?later'],
  ['/V6.3/?site=2', '6.5', '/V6.5/index.html?site=2#/login?later'],
  ['/V6.5/terminal.html', newestVersion, '/terminal.html#/tcalogin?later'],
])('%s leads to the page of its %s server, at the same location', async (path, api, rightPage) => {
  const page = await openPage(path, { user: null, server: { api } });
  // The comma ends the version, so a notice about `6.10` could not pass for one about `6.1`.
  const notice = page.getByRole('status').filter({ hasText: `It has version ${api}, ` });
  await notice.waitFor();
  expect(await findBarriers(page)).toEqual([]);
  // The location changes after the notice has appeared: a link that kept the earlier one would
  // lack `?later`.
  await visit(page, `${hashOf(page)}?later`);
  await notice.getByRole('link').click();
  await expect.poll(() => page.url().replace(/^http:\/\/[^/]+/, '')).toBe(rightPage);
  await page.getByLabel('Password').waitFor();
  // `count` does not wait, so before this rest it could give 0 merely because no notice had been
  // drawn yet.
  await page.waitForFunction(isAtRest);
  expect(await notice.count()).toBe(0);
});

test.each([
  ['/index.html', '6.10'],
  ['/V6.5/', '6.7.2'],
  ['/terminal.html', '6.2'],
])('%s names no other page for a server of version %s, since there is none', async (path, api) => {
  const page = await openPage(path, { user: null, server: { api } });
  const notice = page.getByRole('status').filter({ hasText: `It has version ${api}, ` });
  await notice.getByText('tell your administrator').waitFor();
  expect(await notice.getByRole('link').count()).toBe(0);
});

test('an open page learns at the next login that its server has been updated', async () => {
  const page = await openPage('/V6.6/');
  await button(page, 'Sign Out').click();
  await page.getByLabel('User Name').fill('anna');
  // The page is not loaded anew, so the version it met at its start no longer holds when the login
  // is sent.
  await tellServer(page, `api=${newestVersion}`);
  await page.getByLabel('Password').fill('anna-2468');
  await page.keyboard.press('Enter');
  await button(page, 'Sign Out').waitFor();
  await page.getByText('Wrong page').waitFor();
});

test.each<[string, PageOptions]>([
  ['/index.html', { phone: {}, server: { api: '6.10' } }],
  ['/terminal.html', { desktopHost: { webapiclient: 'TCATerminal' }, server: { api: '6.6' } }],
])('%s is left to the program that has chosen it', async (path, options) => {
  const page = await openPage(path, options);
  await page
    .getByText(/requires a higher version|Arrival/)
    .first()
    .waitFor();
  expect(await page.getByText('Wrong page').count()).toBe(0);
});

test.each([
  ['//', 'localhost'],
  ['/', 'two names'],
  ['/api.json/common/getwebsettings', 'two names'],
  ['/demo/?scale=1e9', 'localhost'],
])('the demonstration server refuses %s of the host "%s" and goes on', async (path, host) => {
  const { address, close } = await serve(0);
  // Registered before the first expectation, so the server closes even if one fails.
  onTestFinished(close);
  const ask = (path: string, host: string) =>
    new Promise((resolve, reject) => {
      // Host and path are passed apart, since `//` resolved against a URL would be read as the
      // start of a host name.
      const { hostname, port } = new URL(address);
      get({ hostname, port, path, headers: { host } }, ({ statusCode }) => resolve(statusCode)).on(
        'error',
        reject,
      );
    });
  expect(await ask(path, host)).toBe(400);
  expect(await ask('/', 'localhost')).toBe(200);
});
