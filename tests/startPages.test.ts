import { get } from 'node:http';
import { expect, onTestFinished, test } from 'vitest';
import { startPages } from '../build/startPages';
import { serve } from '../scripts/serve';
import { openPage } from './support/page';

test.each(startPages)('$path starts', async ({ path, version, flags }) => {
  // This page learns its server from the desktop program around it, and from nobody else.
  const page = await openPage(`/${path}`, flags.includes('IszvObjectView') ? { desktopHost: {} } : {});
  await page.locator('body *:visible').first().waitFor();
  expect(await page.locator('html').getAttribute('data-version')).toBe(version);
});

test.each([
  ['//', 'localhost'],
  ['/', 'two names'],
  ['/api.json/common/getwebsettings', 'two names'],
  ['/demo/?scale=1e9', 'localhost'],
])('the demonstration server refuses %s of the host "%s" and goes on', async (path, host) => {
  const { address, close } = await serve(0);
  onTestFinished(close);
  const ask = (path: string, host: string) =>
    new Promise((resolve, reject) => {
      const { hostname, port } = new URL(address);
      get({ hostname, port, path, headers: { host } }, ({ statusCode }) => resolve(statusCode)).on(
        'error',
        reject,
      );
    });
  expect(await ask(path, host)).toBe(400);
  expect(await ask('/', 'localhost')).toBe(200);
});
