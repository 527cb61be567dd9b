import { expect, test } from 'vitest';
import { startPages } from '../build/startPages';
import { openPage } from './support/page';

test.each(startPages)('$path starts', async ({ path, version, flags }) => {
  // This page learns its server from the desktop program around it, and from nobody else.
  const page = await openPage(`/${path}`, flags.includes('IszvObjectView') ? { desktopHost: {} } : {});
  await page.locator('body *:visible').first().waitFor();
  expect(await page.locator('html').getAttribute('data-version')).toBe(version);
});
