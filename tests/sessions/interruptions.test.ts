/*
 * Ends a session, or cuts off files, in the middle of some work and checks that the work is still
 * there afterwards. Most tests go the same way: open a form, type, call endSession, do something
 * that needs the server, log in, and compare what was typed with what is shown or sent. The
 * session has to end after the form has loaded and before the step that needs it, or the login
 * would come at another point. Failures that this provokes are named in mayFail when the page is
 * opened.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { numberOfProject } from '../../demo/data/projects';
import { block, button, isGone, press, tab, visit } from '../support/find';
import { openPage } from '../support/page';
import { functionRow } from '../support/resources';

/**
 * Changes the browser's storage and nothing else. The access token stays, and no event tells the
 * page, so the login comes up with the next step that needs the session.
 */
const endSession = (page: Page) =>
  page.evaluate(() => {
    localStorage.removeItem('refreshToken');
    localStorage.setItem('lastUseTime', '1');
  });

const file = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) });

/**
 * Enters no user name, so it suits a login that already knows who is coming back, as it does after
 * a session of anna's has ended.
 */
async function logIn(page: Page): Promise<void> {
  await page.getByLabel('Password').fill('anna-2468');
  await press(page, 'Login');
}

test.each([
  ['a lead', '/#/lead/create', undefined, 'Company'],
  ['an activity', '/#/activity', 'Add', 'Name'],
  ['a resource state', '/#/calendar', 'Add Resource Status', 'Notes'],
  ['a project', '/#/projects', 'Create Project', 'Project Name'],
])(
  'whoever enters %s as the session ends goes on with it after the login',
  async (_name, path, add, label) => {
    const page = await openPage(path, { size: 'small', mayFail: ['401', 'common/logout'] });
    // The lead has its form at the address itself, so it names no button to open one.
    if (add) await press(page, add);
    const field = page.getByLabel(label, { exact: true });
    await field.fill('Half of it');
    await endSession(page);
    await press(page, 'Save');
    await logIn(page);
    await field.waitFor();
    expect(await field.inputValue()).toBe('Half of it');
    // This very input: the screen that follows may have one of the same name.
    const input = await field.elementHandle();
    await press(page, 'Save');
    // Waits for the old node itself to leave the document, which is the sign that the second save
    // went through.
    await page.waitForFunction((input) => !input?.isConnected, input);
  },
);

test.each([
  ['a workshop activity', '/#/items/2', 'Create workshop Activity', 'Caption', 'IdStockTypeServiceType'],
  ['a function', '/#/project/1/job/1/resource', 'Add', 'Factor', 'IdResourceFunction'],
])(
  '%s whose choice meets the end of the session can be saved later',
  async (_name, path, add, typed, chosen) => {
    const page = await openPage(path, { mayFail: ['401', 'common/logout'] });
    await press(page, add);
    const field = page.locator(`[data-serialize=${typed}]`);
    await field.fill('7');
    await endSession(page);
    // The choice itself needs the server here, so the login comes before anything is saved. Index
    // 1 is the second option, as counting starts at 0.
    await page.locator(`[data-serialize=${chosen}]`).selectOption({ index: 1 });
    await logIn(page);
    // After the login the request that the choice had set off is still missing. It is made up for
    // by hand, and the 7 typed earlier must survive that too.
    await press(page, 'Try again');
    expect(await field.inputValue()).toBe('7');
    await press(page, 'Save');
    await field.waitFor({ state: 'detached' });
  },
);

test.each([
  ['left', (page: Page) => page.keyboard.press('Tab')],
  [
    'typed',
    (page: Page) =>
      page.evaluate(() => {
        localStorage.removeItem('accessToken');
        // A browser sends this event to the other tabs and not to the one that made the change, so
        // it is sent by hand, as if another tab had removed the token.
        dispatchEvent(new StorageEvent('storage', { key: 'accessToken' }));
      }),
  ],
])(
  'an amount without a Save button that is being %s as the session ends goes on after the login',
  async (_name, end) => {
    const page = await openPage('/#/project/1/job/1', { mayFail: ['401', 'common/logout'] });
    await tab(page, 'Cost Planner').click();
    const amount = page.locator('[data-serialize=DiscountValue]');
    await amount.click();
    await page.keyboard.type('250');
    await endSession(page);
    await end(page);
    await logIn(page);
    // Looks at the focused element and not at the field by name: both the text and the focus have
    // to be back, or the Tab below would not leave the amount and send it.
    await page.waitForFunction(() => (document.activeElement as HTMLInputElement).value === '250');
    const sent = page.waitForRequest('**/Jobs/SetRentalPrice/1*');
    await page.keyboard.press('Tab');
    await sent;
    // The two decimals show that the field has been written anew since the typing, and no longer
    // holds the raw 250.
    await expect.poll(() => amount.inputValue()).toBe('250.00');
  },
);

test('a project that was being searched for as the session ended is the one that is saved after the login', async () => {
  const page = await openPage('/#/timetracking', { mayFail: ['401', 'common/logout'] });
  await button(block(page, 'Travel Expenses'), 'Add').click();
  const project = page.getByRole('combobox', { name: 'Project' });
  await endSession(page);
  // Typing the number starts a search that meets the ended session, so no project has been chosen
  // when the login appears.
  await project.fill(numberOfProject(2));
  await logIn(page);
  const request = page.waitForRequest('**/TimeCard/SaveExpense*');
  await press(page, 'Save');
  // The id is what counts: the number that was typed must have been turned into the project it
  // belongs to, though the search was cut off.
  expect((await request).postDataJSON()).toMatchObject({ IdProject: 2 });
  await project.waitFor(isGone);
});

test('whoever was on the way to another project as the session ended finds that one after the login', async () => {
  const page = await openPage('/#/project/1', { mayFail: ['401', 'common/logout'] });
  const field = page.getByLabel('Project Name');
  await field.fill('Half of it');
  await endSession(page);
  // Leaves project 1 with a changed name that is not saved. The login must lead to project 2, and
  // the text typed for project 1 must not turn up in its field.
  await visit(page, '/project/2');
  await logIn(page);
  await page.getByRole('heading', { name: /-0002 / }).waitFor();
  expect(await field.inputValue()).not.toBe('Half of it');
});

test('an open row of a job’s resources is back after the login, with the quantity that was typed', async () => {
  const page = await openPage('/#/project/1/job/1/resource', { mayFail: ['401', 'common/logout'] });
  await functionRow(page, 'Stagehand').click();
  const quantity = page.getByLabel(/^Quantity: /);
  await quantity.fill('7');
  await endSession(page);
  // Leaving the field is what saves a quantity, so this first Tab runs into the ended session. The
  // second one, after the login, sends it.
  await page.keyboard.press('Tab');
  await logIn(page);
  await expect.poll(() => quantity.inputValue()).toBe('7');
  const sent = page.waitForRequest('**/Resources/SaveAllocation/*');
  await page.keyboard.press('Tab');
  // A number is expected, so the text '7' would not pass.
  expect((await sent).postDataJSON()).toMatchObject({ Factor: 7 });
});

test('documents that were chosen before the session ended are sent after the login, and show', async () => {
  const page = await openPage('/#/project/1', { mayFail: ['401', 'common/logout'] });
  await tab(page, 'Attachments').click();
  await press(page, 'Add');
  await page
    .getByRole('dialog')
    .locator('input[type=file]')
    .setInputFiles([file('plan.pdf'), file('view.pdf')]);
  await endSession(page);
  await press(page, 'Save');
  await page.getByLabel('Password').waitFor();
  // The dialog must not lie over the login, yet the files chosen in it have to be kept until they
  // can be sent.
  expect(await page.getByRole('dialog').count()).toBe(0);
  await logIn(page);
  await button(page, 'Upload-2').waitFor();
});

test('the photos of a workshop activity that is saved already follow after the login', async () => {
  const page = await openPage('/#/items/2', { mayFail: ['401', 'common/logout'] });
  await press(page, 'Create workshop Activity');
  await page.getByRole('dialog').locator('input[type=file]').setInputFiles(file('damage.jpg'));
  await page.getByLabel('Name', { exact: true }).fill('Grille dented');
  // The save reaches the server and succeeds, and the session ends before the page gets the
  // answer. The upload of the photo is thus the first request to find it gone, and the activity
  // must not have to be saved again.
  await page.route('**/Services/Save', async (route) => {
    const response = await route.fetch();
    await endSession(page);
    await route.fulfill({ response });
  });
  await press(page, 'Save');
  await page.getByLabel('Password').waitFor();
  // Set up before the login, because the upload may follow so quickly that a later wait would miss
  // it.
  const upload = page.waitForResponse('**/ShortCuts/Upload/**');
  await logIn(page);
  expect((await upload).ok()).toBe(true);
});

test('an answer to a workflow is kept over the login, also where the page began without a location', async () => {
  // There is no hash in this address, so the way back after the login cannot be taken from one.
  const page = await openPage('/', { mayFail: ['401', 'common/logout'] });
  await page.getByRole('button', { name: /Handover of the hall/ }).click();
  const field = page.getByLabel('Caretaker', { exact: true });
  await field.fill('Half of it');
  await endSession(page);
  await press(page, 'OK');
  await logIn(page);
  expect(await field.inputValue()).toBe('Half of it');
  await press(page, 'OK');
  await field.waitFor({ state: 'detached' });
});

test('a form outlasts the login also when the server has asked the page to start anew', async () => {
  const page = await openPage('/icon.png', { mayFail: ['401', '428', 'common/logout', 'favicon'] });
  // Needs a page but has to come before the application starts, hence the image: the timer of the
  // keepalive then obeys this clock.
  await page.clock.install();
  await page.goto(new URL('/#/activity', page.url()).href);
  await press(page, 'Add');
  const field = page.getByLabel('Name', { exact: true });
  await field.fill('Half of it');
  // Answers one request like this and lets the later ones through to the server.
  await page.route('**/common/keepalive*', (route) => route.fulfill({ status: 428 }), { times: 1 });
  // The wait has to begin before the clock moves, since running it for 31 seconds is what sends
  // the request.
  await Promise.all([page.waitForResponse('**/common/keepalive*'), page.clock.runFor(31_000)]);
  await endSession(page);
  await press(page, 'Save');
  await logIn(page);
  await field.waitFor();
  expect(await field.inputValue()).toBe('Half of it');
});

test.each(['/', '/layoutview.html'])(
  '%s comes back to its project when the server has refused the stored token',
  async (start) => {
    const storage = { accessToken: 'old' };
    const page = await openPage(`${start}#/project/2`, { storage, mayFail: ['401'] });
    await logIn(page);
    // The end of the pattern is fixed, so an address that merely contains the project would not
    // do.
    await page.waitForURL(/#\/project\/2$/);
  },
);

test('a calendar that a lost line keeps away takes nothing along, and comes later', async () => {
  const page = await openPage('/#/activity', { mayFail: ['Calendar'] });
  await press(page, 'Add');
  await page.getByLabel('Name', { exact: true }).fill('Half of it');
  // Blocked when the form is already open, so that the calendar's own script is all that is lost
  // and the typed name is at stake.
  await page.route('**/Calendar*.js', (route) => route.abort());
  await page.getByLabel('Start Date').click();
  await page.getByText('Connection error').waitFor();
  await page.unroute('**/Calendar*.js');
  await press(page, 'Try again');
  await page.getByRole('button', { name: 'Next month' }).waitFor();
  expect(await page.getByLabel('Name', { exact: true }).inputValue()).toBe('Half of it');
});

test('after a release that took the former files along, a tab offers the reload that a screen does', async () => {
  // A file that the reload cuts off now and then leaves an error without any text.
  const page = await openPage('/#/project/1/job/1', { mayFail: [''] });
  // The page has to be complete before its scripts are cut off. From then on, whatever it has not
  // loaded yet is answered with 404.
  await tab(page, 'Items').waitFor();
  await page.route('**/assets/*.js', (route) => route.fulfill({ status: 404 }));
  await visit(page, '#/obu');
  await button(page, 'Reload').waitFor();
  // Back to the job, which must still work although another screen failed. The tab opened next
  // needs a script of its own, and its button has to appear inside the panel.
  await page.goBack();
  await tab(page, 'Items').click();
  await page.getByRole('tabpanel').getByRole('button', { name: 'Reload' }).waitFor();
  // Lifted before the reload, which fetches the scripts of the whole page again.
  await page.unroute('**/assets/*.js');
  await press(page, 'Reload');
  await tab(page, 'Items').click();
  await page.getByRole('tabpanel').getByRole('button', { name: 'Edit' }).waitFor();
});
