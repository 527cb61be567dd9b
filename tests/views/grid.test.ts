/*
 * Works the grids of a test page as a user would, with mouse, keys and touch, and compares three
 * things: the rows and columns shown, the requests sent, and the line in which the host page
 * reports what it was told. `sent` ties a step to the request it causes, and `dragOver` leaves the
 * mouse button down so that a test can look at the page before it drops. Where the order of
 * answers matters, a route holds one back until the test lets it through. Changes made in a test
 * show up in its later steps, so the steps cannot be reordered freely.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { componentPage } from '../support/componentPage';
import { button } from '../support/find';
import { tellServer, watchRequests } from '../support/page';

const openPage = componentPage('tests/support/pages/gridsPage.ts');

const gridOf = (page: Page, name: string) => page.getByRole('region', { name });
/**
 * Matches part of the row's text and ignores case, so the text has to be distinctive within the
 * grid.
 */
const rowOf = (grid: Locator, hasText: string) => grid.getByRole('row').filter({ hasText });
const cells = async (grid: Locator, column: string) =>
  (await grid.locator(`[data-cell="${column}"]`).allInnerTexts()).map((text) => text.trim());
const heads = async (grid: Locator) =>
  (await grid.locator('[data-column]').allInnerTexts()).map((text) => text.trim());
/**
 * A column that is not shown gives NaN, which equals no expected width.
 */
const widthOf = async (grid: Locator, name: string) =>
  Math.round((await grid.locator(`[data-column="${name}"]`).boundingBox())?.width ?? NaN);
/**
 * Read once and without waiting, so the report has to be there when the step before it ends; where
 * it may come later, the tests poll.
 */
const said = (page: Page) => page.locator('output').first().innerText();

/** The body of the request that these steps send. */
async function sent(page: Page, path: string, steps: () => Promise<unknown>): Promise<unknown> {
  // The waiting starts before the steps do, or a quick answer could be missed. It also means that
  // the server has answered by the time the body is returned.
  const [response] = await Promise.all([page.waitForResponse(`**/${path}`), steps()]);
  return response.request().postDataJSON();
}

/**
 * Ends with the button still pressed; the caller releases it. The share says how far down the
 * target the pointer stops: 0.2 is its upper part, for a place before it, and 0.8 its lower part,
 * for a place behind it. The box is measured after scrolling, since scrolling moves it.
 */
async function dragOver(from: Locator, to: Locator, heightShare: number): Promise<void> {
  await from.hover();
  await from.page().mouse.down();
  await to.scrollIntoViewIfNeeded();
  const { x = 0, y = 0, height = 0 } = (await to.boundingBox()) ?? {};
  await from.page().mouse.move(x + 200, y + height * heightShare, { steps: 2 });
}

test('pages need no request, the last sort stays, and a failed one leaves the rows usable', async () => {
  const page = await openPage('/', { mayFail: ['Views/GridData'] });
  const jobs = gridOf(page, 'Jobs');
  await jobs.getByText(/^1 \/ \d+$/).waitFor();
  // Set up after the first page is shown, so the list holds only what later steps request.
  const sorts = watchRequests(page, (request) => {
    const query = new URL(request.url()).searchParams;
    return query.get('ViewName') === 'jobs'
      ? `${query.get('sort')} ${query.get('GridSize')} ${query.get('ViewID')}`
      : undefined;
  });
  expect(await heads(jobs)).toEqual(['Number', 'Caption', 'Start', 'State', 'Turnover']);
  await button(jobs, 'Next page').click();
  await jobs.getByText(/^2 \/ \d+$/).waitFor();
  await jobs.locator('[data-cell="Start"]').first().click();
  // With 15 lines to a page, the first row of page 2 is the sixteenth.
  expect(await said(page)).toBe('Opened 16');
  await jobs.getByLabel('Lines').selectOption('all');
  await jobs.getByText('1 / 1').waitFor();
  await jobs.getByLabel('Lines').selectOption('15');
  expect(sorts).toEqual([]);

  // A handler that does nothing leaves the request unanswered for good. The sort by Number must
  // win all the same and not wait for the one by Caption.
  await page.route(/sort=Caption/, () => undefined);
  await Promise.all([page.waitForRequest(/sort=Caption/), button(jobs, 'Caption').click()]);
  await button(jobs, 'Number').click();
  await jobs.locator('[aria-sort=descending]', { hasText: 'Number' }).waitFor();
  expect(sorts).toEqual(['Caption asc l jobs', 'Number desc l jobs']);

  const numbers = await cells(jobs, 'Number');
  await tellServer(page, 'fail=Views');
  await button(jobs, 'State').click();
  await jobs.getByRole('alert').waitFor();
  // After the failed sort by State, the old rows and the mark at Number both have to stay, as they
  // still belong together.
  expect(await cells(jobs, 'Number')).toEqual(numbers);
  expect(await jobs.locator('[aria-sort]').innerText()).toContain('Number');
  // The rows left after the failure can still be opened, here by key; any report other than the
  // earlier one proves it.
  await button(jobs, numbers[1] ?? '').press('Enter');
  expect(await said(page)).not.toBe('Opened 16');
});

test.for(['large', 'small'] as const)('a row’s menu opens without opening the row (%s)', async (size) => {
  const page = await openPage('/', { size });
  const jobs = gridOf(page, 'Jobs');
  const item = (name: string) => page.getByRole('menuitem', { name });
  const choose = (target: Locator) => (size === 'small' ? target.tap() : target.click());
  await choose(button(jobs, 'Action').first());
  await choose(item('Print'));
  await choose(item('Labels'));
  // An empty report means that neither the button nor the way through the submenu has opened the
  // row.
  expect(await said(page)).toBe('');
  await choose(item('Large'));
  expect(await said(page)).toBe('Large null of 1');
  expect(await page.getByRole('menu').count()).toBe(0);

  await jobs.locator('[data-cell="Number"]').nth(1).click({ button: 'right' });
  await choose(page.getByRole('menuitemcheckbox', { name: 'Watch', checked: true }));
  // Watch was ticked, so choosing it reports false. The right click was on the second row, and the
  // menu belongs to that one.
  expect(await said(page)).toBe('Watch false of 2');
  await page.getByLabel('Remark').fill('Gate 3');
  // A click outside the menu both hands over the remark and closes the menu.
  await choose(page.getByRole('heading', { name: 'Grids' }));
  expect(await said(page)).toBe('Remark Gate 3 of 2');
  expect(await page.getByRole('menu').count()).toBe(0);

  await button(jobs, 'Action').nth(2).press('Enter');
  await item('Open').waitFor();
  // The four arrows cancel each other out, so Enter falls on Open again.
  for (const key of ['ArrowDown', 'ArrowRight', 'ArrowLeft', 'ArrowUp', 'Enter'])
    await page.keyboard.press(key);
  expect(await said(page)).toBe('Open 5 of 3');
  // After the menu closes, the focus must be back on its button, or someone using keys would lose
  // their place.
  expect(await page.locator(':focus').getAttribute('aria-label')).toBe('Action');
  expect(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth)).toBe(true);
});

test('a closed branch forgets what was open below it, and its button chooses no row', async () => {
  const page = await openPage('/');
  const tree = gridOf(page, 'Turnover');
  const level = (depth: number) => tree.locator(`[aria-level="${depth}"]`);
  await button(level(1).first(), 'Expand').click();
  await button(level(2).first(), 'Expand').click();
  // Expanding two levels has chosen no row, so no details are shown; the click on the row itself
  // then brings them.
  expect(await tree.getByText('More about').count()).toBe(0);
  await level(3).first().click();
  await tree.getByText('More about').waitFor();
  await button(level(1).first(), 'Collapse').click();
  await button(level(1).first(), 'Expand').click();
  await level(2).first().waitFor();
  // Reopening the first level shows the second, but neither the third level nor the details that
  // were open there.
  expect([await level(3).count(), await tree.getByText('More about').count()]).toEqual([0, 0]);
});

test('dragged widths and chosen columns are saved; what the server does not take goes back or stays to be mended', async () => {
  const page = await openPage('/', { mayFail: ['SaveGridSettings'] });
  const jobs = gridOf(page, 'Jobs');
  const dragBorder = async (by: number) => {
    const border = jobs.locator('[data-column="Start"] .border');
    await border.hover();
    // Measured after the hover, which may have scrolled the border into view.
    const { x = 0, y = 0, width = 0 } = (await border.boundingBox()) ?? {};
    await page.mouse.down();
    await page.mouse.move(x + width / 2 + by, y + 10, { steps: 2 });
    await page.mouse.up();
  };
  // The drag of 30 pixels brings Start to 200. Object.entries keeps the order, so the sequence of
  // the columns is checked along with their widths.
  expect(await sent(page, 'SaveGridSettings', () => dragBorder(30))).toEqual({
    GridName: 'jobs_l',
    ViewID: 'jobs',
    AutoSizeCols: false,
    Caption: 'Default',
    Columns: Object.entries({ Number: 120, Caption: -1, Start: 200, State: 90, Turnover: 150 }).map(
      ([Name, Size]) => ({ Name, Size }),
    ),
  });
  await tellServer(page, 'fail=SaveGridSettings');
  // The server refuses this width, so the column has to return from about 150 to the 200 saved
  // before.
  await dragBorder(-50);
  await jobs.getByRole('alert').waitFor();
  expect(await widthOf(jobs, 'Start')).toBe(200);

  await button(jobs, 'Columns').click();
  const editor = page.getByRole('dialog', { name: 'Columns' });
  await editor.getByRole('checkbox', { name: 'State' }).uncheck();
  await editor.getByRole('checkbox', { name: 'Stock' }).check();
  await button(editor, 'Wider: Start').click();
  await button(editor, 'Move: Start').press('ArrowUp');
  // Dropped on the upper part of the first entry, Stock goes before Number. ArrowUp has already
  // put Start before Caption, and State is switched off, which gives the order expected after the
  // reload.
  await dragOver(button(editor, 'Move: Stock'), editor.getByRole('listitem').first(), 0.3);
  await page.mouse.up();
  await button(editor, 'Save').click();
  await editor.getByRole('alert').waitFor();
  await tellServer(page, 'fail=');
  // Pressed again without repeating any change: the editor must have kept them all through the
  // refusal.
  await button(editor, 'Save').click();
  await editor.waitFor({ state: 'detached' });
  // The reload shows that columns and widths come from what was saved and not from the state of
  // the page.
  await page.reload();
  await expect.poll(() => heads(jobs)).toEqual(['Stock', 'Number', 'Start', 'Caption', 'Turnover']);
  expect(await widthOf(jobs, 'Start')).toBeGreaterThan(230);
});

test('all columns share the room, also one that is added, until even their captions are too wide', async () => {
  const page = await openPage('/');
  const jobs = gridOf(page, 'Jobs');
  await button(jobs, 'Columns').click();
  await page.getByRole('checkbox', { name: 'Stock' }).check();
  await button(page.getByRole('dialog'), 'Save').click();
  await expect.poll(() => heads(jobs)).toContain('Stock');
  const frame = jobs.locator('[data-grid]');
  // A cell is cut when its content is wider than its box. All values are read in one go, so they
  // belong to the same layout.
  const look = () =>
    frame.evaluate((element) => ({
      scrolls: element.scrollWidth > element.clientWidth,
      cut: [...element.querySelectorAll('[data-cell=Turnover], [data-cell=Start]')].some(
        ({ scrollWidth, clientWidth }) => scrollWidth > clientWidth,
      ),
      isCovered: element.matches('.covers'),
    }));
  // At each of these widths the columns must fit without scrolling and without cutting a value.
  for (const width of [1280, 1020, 720]) {
    await page.setViewportSize({ width, height: 800 });
    await expect
      .poll(look, { message: String(width) })
      .toEqual({ scrolls: false, cut: false, isCovered: false });
  }
  // Here the room no longer suffices. The grid scrolls sideways instead of cutting the cells, and
  // has the class `covers`.
  await page.setViewportSize({ width: 390, height: 800 });
  await expect.poll(look).toEqual({ scrolls: true, cut: false, isCovered: true });
  // The browser limits the value to the furthest possible position; at that end the class `covers`
  // has to go.
  await frame.evaluate((element) => (element.scrollLeft = 9999));
  await expect.poll(look).toEqual({ scrolls: true, cut: false, isCovered: false });
});

test('a view is created, chosen and deleted; a small window has views of its own', async () => {
  const page = await openPage('/');
  const grid = gridOf(page, 'Activities');
  const choose = async (name: string) => {
    await button(grid, 'View').click();
    await page.getByRole('menu').getByText(name, { exact: true }).click();
  };
  await choose('New view');
  await page.getByLabel('Name').fill('Short');
  await page.getByRole('dialog').getByRole('checkbox', { name: 'Start' }).uncheck();
  await button(page, 'Save').click();
  await expect.poll(() => heads(grid)).toEqual(['Caption', 'Done']);
  // At 991 pixels the small layout applies, which does not know the view Short; at 992 the large
  // one is back.
  await page.setViewportSize({ width: 991, height: 800 });
  await expect.poll(() => heads(grid)).toEqual(['Caption', 'Start', 'Done']);
  // Waits for the rows of the large layout, since the menu could otherwise still offer the views
  // of the small one.
  await Promise.all([
    page.waitForResponse(/GridName=activities&GridSize=l/),
    page.setViewportSize({ width: 992, height: 800 }),
  ]);
  await choose('Short');
  await expect.poll(() => heads(grid)).toEqual(['Caption', 'Done']);
  await choose('Edit view');
  await button(page, 'Delete').click();
  // With its view deleted, the grid falls back to the columns it had at first.
  await expect.poll(() => heads(grid)).toEqual(['Caption', 'Start', 'Done']);
});

test('the row editor saves whole rows, and keeps what is typed and open over a reload', async () => {
  const page = await openPage('/');
  const budget = gridOf(page, 'Budget');
  const amount = budget.getByRole('textbox', { name: 'Amount' });
  await button(budget, 'Expand').first().click();
  await rowOf(budget, 'Sound').locator('[data-cell="Amount"]').dblclick();
  await amount.fill('2000');

  let letThrough = () => {};
  const held = new Promise<void>((resolve) => (letThrough = resolve));
  // Holds back the reload that follows the save, which leaves time to type in the next row
  // meanwhile.
  await page.route(/ViewName=budget/, (route) => held.then(() => route.continue()));
  // ArrowDown saves the row and goes on to the one below. All columns are sent, though only the
  // amount was changed.
  expect(await sent(page, 'SaveRow', () => amount.press('ArrowDown'))).toEqual({
    TableColumns: ['Id', 'Level', 'Caption', 'Amount', 'Due', 'Payment'],
    TableRowValues: [101, 0, 'Sound', 2000, expect.any(String), 'Cheque'],
  });
  await page.locator('input:focus').fill('no number');
  letThrough();
  // The new total shows that the reload has arrived; the unfinished text in the open field must
  // still be there.
  await rowOf(budget, 'Technology').getByText('20,750.00 €').waitFor();
  expect(await page.locator('input:focus').inputValue()).toBe('no number');
  // Text that is no number is dropped on leaving the editor, and the amount is 2,250.00 € as
  // before.
  await page.keyboard.press('Escape');
  await rowOf(budget, 'Light').getByText('2,250.00 €').waitFor();

  // Works without a click only because the row kept the focus when the editor was closed.
  await page.keyboard.press('F2');
  await amount.fill('-1');
  await amount.press('Escape');
  await budget.getByText('The amount must not be negative.').waitFor();
  await rowOf(budget, 'Light').getByText('2,250.00 €').waitFor();

  const posts = gridOf(page, 'Posts');
  await button(posts, 'New row').click();
  await posts.getByRole('textbox', { name: 'Post' }).fill('Flowers');
  const due = posts.getByRole('textbox', { name: 'Due' });
  await due.fill('3 Feb 2036');
  await due.blur();
  // The year is left out and has to come from the date entered before, 2036. The blur above is
  // what makes the field take that date over.
  await due.fill('4 Feb');
  // A click outside the row saves it. A new row goes out with the id 0.
  expect(await sent(page, 'SaveRow', () => posts.getByRole('heading').click())).toMatchObject({
    TableRowValues: [0, 'Flowers', '', '2036-02-04T00:00:00.000', ''],
  });
});

test('a row moves under another parent, to the foot of its page, and into another grid', async () => {
  const page = await openPage('/', { size: { width: 1280, height: 1400 }, mayFail: ['SaveOrder'] });
  const [budget, posts] = [gridOf(page, 'Budget'), gridOf(page, 'Posts')];
  // All seven grids have to be there first, since one that arrives late would shift the rows under
  // the pointer.
  await expect.poll(() => page.locator('[data-grid]').count()).toBe(7);
  const drop = () => sent(page, 'SaveOrder', () => page.mouse.up());
  await button(budget, 'Expand').first().click();
  await dragOver(button(rowOf(budget, 'Light'), 'Move'), rowOf(budget, 'Crew'), 0.8);
  // Resting on the closed Crew opens it while the row is still held. Only then can the drop put
  // Light before Technicians, the first row inside.
  await rowOf(budget, 'Technicians').waitFor();
  expect(await drop()).toEqual({ insertedItem: [102], nextItem: [201] });
  await expect
    .poll(async () => (await cells(budget, 'Caption')).slice(0, 4))
    .toEqual(['Technology', 'Crew', 'Light', 'Technicians']);

  await tellServer(page, 'fail=SaveOrder');
  await dragOver(button(rowOf(posts, 'Sound'), 'Move'), rowOf(posts, 'Insurance'), 0.8);
  // The request names the row before which the moved one is to stand; behind Insurance that is
  // 305.
  expect(await drop()).toEqual({ insertedItem: [101], nextItem: [305] });
  await posts.getByRole('alert').waitFor();
  // The server refuses the order, so Sound has to be back in first place.
  expect((await cells(posts, 'Caption'))[0]).toBe('Sound');

  // Dragged by an ordinary cell and not by the grip. A drop in another grid is reported to the
  // host page.
  await dragOver(
    rowOf(posts, 'Rent').locator('[data-cell="Due"]'),
    rowOf(gridOf(page, 'Outline'), 'Video'),
    0.2,
  );
  await page.mouse.up();
  expect(await said(page)).toBe('Dropped Rent before Video');

  // The same by keys; Escape puts the row back.
  const [grip, light] = [button(rowOf(posts, 'Sound'), 'Move'), button(gridOf(page, 'Outline'), 'Light')];
  await grip.press('Enter');
  await light.press('Enter');
  expect(await said(page)).toBe('Dropped Sound before Light');
  await grip.press('Enter');
  await page.keyboard.press('Escape');
  // Nothing is picked up any more after Escape, so the same key now merely selects the row.
  await light.press('Enter');
  expect(await said(page)).toBe('Selected 102');
});

test('a finger moves a row by its grip, and edits one with two taps', async () => {
  const page = await openPage('/', { size: 'small' });
  const posts = gridOf(page, 'Posts');
  await expect.poll(() => page.locator('[data-grid]').count()).toBe(7);
  // Playwright's own touchscreen can only tap, so the drag is sent through the DevTools protocol,
  // which needs a Chromium browser.
  const screen = await page.context().newCDPSession(page);
  const grip = button(rowOf(posts, 'Sound'), 'Move');
  await grip.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const { x = 0, y = 0 } = (await grip.boundingBox()) ?? {};
  const { height = 0 } = (await rowOf(posts, 'Sound').boundingBox()) ?? {};
  // Counts in row heights from the top of the grip: 0.5 is within the row itself, 1.8 in the lower
  // part of the next one. Sound therefore lands behind Light and before 103.
  const at = (rows: number) => [{ x: x + 15, y: y + rows * height }];
  const order = await sent(page, 'SaveOrder', async () => {
    await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0.5) });
    for (const rows of [1.2, 1.8]) {
      await screen.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(rows) });
    }
    await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  });
  expect(order).toEqual({ insertedItem: [101], nextItem: [103] });

  // On a busy machine two taps may come too far apart.
  const input = posts.getByRole('textbox', { name: 'Post' });
  const tapTwice = async () => {
    for (let tap = 0; tap < 2; tap++) await page.touchscreen.tap(60, y + height / 2);
    return input.count();
  };
  // The pause between attempts keeps the taps of one try from pairing with those of the next.
  await expect.poll(tapTwice, { interval: 600 }).toBe(1);
  // Sound has moved down by one, so Light now lies where the taps go.
  expect(await input.inputValue()).toBe('Light');
});

test('rows are selected with Ctrl and Shift, and a host changes settings and adds a row', async () => {
  const page = await openPage('/');
  const projects = gridOf(page, 'Projects');
  const choose = (position: number, ...modifiers: ('Control' | 'Shift')[]) =>
    projects.locator(`[data-row="${position}"] [data-cell="Caption"]`).click({ modifiers });
  const selected = () =>
    projects
      .locator('[data-row]:has(.selected)')
      .evaluateAll((rows) => rows.map((row) => row.getAttribute('data-row')).join());
  await choose(1);
  await choose(3, 'Shift');
  await choose(5, 'Control');
  await choose(2, 'Control');
  // Shift extends row 1 to rows 1 to 3, the first Control click adds 5, and the second takes 2 out
  // again, leaving 1, 3 and 5. Positions count from 0, and the report stays at 6 although row 2
  // was clicked last.
  expect([await selected(), await said(page)]).toEqual(['1,3,5', 'Selected 6']);
  await choose(3);
  expect(await selected()).toBe('3');
  // A plain click on the only selected row clears the selection.
  await choose(3);
  expect(await selected()).toBe('');

  const outline = gridOf(page, 'Outline');
  await button(outline, 'Next page').click();
  await button(outline, 'Header and longer pages').click();
  await outline.getByRole('columnheader').first().waitFor();
  // The grid was on its second page; with the new settings it starts again at the first.
  await outline.getByText(/^1 \/ \d$/).waitFor();
  await button(outline, 'New row, chosen').click();
  // The added row has the id 0, stands at the top and is selected at once.
  await expect.poll(() => said(page)).toBe('Selected 0');
  expect((await cells(outline, 'Caption')).slice(0, 2)).toEqual(['', 'Technology']);
});

test('a row that is saved while the reload after another is on its way does not get its old value back', async () => {
  const page = await openPage('/');
  const budget = gridOf(page, 'Budget');
  await button(budget, 'Expand').first().click();
  let letThrough = () => {};
  const held = new Promise<void>((resolve) => (letThrough = resolve));
  let hasRead = false;
  await page.route(
    /ViewName=budget/,
    async (route) => {
      // Fetches the rows at once but delivers them later, so the answer is older than the second
      // save. Merely delaying the request would bring fresh rows and prove nothing.
      const response = await route.fetch();
      hasRead = true;
      await held;
      await route.fulfill({ response });
    },
    { times: 1 },
  );
  await rowOf(budget, 'Sound').locator('[data-cell="Amount"]').dblclick();
  await budget.getByRole('textbox', { name: 'Amount' }).fill('2000');
  await page.keyboard.press('ArrowDown');
  // The second row may be saved only after the server has been read, or the held answer would
  // already contain it.
  await expect.poll(() => hasRead).toBe(true);
  await budget.getByRole('textbox', { name: 'Post' }).fill('Lamps');
  // Escape saves what was typed in the row, here the new caption of the second one.
  await sent(page, 'SaveRow', () => page.keyboard.press('Escape'));
  letThrough();
  // The new total shows that the page has taken in the first save; Lamps must still stand in its
  // row after that.
  await rowOf(budget, 'Technology').getByText('20,750.00 €').waitFor();
  expect(await cells(budget, 'Caption')).toContain('Lamps');
});
