/*
 * Drives the start screen in a real browser against the demo server, from the week, the lists and
 * the clock to the panes and questions that open over them. The helpers at the top find lists,
 * rows and days by what a user reads, and the tests share no page, as each opens its own. Most of
 * them steer the order of events: an answer is held, altered or made to fail before the step that
 * asks for it, and released once the user has moved on. Requests are watched from a chosen moment,
 * so that what is counted belongs to the steps after it.
 */
import type { Page, Request } from 'playwright-core';
import { expect, test } from 'vitest';
import { answerQuestion, bars, gatherBars } from './support/calendar';
import { button, holdAnimations, isGone, visit } from './support/find';
import { hashOf, openPage, tellServer } from './support/page';
import { changeAnswer, holdBack, watchPaths } from './support/requests';

/**
 * Names are matched exactly because a loose match ignores case and takes parts of a name, so that
 * "Today" would also find "From today".
 */
const list = (page: Page, name: string) => page.getByRole('list', { name, exact: true });
const rows = (page: Page, name: string, hasText: string) =>
  list(page, name).getByRole('listitem').filter({ hasText });
const days = (page: Page) => page.locator('.week .day').allInnerTexts();
const message = (page: Page) => page.locator('#modalWorkflowInstanceTriggerMessagebox');

/**
 * Returns when other days are shown, so that whoever reads them next does not get the old week.
 * The name can be that of any button that changes the week, such as the one that tries a failed
 * step again.
 */
async function pageWeek(page: Page, arrow: string): Promise<void> {
  const before = await days(page);
  await button(page, arrow).click();
  await expect.poll(() => days(page)).not.toEqual(before);
}

test('the first pane has its code before it is opened, but not before the lists are there', async () => {
  const page = await openPage('/#/dashboard', { server: { delay: 500 } });
  const isImported = (request: Request) =>
    request.resourceType() === 'script' && /\/panes\.svelte.*js$/.test(request.url());
  // The wait catches only what finishes from here on. With the server slowed down the lists are
  // still missing at this point; had the pane's code come along with the page, this would never
  // resolve.
  const code = page.waitForEvent('requestfinished', isImported);
  await list(page, 'Important').waitFor();
  await tellServer(page, 'delay=0');
  await code;
  await button(page, /^Arrival/).waitFor();
  // These come by themselves: with the first click, and a second after the lists.
  await page.route(/\/(?!keepFocus|messages|workflow)[^/]*\.js$/, (route) => route.abort());
  // Apart from the few names let through, every further script is now refused, so the dialog can
  // open only with code that is already there.
  await list(page, 'Important').getByText('Project manager').first().click();
  await page.getByRole('dialog').getByText('Resource Type').waitFor();
});

test('five requests fill the screen; a finished activity leaves its list, keeps the week and brings its question', async () => {
  // Starting on another screen keeps the requests of the application's own start out of the count.
  const page = await openPage('/#/calendar');
  await button(page, 'Next month').waitFor();
  const paths = watchPaths(page, /^(dashboard|TimeCard|Resources)/);
  await visit(page, '/');
  await list(page, 'From today').waitFor();
  // Going to the width of a phone and back changes the layout, and must not ask for the same data
  // a second time.
  await page.setViewportSize({ width: 420, height: 800 });
  await page.getByRole('button', { name: /^Important/, expanded: true }).waitFor();
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.getByText('Weekly overview').waitFor();
  // Sorted, because the requests may leave in any order; capitals come before small letters.
  expect(paths.toSorted()).toEqual([
    'TimeCard/Details?light=true',
    'dashboard/calendar/?days=7',
    ...[1, 2, 3].map((type) => `dashboard/list/?type=${type}`),
  ]);

  const thisWeek = await days(page);
  await pageWeek(page, 'Next week');
  await pageWeek(page, 'Next week');
  const paged = await days(page);
  const overdue = list(page, 'Important').locator('button:has(.kind:text-is("A"))');
  const count = await overdue.count();
  await overdue.first().click();
  await page.getByLabel('Finalized').check();
  await button(page, 'Save').click();
  await expect.poll(() => overdue.count()).toBe(count - 1);
  await message(page).getByText('Is there a next step?').waitFor();
  await button(page, 'No').click();
  await message(page).waitFor(isGone);
  expect(await days(page)).toEqual(paged);

  await page.reload();
  await expect.poll(() => days(page)).toEqual(paged);
  await list(page, 'Today').getByRole('link').first().click();
  await page.getByText('Weekly overview').waitFor(isGone);
  expect(hashOf(page)).toMatch(/^#\/project\/\d+/);
  await visit(page, '/dashboard');
  // A reload keeps the week that was paged to, whereas coming back from a project starts with the
  // present one.
  await expect.poll(() => days(page)).toEqual(thisWeek);
});

test('the arrow keys pass over what opens nothing', async () => {
  const page = await openPage('/#/activity');
  await page.route(/dashboard\/list/, async (route) => {
    const entries = (await (await route.fetch()).json()) as object[];
    // The second entry loses what it would open, so one press of the arrow key must go from the
    // first row straight to the third.
    await route.fulfill({
      json: entries.map((entry, index) => (index === 1 ? { ...entry, IdT: 0 } : entry)),
    });
  });
  await visit(page, '/');
  const rowsOf = page.getByRole('list').first().locator('[data-row]');
  await rowsOf.first().getByRole('button').or(rowsOf.first().getByRole('link')).first().press('ArrowDown');
  expect(await rowsOf.nth(2).locator(':focus').count()).toBe(1);
});

test('on a phone one allocation is confirmed in its pane, another declined in its row, and a state deleted', async () => {
  const page = await openPage('/#/', { size: 'small', mayFail: ['AllocationDetails'] });
  await gatherBars(page);
  const requested = rows(page, 'Important', 'Requested');
  await requested.first().getByRole('button').first().tap();
  await page.getByRole('group', { name: 'Delivery Address' }).waitFor();
  // Not awaited, because the question comes only with the tap below and waiting for it here would
  // block the test.
  void answerQuestion(page, 'accept');
  await button(page, 'Confirm').tap();
  await expect.poll(() => requested.count()).toBe(1);

  // The actions of a row need its details, which are asked for when the row is unfolded; the
  // failure therefore shows inside the row, with its own way to try again.
  await tellServer(page, 'fail=AllocationDetails');
  await requested.getByRole('button', { name: 'Show actions', expanded: false }).tap();
  await requested.getByText('told to fail').waitFor();
  await tellServer(page, 'fail=');
  await button(page, 'Try again').tap();
  const posts = watchPaths(page, /CancelAllocation/);
  const question = answerQuestion(page, 'dismiss');
  await button(page, 'Decline').tap();
  // The first question must be dismissed before Decline is tapped again. One post in the end
  // proves that a dismissed question sends nothing.
  await question;
  void answerQuestion(page, 'accept');
  await button(page, 'Decline').tap();
  await requested.waitFor(isGone);
  await bars(page, 'Requested').waitFor(isGone);
  expect(posts).toHaveLength(1);

  await bars(page, 'Holiday').tap();
  await button(page, 'Back').tap();
  await bars(page, 'Holiday').tap();
  // Below the fields: beside Save it would lie under the left thumb.
  await button(page.locator('form'), 'Delete').tap();
  await bars(page, 'Holiday').waitFor(isGone);
});

test('on a slow line a list shows only when all above it are there, so that none moves under the thumb', async () => {
  const page = await openPage('/#/', { size: 'small' });
  const section = (name: string) => page.getByRole('button', { name, exact: true });
  await list(page, 'From today').waitFor();
  const [week, today] = [await holdBack(page, /dashboard\/calendar/), await holdBack(page, /type=2/)];
  // The third list is answered while the week and the second list are held, so what stays hidden
  // below is hidden by the order and not by missing data. The wait begins before the reload, or
  // the answer could slip past it.
  const last = page.waitForResponse(/type=3/);
  await page.reload();
  await last;
  await holdAnimations(page);
  // Visibility is read at once, without waiting, so the page first gets time in which it could
  // show a list too early.
  await page.waitForTimeout(1500);
  expect(await section('Important').isVisible()).toBe(false);
  week();
  await list(page, 'Important').waitFor();
  // The first list needed just the week above it. This one has its data but still waits for the
  // second list.
  expect(await section('From today').isVisible()).toBe(false);
  today();
  await list(page, 'From today').waitFor();
});

test('the clock departs into a correction, and arrives with and without the next allocation', async () => {
  const page = await openPage('/#/', { user: 'tom' });
  await page.route(/TimeCard\/Details/, async (route) => {
    // Late in the evening none is left for today.
    const response = await route.fetch();
    const next = { IdResourceAllocation: 7, IdTimeCardWorkType: 1, Caption: 'Stage' };
    await route.fulfill({ response, json: { ...(await response.json()), NextResourceAllocation: [next] } });
  });
  // Refuses every arrival that goes this way, however often it is tried. The later success thus
  // shows that an arrival without the allocation takes another request.
  await page.route(/StartWorkTrace/, (route) =>
    route.fulfill({
      json: { Success: false, Message: 'Not now', ErrorMessages: { IdObject: 'It is over' } },
    }),
  );
  await list(page, 'Today').waitFor();
  const others = watchPaths(page, /^dashboard/);
  await button(page, /^Departure/).click();
  await page.locator('#modalTimeTrackingProposeDate').getByRole('button', { name: 'Save' }).click();

  await button(page, 'Arrival').waitFor();
  // Held until the box is unchecked, so that fresh details arrive after the user's choice and must
  // not undo it.
  const reload = await holdBack(page, /TimeCard\/Details/);
  await button(page, 'Arrival').click();
  await page.getByRole('alert').getByText('It is over').waitFor();
  await page.getByLabel('Start recording:').uncheck();
  reload();
  await button(page, 'Arrival').click();
  await button(page, /^Departure/).waitFor();
  expect(await page.getByRole('alert').count()).toBe(0);
  // Clocking reloads neither the week nor the lists.
  expect(others).toEqual([]);
  await button(page, 'Time Recording').click();
  await expect.poll(() => hashOf(page)).toMatch(/^#\/timetracking/);
});

test('a correction that the end of the session interrupts goes on after the login', async () => {
  const page = await openPage('/#/dashboard', { user: 'tom', mayFail: ['401', 'common/logout'] });
  const time = page.getByRole('textbox', { name: 'Time', exact: true });
  await button(page, /^Departure/).click();
  await time.fill('17:30');
  // At the press itself, or the dashboard's own question for messages could meet the end first.
  await page.evaluate(() => {
    function endSession(): void {
      localStorage.removeItem('refreshToken');
      localStorage.setItem('lastUseTime', '1');
    }
    // In the capture phase this runs before the button's own handler, so the session is over when
    // Save begins to send. It happens once, which leaves the login and the second Save alone.
    addEventListener('click', endSession, { capture: true, once: true });
  });
  await button(page, 'Save').click();
  await page.getByLabel('Password').fill('tom-2468');
  await button(page, 'Login').click();
  // The dialog and its entry have outlived the login, but nothing was sent by itself: saving takes
  // another press.
  expect(await time.inputValue()).toBe('17:30');
  await button(page, 'Save').click();
  await button(page, 'Arrival').waitFor();
});

test('a linked message opens once, and none opens after the screen was left', async () => {
  const page = await openPage('/#/dashboard/workflowtrigger/2abc');
  await message(page).getByRole('button', { name: 'OK' }).click();
  // The message is gone from the address, so that going there again does not open it anew.
  await expect.poll(() => hashOf(page)).toBe('#/');
  await rows(page, 'Important', 'billing address').waitFor(isGone);

  await page.clock.install();
  // From here time stands still in the page, and timers run only when the test moves the clock.
  // The screen can so be left before a delayed message is due.
  await page.clock.pauseAt(Date.now() + 5000);
  const asked = watchPaths(page, /GetFormData/);
  const entered = page.waitForRequest(/dashboard\/list/);
  await visit(page, '/dashboard/workflowtrigger/1');
  // The request for the lists proves that the dashboard was really entered before it is left.
  await entered;
  await visit(page, '/calendar');
  await button(page, 'Next month').waitFor();
  await page.clock.runFor(2000);
  // A full round trip to the server gives a late request for the message time to appear before the
  // list of such requests is checked.
  await Promise.all([page.waitForResponse(/startdate/), button(page, 'Next month').click()]);
  expect(asked).toEqual([]);
});

// A browser finishes imports of a file in any order, so that one try would prove little.
test('a pressed message opens although the look for one began before', { repeats: 4 }, async () => {
  const page = await openPage('/#/calendar');
  const arrive = await holdBack(page, /\/messages-[^/]+\.js$/);
  const looked = page.waitForRequest(/\/messages-/);
  await visit(page, '/');
  await looked;
  // The code for messages is already being loaded for the dashboard's own look, and is held. The
  // press has to wait for the same code and still win over that look.
  await rows(page, 'Important', 'Handover of the hall').getByRole('button').first().click();
  arrive();
  await message(page).getByLabel('Caretaker').waitFor();
});

test('a question that comes by itself waits for the form in use, and a look for one fails in silence', async () => {
  const page = await openPage('/#/', { mayFail: ['GetNext'] });
  const overdue = list(page, 'Important').locator('button:has(.kind:text-is("A"))');
  await overdue.first().click();
  const count = await overdue.count();
  await page.getByLabel('Finalized').check();
  const answer = await holdBack(page, /GetNext/);
  const answered = page.waitForResponse(/GetNext/);
  await button(page, 'Save').click();
  await page.getByRole('dialog').waitFor(isGone);
  await expect.poll(() => overdue.count()).toBe(count - 1);
  await overdue.first().click();
  const name = page.getByLabel('Name', { exact: true });
  await name.fill('Call ');
  answer();
  await answered;
  // The 13 characters take about 400 milliseconds, during which the held answer is already in. A
  // question that opened now would take the focus and swallow the rest of the name.
  await name.pressSequentially('the caretaker', { delay: 30 });
  expect(await name.inputValue()).toBe('Call the caretaker');
  expect(await message(page).count()).toBe(0);
  await button(page, 'Cancel').click();
  await message(page).getByText('Is there a next step?').waitFor();

  await tellServer(page, 'fail=GetNext');
  const failed = page.waitForResponse(/GetNext/);
  await page.reload();
  await failed;
  // Paging the week shows that the screen still works after the failed look, and gives an alert
  // time to appear.
  await pageWeek(page, 'Next week');
  expect(await page.getByRole('alert').count()).toBe(0);
});

test('on 6.0 each part fails by itself, and a failed step keeps its days', async () => {
  const page = await openPage('/V6.0/#/', { size: 'small', mayFail: ['dashboard/'] });
  // The one failure is for the next page.
  await list(page, 'Today').waitFor();
  await page.route(/type=2/, (route) => route.fulfill({ status: 500, json: { Message: 'Broken' } }), {
    times: 1,
  });
  // An answer of null counts as an empty list, which leaves its heading out altogether.
  await page.route(/type=3/, (route) => route.fulfill({ json: null }));
  await page.reload();
  await page.getByRole('alert').getByText('Broken').waitFor();
  await list(page, 'Important').waitFor();
  // What fails far below does not move the page away from the week.
  expect(await page.evaluate('scrollY')).toBe(0);
  await button(page, 'Try again').tap();
  await list(page, 'Today').waitFor();
  expect(await page.getByText('From today').or(button(page, 'Show actions')).count()).toBe(0);

  const shown = await days(page);
  expect(shown[0]).toBe(String(new Date().getDate()));
  const asked = watchPaths(page, /dashboard\/calendar/);
  await tellServer(page, 'fail=dashboard/calendar');
  await button(page, 'Next week').tap();
  await button(page, 'Try again').waitFor();
  // The days stay where they were, yet without bars, until the step succeeds.
  expect([await days(page), await page.locator('.week .bar').count()]).toEqual([shown, 0]);
  await tellServer(page, 'fail=');
  await pageWeek(page, 'Try again');
  // The second try repeats the first request exactly. The start is local midnight written in UTC:
  // at two hours ahead, midnight of 10 June becomes 9 June, 22:00, and at one hour ahead 23:00.
  expect(asked).toEqual([expect.stringMatching(/\/\?days=7&startdate=.+T2[23]:00:00\.000Z$/), asked[0]]);
});

test('a layout of views stands in place of week and lists, and leads to panes and screens', async () => {
  const page = await openPage('/#/', { user: 'clara' });
  const view = (name: string) => page.getByRole('region', { name, exact: true });
  const tracked = page.locator('#modalQDRDetails');
  const requested = rows(page, 'Important', 'Requested');
  await requested.first().waitFor();
  await view('Week').locator('.bar').first().waitFor();
  // The colour of a row stands at its edge.
  const [row, card] = [await requested.first().boundingBox(), await view('Important').boundingBox()];
  // A missing card gives NaN, with which no comparison holds, so the test fails instead of passing
  // on nothing.
  expect(row?.x).toBeGreaterThanOrEqual(card?.x ?? NaN);
  expect(await page.getByText('Weekly overview').count()).toBe(0);

  await pageWeek(page, 'Next week');
  const paged = await days(page);
  // The week stays over a change also when its minute has passed.
  await page.evaluate(() => sessionStorage.setItem('lastSetDashboardKeySession', '1'));
  const paths = watchPaths(page, /^(dashboard\/calendar|TimeCard)/);
  await view('Jobs').locator('[data-row]').first().waitFor();
  await page.evaluate(() => scrollTo(0, 300));
  await requested.first().getByRole('button', { name: 'Show actions' }).click();
  void answerQuestion(page, 'accept');
  await button(page, 'Confirm').click();
  // Of the views, the week is asked for again with the start that was paged to, and the clock
  // once; a second request for either would show up here.
  await expect
    .poll(() => paths.toSorted())
    .toEqual(['TimeCard/Details?light=true', expect.stringContaining('startdate')]);
  await expect.poll(() => requested.count()).toBe(1);
  expect(await days(page)).toEqual(paged);
  expect(await page.evaluate('scrollY')).toBeGreaterThan(200);

  await view('Transports').getByText('Repaired amplifier').click();
  await tracked.getByText('Pick-up address').waitFor();
  expect(await tracked.getByRole('button', { name: /^Open/, disabled: true }).count()).toBe(2);
  await button(page, 'Cancel').click();
  // An address with a script in place of a web address must not be opened; the pane says so and
  // stays usable, as the press on Open Job shows.
  await changeAnswer(page, /Quindara/, { Url: 'javascript:alert(1)' });
  await view('Transports').getByText('4101').click();
  await button(page, 'Open QDR').click();
  await tracked.getByText('not a web address').waitFor();
  expect(await tracked.getByRole('checkbox', { checked: true }).count()).toBe(1);
  await button(page, 'Open Job').click();
  await tracked.waitFor(isGone);
  expect(hashOf(page)).toMatch(/^#\/project\/\d+\/job\/\d+$/);

  await visit(page, '/');
  await view('Jobs').locator('[data-row="0"]').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Edit items' }).click();
  await expect.poll(() => hashOf(page)).toMatch(/^#\/project\/\d+\/job\/\d+\/items$/);
});
