/*
 * Tests the small page that shows a single object inside a desktop program: a summary of its
 * values, or a message to be answered. The query of the address names the object, and the table
 * and id in it decide what is loaded. Tests replace or fail the server's answers and then compare
 * the text drawn.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { press } from './support/find';
import { openPage, tellServer, type PageOptions } from './support/page';

/** As a desktop program shows the page for one of its objects. */
const openObject = (query: string, options: PageOptions = {}): Promise<Page> =>
  openPage(`/objectdetails.html?${query}`, {
    desktopHost: { webapiclient: 'ZvDesktop' },
    size: 'small',
    ...options,
  });

const textOf = async (page: Page) => (await page.getByRole('main').innerText()).trim();

test('a summary shows what the server sends, as text', async () => {
  // The names differ only in case and come twice. The request must carry table 3 and id 12, so
  // neither “7=8” nor the bare x gets through.
  const page = await openObject('IDT=1&idt=3&ID=12&id=7=8&x');
  await page.getByRole('heading', { level: 3 }).waitFor();
  const summary = {
    Caption: '',
    'Size & weight': { Note: '<b>"heavy"</b>', Count: 0, Free: false, Nothing: null },
    Devices: [{ Name: 'left', Days: 'right', State: 'Center' }, { Days: 0, State: 'in' }, null],
    Empty: [{ Name: 'left' }],
    2026: null,
  };
  let request = '';
  await page.route('**/Common/Summary*', (route) => {
    request = route.request().url();
    return route.fulfill({ json: summary });
  });
  // The first load was answered by the server. This call on the window makes the page load again,
  // now from the route above.
  await page.evaluate(() => (window as never as { RefreshContent(): void }).RefreshContent());
  await page.getByRole('heading', { name: 'Size & weight' }).waitFor();

  expect(request).toContain('/api.json/Common/Summary?id=12&table=3&');
  // JavaScript puts keys that look like integers ahead of the others, so 2026 comes before “Size &
  // weight” though it was written last.
  expect(await page.getByRole('heading').allInnerTexts()).toEqual([
    '',
    '2026',
    'Size & weight',
    'Devices',
    'Empty',
  ]);
  expect(await page.locator('dd').allInnerTexts()).toEqual(['<b>"heavy"</b>', '0', 'false', '']);
  // The first entry of a list gives the columns and is no row. The next lacks a Name, and the null
  // entry still makes a row of three empty cells.
  expect(await page.getByRole('cell').allInnerTexts()).toEqual(['', '0', 'in', '', '', '']);
  const alignments = await page
    .getByRole('columnheader')
    .evaluateAll((cells) => cells.map((cell) => getComputedStyle(cell).textAlign));
  // “Center” ends up as start. The list without rows adds no column headers, or there would be
  // four values.
  expect(alignments).toEqual(['start', 'end', 'start']);
});

test('the error of a summary goes when a later one has loaded', async () => {
  const page = await openObject('idt=3&id=12', { server: { fail: 'Summary:503' }, mayFail: ['503'] });
  await page.getByRole('alert').waitFor();
  await tellServer(page, 'fail=');
  await press(page, 'Try again');
  await page.getByRole('heading', { level: 3 }).waitFor();
  expect(await page.getByRole('alert').count()).toBe(0);
});

test.each([
  { user: 'anna', searches: 1 },
  // Customers have no workflows of their own.
  { user: 'olivia', searches: 0 },
])('a message is answered in the page, and is finished afterwards for $user', async ({ user, searches }) => {
  const page = await openObject('idt=102&id=2', { user });
  let count = 0;
  // Number turns the test into 1 or 0, so only searches for the next message are counted.
  page.on('request', (request) => (count += Number(request.url().includes('/GetNext/'))));
  // Cancel must leave the message standing, still to be answered.
  await press(page, 'Cancel');
  expect(await textOf(page)).toContain('has a new billing address');
  await press(page, 'OK');
  const finished = page.getByRole('status').getByText('Workflow has already been finalized.');
  await finished.waitFor();
  expect(await textOf(page)).toBe('Workflow has already been finalized.');
  expect(count).toBe(searches);
  // The finished state has to come from the server, since a reload drops what the page itself
  // remembered.
  await page.reload();
  await finished.waitFor();
});

test('a message that cannot be loaded can be asked for again, and leads to its object', async () => {
  const page = await openObject('idt=102&id=2', { server: { fail: 'GetFormData' }, mayFail: ['500'] });
  await page.getByRole('alert').getByText('Error 500').waitFor();
  await tellServer(page, 'fail=');
  await press(page, 'Try again');
  // The main page has no session here, and soon goes on to its login.
  const isAddress = ({ pathname, hash }: URL) => pathname === '/' && hash === '#/address/1001';
  // The wait starts before the press and ends when the navigation is committed, because a later
  // moment could already show the login address.
  await Promise.all([page.waitForURL(isAddress, { waitUntil: 'commit' }), press(page, 'Open address')]);
});

test('without an object the page stays empty', async () => {
  const page = await openObject('');
  await expect.poll(() => page.evaluate(() => location.hash)).toBe('#/objectdetails');
  // Lets a request that should not happen finish first, or the page might be empty only because it
  // was read too early.
  await page.waitForLoadState('networkidle');
  expect(await textOf(page)).toBe('');
});
