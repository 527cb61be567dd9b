/*
 * Drives the activity screen in a real browser against the demo server, and judges it by the
 * requests it sends and by what the page then shows. A typical test replaces the answer for one
 * activity's details, opens that activity, edits it by label or keyboard and compares the body of
 * the save request. Waiting for a request has to begin before the click that causes it, so the
 * promise is taken first and awaited afterwards. Later tests hold back, break or empty the
 * server's answers to see what the screen makes of them.
 */
import type { Locator, Page, Request } from 'playwright-core';
import { expect, test } from 'vitest';
import { numberOfProject } from '../demo/data/projects';
import type { ActivityDetails } from '../src/activities/records';
import { isGone, pickHour, visit } from './support/find';
import { openPage, tellServer, watchRequests } from './support/page';
import { apiPathOf, changeAnswer } from './support/requests';

const rows = (page: Page) => page.locator('[data-row]').getByRole('button');
const dialog = (page: Page) => page.locator('#modalActivityDetail');
const save = (page: Page) => dialog(page).getByRole('button', { name: 'Save' });

/** The Web API's paths from now on, without the stamp that each gets. */
const requests = (page: Page) => watchRequests(page, apiPathOf);

/** Opens the list's first activity, with these values in place of its own. */
async function openActivity(page: Page, changes: Partial<ActivityDetails>): Promise<void> {
  // Has to be in place before the click that loads the details. It applies to one answer, so a
  // test that opens a second activity calls this again or gets the server's own values.
  await changeAnswer(page, /Activities\/Details/, changes, { times: 1 });
  await rows(page).first().click();
  await dialog(page).waitFor();
}

/**
 * Call it before pressing Save and await it after: Playwright reports just the requests that start
 * once the waiting has begun.
 */
const saveRequest = (page: Page): Promise<Request> => page.waitForRequest(/Activities\/Save/);

/**
 * The common starting point, spread first so that a test can override single values. It has no
 * days, which the tests that depend on them add themselves.
 */
const note: Partial<ActivityDetails> = {
  ...{ IdActivityType: 1, Body: '<p>High</p>', Finalized: false, AllowEdit: true, AllowBodyEdit: undefined },
  ...{ IdRefType: 3, IdRefObject: 17, ActivityObject: '26-0017 Wine fair', Lead: null },
};

// The two older versions get moments in UTC, the newest gets local time without a zone. The end
// typed as 10:30 is expected as 09:30Z, so the browser has to run one hour ahead of UTC on that
// day. The last column holds the members that differ by version; toEqual also fails on a surplus
// one, such as a Lead of null sent to 6.3.
test.each([
  ['/V6.3', '2026-03-02T08:00:00.000Z', '2026-03-02T09:30:00.000Z', {}],
  ['/V6.4', '2026-03-02T08:00:00.000Z', '2026-03-02T09:30:00.000Z', { AllowBodyEdit: true }],
  ['', '2026-03-02T09:00:00.000', '2026-03-02T10:30:00.000', { AllowBodyEdit: true, Lead: null }],
])('the server of %s gets a changed activity as it reads it', async (version, StartDate, EndDate, others) => {
  // An empty version gives the plain address, which stands for the newest server.
  const page = await openPage(`${version}/#/activity`);
  // Its user has left, so that the form no longer offers him.
  await openActivity(page, { ...note, StartDate, EndDate: StartDate, IdUser: 99, User: 'Hugo Vogt' });
  await page.getByLabel('Name').fill('Stage');
  // The activity came with its end equal to its start, so this gives it a length of one and a half
  // hours.
  await page.getByLabel('End time').fill('10:30');
  await page.getByLabel('Finalized').check();
  const request = saveRequest(page);
  await save(page).click();
  expect((await request).postDataJSON()).toEqual({
    ...{ IdActivity: expect.any(Number), IdActivityType: 1, Caption: 'Stage', StartDate, EndDate },
    ...{ IdUser: 99, IdRefType: 3, IdRefObject: 17, Body: '<p>High</p>', Finalized: true },
    ...{ Address: { IdAddress: expect.any(Number) }, Contact: { IdContact: expect.any(Number) } },
    ...others,
  });
  await dialog(page).waitFor(isGone);
});

// From 9:00 to 10:30 is 90 minutes. After the start has moved to 8:00 on the day before, the end
// has to be 9:30 on that day, though nobody touched it.
test('an appointment that is moved to another day or time keeps its length', async () => {
  const page = await openPage('/#/activity');
  await openActivity(page, { ...note, StartDate: '2026-03-02T09:00:00', EndDate: '2026-03-02T10:30:00' });
  await page.getByLabel('Start Date').fill('2026-03-01');
  await page.getByLabel('Start time').fill('8:00');
  const request = saveRequest(page);
  await save(page).click();
  const moved = { StartDate: '2026-03-01T08:00:00.000', EndDate: '2026-03-01T09:30:00.000' };
  expect((await request).postDataJSON()).toMatchObject(moved);
});

test('a task with party, object and text is entered on a phone', async () => {
  const page = await openPage('/#/activity', { size: 'small' });
  // Watching starts before the first tap, so that the address search and the final reload of the
  // list are both among the paths.
  const paths = requests(page);
  await page.getByRole('button', { name: 'Add' }).tap();
  await page.getByLabel('Activity Type').selectOption('Task');
  await page.getByLabel('Task Type').selectOption('Site visit');
  await page.getByLabel('Name').fill('Look at the hall');
  await page.getByLabel('Process').selectOption('Job');
  // Choosing a process has to move the focus to the object's input. The typing below relies on it,
  // since the keyboard writes to whatever has the focus.
  expect(await page.locator(':focus').getAttribute('id')).toBe('inputRefObject');
  // Built from the demo data instead of written out, so that it matches the number that the server
  // offers.
  const jobNumber = `${numberOfProject(1)}-1`;
  await page.keyboard.type(jobNumber);
  await page.locator('[role=option]', { hasText: jobNumber }).tap();
  await dialog(page).getByRole('button', { name: 'Edit' }).tap();
  await page.getByRole('searchbox').fill('olivia sommer');
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Olivia Sommer/ })
    .tap();
  // The rich text editor is no plain input: the text comes back wrapped in a paragraph, as the
  // expected Body shows.
  await page.locator('.tiptap').fill('Bring a tape measure.');
  const request = saveRequest(page);
  await save(page).tap();
  expect((await request).postDataJSON()).toMatchObject({
    ...{
      IdActivityType: 4,
      IdTaskType: 2,
      Caption: 'Look at the hall',
      IdUser: 1,
      IdRefType: 4,
      IdRefObject: 1,
    },
    ...{ Address: { IdAddress: 1001 }, Contact: { IdContact: 1001 }, Lead: null },
    Body: '<p>Bring a tape measure.</p>',
  });
  await dialog(page).waitFor(isGone);
  // The list is loaded again after the save, at a time the test can't know, so the last path is
  // polled.
  await expect.poll(() => paths.at(-1)).toBe('Activities/List/?style=compact');
  expect(paths).toContain('addresses/list/?style=2&showleads=0');
});

test('a day can be changed but not emptied, and an activity that came without days is saved without', async () => {
  const page = await openPage('/#/activity');
  // Collects the bodies of all saves in the test. Because the comparison at the end expects
  // exactly two, it also proves that the attempt with the emptied day sent nothing.
  const bodies = watchRequests(page, (request) =>
    request.url().includes('Activities/Save') ? (request.postData() ?? '') : undefined,
  );
  const day = '2026-03-02T10:00:00.000';
  await openActivity(page, { ...note, StartDate: day, EndDate: day });
  const end = page.getByLabel('End Date');
  await end.fill('');
  await save(page).click();
  await dialog(page).getByText('Enter a date').waitFor();
  // The refused save puts the focus on the input at fault, which data-serialize identifies by the
  // member it is saved under.
  expect(await page.locator(':focus').getAttribute('data-serialize')).toBe('EndDate');
  // Day and month are the same number, so the order in which they are read doesn't matter. The
  // time of 10:00 stays with the new day.
  await end.fill('3/3/2026');
  await save(page).click();
  await dialog(page).waitFor(isGone);

  // With no days to begin with, empty inputs are accepted and saved as null.
  await openActivity(page, { ...note, StartDate: null, EndDate: null });
  await save(page).click();
  await dialog(page).waitFor(isGone);
  const days = bodies.map((body) => (JSON.parse(body) as ActivityDetails).EndDate);
  expect(days).toEqual(['2026-03-03T10:00:00.000', null]);
});

test('seconds, which do not show, stay with what nobody changes and never put the end before the start', async () => {
  const page = await openPage('/#/activity');
  // The 30 seconds are what the test is about: the inputs show 10:00, and a save that rebuilt the
  // moment from them would lose the seconds.
  const StartDate = '2026-03-02T10:00:30.000';
  await openActivity(page, { ...note, StartDate, EndDate: '2026-03-02T23:59:59' });
  // The pick leaves the start as it was, seconds included. The end then changes its day and keeps
  // 23:59:59.
  await pickHour(page, 'Start time', 0);
  await page.getByLabel('End Date').fill('3 March 2026');
  let saved = saveRequest(page);
  await save(page).click();
  expect((await saved).postDataJSON()).toMatchObject({ StartDate, EndDate: '2026-03-03T23:59:59.000' });

  await dialog(page).waitFor(isGone);
  await openActivity(page, { ...note, StartDate, EndDate: '2026-03-02T12:00:00' });
  // Read literally, 10:00:00 lies 30 seconds before the start at 10:00:30. The end is therefore
  // expected to equal the start.
  await page.getByLabel('End time').fill('10:00');
  saved = saveRequest(page);
  await save(page).click();
  expect((await saved).postDataJSON()).toMatchObject({ StartDate, EndDate: StartDate });
});

test('whoever has clicked into a date types on after Tab, and leads the focus into the calendar by Arrow Down', async () => {
  const page = await openPage('/#/activity');
  await openActivity(page, { ...note, StartDate: '2026-03-02T10:00:00', EndDate: '2026-03-05T12:00:00' });
  await page.getByLabel('Start Date').click();
  // The calendar is open at this point, and the typing has to reach the input all the same.
  await page.locator('[data-calendar-day][data-selected]').waitFor();
  // Nothing is selected or cleared by the test: the first key has to replace the old text. Tab
  // leads from start date to start time, end date and end time, so the four texts become 3 March
  // 9:30 and 4 March 17:15.
  for (const text of ['3.3.26', '0930', '4.3.26', '1715']) {
    await page.keyboard.type(text);
    await page.keyboard.press('Tab');
  }
  const saved = saveRequest(page);
  await save(page).click();
  expect((await saved).postDataJSON()).toMatchObject({
    StartDate: '2026-03-03T09:30:00.000',
    EndDate: '2026-03-04T17:15:00.000',
  });

  await dialog(page).waitFor(isGone);
  // Opened without replaced values, because the change made above served for one answer.
  await rows(page).first().click();
  await page.getByLabel('Start Date').press('ArrowDown');
  await page.locator('[data-calendar-day]:focus').waitFor();
  await page.keyboard.press('Tab');
  // From the focused day, Tab has to go on inside the calendar, to its Today button, and not to
  // the next input of the form.
  expect(await page.locator(':focus').innerText()).toBe('Today');
});

test('the end of a new activity follows each key of its start, until it is set', async () => {
  const page = await openPage('/#/activity');
  // Real key presses instead of fill, which would set the whole text at once. That way the form
  // also sees the half-typed states, such as the 1 on the way to 18.
  const type = async (label: string, text: string) => {
    await page.getByLabel(label).selectText();
    await page.keyboard.type(text);
    await page.keyboard.press('Tab');
  };
  const ends = () =>
    Promise.all(['End Date', 'End time'].map((label) => page.getByLabel(label).inputValue()));
  await page.getByRole('button', { name: 'Add' }).click();
  await page.getByLabel('Name').fill('Site visit');
  await type('Start Date', '2 March 2067');
  await type('Start time', '18');
  // The end is proposed one hour after the start, so 18 gives 19:00, and 8 then gives 09:00.
  expect(await ends()).toEqual(['2 Mar 2067', '19:00']);
  await type('Start time', '8');
  expect(await ends()).toEqual(['2 Mar 2067', '09:00']);
  // From here on the end time is the user's own. It stays at 12:00 even while the start is at
  // 18:00, whereas the end's day still goes along to 3 March.
  await type('End time', '12');
  await type('Start time', '18');
  await type('Start Date', '3 March 2067');
  expect(await ends()).toEqual(['3 Mar 2067', '12:00']);
  await type('Start time', '10');
  const saved = saveRequest(page);
  await save(page).click();
  expect((await saved).postDataJSON()).toMatchObject({
    StartDate: '2067-03-03T10:00:00.000',
    EndDate: '2067-03-03T12:00:00.000',
  });
});

// Both layouts run the same steps, with a tap in the small one and a click in the large one.
test.each(['large', 'small'] as const)(
  'an hour on the clock is enough for Save, in the %s layout',
  async (size) => {
    const page = await openPage('/#/activity', { size });
    await openActivity(page, { ...note, StartDate: '2026-03-02T10:20:00', EndDate: '2026-03-02T12:00:00' });
    const press = (place: Locator, position?: { x: number; y: number }) =>
      size === 'small' ? place.tap({ position }) : place.click({ position });
    const chooseFifteen = async (label: string) => {
      await press(page.getByLabel(label));
      const face = page.getByRole('slider', { name: 'Hours' });
      const { width = 0 } = (await face.boundingBox()) ?? {};
      // The position counts from the top left corner of the face. This point lies level with the
      // centre and 0.27 of the width to its right, which has to give 15 and not 3.
      await press(face, { x: width * 0.77, y: width / 2 });
      // Picking the hour switches the clock to the minutes, which shows that the press was taken.
      await page.getByRole('slider', { name: 'Minutes' }).waitFor();
    };
    await chooseFifteen('End time');
    // Going back leaves the clock without taking the hour, so the end still reads 12:00.
    await page.goBack();
    expect(await page.getByLabel('End time').inputValue()).toBe('12:00');
    await chooseFifteen('Start time');
    const saved = saveRequest(page);
    // Save is pressed while the clock still asks for minutes. The hour counts and the old minutes
    // stay: 10:20 becomes 15:20, and the end moves from 12:00 to 17:00 to keep the length of 100
    // minutes.
    await press(save(page));
    expect((await saved).postDataJSON()).toMatchObject({
      StartDate: '2026-03-02T15:20:00.000',
      EndDate: '2026-03-02T17:00:00.000',
    });
  },
);

test('a refused save marks its inputs, and nothing is lost on the way to the other layout', async () => {
  const page = await openPage('/#/activity', { size: 'small' });
  await openActivity(page, { ...note, StartDate: null, EndDate: null });
  await page.getByLabel('Name').fill('');
  await page.getByLabel('Start Date').fill('tomorrow or so');
  await save(page).dispatchEvent('click'); // as on an iPhone, where the input keeps the focus
  await page.getByText(/^Enter a date/).waitFor();
  // Nothing was sent, or the server would have asked for the name.
  expect(await page.getByText('Enter a name.').count()).toBe(0);
  // An empty day is allowed here because the activity came without one. The save now gets as far
  // as the server, which refuses the empty name.
  await page.getByLabel('Start Date').fill('');
  await save(page).tap();
  await dialog(page).getByRole('alert').getByText('Enter a name.').waitFor();
  expect(await page.locator(':focus').getAttribute('data-serialize')).toBe('Caption');

  // Changed in the small layout and expected in the save from the large one, which proves that the
  // form's state outlives the switch.
  await page.getByLabel('Finalized').check();
  await page.setViewportSize({ width: 992, height: 800 });
  // The table belongs to the large layout, so the switch is complete before the test goes on
  // typing.
  await page.getByRole('table').waitFor();
  await page.getByLabel('Name').fill('Stage');
  const request = saveRequest(page);
  await save(page).click();
  expect((await request).postDataJSON()).toMatchObject({
    ...{ Caption: 'Stage', StartDate: null, EndDate: null, Finalized: true },
  });
});

test('an activity that may only be read is plain text, and its HTML runs nothing', async () => {
  const page = await openPage('/#/activity', { mayFail: ['inline event handler'] });
  // The list has to be there before the watching starts, or its own request would be among the
  // paths, which are expected to hold the details and nothing else.
  await rows(page).first().waitFor();
  const paths = requests(page);
  // Either script would set the title of the outermost page to 1 or 2, which the check of the
  // title below would notice.
  const Body =
    '<p>High</p><img src="x:" onerror="top.document.title = 1"><script>top.document.title = 2</script>';
  await openActivity(page, { ...note, AllowEdit: false, Body });
  await dialog(page).frameLocator('iframe').getByText('High').waitFor();
  expect(await page.title()).toMatch(/Activities$/);
  expect(await dialog(page).locator('input:enabled, select, textarea').count()).toBe(0);
  expect(await save(page).count()).toBe(0);
  expect(paths).toEqual([expect.stringMatching(/^Activities\/Details\/\d+$/)]);
  // Its party can still be called, by a link that is large enough to hit.
  const phone = await dialog(page).locator('a[href^="tel:"]').first().boundingBox();
  // In CSS pixels. A link without a box counts as 0 and fails.
  expect(Math.round(phone?.height ?? 0)).toBeGreaterThanOrEqual(24);
});

// Of "57x" the leading number counts, while a negative number opens nothing.
test.each([
  ['/#/activity/57x', '57'],
  ['/#/activity/-4', undefined],
])('the link %s opens activity %s', async (path, id) => {
  const page = await openPage(path);
  const paths = requests(page);
  await rows(page).first().waitFor();
  // Without this wait, a count of 0 could just mean that the dialog is still on its way.
  await page.waitForLoadState('networkidle');
  await expect.poll(() => dialog(page).count()).toBe(id ? 1 : 0);
  // Without an id both sides are undefined: no such request was found, and none was expected.
  expect(paths.find((sent) => sent.startsWith('Activities/Details'))).toBe(id && `Activities/Details/${id}`);
});

test('a save is sent once, and its late answer leaves the next activity open', async () => {
  const page = await openPage('/#/activity');
  const paths = requests(page);
  // A placeholder until the route below runs and puts the function here that releases the held
  // request.
  let answer = (): void => undefined;
  await page.route(/Activities\/Save/, async (route) => {
    await new Promise<void>((resolve) => (answer = resolve));
    await route.continue();
  });
  await openActivity(page, note);
  const request = saveRequest(page);
  await save(page).click();
  // Makes sure that the first save is under way and unanswered before the second click.
  await request;
  // Force skips Playwright's wait for a button that can be clicked, so the second click is
  // attempted even if Save is disabled meanwhile.
  await save(page).click({ force: true });
  await dialog(page).getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Add' }).click();
  await page.getByLabel('Name').fill('The next one');
  // The answer to the first save arrives while the form of another activity is open. The reload of
  // the list shows that the page has handled it, and only then does the check of the name mean
  // anything.
  answer();
  await expect.poll(() => paths.at(-1)).toBe('Activities/List/?style=list');
  expect(await page.getByLabel('Name').inputValue()).toBe('The next one');
  expect(paths.filter((path) => path === 'Activities/Save')).toHaveLength(1);
});

test('taps on rows whose details are silent take no connections for good', async () => {
  const page = await openPage('/#/activity', { server: { fail: 'Activities/Details:silent' } });
  // Eight is more than the six connections that browsers usually open to one host over HTTP/1.1.
  // If each unanswered request kept its connection, none would be left for later ones.
  for (let row = 0; row < 8; row++) {
    await Promise.all([page.waitForRequest(/Activities\/Details/), rows(page).nth(row).click()]);
  }
  await page.getByRole('button', { name: 'Add' }).click();
  await save(page).waitFor();
  // Details given up for another row are no failure to the user, so no message may appear.
  expect(await page.getByRole('alert').count()).toBe(0);
});

test('a party that can not be loaded is missed in the dialog, which keeps the one before', async () => {
  const page = await openPage('/#/activity', { mayFail: ['Addresses/Details'] });
  await openActivity(page, note);
  const party = dialog(page).getByRole('group', { name: 'Address' });
  const before = await party.textContent();
  // The failure begins after the activity has opened, since its own party has to be shown first
  // for the comparison.
  await tellServer(page, 'fail=Addresses/Details');
  await dialog(page).getByRole('button', { name: 'Edit' }).click();
  await page.locator('#modalNewAdress').locator('[data-row]').getByRole('button').first().click();
  await dialog(page).getByRole('alert').getByText('Error 500').waitFor();
  // The failed choice must not leave the group empty or half replaced.
  expect(await party.textContent()).toBe(before);
});

test('what can not be loaded says so and can be tried again', async () => {
  const page = await openPage('/#/activity', { server: { fail: 'Activities' }, mayFail: ['Activities'] });
  const error = page.getByText(/^Error 500/);
  await error.waitFor();
  // As long as the list is missing, the page offers nothing but to try again.
  expect(await page.getByRole('button', { name: 'Add' }).count()).toBe(0);
  // Takes the place of the failure set at the start: the list loads now, and just the details
  // still fail.
  await tellServer(page, 'fail=Details');
  await page.getByRole('button', { name: 'Try again' }).click();
  await rows(page).first().click();
  await error.waitFor();
  // The error shows without a dialog around it, and the list beneath stays usable.
  expect(await dialog(page).count()).toBe(0);
  expect(await rows(page).count()).toBeGreaterThan(1);
});

test.each([
  ['/#/activity/1', /Activities\/Details/],
  ['/#/lead/edit/1', /Leads\/details/],
])('an empty answer at %s opens no form, whose Save would make a new record', async (place, details) => {
  // Starts on another screen, so that the route is in place before the form asks for its record.
  const page = await openPage('/#/calendar');
  // Playwright answers with status 200 here, so the page itself has to treat the null as a record
  // that was not found and show it as Error 404.
  await page.route(details, (route) => route.fulfill({ contentType: 'application/json', body: 'null' }));
  await page.goto(new URL(place, page.url()).href);
  await page.getByRole('alert').getByText('Error 404').waitFor();
  expect(await page.getByRole('button', { name: 'Save' }).count()).toBe(0);
});

test('a tablet that is turned while the list is on its way gets the one for its new layout', async () => {
  const page = await openPage('/#/projects', { size: 'small' });
  await page.getByRole('searchbox').waitFor();
  const paths = requests(page);
  let answer = (): void => undefined;
  // Holds back the first list request alone; the second one, for the new layout, goes straight
  // through.
  await page.route(
    /Activities\/List/,
    async (route) => {
      await new Promise<void>((resolve) => (answer = resolve));
      await route.continue();
    },
    { times: 1 },
  );
  const request = page.waitForRequest(/Activities\/List/);
  await visit(page, '/activity');
  // The request for the small layout has to be out before the tablet is turned, or the list would
  // be asked for once, in the new layout.
  await request;
  await page.setViewportSize({ width: 992, height: 800 });
  answer();
  await page.getByRole('table', { name: 'Activities' }).waitFor();
  // Exactly two requests in this order: the one for the small layout, whose answer comes too late
  // to be of use, and the one for the table.
  expect(paths.filter((path) => path.startsWith('Activities/List'))).toEqual([
    'Activities/List/?style=Compact%20',
    'Activities/List/?style=list',
  ]);
});
