/*
 * Browser tests of the screens that show one address or one lead, with their cards, tabs,
 * dashboard and activity dialog, in the wide and the small layout and under several version paths.
 * The tests open their own page, act on it through the helpers from support, and compare text, the
 * hash or the requests that were recorded. A list of recorded requests goes on growing after it
 * was returned, so a test polls it, or reads it after something visible has shown that loading is
 * over. Altered answers and failures have to be set up before the step that sends the request.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { block, button, holdAnimations, isGone, pressOn, tab, visit } from './support/find';
import { hashOf, openPage, sizes, tellServer, watchRequests } from './support/page';
import { apiPathOf, changeAnswer, holdBack } from './support/requests';

const dialog = (page: Page) => page.locator('#modalActivityDetail');
const rows = (page: Page) => page.locator('main [data-row]');
const title = (page: Page) => page.locator('h1');

/** What is asked about a party from now on, without the stamp that each request gets. */
const watch = (page: Page) =>
  watchRequests(page, (request) => {
    // The pattern is anchored and ignores case, since both addresses/details and
    // Addresses/ActivityList occur. Activities/Save or views/griddata do not begin like that, give
    // undefined and are in none of the expected lists.
    const path = apiPathOf(request) ?? '';
    return /^(addresses|leads|views\/layout)/i.test(path) ? path : undefined;
  });

/** Enters from another screen, so that all requests of the visit are seen. */
async function enter(page: Page, path: string): Promise<string[]> {
  // A heading shows that the first screen is up. Recording starts after that and before the visit,
  // so the record's own request is the first in the list.
  await title(page).waitFor();
  const requests = watch(page);
  await visit(page, path);
  return requests;
}

test('the address book leads to an address, and its title back; a contact and a lead have cards of their own', async () => {
  const page = await openPage('/#/addressbook');
  await page.getByRole('searchbox').fill('Sommer Events');
  await page.locator('a[href="#/address/1001"]').click();
  const contact = page.getByRole('region', { name: 'Contact', exact: true });
  await contact.getByText('Olivia Sommer').waitFor();
  expect(await page.title()).toMatch(/ - 20001 Sommer Events GmbH$/);
  await title(page).getByRole('link', { name: '20001 Sommer Events GmbH' }).click();
  await button(page, 'Add Lead').waitFor();

  await visit(page, '/address/1999');
  await page.getByText('Thornwick Touring Ltd', { exact: true }).waitFor();
  expect((await contact.innerText()).split(/\s+/).filter(Boolean)).toEqual(['Contact', 'Name']);
  expect(await page.getByRole('link', { name: 'www.' }).getAttribute('href')).toBe(
    'https://www.thornwick.example',
  );

  await visit(page, '/lead/1');
  await button(page, 'Edit').waitFor();
  expect(await contact.count()).toBe(0);
  await button(page, 'Edit').click();
  await page.getByRole('textbox', { name: 'Company', exact: true }).fill('Renamed Ltd');
  await button(page, 'Save').click();
  await tab(page, 'Timeline').waitFor();
  expect([hashOf(page), await title(page).innerText()]).toEqual(['#/lead/1', 'Renamed Ltd']);
});

test('a contact’s chat opens outside the phone app, whatever ids the record carries', async () => {
  const page = await openPage('/index.html#/activity', { phone: {}, size: 'small' });
  // Address and contact carry the same id here. The number +49 170 555 1 must reach the link as
  // 491705551, without plus sign and spaces.
  const Contacts = [{ IdContact: 1001, IdAddress: 1001, Surname: 'Sommer', Mobile: '+49 170 555 1' }];
  await changeAnswer(page, /addresses\/details/, { Contacts });
  await enter(page, '/address/1001/1001');
  await page.locator('#collapseTwo').getByRole('button', { name: 'WhatsApp' }).click();
  expect(await page.evaluate('phonePlatform.calls')).toContainEqual([
    'openBrowser',
    'https://wa.me/491705551',
    '_system',
  ]);
  expect(hashOf(page)).toBe('#/address/1001/1001');
});

test('an activity added for a contact stands in list and timeline; a refused one loads nothing', async () => {
  const page = await openPage('/#/activity');
  const requests = await enter(page, '/address/1001/1001');
  await button(page, 'Edit layout').waitFor();
  await tab(page, 'Activities').click();
  await button(page, 'Add').click();
  await dialog(page)
    .getByRole('group', { name: 'Contact', exact: true })
    .getByText('Olivia Sommer')
    .waitFor();
  await button(page, 'Save').click();
  await dialog(page).locator('[data-serialize="Caption"][aria-invalid="true"]').waitFor();
  // Taking all out with splice leaves the same array empty for the next comparison. The layout and
  // the list come from the visit and the tab; the save with an empty name has added nothing.
  expect(requests.splice(0)).toEqual([
    'addresses/details/1001?idcontact=1001',
    'Views/Layout?ida=1001&idc=1001&Layout=AddressL&SubDash=',
    'Addresses/ActivityList/1001?style=List',
  ]);

  await page.getByLabel('Name', { exact: true }).fill('Ask about <b>spring</b>');
  const saving = page.waitForRequest(/Activities\/Save/);
  await button(page, 'Save').click();
  expect((await saving).postDataJSON()).toMatchObject({
    Address: { IdAddress: 1001 },
    Contact: { IdContact: 1001 },
  });
  // The tags must be found as text. Put in as markup, the row would read "Ask about spring" and
  // this wait would time out.
  await rows(page).getByText('Ask about <b>spring</b>').waitFor();
  await expect
    .poll(() => requests)
    .toEqual(['Addresses/ActivityList/1001?style=List', 'Addresses/TimeLine/1001']);

  // The recorder writes to this very array, so it is emptied in place. The dashboard comes first
  // to leave the timeline for later; its layout is not asked for again, as the comparison below
  // shows.
  requests.length = 0;
  await tab(page, 'Dashboard').click();
  await button(page, 'Edit layout').waitFor();
  const [timeline] = await Promise.all([page.waitForResponse(/TimeLine/), tab(page, 'Timeline').click()]);
  expect(requests).toEqual(['Addresses/TimeLine/1001']);
  // Whether it is among the ten that show depends on the hour.
  expect(await timeline.json()).toContainEqual(expect.objectContaining({ cap: 'Ask about <b>spring</b>' }));
});

test('the timeline pages, opens what can be opened, and keeps nothing of an earlier answer', async () => {
  const page = await openPage('/V6.4/#/activity', { mayFail: ['TimeLine'] });
  // Kinds rotate and days count down: index 0 gives Id 1, IdT 34 and 28 March, index 1 gives Id 2,
  // IdT 3 and 27 March. Noon UTC keeps the day the same in nearby time zones. An index above 18
  // would give a day of one digit, which is no valid ISO date.
  const entry = (index: number) => ({
    ...{ Id: index + 1, IdT: [34, 3, 4][index % 3], cap: `Entry ${index}` },
    dat: `2020-03-${28 - index}T12:00:00Z`,
  });
  // Fourteen entries are more than the ten of a page, so Entry 11 shows only after paging. The
  // route reads the variable at each request, which lets a later assignment change the answer.
  let json = Array.from({ length: 14 }, (_, index) => entry(index));
  await page.route(/TimeLine/, (route) => route.fulfill({ json }));
  await enter(page, '/address/1001');
  const timeline = page.locator('#timelineTab');
  const showAgain = () =>
    tab(page, 'CRM')
      .click()
      .then(() => tab(page, 'Timeline').click());
  await timeline.getByText(/Saturday,? 28 March 2020/).waitFor();
  // IdT 3 makes a link to the project with that Id, while IdT 4 is plain text. Entry 10 would
  // match the name too, but it is on the second page.
  expect(await timeline.getByRole('link', { name: 'Entry 1' }).getAttribute('href')).toBe('#/project/2');
  expect(await timeline.locator('a, button').filter({ hasText: 'Entry 2' }).count()).toBe(0);
  await button(page, 'Older entries').click();
  await timeline.getByText('Entry 11').waitFor();
  await button(page, 'Newer entries').click();

  await Promise.all([page.waitForResponse(/TimeLine/), showAgain()]);
  const opened = watchRequests(page, (request) => /Activities\/Details\/\d+/.exec(request.url())?.[0]);
  // Holding the details back keeps the entry in its tapped state long enough to be seen; details()
  // lets the answer through.
  const details = await holdBack(page, /Activities\/Details/);
  await button(page, 'Entry 3').click();
  await timeline.locator('.isTapped').getByText('Entry 3').waitFor();
  details();
  // The buttons move down when the activity's text comes, and a click at that moment would miss.
  await dialog(page).locator('iframe').waitFor();
  await button(dialog(page), 'Cancel').click();
  expect(opened).toEqual(['Activities/Details/4']);

  json = [];
  await showAgain();
  await timeline.getByText('No entries').waitFor();
  expect(await timeline.getByRole('listitem').count()).toBe(0);
});

test('a failure takes the place of its tab only, and that of the record leaves nothing', async () => {
  const page = await openPage('/#/address/1001', { size: 'small', mayFail: ['500'] });
  const toggle = (name: string) =>
    pressOn(page.locator('#adressPanelCollapse > section > * > h3').getByText(name));
  await button(page, 'Edit layout').waitFor();
  await toggle('Dashboard');
  await tellServer(page, 'fail=TimeLine,Activities/Details');
  await toggle('Timeline');
  await page.locator('#collapseTimeline').getByText('500').waitFor();
  await toggle('Activities');
  await page.locator('#collapseThree').getByRole('list').scrollIntoViewIfNeeded();
  await page.locator('#collapseThree [data-row]').first().click();
  // One alert belongs to the timeline, the other to the activity whose details were refused. The
  // list itself loaded, so Add has to stay.
  await expect.poll(() => page.getByRole('alert').filter({ hasText: '500' }).count()).toBe(2);
  expect(await button(page, 'Add').isVisible()).toBe(true);

  await tellServer(page, 'fail=ActivityList');
  // Two presses fold a section and open it again, which asks anew. Now the timeline loads, and the
  // activities fail and lose their Add button.
  for (const name of ['Timeline', 'Timeline', 'Activities', 'Activities']) await toggle(name);
  await button(page, 'Older entries').waitFor();
  await page.locator('#collapseThree').getByText('500').waitFor();
  expect(await button(page, 'Add').count()).toBe(0);

  // Here the record itself fails: the cards of address 1001 must go, and the title falls back to
  // the plain word Address.
  await tellServer(page, 'fail=Details');
  await visit(page, '/address/1002');
  await page.locator('#collapseOne').waitFor(isGone);
  await page.locator('main').getByText('500').waitFor();
  expect(await title(page).innerText()).toBe('Address');

  await page.route(/addresses\/details/, (route) => route.fulfill({ body: '' }));
  await button(page, 'Try again').click();
  await page.getByText('No entries').waitFor();
  expect([await title(page).innerText(), await page.getByText('500').count()]).toEqual(['Address', 0]);
});

test('the next address shows nothing of the last one while its own activities are on their way', async () => {
  const page = await openPage('/#/activity');
  await changeAnswer(page, /addresses\/details/, { AllowCRMDashboard: false, AllowTimelineView: false });
  await enter(page, '/address/1001');
  await page.locator('#activitiesTab [data-row]').first().waitFor();
  // Zero rows mean something only while the list of 1999 is outstanding, so the server is told to
  // keep silent before the visit, and the request is awaited.
  await tellServer(page, 'fail=ActivityList:silent');
  await Promise.all([page.waitForRequest(/ActivityList\/1999/), visit(page, '/address/1999')]);
  await page.getByText('Thornwick Touring Ltd', { exact: true }).waitFor();
  expect(await rows(page).count()).toBe(0);
});

test('a lead’s activity outlasts the other layout, which begins on the first tab, and a login', async () => {
  const page = await openPage('/#/activity', { mayFail: ['401', 'common/logout'] });
  await changeAnswer(page, /leads\/details/, { AllowCRMDashboard: false });
  const requests = await enter(page, '/lead/1');
  await tab(page, 'Activities').click();
  await button(page, 'Add').click();
  const name = page.getByLabel('Name', { exact: true });
  await name.fill('Half of it');
  await button(dialog(page), 'Edit').click();
  await page.locator('#modalNewAdress [data-row]').first().waitFor();
  await page.keyboard.press('Escape');
  await page.setViewportSize(sizes.small);
  // In order: the record and its first tab, the activities, the address picker of the dialog, and
  // the timeline once more, because the small layout starts on its first tab.
  await expect
    .poll(() => requests)
    .toEqual([
      ...['leads/details/1', 'Leads/TimeLine/1', 'Leads/ActivityList/1?style=List'],
      ...['addresses/list/?style=2&showleads=1', 'Leads/TimeLine/1'],
    ]);

  // With the refresh token gone and the last use long ago, the next save ends at the login. The
  // dialog has to survive that with its text.
  await page.evaluate(() => {
    localStorage.removeItem('refreshToken');
    localStorage.setItem('lastUseTime', '1');
  });
  await button(page, 'Save').click();
  await page.getByLabel('Password').fill('anna-2468');
  await button(page, 'Login').click();
  expect(await name.inputValue()).toBe('Half of it');
  await button(page, 'Save').click();
  await button(page.locator('#collapseTimeline'), 'Half of it').waitFor();
});

test('on a phone the sections below the dashboard show when it is whole, so that it pushes none away', async () => {
  const page = await openPage('/#/activity', { size: 'small' });
  await holdAnimations(page);
  // Layout and grid data are released one after the other, so the section can be checked at both
  // stages. A view of the dashboard is called Activities as well, hence the section is sought as a
  // button and the view as a block.
  const layout = await holdBack(page, /views\/layout/i);
  const grid = await holdBack(page, /views\/griddata/i);
  await enter(page, '/lead/1');
  await button(page, 'Dashboard').waitFor();
  const isShown = () => button(page, 'Activities').isVisible();
  expect(await isShown()).toBe(false);
  layout();
  await block(page, 'Activities').waitFor();
  expect(await isShown()).toBe(false);
  grid();
  await expect.poll(isShown).toBe(true);
});

test('the dashboard keeps an added view, and its rows and menus lead to their objects', async () => {
  const page = await openPage('/#/address/1001', { mayFail: ['Jobs/Details'] });
  const firstRowOf = (name: string) =>
    page.getByRole('region', { name, exact: true }).locator('[data-row="0"]');
  await button(page, 'Edit layout').click();
  await page.locator('[data-panel]').getByRole('button', { name: 'Add' }).first().click();
  await page.getByRole('button', { name: 'Best customers' }).click();
  await page.getByRole('region', { name: 'Best customers' }).waitFor();
  // Only a reload proves that the view was stored and not just drawn.
  await page.reload();
  await page.getByRole('region', { name: 'Best customers' }).waitFor();

  await tellServer(page, 'fail=Jobs/Details');
  await firstRowOf('Jobs').click();
  await page.getByRole('alert').getByText('500').waitFor();
  await tellServer(page, 'fail=');
  await firstRowOf('Jobs').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Edit items' }).click();
  await expect.poll(() => hashOf(page)).toBe('#/project/1/job/1');
  await page.goBack();
  await firstRowOf('Activities').click();
  await expect.poll(() => hashOf(page)).toMatch(/^#\/activity\/\d+$/);
});

test('in 6.6 an activity of the dashboard opens in the screen', async () => {
  // In the test above, a click on an activity changes the hash to the activity's own; here the
  // dialog opens over the lead.
  const page = await openPage('/V6.6/#/lead/1');
  await rows(page).first().click();
  await dialog(page).waitFor();
  expect(hashOf(page)).toBe('#/lead/1');
});

test.each([
  ['6.2', '/address/1001', 'Income', 0],
  ['6.3', '/address/1001', 'Sales', 0],
  ['6.4', '/address/1001', 'Sales', 1],
  ['6.4', '/lead/1', 'Sales', 0],
])('%s asks at %s for the CRM data, which end on %s', async (version, path, income, addButtons) => {
  const page = await openPage(`/V${version}/#${path}`);
  await Promise.all([page.waitForRequest(/CRMDetails/), tab(page, 'CRM').click()]);
  const terms = page.locator('#CRMTab dt');
  // Eight terms are skipped, so exactly nine must be there and the ninth must be the expected one.
  await expect.poll(async () => (await terms.allInnerTexts()).slice(8)).toEqual([income]);
  expect(await page.getByRole('tab').allInnerTexts()).toEqual(['Timeline', 'Activities', 'CRM']);
  await tab(page, 'Activities').click();
  await rows(page).first().waitFor();
  expect([await button(page, 'Add').count(), await button(page, 'Edit').count()]).toEqual([addButtons, 0]);
});

test('in 6.3 a save loads only the list that the activity came from; other kinds of rows do not open', async () => {
  const page = await openPage('/V6.3/#/address/1001');
  // Both rows have Id 1 and differ in kind. Only the one with IdT 34 becomes a button, and the
  // click below relies on finding a single one.
  const json = [
    { Id: 1, IdT: 34, Caption: 'A call' },
    { Id: 1, IdT: 3, Caption: 'A project' },
  ];
  await page.route(/ActivityList/, (route) => route.fulfill({ json }));
  await changeAnswer(page, /Activities\/Details/, { AllowEdit: true });
  await page.route(/Activities\/Save/, (route) => route.fulfill({ json: { Success: true } }));
  await tab(page, 'Activities').click();
  await rows(page).getByText('A project').waitFor();
  const requests = watch(page);
  await rows(page).getByRole('button').click();
  await button(page, 'Save').click();
  // The request of the CRM tab serves as an end mark, sent after the dialog has gone. A timeline
  // request caused by the save would stand before it in the list.
  await Promise.all([
    page.waitForResponse(/CRMDetails/),
    dialog(page)
      .waitFor(isGone)
      .then(() => tab(page, 'CRM').click()),
  ]);
  expect(requests).toEqual(['Addresses/ActivityList/1001?style=List', 'Addresses/CRMDetails/1001']);
});

test('6.1 has the activities below the cards, only to read, and only where there are some', async () => {
  const page = await openPage('/V6.1/#/activity');
  const requests = await enter(page, '/adress/1001');
  await page.getByRole('columnheader', { name: 'Description' }).waitFor();
  await page.setViewportSize(sizes.small);
  await page.locator('#collapseThree').getByRole('listitem').first().waitFor();
  expect([await title(page).innerText(), await title(page).getByRole('link').count()]).toEqual([
    'Address',
    0,
  ]);
  expect([await button(page, 'Activity').count(), await rows(page).getByRole('button').count()]).toEqual([
    1, 0,
  ]);
  expect(requests.slice(1)).toEqual([
    'addresses/activitylist/1001?style=List',
    'addresses/activitylist/1001?style=Compact',
  ]);
  // The response is awaited before the section is counted; otherwise its absence could just mean
  // that nothing has come yet.
  await Promise.all([page.waitForResponse(/activitylist\/1999/), visit(page, '/adress/1999')]);
  await page.getByText('Thornwick Touring Ltd').waitFor();
  expect(await button(page, 'Activity').count()).toBe(0);
});

test.each(['/V6.1/#/adress/1001', '/#/address/1001'])(
  'a record that allows no tab has only its cards at %s, and asks for nothing in either layout',
  async (path) => {
    // The server would refuse each of these requests, which fails the test.
    const page = await openPage(path, { user: 'olivia' });
    await page.getByRole('region', { name: 'Contact' }).waitFor();
    expect(await page.getByRole('tablist').count()).toBe(0);
    // Recording begins when the wide layout is up, so the empty list speaks for the change to the
    // small one. The telephone link shows that this change is done.
    const requests = watch(page);
    await page.setViewportSize(sizes.small);
    await page.locator('#collapseTwo a[href^="tel:"]').first().waitFor();
    expect([await page.locator('main section').count(), requests]).toEqual([2, []]);
  },
);
