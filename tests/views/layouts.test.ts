/*
 * Drives the dashboards of projects and addresses in a browser and checks both what the page shows
 * and what it sends. Each test opens a page of its own and waits until the views it needs have
 * drawn their data. It then acts through menus, buttons and dialogs, while `sent` catches the
 * request behind a step and `watchRequests` collects those of a longer stretch. Answers are held
 * back, delayed or made to fail to bring out states that would otherwise pass too quickly.
 * Locators look their element up anew at each use, so one made early still serves after a reload
 * or a change of screen.
 */
import type { Locator, Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { button, holdAnimations, visit } from '../support/find';
import { hashOf, openPage, tellServer, watchRequests } from '../support/page';
import { allAnswered, holdBack } from '../support/requests';

/**
 * The exact name keeps "Turnover" apart from "Turnover by month". Looking inside the panels leaves
 * out regions of the same name elsewhere on the page.
 */
const viewOf = (page: Page, name: string) =>
  page.locator('[data-panel]').getByRole('region', { name, exact: true });
const item = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true });
/**
 * Reads panel 0 as it is at that moment, without waiting, so the caller must first have waited for
 * its views.
 */
const headings = (page: Page) => page.locator('[data-panel="0"] h2').allInnerTexts();
/**
 * Serves as the sign that a grid has its rows, and as the place to click on the first of them.
 */
const firstCell = (view: Locator) => view.locator('[data-cell="Caption"]').first();

/** Each as its path below `Views/` and the key of its view. */
const watchViews = (page: Page) =>
  watchRequests(page, (request) => {
    // A request for `/Views/GridData?ViewName=jobs-12` becomes "GridData jobs": the number behind
    // the hyphen is cut off so that expectations need not know it. Without a ViewName the path
    // stands alone, and an address outside `Views/` gives undefined.
    const { pathname, searchParams } = new URL(request.url());
    const path = /\/Views\/(\w+)/.exec(pathname)?.[1];
    return path && `${path} ${searchParams.get('ViewName')?.split('-')[0] ?? ''}`.trim();
  });

/**
 * Runs `steps` and returns the body and address of the first request answered meanwhile whose
 * address contains `path`. The wait is set up before the steps begin, since a quick answer could
 * otherwise be missed. An answer with an error status counts too, which the tests of failures rely
 * on. A similar request still under way from an earlier step would be taken for this one.
 */
async function sent(page: Page, path: string, steps: () => Promise<unknown>) {
  const [response] = await Promise.all([page.waitForResponse((one) => one.url().includes(path)), steps()]);
  return { body: response.request().postDataJSON() as unknown, url: response.url() };
}

/** Waits until every view of the project's ready layout has its data. */
async function showDashboard(page: Page, size: 'large' | 'small'): Promise<void> {
  // The wide screen offers the dashboard as a tab, the narrow one as a button.
  await (size === 'large' ? page.getByRole('tab', { name: 'Dashboard' }) : button(page, 'Dashboard')).click();
  // Each kind of view has its own sign of being filled: a cell, a table, an image with a matching
  // name, or text inside the frame.
  await firstCell(viewOf(page, 'Activities')).waitFor();
  await viewOf(page, 'Jobs').getByRole('table').waitFor();
  await viewOf(page, 'Status')
    .getByRole('img', { name: /Warnings/ })
    .first()
    .waitFor();
  await page.frameLocator('iframe[title=Notes]').locator('b').waitFor();
}

test.for([
  ['large', 'ProjectL'],
  ['small', 'ProjectS'],
] as const)('a project’s layout is arranged, and stays so (%s)', async ([size, Layout]) => {
  const page = await openPage('/#/project/2', { size });
  await showDashboard(page, size);
  await viewOf(page, 'Timeline').getByRole('button').first().waitFor();
  expect(await page.title()).not.toContain('script');
  // Watching begins after the dashboard has loaded, so the total checked further down counts what
  // the editing causes and not the first load.
  const requests = watchViews(page);
  await button(page, 'Edit layout').click();
  // The narrow layout stacks its views in one panel, which is why its list of headings after the
  // reload is the longer one.
  expect(await page.locator('[data-panel]').count()).toBe(size === 'large' ? 13 : 1);

  // The button right behind the Jobs view inserts at that place, so Balance must later stand
  // directly after Jobs in both sizes.
  await viewOf(page, 'Jobs').locator('xpath=following-sibling::*[1]').getByRole('button').click();
  const catalog = page.locator('#modalSelectLayoutView');
  await catalog.getByRole('searchbox').fill('bars');
  // Once a group without a match has gone, the search has taken effect and the list no longer
  // shifts under the click.
  await catalog.getByRole('heading', { name: 'Lists' }).waitFor({ state: 'detached' });
  const added = await sent(page, 'AddView', () => catalog.getByRole('button', { name: 'Balance' }).click());
  // SubDash is null because the view goes into the main layout and not into a sub-dashboard.
  expect(added.body).toEqual({
    Layout,
    SubDash: null,
    ViewName: 'balance',
    PlaceHolder: 0,
    InsertAfterIndex: 1,
  });
  await viewOf(page, 'Balance').locator('.chart').waitFor();

  await button(viewOf(page, 'Jobs'), 'Filter').click();
  await sent(page, 'GridData', () => page.getByRole('menuitemcheckbox').click());
  await page.getByLabel('Caption contains').fill('no such job');
  const filtered = await sent(page, 'ExecuteFilterMenu', () => page.keyboard.press('Enter'));
  expect(filtered.body).toMatchObject({
    idp: 2,
    Layout,
    SubDash: null,
    MenuItemName: 'Text',
    Parameter: 'no such job',
  });
  await page.getByRole('menu').waitFor({ state: 'detached' });
  await sent(page, 'Views/Layout', () => button(viewOf(page, 'Timeline'), 'Remove view').click());
  // The last requests may still be on their way after the removal, hence the poll. The list that
  // follows shows that adding, filtering and removing fetch data for Balance and Jobs alone, and
  // leave the other views' data as it is.
  await expect.poll(() => requests.length).toBe(12);
  expect(requests.filter((request) => /Data/.test(request))).toEqual([
    'Data balance',
    'GridData jobs',
    'GridData jobs',
  ]);

  await button(page, 'Add Dashboard').click();
  await button(page, 'Rename').click();
  await page.getByRole('menu').getByLabel('Name').fill('R&D');
  // A click outside the menu ends the renaming, with neither Enter nor a button to save. The
  // ampersand in the name has to come through both the saving and the display unchanged.
  await page.getByRole('heading', { name: 'New dashboard' }).click();
  await page.getByRole('heading', { name: 'R&D' }).waitFor();
  await page.locator('#bodyDiv').getByRole('button', { name: 'Back' }).click();
  await button(page.getByRole('group', { name: 'Team' }), 'Delete dashboard').click();
  await button(page, 'Team').waitFor({ state: 'detached' });
  // With the controls for editing still shown, the page must not become wider than the window and
  // scroll sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth)).toBe(true);

  // The reload drops whatever the page held in memory, so the order, the filter on Jobs and the
  // new dashboard's name must come from what was saved.
  await page.reload();
  await showDashboard(page, size);
  const below = size === 'large' ? ['Jobs', 'Balance'] : ['Status', 'Jobs', 'Balance', 'Activities', 'Notes'];
  expect(await headings(page)).toEqual(below);
  await viewOf(page, 'Jobs').getByText('No entries').waitFor();
  await button(page, 'R&D').waitFor();
  expect(await page.evaluate(() => localStorage.getItem('prjStat_status-2'))).toBe('[0,1,2,3,4,5,6,7]');
});

test('while a view is added or removed, the page shows which, and then goes to the new one', async () => {
  const page = await openPage('/#/project/2', { size: 'small' });
  await showDashboard(page, 'small');
  await button(page, 'Edit layout').click();
  const last = page.locator('[data-panel="0"]').getByRole('button', { name: 'Add' }).last();
  await viewOf(page, 'Notes').locator('iframe').waitFor();
  // Scrolls until the lower edge of the button meets that of the window. With scrollY 500, a
  // bottom of 900 and a window 700 high, it goes to 700. A view added there needs further
  // scrolling to be seen, which the check on its heading relies on.
  await last.evaluate((add) => scrollTo(0, scrollY + add.getBoundingClientRect().bottom - innerHeight));
  await last.click();

  const catalog = page.locator('#modalSelectLayoutView');
  // Holding the answer keeps the page in its waiting state long enough to see the chosen entry
  // marked as current. Calling `add` lets the answer through.
  const add = await holdBack(page, /AddView/);
  await catalog.getByRole('button', { name: 'Balance' }).click();
  await catalog.getByRole('button', { name: 'Balance' }).and(page.locator('[aria-current]')).waitFor();
  add();
  await catalog.waitFor({ state: 'detached' });
  const heading = page.getByRole('heading', { name: 'Balance' });
  expect(await heading.evaluate((own) => own.getBoundingClientRect().bottom < innerHeight)).toBe(true);

  const remove = await holdBack(page, /RemoveView/);
  await button(viewOf(page, 'Balance'), 'Remove view').click();
  // Polled, since the view may take a moment to fade. The removal is still held here, so the view
  // must be dimmed but present.
  await expect
    .poll(() => viewOf(page, 'Balance').evaluate((own) => getComputedStyle(own).opacity))
    .toBe('0.45');
  remove();
  await heading.waitFor({ state: 'detached' });
});

test('on a slow line a view shows only when all above it are there, so that none moves under the hand', async () => {
  const page = await openPage('/#/project/2');
  await holdAnimations(page);
  const release = await holdBack(page, /ViewName=jobs/);
  await page.getByRole('tab', { name: 'Dashboard' }).click();
  // The progress bar proves that the dashboard is up and Jobs still waiting. `isVisible` answers
  // at once without waiting, so before this point it would give false for the wrong reason.
  await viewOf(page, 'Jobs').getByRole('progressbar').waitFor();
  const below = [viewOf(page, 'Activities'), button(page, 'Team')];
  for (const part of below) expect(await part.isVisible()).toBe(false);
  release();
  for (const part of below) await part.waitFor();
});

test('on the project screen a row opens its object, and its menu has only what the client can do', async () => {
  const page = await openPage('/#/project/2', { mayFail: ['Jobs/Details'] });
  await showDashboard(page, 'large');
  await firstCell(viewOf(page, 'Activities')).click();
  const activity = page.locator('#modalActivityDetail');
  await activity.getByLabel('Name', { exact: true }).fill('Call again');
  // Taken after the fields are filled and before saving, so a later difference comes from the
  // saving itself.
  const top = await page.evaluate(() => scrollY);
  // Layout answers stay held until `reload` is called below. The new text has to appear, and the
  // page to keep its place, without them.
  const reload = await holdBack(page, /Views\/Layout/);
  // By key, since the pane may still grow and move its buttons.
  await button(activity, 'Save').press('Enter');
  await viewOf(page, 'Activities').getByText('Call again').waitFor();
  // The first part guards the second: on a page that had not scrolled at all, an equal position
  // would prove nothing.
  expect([top > 0, await page.evaluate(() => scrollY)]).toEqual([true, top]);

  const jobs = viewOf(page, 'Jobs');
  await tellServer(page, 'fail=Jobs/Details');
  await firstCell(jobs).click();
  const failure = page.locator('#bodyDiv').getByRole('alert');
  await failure.waitFor();
  // The layout's answer comes in after the alert is shown, and must not wipe it away.
  reload();
  await allAnswered(page);
  expect(await failure.count()).toBe(1);
  await tellServer(page, 'fail=');
  const { url } = await sent(page, 'ContextMenu', () => firstCell(jobs).click({ button: 'right' }));
  // The address is decoded first because the brackets around the row's fields travel escaped.
  // SubDash is sent empty for the main layout.
  expect(decodeURIComponent(url)).toMatch(
    /Layout=ProjectL&ViewName=jobs-\d+&SubDash=&RowData\[Id\]=\d+&RowData\[IdT\]=4&/,
  );
  await item(page, 'Open job').waitFor();
  // The whole list is compared, so an entry too many fails as surely as a missing one.
  expect(await page.getByRole('menuitem').allInnerTexts()).toEqual(['Open job', 'Edit items']);
  await item(page, 'Open job').click();
  await expect.poll(() => hashOf(page)).toMatch(/^#\/project\/2\/job\/\d+$/);

  await page.getByLabel('Job Name').waitFor();
  await page.getByRole('tab', { name: 'PROJECT' }).click();
  await showDashboard(page, 'large');
  await firstCell(jobs).click({ button: 'right' });
  await item(page, 'Edit items').click();
  await page.waitForURL(/#\/project\/2\/job\/\d+\/items$/);
});

test('the layout-view page hands objects to the desktop program or to a new window', async () => {
  const page = await openPage('/layoutview.html#/project/2');
  const jobs = viewOf(page, 'Jobs');
  const commandOf = async (step: () => Promise<unknown>) => (await sent(page, 'SendCommand', step)).body;
  // These menus have two levels: first what to do with the object, then which program is to do it.
  const choose = async (entry: string, target: string) => {
    await item(page, entry).click();
    await item(page, target).click();
  };
  // The doubled backslashes leave a literal question mark and a run of digits in the pattern, so
  // an ending of `openjob?id=17` passes and one without a number does not.
  const command = (text: string) => ({
    ClientType: 1,
    IdClient: 0,
    Command: expect.stringMatching(`^zelvano:${text}\\?id=\\d+$`),
  });

  const commands = watchRequests(page, (request) => /SendCommand/.exec(request.url())?.[0]);
  expect(await commandOf(() => firstCell(jobs).dblclick())).toEqual(command('openjob'));
  await button(jobs, 'Action').first().click();
  expect(await commandOf(() => choose('Edit items', 'Zelvano'))).toEqual(command('openbillofitems'));
  await viewOf(page, 'Status')
    .getByRole('button', { name: /^Items/ })
    .click();
  await button(viewOf(page, 'Status'), 'Menu').first().click();
  expect(await commandOf(() => choose('Open project', 'Zelvano'))).toEqual(command('openproject'));
  await page.locator('#openobject').click();
  expect(await commandOf(() => item(page, 'Zelvano').click())).toEqual(command('openproject'));
  // Four steps, four commands: neither the double click nor a choice from a menu may send its
  // command twice.
  expect(commands).toHaveLength(4);

  await button(jobs, 'Action').first().click();
  const [opened] = await Promise.all([page.context().waitForEvent('page'), choose('Open job', 'WebApp')]);
  // The slash and hash must follow the port directly, so the new window has to show the client's
  // main page and not the layout-view page again.
  await opened.waitForURL(/:\d+\/#\/project\/2\/job\/\d+$/);
  await opened.close();

  // A successful answer holding null stands for an address that does not exist, which the page
  // must tell apart from a failed request.
  await page.route(/addresses\/details/, (route) =>
    route.fulfill({ contentType: 'application/json', body: 'null' }),
  );
  await visit(page, '#/address/1001');
  await page.getByText('Address not found.').waitFor();
});

test('what fails leaves the rest as it is, and the other width begins at its main layout', async () => {
  const page = await openPage('/layoutview.html#/address/1001', { mayFail: ['/Views/'] });
  await firstCell(viewOf(page, 'Jobs')).waitFor();
  await viewOf(page, 'Turnover by month').locator('.chart').waitFor();
  // Set after the main layout has its data, so the failures begin with the sub-dashboard opened
  // next.
  await tellServer(page, 'fail=Views/Data');
  await button(page, 'Statistics').click();
  await viewOf(page, 'Balance').getByRole('alert').waitFor();
  await expect.poll(() => page.getByRole('alert').count()).toBe(4);
  await button(viewOf(page, 'Turnover'), 'Columns').click();
  const saved = await sent(page, 'SaveGridSettings', () => button(page, 'Save').click());
  // The sub-dashboard goes by its inner name, something like "Board #3", not by its caption. Its
  // hash sign must be escaped, or the address would end there.
  expect(saved.url).toMatch(/api\.json\/Views\/SaveGridSettings\?layout=AddressL&SubDash=Board%20%23\d+$/);
  expect(saved.body).toMatchObject({
    GridName: expect.stringMatching(/^turnover-\d+_AddressL$/),
    Caption: 'Default',
  });

  // Paper is narrower than the window, and no reason for the other layout.
  const layouts = watchRequests(page, (request) => /Views\/Layout.*Layout=(\w+)/.exec(request.url())?.[1]);
  await page.pdf();
  await tellServer(page, 'fail=Views/Layout');
  await button(page, 'Back').click();
  // The four alerts of the views stay, and the layout that could not be loaded adds a fifth. The
  // heading shows that the old dashboard is still there.
  await expect.poll(() => page.getByRole('alert').count()).toBe(5);
  await page.getByRole('heading', { name: 'Statistics' }).waitFor();
  // A single entry means that printing asked for no layout and that "Back" still asked for the
  // wide one.
  expect(layouts).toEqual(['AddressL']);

  // The same failure once more comes into view once more.
  await sent(page, 'Views/Layout', () => button(page, 'Warehouse').click());
  const above = page.getByRole('alert').first();
  // Positions count from the top of the window, so an alert scrolled out above has a negative one.
  // Without a box the value is undefined, and the poll goes on.
  await expect.poll(async () => (await above.boundingBox())?.y).toBeGreaterThan(0);
  await tellServer(page, 'fail=');
  await button(page, 'Edit layout').click();
  await button(page, 'Add').first().click();
  await page.getByRole('dialog').waitFor();
  // An open dialog can hide the rest from the accessibility tree, hence `includeHidden`. Of the
  // five alerts the one for the layout has gone, and those of the four views remain.
  expect(await page.getByRole('alert', { includeHidden: true }).count()).toBe(4);

  const { url } = await sent(page, 'Views/Layout', () => page.setViewportSize({ width: 991, height: 800 }));
  // The empty SubDash, closed by the next ampersand, shows that the narrow layout starts at its
  // main dashboard although Statistics was open.
  expect(url).toContain('ida=1001&inclCnxExtCalls=true&Layout=AddressS&SubDash=&');
  await viewOf(page, 'Jobs').waitFor();
  expect(await page.getByRole('dialog').count()).toBe(0);
});

test('"Reset" comes behind the text that the press on it has sent', async () => {
  const page = await openPage('/layoutview.html#/project/2');
  await button(page, 'Edit layout').click();
  await button(viewOf(page, 'Jobs'), 'Filter').click();
  await page.getByLabel('Caption contains').fill('no such job');
  const requests = watchRequests(page, (request) => /ExecuteFilterMenu/.exec(request.url())?.[0]);
  // Delays the text's request by a second and then passes it on. With `times: 1` the request of
  // "Reset" is not slowed, so it would overtake the text if the page did not keep them in order.
  const slowly = async (route: Route) => {
    await page.waitForTimeout(1000);
    await route.fallback();
  };
  await page.route(/ExecuteFilterMenu/, slowly, { times: 1 });
  await item(page, 'Reset').click();
  await expect.poll(() => requests.length).toBe(2);
  await allAnswered(page);
  await firstCell(viewOf(page, 'Jobs')).waitFor();
  // Had the text's filter been applied last, the list would be empty.
  expect(await viewOf(page, 'Jobs').getByText('No entries').count()).toBe(0);
});

test('a filter that failed is not given: its tick goes back, and Enter sends its text again', async () => {
  const page = await openPage('/layoutview.html#/project/2', { mayFail: ['ExecuteFilterMenu'] });
  await button(page, 'Edit layout').click();
  await button(viewOf(page, 'Jobs'), 'Filter').click();
  await tellServer(page, 'fail=ExecuteFilterMenu:500');
  const filter = (steps: () => Promise<unknown>) => sent(page, 'ExecuteFilterMenu', steps);
  const check = page.getByRole('menuitemcheckbox');
  const before = await check.getAttribute('aria-checked');
  await filter(() => check.click());
  // The tick may change at the click and return when the failure is known, so its state is polled.
  await expect.poll(() => check.getAttribute('aria-checked')).toBe(before);

  // Another failure than the tick's, which may still show.
  await tellServer(page, 'fail=ExecuteFilterMenu:503');
  await page.getByLabel('Caption contains').fill('no such job');
  await filter(() => page.keyboard.press('Enter'));
  await page.getByRole('alert').getByText('Error 503').waitFor();
  expect(await page.getByRole('alert').count()).toBe(1);
  // The text is the same as before, yet it must go out again because it was not accepted. Without
  // a request, `filter` would time out.
  await filter(() => page.keyboard.press('Enter'));
  const requests = watchRequests(page, (request) => /ExecuteFilterMenu/.exec(request.url())?.[0]);
  await check.focus();
  await tellServer(page, 'fail=');
  await page.getByLabel('Caption contains').focus();
  await filter(() => page.keyboard.press('Enter'));
  await viewOf(page, 'Jobs').getByText('No entries').waitFor();
  // The one request is that of the last Enter: moving the focus out of the field did not send the
  // refused text by itself.
  expect(requests).toHaveLength(1);
});

test.for([
  ['project/2', /projects\/details/, { IdProject: 2, AllowDashboardView: false }],
  ['address/1001', /addresses\/details/, { IdAddress: 1001, AllowCRMView: false }],
] as const)(
  'without the right of its %s the layout-view page stays empty',
  async ([location, details, json]) => {
    // Starts at a project that may be shown, so that the button is there first and its
    // disappearance means something. The changed details are put in place after that.
    const page = await openPage('/layoutview.html#/project/1');
    await page.locator('#openobject').waitFor();
    await page.route(details, (route) => route.fulfill({ json }));
    await sent(page, '/details/', () => visit(page, `#/${location}`));
    await page.locator('#openobject').waitFor({ state: 'detached' });
    expect(await page.locator('#bodyDiv').innerText()).toBe('');
  },
);

test('a new sub-dashboard that could not be loaded is loaded again, and not made twice', async () => {
  const page = await openPage('/layoutview.html#/address/1001', { mayFail: ['Views/Layout'] });
  await button(page, 'Edit layout').click();
  const added = watchRequests(page, (request) => /AddSubDashboard/.exec(request.url())?.[0]);
  await tellServer(page, 'fail=Views/Layout');
  await button(page, 'Add Dashboard').click();
  await button(page, 'Try again').waitFor();
  await tellServer(page, 'fail=');
  await button(page, 'Try again').click();
  await button(page, 'Back').waitFor();
  // One request to add, though the layout was loaded twice: "Try again" repeats the loading and
  // not the making.
  expect([added.length, await page.getByRole('alert').count()]).toEqual([1, 0]);
});

test('6.6 has neither sub-dashboards nor menus of rows', async () => {
  const page = await openPage('/V6.6/#/', { user: 'clara' });
  await button(page, 'Edit layout').click();
  // Address and body are joined so that one search covers both. A request without a body just adds
  // the word "null".
  const requests = watchRequests(page, (request) => request.url() + request.postData());
  await button(page.locator('[data-panel="0"]'), 'Add').first().click();
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Projects/ })
    .click();
  const view = viewOf(page, 'Projects');
  await firstCell(view).waitFor();
  await button(view, 'Columns').click();
  const saved = await sent(page, 'SaveGridSettings', () => button(page, 'Save').click());
  expect(saved.url).toMatch(/SaveGridSettings\?layout=L$/);
  expect(requests.join()).not.toContain('SubDash');
  // Checked after the rows are drawn, since before that a missing "Action" button would say
  // nothing.
  expect(await button(view, 'Action').or(button(page, 'Add Dashboard')).count()).toBe(0);
});
