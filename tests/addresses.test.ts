/*
 * Browser tests of the address book, of the form for a lead and of the address picker in a new
 * activity. Searches are checked twice, by the rows that show and by the queries that listQueries
 * records from the moment it is called, so it has to be called after the first list when that one
 * shall not count. The tests of the form compare the posted JSON with what was typed or with the
 * lead that was loaded.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { press, textBox, typeQuickly, visit } from './support/find';
import { openPage, tellServer, watchRequests } from './support/page';

const search = (page: Page) => page.getByRole('main').getByRole('searchbox');
const rows = (page: Page) => page.getByRole('main').locator('[data-row]');

/** The queries of the list requests from now on. */
const listQueries = (page: Page) =>
  watchRequests(page, (request) => {
    // The parameter _ differs from request to request and would spoil an exact comparison.
    // toString writes a space as +, hence olivia+sommer in the expected queries.
    const { pathname, searchParams } = new URL(request.url());
    searchParams.delete('_');
    return pathname.endsWith('/addresses/list') ? searchParams.toString() : undefined;
  });

test.each([
  ['/V6.0/#/adressbook', '', ['#/adress/1001', '#/adress/1001/1001'], false],
  ['/V6.2/#/addressbook', '&showleads=1', ['#/address/1001', '#/address/1001/1001'], false],
  ['/V6.5/#/addressbook', '&showleads=1', ['#/address/1001', '#/address/1001/1001'], true],
  ['/#/addressbook', '&showleads=1&IdUserFilter=0', ['#/address/1001', '#/address/1001/1001'], true],
])('the address book at %s lists and links', async (path, query, links, hasLeadForm) => {
  const page = await openPage(path, { size: { width: 992, height: 800 } });
  await rows(page).first().waitFor();
  const queries = listQueries(page);
  // Thirteen characters typed in a row must end in one query; the comparison at the end has none
  // for a part of them.
  await typeQuickly(search(page), 'olivia sommer');
  await expect.poll(() => rows(page).count()).toBe(1);
  await search(page).fill('sommer events');
  await expect.poll(() => rows(page).count()).toBeGreaterThan(1);
  const hrefs = await rows(page)
    .getByRole('link')
    .evaluateAll((all) => all.map((link) => link.getAttribute('href')));
  expect(hrefs.slice(0, 2)).toEqual(links);
  expect(await page.getByRole('button', { name: 'Add Lead' }).isVisible()).toBe(hasLeadForm);

  // The other layout has other fields, and is loaded once.
  for (const width of [991, 980]) await page.setViewportSize({ width, height: 800 });
  await page.getByRole('list', { name: 'Address Book' }).waitFor();
  // The table shows from 992 on and the list below that. Two widths on each side prove that a
  // change within a layout asks for nothing: each switch adds one query, first with style 2, then
  // with style 1.
  for (const width of [992, 1000]) await page.setViewportSize({ width, height: 800 });
  await page.getByRole('table').waitFor();
  expect(queries).toEqual([
    `searchtext=olivia+sommer&style=1${query}`,
    `searchtext=sommer+events&style=1${query}`,
    `searchtext=sommer+events&style=2${query}`,
    `searchtext=sommer+events&style=1${query}`,
  ]);
});

test('only the newest search shows, and it is still there after a look at an address', async () => {
  const page = await openPage('/#/addressbook', { size: 'small' });
  // A handler that does nothing leaves the request open, so it is still waiting when the next
  // search begins and has to be given up, which the browser reports as requestfailed.
  await page.route(/searchtext=stadt/, () => undefined);
  const late = page.waitForRequest(/searchtext=stadt/);
  await search(page).fill('stadt');
  await late;
  const givenUp = page.waitForEvent('requestfailed');
  await search(page).fill('sommer events');
  await expect.poll(() => rows(page).first().innerText()).toContain('Sommer Events GmbH');
  expect((await givenUp).url()).toContain('searchtext=stadt');

  await rows(page).first().click();
  await expect.poll(() => page.url()).toMatch(/#\/address\/1001$/);
  await page.goBack();
  await expect.poll(() => rows(page).first().innerText()).toContain('Sommer Events GmbH');
  expect(await search(page).inputValue()).toBe('sommer events');
});

test('the filter of an earlier visit holds from the first list on, until it is taken back', async () => {
  const page = await openPage('/#/addressbook', { storage: { UserFilter_1: '102' } });
  await rows(page).first().waitFor();
  const queries = listQueries(page);
  // Recording began before the reload, so the first list of the new visit must already carry the
  // filter 102. Taking it back sends 0; a first query without the filter would make a third entry.
  await page.reload();
  await page.getByRole('button', { name: 'Filter', pressed: true }).click();
  await page.getByRole('menuitem', { name: 'Deactivate' }).click();
  await page.getByRole('button', { name: 'Filter', pressed: false }).waitFor();
  await expect
    .poll(() => queries)
    .toEqual([102, 0].map((id) => `searchtext=&style=1&showleads=1&IdUserFilter=${id}`));
});

test('a failed list says why, and can be asked for again', async () => {
  const page = await openPage('/#/addressbook', {
    server: { fail: 'addresses/list:503,UserFilter' },
    mayFail: ['addresses/list', 'UserFilter'],
  });
  await expect.poll(() => page.getByRole('alert').innerText()).toContain('503');
  // A screen reader says only what is new.
  const said = await page.getByRole('alert').elementHandle();
  await page.getByRole('button', { name: 'Try again' }).click();
  // The first alert must leave the page, and another one take its place. Without this check the
  // text below could still be read from the old one.
  await expect.poll(() => said?.evaluate((alert) => alert.isConnected)).toBe(false);
  expect(await page.getByRole('alert').innerText()).toContain('503');
  await tellServer(page, 'fail=');
  await page.getByRole('button', { name: 'Try again' }).click();
  await rows(page).first().waitFor();
  expect(await page.getByRole('alert').count()).toBe(0);

  // Here it is the other way round: the same element has to take the new text. A locator would
  // also accept a replacement, so the element itself is held.
  const status = await page.getByRole('status').elementHandle();
  await search(page).fill('nobody at all');
  await search(page).press('Enter');
  await expect.poll(() => status?.innerText()).toContain('No entries');
});

test('a lead entered on a phone is saved as typed; a refusal marks its inputs and loses nothing', async () => {
  const page = await openPage('/#/addressbook', { user: 'jonas', size: 'small' });
  await page.getByRole('button', { name: 'Lead hinzufügen' }).click();
  const input = (label: string) => page.getByLabel(label, { exact: true });
  await input('Name').fill('Hansen');
  await input('E-Mail').fill('hansen');
  await input('Projektbudget pro Jahr').fill('12.345,5');
  await input('Branche').selectOption('Messen');
  const save = page.getByRole('button', { name: 'Speichern' });
  await save.click();
  await page.getByRole('alert').getByText('Keine E-Mail-Adresse.').waitFor();
  expect(
    await page.locator('[aria-invalid]').evaluateAll((all) => all.map((one) => one.dataset['serialize'])),
  ).toEqual(['EMail']);

  // The change to the wide layout happens with the form half filled, and the values typed before
  // have to be in the saved JSON.
  await page.setViewportSize({ width: 1280, height: 800 });
  await input('E-Mail').fill('hansen@häfen.example');
  await input('Anzahl Mitarbeiter').fill('');
  const request = page.waitForRequest('**/Leads/Save/');
  await save.dispatchEvent('click'); // as on an iPhone, where the input keeps the focus
  // In the German form 12.345,5 becomes the number 12345.5, the emptied number of employees
  // becomes '0', and a choice that was not made becomes null.
  expect((await request).postDataJSON()).toEqual({
    ...{ Company: '', Name2: '', Salutation: null, Surname: 'Hansen', FirstName: '' },
    ...{ Street: '', Zip: '', City: '', Country: null },
    ...{ Phone: '', Mobile: '', Fax: '', EMail: 'hansen@häfen.example', WWWAdress: '' },
    ...{ Department: '', Position: '', Comment: '' },
    ...{ Industry: { IdIndustry: 2, ID: 2 }, CRMCategory: null },
    CRMExtension: {
      ...{ NextBigThing: '', Source: '', Recommendation: '' },
      ...{ ProjectsPerYear: '0', BudgetPerYear: 12345.5, Income: 0, Employees: '0' },
    },
  });

  // Back from the new lead leads past the form.
  await expect.poll(() => page.url()).toMatch(/#\/lead\/31$/);
  await page.goBack();
  await search(page).fill('hansen');
  await expect.poll(() => rows(page).count()).toBe(1);
});

test.each([
  [1, { IdCRMExtension: 900_000, ID: 900_000 }],
  [4, {}],
])('lead %i is saved as it was loaded', async (id, extension) => {
  const page = await openPage(`/#/lead/edit/${id}`);
  const loaded = await page.waitForResponse(`**/Leads/details/${id}?*`);
  const lead = (await loaded.json()) as Record<string, unknown>;
  const title = page.getByRole('heading', { level: 1 }).getByRole('link', { name: String(lead['Company']) });
  expect(await title.getAttribute('href')).toBe(`#/lead/${id}`);
  const request = page.waitForRequest('**/Leads/Save/');
  await page.getByRole('button', { name: 'Save' }).click();
  const saved = (await request).postDataJSON() as Record<string, unknown>;
  const { Surname, Comment } = lead;
  expect(saved).toMatchObject({ IdLead: id, Surname, Comment, CRMExtension: extension });
  // An expected {} matches any object, so for lead 4 the match above says nothing about ID. This
  // line checks that none was added.
  expect('ID' in (saved['CRMExtension'] as object)).toBe('ID' in extension);
  await expect.poll(() => page.url()).toMatch(new RegExp(`#/lead/${id}$`));
});

test('a lead can be entered although the server offers nothing to choose from', async () => {
  const page = await openPage('/#/addressbook');
  // Status 204 comes without a body, so the form has no options to build its choices from and must
  // still appear.
  await page.route('**/Leads/GetFormData/**', (route) => route.fulfill({ status: 204 }));
  await visit(page, '#/lead/create');
  await page.getByRole('button', { name: 'Save' }).waitFor();
});

test('a save leads to a wrong number also where the user has folded its section', async () => {
  const page = await openPage('/#/lead/create');
  await textBox(page, 'Company').fill('Sommer Events');
  const employees = textBox(page, 'No. of employees');
  await employees.fill('12-15');
  await press(page, 'Advanced');
  await expect.poll(() => employees.isVisible()).toBe(false);
  await press(page, 'Save');
  // A hidden input cannot have the focus, so this also shows that the folded section has opened
  // again.
  await page.locator('[data-serialize=Employees]:focus').waitFor();
});

test('Enter picks an address that was searched for, and none that was there before', async () => {
  // The delay lets the keys overtake the answer of the search. The first goOn then meets the list
  // from before and must pick nothing; the second starts from the search box again, when the list
  // holds the one match, and picks it.
  const page = await openPage('/#/activity', { server: { delay: 300 } });
  await press(page, 'Add');
  const activity = page.getByRole('dialog', { name: 'New Activity' });
  await activity.getByRole('button', { name: 'Edit' }).first().click();
  const picker = page.getByRole('dialog', { name: 'Choose address' });
  await picker.getByRole('listitem').first().waitFor();
  // Nothing is clicked first, so the picker must have put the focus into its search box.
  await page.keyboard.type('olivia sommer');
  const goOn = async () => {
    for (const key of ['Tab', 'Tab', 'Enter']) await page.keyboard.press(key);
  };
  await goOn();
  await expect.poll(() => picker.getByRole('listitem').count()).toBe(1);
  await picker.getByRole('searchbox').focus();
  await goOn();
  await activity.getByText('Olivia Sommer').waitFor();
});
