/*
 * Checks how a project is created from the list of projects and how that list is searched,
 * filtered and loaded again. The helpers open the form, press Save and give back the request body,
 * and look the new project up in the list, so a test can compare what was typed with what was sent
 * and what is shown. Several tests hold or drop a request to fix the moment at which something
 * else happens. Waits for requests are set up before the action that causes them, and request
 * lists are emptied or started anew where earlier loading would disturb the count.
 */
import type { Page, Request } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import type { JobSaveRequest } from '../../src/projects/records';
import { isGone, typeQuickly, visit } from '../support/find';
import { hashOf, openPage, tellServer, watchRequests } from '../support/page';
import { holdBack } from '../support/requests';

const isSave = (request: Request) => request.url().includes('Jobs/Save');

/** The list requests from now on, without what keeps caches away. */
const listRequests = (page: Page) =>
  watchRequests(page, (request) =>
    decodeURIComponent(request.url())
      .split('/projects/list')[1]
      ?.replace(/&_=\d+$/, ''),
  );

/**
 * Links that are in the document but hidden are left out, so texts and order are those that the
 * user sees.
 */
const links = (page: Page) => page.getByRole('link').filter({ visible: true });

async function openForm(page: Page) {
  await page.getByRole('button', { name: 'Create Project' }).click();
  const form = page.getByRole('dialog', { name: 'Create Project' });
  await form.waitFor();
  // The locator is looked up at each use, so a test can go on with it after the layout has
  // changed.
  return form;
}

/** Presses Save and gives what the server gets. */
async function save(page: Page): Promise<JobSaveRequest<string>> {
  // Waiting starts before the click, or a quick request would be missed. A save that sends nothing
  // leaves this waiting until it times out, so tests of messages in the form click the button
  // themselves.
  const request = page.waitForRequest(isSave);
  await page.getByRole('button', { name: 'Save' }).click();
  return (await request).postDataJSON() as JobSaveRequest<string>;
}

/** The new project's screen opens, and on the way back the project stands in the list. */
async function expectInList(page: Page, name: string) {
  await page.waitForURL(/#\/project\/\d+$/);
  // Read before going back, because the link in the list has to lead to exactly this location.
  const { hash } = new URL(page.url());
  await page.goBack();
  await page.getByRole('searchbox').fill(name);
  expect(await page.getByRole('link', { name }).getAttribute('href')).toBe(hash);
}

describe('a new project', () => {
  test('of the staff goes out as typed and stands in the list', async () => {
    const page = await openPage('/#/projects');
    const form = await openForm(page);
    await form.getByLabel('Project Name').fill('Harvest festival');
    await form.getByLabel('Site').selectOption('Valbrune');
    await form.getByLabel('End time').fill('22:30');
    await form.getByRole('button', { name: 'Select: Customer Address' }).click();
    await page.getByRole('dialog').getByRole('searchbox').fill('Olivia');
    await page.getByRole('button', { name: /^Olivia Sommer/ }).click();
    // The chosen person must have arrived in the form before it is saved.
    await form.getByText('Olivia Sommer').waitFor();

    const body = await save(page);
    // One name is sent twice, for the job and for its project. The start was left alone and goes
    // out as 08:00, while the end carries the typed 22:30. Nothing was chosen for the delivery, so
    // address and contact are null.
    expect(body).toMatchObject({
      Caption: 'Harvest festival',
      JobState: { IdJobState: 1, ID: 1 },
      Stock: { IdStock: 2, ID: 2 },
      DayTimeOut: expect.stringMatching(/T08:00:00.000$/) as string,
      DayTimeIn: expect.stringMatching(/T22:30:00.000$/) as string,
      Address_Delivery: null,
      Contact_Delivery: null,
      Project: { Caption: 'Harvest festival', Address_Customer: { IdAddress: 1001 } },
    });
    // The choice was made by a person's name, so a contact goes out together with address 1001.
    expect(body.Project).toHaveProperty('Contact_Customer.IdContact');
    await expectInList(page, 'Harvest festival');
  });

  // The typed address carries its country in two shapes: the bare id "1" in 6.4 and an object with
  // IdCountry in 6.5.
  test.each([
    ['6.4', '1'],
    ['6.5', { IdCountry: '1' }],
  ])('of a customer goes to a typed address, in %s', async (version, Country) => {
    const page = await openPage(`/V${version}/#/projects`, {
      user: 'olivia',
      size: 'small',
      server: { MultisiteEnabled: false },
    });
    const form = await openForm(page);
    // With one site there is nothing to choose, yet the request below still names stock 1.
    expect(await form.getByLabel('Site').count()).toBe(0);
    await form.getByText('Sommer Events GmbH').waitFor();
    await form.getByLabel('Project Name').fill('Garden party');
    await form.getByRole('button', { name: 'Create', exact: true }).click();
    await form.getByLabel('Company').fill('Lido');
    await form.getByLabel('Last Name').fill('Maier');

    const body = await save(page);
    const [start, end] = [new Date(body.DayTimeOut), new Date(body.DayTimeIn)];
    const today = new Date().setHours(0, 0, 0, 0);
    // The job starts today at midnight and ends tomorrow. Adding 30 hours to midnight gives about
    // 06:00 tomorrow and still falls on that day when the clocks change, where 24 hours could end
    // at 23:00 today. Only the day of the end is compared.
    expect([start.getTime(), end.getDate()]).toEqual([today, new Date(today + 30 * 3_600_000).getDate()]);
    // The first name was not typed and is sent as an empty string, not left out. The customer's
    // address comes from the login, without a contact.
    expect(body).toMatchObject({
      Stock: { IdStock: 1, ID: 1 },
      Address_Delivery: { Company: 'Lido', Country, PrimaryContact: { FirstName: '', Surname: 'Maier' } },
      Contact_Delivery: null,
      Project: { Address_Customer: { IdAddress: 1001 }, Contact_Customer: null },
    });
    await expectInList(page, 'Garden party');
  });

  test('that is refused keeps its entries in both layouts, and can be mended', async () => {
    const page = await openPage('/#/projects');
    const form = await openForm(page);
    await form.getByLabel('End time').fill('21:00');
    await form.getByLabel('Start Date').fill('');
    // Clicked directly, since only the message in the form matters here and the helper would wait
    // for a request.
    await page.getByRole('button', { name: 'Save' }).click();
    await form.getByText('Please enter a start date').waitFor();

    // Both days are set to the same date, so the job runs from 08:00 to the 21:00 typed earlier.
    for (const day of ['Start Date', 'End Date']) await form.getByLabel(day).fill('3 May 2067');
    // The name is still empty. This time the form is sent, and the refusal comes back as an alert
    // and a mark on the name, while the former message about the date is gone.
    await save(page);
    await form.getByRole('alert').getByText('Enter a name.').waitFor();
    expect(await form.getByLabel('Project Name').getAttribute('aria-invalid')).toBe('true');
    expect(await form.getByText('Please enter a start date').count()).toBe(0);

    // The form moves to the narrow layout with its entries. Only the name is added, and the
    // request below still holds the day and the end time typed before.
    await page.setViewportSize({ width: 420, height: 800 });
    await form.getByLabel('Project Name').fill('Second try');
    expect(await save(page)).toMatchObject({
      DayTimeOut: '2067-05-03T08:00:00.000',
      DayTimeIn: '2067-05-03T21:00:00.000',
    });
    await page.waitForURL(/#\/project\/\d+$/);
  });

  test('needs its name before it is sent, up to 6.4', async () => {
    const page = await openPage('/V6.4/#/projects');
    let saves = 0;
    // The comparison gives true or false, which counts as one or zero.
    page.on('request', (request) => (saves += Number(isSave(request))));
    const form = await openForm(page);
    await page.getByRole('button', { name: 'Save' }).click();
    await form.getByText('Enter a Job name').waitFor();
    // The message comes from the form itself, as no save was sent.
    expect(saves).toBe(0);
  });

  test('is sent once, and takes nobody off the screen that he has gone on to', async () => {
    const page = await openPage('/#/projects');
    let saves = 0;
    let answer = () => {};
    // The promise hands its resolver to the outer variable at once, so the answer can be let go
    // from outside the route handler.
    const held = new Promise<void>((resolve) => (answer = resolve));
    await page.route(/Jobs\/Save/, async (route) => {
      // Counted before the wait, so a second request would show up even while the first is held.
      saves++;
      await held;
      await route.continue();
    });
    const form = await openForm(page);
    await form.getByLabel('Project Name').fill('Slow line');
    await page.getByRole('button', { name: 'Save' }).dblclick();
    await visit(page, '/addressbook');
    await page.getByRole('heading', { name: 'Address Book' }).waitFor();
    // Set up before the answer is let go, as the response could otherwise pass unseen.
    const saved = page.waitForResponse(/Jobs\/Save/);
    answer();
    await (await saved).finished();
    // Nothing announces that a screen does not change, so the page gets a short time in which it
    // could wrongly move to the new project.
    await page.waitForTimeout(200);
    expect([saves, hashOf(page)]).toEqual([1, '#/addressbook']);
  });

  test.each([
    ['/#/projects', 'Create Project', 'Project Name', /projects\/details/],
    ['/#/project/1', 'Create Job', 'Job name', /Jobs\/Details/],
  ])('stays in sight at %s until its screen is there', async (path, add, name, nextRead) => {
    const page = await openPage(path);
    await page.getByRole('button', { name: add }).click();
    const form = page.getByRole('dialog', { name: add });
    await form.getByLabel(name).fill('Slow line');
    const asked = page.waitForRequest(nextRead);
    // The read that follows the save is held back, which leaves the new project or job saved but
    // not yet on screen.
    const release = await holdBack(page, nextRead);
    const button = form.getByRole('button', { name: 'Save' });
    await button.click();
    await asked;
    // The save is through and the next read is on its way. Until that is answered, the form stays
    // and its button is shown as busy.
    expect(await button.getAttribute('aria-busy')).toBe('true');
    release();
    await form.waitFor(isGone);
    // The same label is found on the new screen, in the form of the project or job. Upper and
    // lower case make no difference to the search, so "Job name" also finds "Job Name".
    expect(await page.getByLabel(name).inputValue()).toBe('Slow line');
  });

  test('that cannot be read back is said to be there, above a new list', async () => {
    const page = await openPage('/#/projects', {
      server: { fail: 'jobs/details' },
      mayFail: ['jobs/details'],
    });
    // The search finds nothing at first. The entry that appears later under the same search must
    // therefore come from a list loaded after the save.
    await page.getByRole('searchbox').fill('Lost');
    await page.getByText('No entries').waitFor();
    const form = await openForm(page);
    await form.getByLabel('Project Name').fill('Lost and found');
    await save(page);
    await page.getByText('The project is saved but could not be opened.').waitFor();
    await page.getByRole('link', { name: 'Lost and found' }).waitFor();
    // The form is closed although the project could not be opened, because keeping it would invite
    // a second save.
    expect(await form.count()).toBe(0);
  });

  test('offers what could be loaded, and says what could not', async () => {
    const page = await openPage('/#/projects', {
      user: 'olivia',
      server: { fail: 'getformdata' },
      mayFail: ['getformdata', 'Addresses/Details'],
    });
    const form = await openForm(page);
    await form.getByRole('alert').getByText('Error 500').waitFor();
    // Without its data the form cannot be saved, so there is no Save button.
    expect(await form.getByRole('button', { name: 'Save' }).count()).toBe(0);
    // From here on the form data loads, and reading an address fails instead.
    await tellServer(page, 'fail=Addresses/Details');
    await form.getByRole('button', { name: 'Try again' }).click();
    await form.getByRole('button', { name: 'Create', exact: true }).click();
    // Opening the typed address puts the cursor into its first field.
    expect(await form.getByLabel('Company').evaluate((input) => input === document.activeElement)).toBe(true);
    expect(await form.getByLabel('Country').locator('option').count()).toBe(5);

    await form.getByRole('button', { name: 'Select: Delivery Address' }).click();
    await page.getByRole('dialog').getByRole('listitem').first().getByRole('button').click();
    // Two dialogs are open during the choice. When one is left, the search has closed, and the
    // alert about the failed address is counted in the form.
    await expect.poll(() => page.getByRole('dialog').count()).toBe(1);
    expect(await page.getByRole('alert').count()).toBe(1);
  });
});

describe('the list of projects', () => {
  test('follows stored filter, search and period', async () => {
    // The filter "In progress".
    const page = await openPage('/#/projects', { storage: { UserFilter_3: '303' } });
    await links(page).first().waitFor(); // or the first page's requests are counted too
    const requests = listRequests(page);
    await page.reload();
    await links(page).first().waitFor();
    // A raw string keeps the backslashes for the pattern. Whatever the day, both ends of the
    // period have to fall on midnight.
    const day = String.raw`\d{4}-\d\d-\d\dT00:00:00.000`;
    // The reload makes two requests in this order. Only the second carries the search text and the
    // stored filter.
    expect(requests).toEqual([
      expect.stringMatching(`^/\\?startdate=${day}&enddate=${day}&style=1$`),
      expect.stringMatching(`^\\?searchtext=&startDate=${day}&endDate=${day}&style=1&IdUserFilter=303$`),
    ]);
    expect(await page.getByRole('button', { name: 'Filter' }).getAttribute('aria-pressed')).toBe('true');

    // Emptied in place, so the entries checked below begin with the typed search.
    requests.length = 0;
    await typeQuickly(page.getByRole('searchbox'), 'sommer');
    await expect
      .poll(() => links(page).allTextContents())
      .toSatisfy((names: string[]) => names.every((name) => name.includes('Sommer')));
    // The six letters are typed quickly and lead to a single request with the whole word.
    expect(requests).toEqual([expect.stringContaining('searchtext=sommer')]);

    await page.getByLabel('Start', { exact: true }).fill('1 Mar 2070');
    await page.keyboard.press('Enter');
    await page.getByText('No entries').waitFor();
    await page.getByText('or another filter may find more').waitFor();
    // A start on 1 March 2070 lies beyond the end of the period, so the end moves to 2 March. Both
    // the request and the field have to show this.
    expect(requests[1]).toContain('&startDate=2070-03-01T00:00:00.000&endDate=2070-03-02T00:00:00.000&');
    expect(await page.getByLabel('End', { exact: true }).inputValue()).toBe('2 Mar 2070');

    await page.setViewportSize({ width: 991, height: 800 });
    await expect.poll(() => requests.length).toBe(3);
    // The narrow layout asks again with style 2 and changes nothing else: search, period and
    // filter are the same as before.
    expect(requests[2]).toBe(requests[1]?.replace('style=1', 'style=2'));
    expect(await page.getByLabel('Start', { exact: true }).inputValue()).toBe('1 Mar 2070');
  });

  test('shows the answer to the newest search only', async () => {
    const page = await openPage('/#/projects');
    // The handler neither answers nor continues the request, so this search stays open until the
    // page gives it up.
    await page.route(/searchtext=Jazz/, () => undefined);
    const search = page.getByRole('searchbox');
    await search.fill('Jazz');
    await Promise.all([page.waitForRequest(/searchtext=Jazz/), search.press('Enter')]);
    // Set up before the second search, which has to cancel the first one; the browser reports that
    // as a failed request.
    const givenUp = page.waitForEvent('requestfailed');
    await search.fill('Trade fair');
    await search.press('Enter');
    expect((await givenUp).url()).toContain('searchtext=Jazz');
    // The length is checked too, because a test of every name is also true for an empty list.
    await expect
      .poll(() => links(page).allTextContents())
      .toSatisfy((names: string[]) => names.length > 0 && names.every((name) => name.startsWith('Trade')));
  });

  test('keeps search and rows when the menu of the saved filters fails, which says so', async () => {
    const page = await openPage('/#/projects', { mayFail: ['UserFilter'] });
    const search = page.getByRole('searchbox');
    await search.fill('Trade');
    await search.press('Enter');
    await expect.poll(() => links(page).first().innerText()).toMatch(/^Trade/);
    // Switched on only now, so the list is already loaded and just the opening of the menu fails.
    await tellServer(page, 'fail=UserFilter');
    await page.getByRole('button', { name: 'Filter', exact: true }).click();
    await page.getByRole('menu').waitFor();
    await page.getByRole('alert').getByText('Error 500').waitFor();
    expect(await search.inputValue()).toBe('Trade');
    expect(await links(page).first().innerText()).toMatch(/^Trade/);
  });

  // The first showing needs both requests. If either fails, the screen has no search field, and
  // one click on Try again has to bring it up completely.
  test.each(['projects/list', 'UserFilter'])('begins anew after %s has failed', async (fail) => {
    const page = await openPage('/#/projects', { server: { fail }, mayFail: [fail] });
    await page.getByText('Error 500').waitFor();
    expect(await page.getByRole('searchbox').count()).toBe(0);
    await tellServer(page, 'fail=');
    await page.getByRole('button', { name: 'Try again' }).click();
    await links(page).first().waitFor();
    expect(await page.getByText('Error 500').count()).toBe(0);
  });
});
