/*
 * Drives the resource screen of a job in a browser page and checks both what is shown and which
 * requests go out. Each test opens its own page with openPage, opens functions through functionRow
 * and then works on the form, the assignments or the address card. Failures come from tellServer
 * or from replaced answers, and watchCalls returns an array that goes on filling while the test
 * runs. Counts and that array are read at once, without waiting, so a wait for something visible
 * has to come before them.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { button, field, isGone } from '../support/find';
import { hashOf, openPage, sizes, tellServer } from '../support/page';
import { allAnswered, changeAnswer, holdBack, watchCalls } from '../support/requests';
import { functionRow } from '../support/resources';

/**
 * Both are hash routes, so a version can be put in front of them, as in /V6.5 followed by screen.
 */
const job = '/#/project/1/job/1';
const screen = `${job}/resource`;
const form = (page: Page) => page.locator('#modalResources');
const card = (page: Page) => page.locator('#modalResourceAllocationAddress');
/**
 * Matches by the beginning of the id and so covers all open panels at once. Playwright refuses to
 * act on several matches, so a test that waits on this locator itself needs a single open panel.
 */
const openRows = (page: Page) => page.locator('[id^=idCollapseResourcePanel]');
const chosen = (page: Page, label: string) => page.getByLabel(label).locator('option:checked').innerText();
/**
 * Repeats the read until the matcher holds or 30 seconds have passed. A plain expect would look
 * once, possibly before the page has put a refused value back.
 */
const eventually = <Value>(read: () => Value | Promise<Value>) => expect.poll(read, { timeout: 30_000 });

/**
 * Assigns by search. The name is matched as part of a button's label, so 'Sommer Events' also
 * finds Sommer Events GmbH. last() takes the dialog that comes latest in the document if several
 * are open.
 */
async function assign(page: Page, name: string): Promise<void> {
  await button(page, 'Assign').click();
  await page.getByRole('searchbox').fill(name);
  // The wait is set up before Enter is pressed, because an answer that arrives before anybody
  // listens would be missed. Clicking before the answer could hit an entry of the list loaded
  // without a search.
  const found = page.waitForResponse(/searchtext/);
  await page.keyboard.press('Enter');
  await found;
  await page.getByRole('dialog').last().getByRole('button', { name }).first().click();
}

test('the project screen shows who is assigned, in rows and on a phone in panes', async () => {
  const page = await openPage(job, { mayFail: ['Addresses/Details'] });
  const calls = watchCalls(page, /^Resources/);
  await page.getByRole('tab', { name: 'Staff/Vehicles' }).click();
  await functionRow(page, 'Stagehand').click();
  await functionRow(page, 'Rigger').click();
  await page.getByText('No resources have been assigned yet.').waitFor();
  await tellServer(page, 'fail=Addresses/Details');
  await button(page, 'Address: Tom Berger').click();
  await openRows(page).getByText('told to fail').waitFor();
  await tellServer(page, 'fail=');
  await button(page, 'Address: Tom Berger').click();
  await card(page).locator('a[href^="mailto:"]').first().waitFor();
  // Once the second try has worked, no alert may be left from the first. This view also has
  // neither a select nor an input, so assignments cannot be changed in it.
  expect(await openRows(page).locator('select, input, [role=alert]').count()).toBe(0);
  // One list, one set of form data and one Details call for each opened row, in the order of the
  // clicks. The whole array is compared, so fetching anything of Resources twice, say after the
  // failed address, fails the test.
  expect(calls).toEqual([
    'Resources/List2Object/1?table=job',
    'Resources/GetFormData/?idjob=1',
    'Resources/Details/3',
    'Resources/Details/6',
  ]);

  // The same page goes on at phone size, where Back closes one pane at a time: first the card,
  // then the tab. Each step waits until its pane is gone, or the next press could meet the Back
  // button of the pane that is just closing.
  await page.setViewportSize(sizes.small);
  await button(page, 'Back').click();
  await card(page).waitFor(isGone);
  await functionRow(page, 'Stagehand').click();
  await page.getByRole('row', { name: 'Con Tom Berger 1' }).getByRole('button').click();
  await card(page).waitFor();
  await button(page, 'Back').click();
  await card(page).waitFor(isGone);
  await button(page, 'Back').click();
  await page.locator('#resourceTab').waitFor(isGone);
  expect(hashOf(page)).toBe('#/project/1/job/1');
});

test('two riggers are planned, priced, filled and deleted again', async () => {
  const page = await openPage(screen, { mayFail: ['SetAllocationState', 'GetFormData'] });
  await functionRow(page, 'Van').click();
  expect(await page.title()).toMatch(/ - \d\d-0001-1 .+ Resources$/);
  await button(page, 'Add').click();
  // The first Save below has to mark this zero with input-error. The locator that fills in 2 looks
  // for that class, so it also serves as the check.
  await field(page, 'Factor').fill('0');
  await tellServer(page, 'fail=GetFormData');
  await field(page, 'IdResourceFunction').selectOption('Rigger');
  await button(page, 'Try again').waitFor();
  // While the form data of the chosen function is missing, Save has to stay disabled. Try again
  // fetches it once the server answers normally.
  expect(await button(page, 'Save').isDisabled()).toBe(true);
  await tellServer(page, 'fail=');
  await button(page, 'Try again').click();
  await field(page, 'IdResourceRate').selectOption('Weekend');
  await field(page, 'DaysInAction').fill('2');
  await field(page, 'HoursInAction').fill('3');
  await field(page, 'DistanceInAction').fill('100');
  // Billing is 2 days at 500, 3 hours at 50 and 100 of distance at 0.5: 1000 + 150 + 50 = 1,200.
  // Own costs are 600 + 90 + 30 = 720. The factor, filled with 0 above, does not enter into either
  // total.
  expect(await page.locator('#inputResourceRateBillingTotal').innerText()).toBe('1,200.00');
  expect(await page.locator('#inputResourceRateOwnCostsTotal').innerText()).toBe('720.00');
  await button(page, 'Save').click();
  await page.locator('[data-serialize=Factor].input-error').fill('2');

  // The prefixes also take in SaveAllocation, SetAllocationState and DeleteAllocation. The array
  // serves the rest of the test: pop() below takes the save out, so the list compared at the end
  // begins with the first assignment.
  const posts = watchCalls(page, /^Resources\/(Save|Set|Delete)/);
  // Holding the answer keeps the save open during both clicks of the double click, and still only
  // one request may go out. The slash after Save keeps SaveAllocation out of this pattern.
  const release = await holdBack(page, /Resources\/Save\//);
  await button(page, 'Save').dblclick();
  release();
  await page.getByText('No resources have been assigned yet.').waitFor();
  await functionRow(page, 'Van').click();
  expect(await openRows(page).count()).toBe(1);
  expect(posts).toHaveLength(1);
  // A recorded call is the path, a space and the JSON body, so the path is cut off before parsing.
  // Ids from the selects and the factor are strings, while the amounts are numbers. The dates are
  // only checked for ending on a full minute, with no zone behind it.
  expect(JSON.parse(String(posts.pop()).replace('Resources/Save/ ', ''))).toEqual({
    ...{
      IdResourceFunction: '4',
      IdResourceRate: '42',
      Factor: '2',
      IdObject: 1,
      IdTable: 4,
      SetPrices: true,
    },
    ...{ DateStart: expect.stringMatching(/:00\.000$/), DateEnd: expect.stringMatching(/:00\.000$/) },
    ...{ DaysInAction: 2, DayPayment: 500, FixedCostDayPayment: 300 },
    ...{ HoursInAction: 3, HourPayment: 50, FixedCostHourPayment: 30 },
    ...{ DistanceInAction: 100, DistancePayment: 0.5, FixedCostDistancePayment: 0.3 },
  });

  // With the answer held, the new assignment must already show as a progress bar, and the note
  // about an empty list must be gone.
  const arrive = await holdBack(page, /Resources\/SaveAllocation/);
  await assign(page, 'Sommer Events');
  await openRows(page).getByRole('progressbar').waitFor();
  expect(await page.getByText('No resources have been assigned yet.').count()).toBe(0);
  arrive();
  await tellServer(page, 'fail=SetAllocationState');
  await page.getByLabel('Status: Sommer').selectOption('Confirmed');
  await openRows(page).getByText('told to fail').waitFor();
  // The select shows Confirmed as soon as it is chosen, so after the refusal it has to go back to
  // Requested by itself.
  await eventually(() => chosen(page, 'Status: Sommer')).toBe('Requested');
  await tellServer(page, 'fail=');
  await page.getByLabel('Status: Sommer').selectOption('Confirmed');
  // The zero does go out, as the call with "Factor":0 in the list below shows. Leaving the field
  // with Tab sends it, and after the refusal the input must return to 1, the quantity it was
  // assigned with.
  await page.getByLabel('Quantity: Sommer').fill('0');
  await page.keyboard.press('Tab');
  await openRows(page).getByText('must be above 0').waitFor();
  await eventually(() => page.getByLabel('Quantity: Sommer').inputValue()).toBe('1');

  await button(page, 'Edit').click();
  // A function with a confirmed assignment cannot be deleted. The assignment has to go first, and
  // only then does the same Delete succeed.
  await button(page, 'Delete').click();
  await form(page).getByText('already been confirmed').waitFor();
  await button(page, 'Cancel').click();
  await button(page, 'Delete: Sommer Events GmbH').dblclick();
  await page.getByRole('row', { name: 'Sommer Events GmbH removed' }).waitFor();
  await button(page, 'Edit').click();
  await button(page, 'Delete').click();
  await page.getByText('1,200.00').first().waitFor(isGone);
  await openRows(page).waitFor(isGone);
  // Ids that differ from run to run are replaced by #, while IdAddress and newstate stay as they
  // are. The repeated state call and the two Delete calls are each a refused try and its
  // successful repeat. The double click on the assignment's Delete leaves just one
  // DeleteAllocation.
  expect(
    posts.map((post) => post.replace(/(Allocation":|Allocation\/|State\/|Delete\/)\d+/g, '$1#')),
  ).toEqual([
    'Resources/SaveAllocation/ {"IdAddress":1001,"Factor":1,"ResourceFunctionAllocation":{"IdResourceFunctionAllocation":#}}',
    'Resources/SetAllocationState/#/?newstate=1 {}',
    'Resources/SetAllocationState/#/?newstate=1 {}',
    'Resources/SaveAllocation/ {"IdResourceAllocation":#,"Factor":0,"IdAddress":1001}',
    'Resources/Delete/# {}',
    'Resources/DeleteAllocation/# {}',
    'Resources/Delete/# {}',
  ]);
  await page.getByRole('link', { name: /-0001-1/ }).click();
  await page.getByRole('tab', { name: 'Staff/Vehicles' }).waitFor();
});

test('who is assigned on a phone reads there why that was refused', async () => {
  const page = await openPage(screen, { size: 'small' });
  await functionRow(page, 'Stagehand').click();
  await assign(page, 'Julia Fischer');
  const refusal = page.getByRole('alert').getByText('already assigned');
  await refusal.waitFor();
  // Without a box both values become NaN, and a comparison with NaN is false, so a missing element
  // fails the test. The message has to begin more than 20 pixels above the top of Save.
  const { y = NaN } = (await refusal.boundingBox()) ?? {};
  const { y: foot = NaN } = (await button(page, 'Save').boundingBox()) ?? {};
  expect(y).toBeLessThan(foot - 20);
});

test('on a 12-hour clock people are planned earlier without AM', async () => {
  const page = await openPage(screen, { user: 'clara' });
  await functionRow(page, 'Stagehand').click();
  await button(page, 'Edit').click();
  // A bare 5 could mean morning or evening. It has to become 5:00 AM, since 5 PM would lie after
  // the end at 4:00 PM.
  await field(page, 'StartTime').fill('5');
  await page.keyboard.press('Tab');
  expect(await field(page, 'StartTime').inputValue()).toBe('5:00 AM');
  expect(await field(page, 'EndTime').inputValue()).toBe('4:00 PM');
});

test.each([
  { what: 'a function', path: screen, names: ['DateStart', 'StartTime', 'DateEnd', 'EndTime'] },
  { what: 'a job', path: job, names: ['DayTimeOut', 'DayTimeOutTime', 'DayTimeIn', 'DayTimeInTime'] },
])('on a 12-hour clock $what of a night that begins earlier still begins in the evening', async (own) => {
  const page = await openPage(own.path, { user: 'clara' });
  if (own.path === screen) {
    await functionRow(page, 'Stagehand').click();
    await button(page, 'Edit').click();
  }
  const [startDay = '', start = '', endDay = '', end = ''] = own.names;
  // The night first runs from 11 PM on the 5th to 7 AM on the 6th. Then 8 is typed as the start: 8
  // AM and 8 PM on the 5th both lie before the end, so that order does not decide between them,
  // and the evening is expected.
  const steps = [
    [startDay, '2026-03-05'],
    [start, '11 PM'],
    [endDay, '2026-03-06'],
    [end, '7 AM'],
    [start, '8'],
  ] as const;
  for (const [name, text] of steps) {
    await field(page, name).fill(text);
    await page.keyboard.press('Tab');
  }
  expect(await field(page, start).inputValue()).toBe('8:00 PM');
});

/** As somebody presses who does not look up: wherever the next one has stood. */
async function pressWhere(page: Page, places: ({ x: number; y: number } | null)[]): Promise<void> {
  for (const place of places) {
    // Clicks on bare coordinates, 10 pixels inside the corner of the old box, so whatever stands
    // there now is hit. Waiting for the answers lets each removal finish before the next press.
    if (place) await page.mouse.click(place.x + 10, place.y + 10);
    await allAnswered(page);
  }
}

test('no row moves: not when people are taken off or refused, nor when another function is saved', async () => {
  const page = await openPage(screen);
  await functionRow(page, 'Light technician').click();
  await functionRow(page, 'Stagehand').click();
  const names = ['Tom Berger', 'Nina Schäfer', 'Eva Göppert'];
  const below = functionRow(page, 'Van');
  await button(page, 'Delete: Tom Berger').waitFor();
  // Measured once, before anybody is removed, and used for both rounds. Had the rows moved up, the
  // first round would miss some of the ids 5, 6 and 7, or the second would remove somebody else.
  const places = await Promise.all(names.map((name) => button(page, `Delete: ${name}`).boundingBox()));
  const foot = await below.boundingBox();
  const posts = watchCalls(page, /Allocation\//);
  await pressWhere(page, places);
  // Once more at the same places, where nobody is left.
  await pressWhere(page, places);
  expect(posts).toEqual([5, 6, 7].map((id) => `Resources/DeleteAllocation/${id} {}`));
  // A message of 1,200 characters would push the rows below down if it took up room among them.
  // Because of times: 1 just one deletion is refused, and later ones reach the server again.
  const refusal = { Success: false, Message: 'Long. '.repeat(200) };
  await page.route(/DeleteAllocation/, (route) => route.fulfill({ json: refusal }), { times: 1 });
  await button(page, 'Delete: Peter Wolf').click();
  await page.getByRole('alert').getByText('Long.').waitFor();
  expect(await below.boundingBox()).toEqual(foot);

  const lights = page.getByRole('table', { name: 'Assignments' }).first();
  await button(page, 'Edit').first().click();
  await button(page, 'Save').click();
  await form(page).waitFor(isGone);
  await allAnswered(page);
  expect(await below.boundingBox()).toEqual(foot);
  // Pressed by keyboard, Delete must leave the focus on the row that now reads removed, so that
  // somebody without a mouse keeps their place.
  await lights
    .getByRole('button', { name: /^Delete/ })
    .first()
    .press('Enter');
  await page.locator('[role=row]:focus', { hasText: 'removed' }).waitFor();

  // Two clicks close the function and open it again. The places of removed people last only until
  // then, while Peter Wolf, whose removal was refused, is still listed.
  await functionRow(page, 'Stagehand').click();
  await functionRow(page, 'Stagehand').click();
  await button(page, 'Delete: Peter Wolf').waitFor();
  expect(await page.getByRole('row', { name: 'Tom Berger' }).count(), 'in a new opening').toBe(0);
});

// The list's address ends in a slash for one kind and not for the other, and the key in the saved
// body differs too, so each row spells out its own.
test.each([
  ['Vehicle', 'vehicle', 'RB-DE 104', 'vehicle/list/', '"IdVehicle":4'],
  ['Generic Resource', 'genericresource', 'GR-104', 'genericresources/list', '"IdGenericResource":4'],
])('a %s is planned and found by search, but not assigned twice', async (kind, type, name, list, key) => {
  const page = await openPage(`/V6.5${screen}`);
  await button(page, 'Add').click();
  await field(page, 'Factor').waitFor();
  const calls = watchCalls(page, /list\b|GetFormData|SaveAllocation/);
  await field(page, 'IdResourceType').selectOption(kind);
  await button(page, 'Save').click();
  await assign(page, name);
  await page.getByRole('button', { name: new RegExp(`^Delete: .*${name}`) }).waitFor();
  // The list is fetched once without a search text and once with it, and the case of Compact and
  // compact counts. The space in RB-DE 104 arrives as %20.
  expect(calls).toEqual([
    `Resources/GetFormData/?idjob=1&resourcetype=${type}`,
    `${list}?style=Compact`,
    `${list}?searchtext=${encodeURIComponent(name)}&style=compact`,
    expect.stringContaining(`Resources/SaveAllocation/ {${key},"Factor":1,`),
  ]);
  await assign(page, name);
  await openRows(page).getByText('is already assigned').waitFor();
});

test('6.4 plans a generic resource in UTC and without prices, and cannot assign one', async () => {
  const page = await openPage(`/V6.4${screen}`, { server: { api: '6.4' } });
  const calls = watchCalls(page, /resourcetype|Resources\/Save|Workflow/);
  await button(page, 'Add').click();
  await field(page, 'IdResourceType').selectOption('Generic Resource');
  // On this date the page's clock is one hour ahead of UTC, so 21:00 is sent as 20:00Z. The end at
  // 20:00 becomes 19:00Z, before the start, and DateEnd gets marked. With 22:00, sent as 21:00Z,
  // the save goes through.
  await field(page, 'DateStart').fill('2060-03-02');
  await field(page, 'DateEnd').fill('2060-03-02');
  await field(page, 'EndTime').fill('20:00');
  await field(page, 'StartTime').fill('21:00');
  await button(page, 'Save').click();
  await page.locator('[data-serialize=DateEnd][aria-invalid]').waitFor();
  await field(page, 'EndTime').fill('22:00');
  await button(page, 'Save').click();
  await button(page, 'Edit').waitFor();
  expect(await button(page, 'Assign').count()).toBe(0);
  // This version is asked for genericressource, with a double s, unlike the 6.5 call. The last
  // body is compared as a whole, so an added price field would fail the test.
  expect(calls).toEqual([
    'Resources/GetFormData/?idjob=1&resourcetype=Staff',
    'Resources/GetFormData/?idjob=1&resourcetype=genericressource',
    expect.stringContaining('"DateStart":"2060-03-02T20:00:00.000Z","DateEnd":"2060-03-02T19:00:00.000Z"'),
    'Resources/Save/ {"IdResourceFunction":"9","Factor":"1","DateStart":"2060-03-02T20:00:00.000Z","DateEnd":"2060-03-02T21:00:00.000Z","IdResourceRate":"91","IdObject":1,"IdTable":4}',
  ]);
});

test('on a phone the input outlasts what is done below the form, and a workflow asks after the save', async () => {
  const page = await openPage(screen, { user: 'jonas', size: 'small' });
  // tap() needs a context with touch, so the page is opened as a phone and only its viewport
  // changes between the sizes.
  await page.setViewportSize(sizes.large);
  await page.getByRole('button', { name: /Lichttechniker/ }).click();
  await button(page, 'Zuordnen').waitFor();
  await page.setViewportSize(sizes.small);
  await functionRow(page, 'Lichttechniker').tap();
  expect(await field(page, 'HoursInAction').inputValue()).toBe('7,5');
  await field(page, 'Factor').fill('1');
  await field(page, 'HourPayment').fill('12,5');
  await button(page, 'Zuordnen').tap();
  await page.getByRole('searchbox').fill('Sommer Events');
  await page.getByRole('button', { name: /^Sommer Events/ }).tap();
  await button(page, 'Adresse: Sommer Events GmbH').tap();
  await card(page).getByText('Olivia Sommer').waitFor();
  await button(page, 'Zurück').tap();
  await card(page).waitFor(isGone);
  // A part whose scrollWidth exceeds its clientWidth would spill over sideways. The children are
  // spread into an array because an HTMLCollection has no every().
  expect(
    await form(page).evaluate((pane) =>
      [...pane.children].every((part) => part.scrollWidth <= part.clientWidth),
    ),
  ).toBe(true);

  // The form passes from the phone's layout to the large one with its input unsaved. Typed as 12,5
  // and shown as 7,5, the numbers must go out as 12.5 and 7.5.
  await page.setViewportSize(sizes.large);
  await openRows(page).getByLabel('Status: Sommer').waitFor();
  const request = page.waitForRequest(/Resources\/Save\//);
  await button(page, 'Speichern').click();
  expect((await request).postDataJSON()).toMatchObject({
    Factor: '1',
    HourPayment: 12.5,
    HoursInAction: 7.5,
  });
  // The question appears once the save is through, when the form has already closed.
  await page.getByText('Es ist mehr zugeordnet').waitFor();
  expect(await form(page).count()).toBe(0);
  await button(page, 'Ja').click();
  await page.getByLabel('Status: Sommer').waitFor();
});

test('a function offers only what its own rights allow, on a phone too', async () => {
  const page = await openPage(screen, { size: 'small' });
  const table = page.getByRole('table', { name: 'Assignments' });
  // AllowAllocationEdit is false in both passes, so there is no select and no Assign. With
  // AllowEdit one input and the Delete button remain, which makes 2; without it there is neither.
  // Going Back and opening the row again fetches Details with the new rights.
  for (const AllowEdit of [true, false]) {
    await changeAnswer(page, /Resources\/Details/, { AllowEdit, AllowAllocationEdit: false });
    await functionRow(page, 'Stagehand').tap();
    await table.getByText('Tom Berger').waitFor();
    expect(await table.locator('select').or(button(page, 'Assign')).count()).toBe(0);
    const changes = table.locator('input').or(button(page, 'Delete: Tom Berger'));
    expect(await changes.count()).toBe(AllowEdit ? 2 : 0);
    await button(page, 'Back').tap();
    await table.waitFor(isGone);
  }
});

test('a job that can only be read shows its states as text, and 6.1 does not show it', async () => {
  const page = await openPage('/#/project/11');
  await page.getByRole('tab').nth(1).click();
  await page.waitForURL(/job/);
  const hash = `${hashOf(page)}/resource`;
  const calls = watchCalls(page, /^Resources\/GetFormData/);
  await page.goto(new URL(hash, page.url()).href);
  await functionRow(page, 'Stagehand').click();
  await openRows(page).getByRole('cell', { name: 'Confirmed' }).first().waitFor();
  // Add needs the $ because labels such as "Address: Tom Berger" begin with the same letters and
  // may stay.
  expect(await page.getByRole('button', { name: /^(Add$|Edit|Assign|Delete)/ }).count()).toBe(0);
  expect(calls).toEqual([]);

  // Another path loads the page anew, yet the same array goes on collecting. It was empty for the
  // readable job, so the single GetFormData call at the end belongs to 6.1.
  await page.goto(new URL(`/V6.1/${hash}`, page.url()).href);
  await page.getByText('Resources may not be edited in this Job.').waitFor();
  await page.getByRole('link', { name: /-0011-1/ }).waitFor();
  expect(calls).toEqual([expect.stringMatching(/^Resources\/GetFormData\/\?idjob=\d+$/)]);
});
