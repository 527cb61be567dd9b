/*
 * Follows a user from screen to screen while the server or the network fails, and checks that each
 * screen recovers by itself or by "Try again". Failures are switched on and off between visits, so
 * the order of those calls decides which request they hit.
 */
import { expect, test } from 'vitest';
import { visit } from './support/find';
import { openPage, tellServer, watchRequests } from './support/page';

test('a record that fails stands alone and can be tried again; no link names another path', async () => {
  const page = await openPage('/#/lead/edit/1', { mayFail: ['Leads/details'] });
  const go = (path: string) => visit(page, path);
  const company = page.getByLabel('Company', { exact: true });
  await company.fill('Typed for the first');
  const requests = watchRequests(page, (request) => /Leads\/details[^?]*/.exec(request.url())?.[0]);

  await tellServer(page, 'fail=Leads/details:500');
  await go('/lead/edit/4');
  await page.getByRole('alert').getByText('500').waitFor();
  // The form of the first record must be gone, not merely covered by the alert.
  expect([await company.count(), await page.locator('h1').innerText()]).toEqual([0, 'Lead']);
  await tellServer(page, 'fail=');
  await page.getByRole('button', { name: 'Try again' }).click();
  expect(await company.inputValue()).not.toBe('Typed for the first');

  await go('/lead/edit/..');
  await page.getByRole('alert').getByText('404').waitFor();
  // The two entries are the failed load and its repetition; the first record had loaded before the
  // recording began.
  expect(requests).toEqual(['Leads/details/4', 'Leads/details/4']);
});

test('a list that stays silent is given up when the user goes on, and asked for again on the return', async () => {
  const page = await openPage('/#/projects', { server: { fail: 'Activities/List:silent' } });
  const go = (path: string) => visit(page, path);
  const isList = (request: { url(): string }) => request.url().includes('Activities/List');
  await page.getByRole('button', { name: 'Create Project' }).waitFor();
  await Promise.all([page.waitForRequest(isList), go('/activity')]);
  // Leaving the screen has to abort the open request, which the browser reports as failed. Both
  // waits start before the visit, or a quick event would be missed.
  await Promise.all([page.waitForEvent('requestfailed', isList), go('/addressbook')]);
  await page.getByRole('button', { name: 'Add Lead' }).waitFor();
  await tellServer(page, 'fail=');
  await go('/activity');
  await page.getByRole('columnheader', { name: 'Start Date' }).waitFor();
});

test.each(['js', 'css'])('a screen whose .%s files never answer can be tried again', async (sort) => {
  // An image from the same server gives an origin without starting the client, so clock and route
  // are in place before its first script runs.
  const page = await openPage('/icon.png', { mayFail: ['favicon'] });
  await page.clock.install();
  // The page's own come with its HTML.
  const lateFile = new RegExp(`/assets/(?!main-).*\\.${sort}$`);
  // A handler that does nothing leaves the request open for good.
  await page.route(lateFile, () => undefined);
  const request = page.waitForRequest(lateFile);
  await page.goto(new URL('/#/projects', page.url()).href);
  await request;
  // This moves the page's clock by 16 seconds at once, so the client must give up within that
  // time.
  await page.clock.runFor(16_000);
  await page.getByRole('alert').getByText('Connection error').waitFor();
  await page.unrouteAll();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('table').waitFor();
});
