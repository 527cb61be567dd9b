/*
 * Drives the items page in a real browser: walking and searching the tree, reading an item's
 * details, uploading files and creating workshop activities. A test opens a page, acts on it by
 * role and label, and then checks both what is drawn and which requests went out. Watchers and
 * held answers are set up before the action they concern, because a request that has already
 * passed is not seen again. Failures and delays of the server are switched on during a test with
 * tellServer, and openPage is told beforehand which failures are expected.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ServiceData } from '../src/items/records';
import { block, button, isGone, search, visit } from './support/find';
import { hashOf, openPage, tellServer } from './support/page';
import { holdBack, watchPaths } from './support/requests';

/**
 * Searches inside Main Data only, so the button of the same name in the tree cannot satisfy it. It
 * waits, and fails by running out of time.
 */
const showsItem = (page: Page, name: string) =>
  block(page, 'Main Data').getByText(name, { exact: true }).waitFor();
/**
 * A file held in memory, so no picture has to lie on disk. Callers can spread it and override the
 * type.
 */
const photo = (name: string) => ({
  name,
  mimeType: 'image/svg+xml',
  buffer: Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>'),
});

test('an item is found in its category, and shows pictures, availability and documents', async () => {
  const page = await openPage('/#/items');
  await button(page, 'Sound').waitFor();
  // Set up after the tree has been drawn, so the request for the tree itself is not in the list.
  const requests = watchPaths(page, /^Items\/(List|Avail)/i);
  await button(page, 'Sound').press('ArrowRight');
  await button(page, 'Loudspeakers').click();
  await button(page, 'Point source').click();
  await button(page, 'Aurel 8 loudspeaker').click();
  await showsItem(page, 'Aurel 8 loudspeaker');
  await button(page, 'Aurel 12 loudspeaker').click();
  await showsItem(page, 'Aurel 12 loudspeaker');
  expect([hashOf(page), await page.title()]).toEqual([
    '#/items/2',
    expect.stringMatching(/ - Aurel 12 loudspeaker$/),
  ]);
  // One list request serves the whole way from Sound to the second item; opening an item must not
  // ask for the list again.
  expect(requests.filter((request) => request.includes('List'))).toEqual([
    'Items/List/?searchtext=&type=view&style=Tree&IdCategoryParent=1&IdCategory=100&IdUserFilter=0',
  ]);

  // The second press finds no further picture.
  await button(page, 'Next picture').click();
  // Without force, Playwright would wait for a disabled button to become enabled and run out of
  // time.
  await button(page, 'Next picture').click({ force: true });
  await button(page, 'Aurel 12 loudspeaker, in its case').click();
  await page.getByRole('dialog', { name: 'Aurel 12 loudspeaker, in its case' }).waitFor();
  await page.keyboard.press('ArrowLeft');
  const full = page.getByRole('dialog').getByRole('img', { name: 'Aurel 12 loudspeaker', exact: true });
  // An img element cannot send headers of its own, so both keys have to stand in the address.
  expect(await full.getAttribute('src')).toMatch(/\/ShortCuts\/image\/\d+\?access_token=.+&access_key=.+/);
  // Dragging 200 pixels to the left, from 400 to 200, leads on to the next picture and so undoes
  // the ArrowLeft above.
  await full.dragTo(full, { sourcePosition: { x: 400, y: 100 }, targetPosition: { x: 200, y: 100 } });
  await page.getByRole('dialog', { name: 'Aurel 12 loudspeaker, in its case' }).waitFor();
  await page.keyboard.press('Escape');

  const availability = block(page, 'Availability');
  expect(await availability.getByRole('columnheader').allInnerTexts()).toEqual([
    'Date',
    'Available',
    'Rebstetten',
    'Valbrune',
  ]);
  // Over the night in which the clocks change.
  await page.getByLabel('Start Date').fill('25/03/2060');
  await page.getByLabel('Start Date').press('Tab');
  await availability.getByText('25 Mar 2060').waitFor();
  await page.getByLabel('Include Proposals').check();
  // The end is eight calendar days after the start, at midnight again. Adding 8 × 24 hours would
  // give 01:00 where the clocks go forward in between.
  await expect
    .poll(() => requests.at(-1))
    .toBe(
      'Items/Avail/2?startdate=2060-03-25T00:00:00.000&enddate=2060-04-02T00:00:00.000&allstocks=true&inclproposed=true',
    );

  await page.getByRole('tab', { name: 'Attachments' }).click();
  // Listens on the context, not the page, so a download that opens in another tab is seen too. It
  // must be set up before the click.
  const download = page.context().waitForEvent('request', (request) => request.url().includes('/download/'));
  await page.getByRole('button', { name: 'Safety notes' }).click();
  await download;
  await button(page, 'Add').click();
  await page.getByLabel('Name', { exact: true }).fill('<b>Dent</b>');
  // Two files under one name: the second is expected as “<b>Dent</b>-2”, with the tags shown as
  // plain characters.
  await page.locator('input[type=file]').setInputFiles([photo('left.svg'), photo('right.svg')]);
  await button(page, 'Save').click();
  await page.getByRole('button', { name: '<b>Dent</b>-2' }).waitFor();

  // One step back must reach the first item, so the dialogs, tabs and date fields used since may
  // leave no history entry behind.
  await page.goBack();
  await showsItem(page, 'Aurel 8 loudspeaker');
});

test('what was just uploaded shows: a picture in its tab, another document in the list', async () => {
  const page = await openPage('/#/items/2');
  // The type given here replaces the one from photo, and it decides whether the upload counts as a
  // picture or as another document.
  const upload = async (name: string, mimeType: string): Promise<void> => {
    await button(page, 'Add').click();
    await page.locator('input[type=file]').setInputFiles({ ...photo(name), mimeType });
    await button(page, 'Save').click();
  };
  await upload('dent.svg', 'image/svg+xml');
  // The item had two pictures; the new one must be counted and also be the one on show.
  await page.getByText('3 / 3').waitFor();
  await upload('repair.txt', 'text/plain');
  await button(page, /repair\.txt/).waitFor();
  await upload('bill.txt', 'text/plain');
  await page.locator('.justSaved').getByText('bill.txt').waitFor();
  // Or it would be marked again whenever the tab is shown.
  await page.locator('.justSaved').waitFor(isGone);
});

test('a workshop activity for a device survives a refusal, is saved once, and raises its question', async () => {
  const page = await openPage('/#/items/1/device/3');
  await block(page, 'Device').getByText('D000103').waitFor();
  await button(page, 'Create workshop Activity').click();
  const form = page.getByRole('dialog');
  await form.getByLabel('Description').fill('Fell from the van');
  await form.locator('input[type=file]').setInputFiles(photo('dent.svg'));
  await form.getByLabel('Type of Activity').selectOption('Write-off');
  // Refused because Name is still empty. The description, type and cause must outlast this, as the
  // body of the later request shows.
  await button(page, 'Save').click();
  await form.locator('[data-serialize=Caption].input-error').waitFor();

  const requests = watchPaths(page, /Save|Upload|GetNext/);
  // The delay keeps the first save unanswered while the second press of the double click arrives.
  await tellServer(page, 'delay=200');
  await form.getByLabel('Name').fill('Cabinet cracked');
  const save = page.waitForRequest(/Services\/Save/);
  await button(page, 'Save').dblclick();
  // Compares the whole body, so an additional field would fail too. The satisfies clause lets the
  // compiler check the names against ServiceData.
  expect((await save).postDataJSON()).toEqual({
    ...{ IdStockTypeServiceType: 3, IdStockTypeDamagedCause: 2, IdStockType: 1, IdStockItem: 3 },
    ...{ Caption: 'Cabinet cracked', Description: 'Fell from the van' },
  } satisfies ServiceData);
  // Once the question shows, all three requests have gone out: the save first, then the photo, and
  // the search for messages last. A second save would show up in this list.
  await page.getByRole('dialog').getByText('Shall a replacement').waitFor();
  expect(requests).toEqual([
    'Services/Save',
    'ShortCuts/Upload/1?table=16',
    'WorkflowMessages/GetNext/?clientsideonly=1',
  ]);
  await page.getByText('Workshop Activity saved.').waitFor();
});

test('the cause of a workshop activity stays as long as its type has it, and goes in full view', async () => {
  const page = await openPage('/#/items/2');
  await button(page, 'Create workshop Activity').click();
  const form = page.getByRole('dialog');
  const cause = form.getByLabel('Cause').locator('option:checked');
  await form.getByLabel('Name').fill('Grille dented');
  await form.getByLabel('Cause').selectOption('Wear');
  const answer = page.waitForResponse(/Services\/GetFormData/);
  await form.getByLabel('Type of Activity').selectOption('Write-off');
  await answer;
  // “Dropped” belongs to the old type only. Once it is gone the new causes are drawn, and reading
  // the selected one before that would prove nothing.
  await form.getByLabel('Cause').getByText('Dropped').waitFor(isGone);
  expect(await cause.innerText()).toBe('Wear');

  const posts = watchPaths(page, /Services\/Save/);
  // Holds back the answer to the next choice, so that Save is pressed while the causes of the new
  // type are still unknown.
  const release = await holdBack(page, /Services\/GetFormData/);
  await form.getByLabel('Type of Activity').selectOption('Maintenance');
  await button(page, 'Save').click();
  release();
  await form.getByText('“Wear” does not fit the new choice').waitFor();
  // The cause had to change to “Test due”, so the waiting save is given up: nothing was posted,
  // and the user has to press Save again.
  expect([await cause.innerText(), posts]).toEqual(['Test due', []]);
  await button(page, 'Save').click();
  await page.getByText('Workshop Activity saved.').waitFor();
});

test('a workshop activity outlasts failed choices, and is not called saved while its photo is missing', async () => {
  const page = await openPage('/#/items/2', {
    server: { fail: 'Services/GetFormData' },
    mayFail: ['Services/GetFormData', 'ShortCuts/Upload'],
  });
  const requests = watchPaths(page, /Services|GetNext/);
  await button(page, 'Create workshop Activity').click();
  await page.getByLabel('Name', { exact: true }).fill('Grille dented');
  await page.locator('input[type=file]').setInputFiles(photo('dent.svg'));
  // Replaces the earlier setting, so the form data loads on the next try while the upload now
  // fails. Name and photo were entered before that and must be kept.
  await tellServer(page, 'fail=ShortCuts/Upload');
  await button(page, 'Try again').click();
  await button(page, 'Save').click();
  await page.getByText('An error occurred during upload.').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(await page.getByText('Workshop Activity saved.').count()).toBe(0);
  // The activity is saved once, and no search for messages follows while the photo is missing. The
  // pattern leaves uploads out.
  expect(requests).toEqual(['Services/GetFormData/', 'Services/GetFormData/', 'Services/Save']);
});

test('on a phone the side panel leads to the item, and turning it keeps everything', async () => {
  const page = await openPage('/#/items', { size: 'small' });
  await search(page, 'haze');
  await button(page, 'Haze machine').click();
  await showsItem(page, 'Haze machine');
  await page.getByRole('searchbox').waitFor({ state: 'hidden' });

  await button(page, 'Selection').click();
  await page.getByRole('list').getByRole('button', { name: 'Haze machine' }).waitFor();
  await button(page, 'Menu').click();
  // Opening the menu must put the selection panel away, so that the two are not open together.
  await page.getByRole('searchbox').waitFor({ state: 'hidden' });
  await page.keyboard.press('Escape');

  await button(page, 'Create workshop Activity').click();
  await page.getByLabel('Name', { exact: true }).fill('Pump leaks');
  // An emptied quantity is sent as 1, as the request below shows.
  await page.getByLabel('Quantity').fill('');
  await page.setViewportSize({ width: 992, height: 800 });
  // Found by attribute, because a role locator leaves out elements that are hidden from the
  // accessibility tree, and the form is still open here.
  expect(await page.locator('[type=search]').inputValue()).toBe('haze');
  await page.setViewportSize({ width: 991, height: 800 });
  const requests = watchPaths(page, /GetNext/);
  const save = page.waitForRequest(/Services\/Save/);
  await button(page, 'Save').click();
  expect((await save).postDataJSON()).toMatchObject({ Caption: 'Pump leaks', Quantity: 1 });
  await page.getByText('Workshop Activity saved.').waitFor();
  await showsItem(page, 'Haze machine');
  expect(requests).toEqual([]);
});

test('nothing of one item shows under another, and each failure stays until it is tried again', async () => {
  const page = await openPage('/#/items', {
    mayFail: ['Items/Avail', 'Items/Location', 'items/list', 'Items/List'],
  });
  await button(page, 'Light').click();
  // Only now, when the top of the tree has loaded, so the failure falls on the category alone and
  // its alert appears within the catalogue.
  await tellServer(page, 'fail=Items/List');
  await button(page, 'Control').click();
  await page.getByRole('list', { name: 'Catalogue' }).getByRole('alert').waitFor();
  await search(page, 'aurel');
  await expect.poll(() => page.getByRole('alert').count()).toBe(2);
  await tellServer(page, 'fail=&delay=300');
  // The cause is gone but answers are slow from here on, so the two picks below overlap.
  await button(page, 'Try again').first().click();

  await button(page, 'Aurel 8 loudspeaker').click();
  await button(page, 'Aurel 15 loudspeaker').click();
  await block(page, 'Main Data').waitFor();
  // Read once, without waiting for the name: the first content drawn must already be that of the
  // later pick.
  expect(await block(page, 'Main Data').innerText()).toContain('Aurel 15');

  await tellServer(page, 'fail=Items/Avail,Items/Location&delay=0');
  await button(page, 'Aurel sub 15').click();
  await page.getByRole('alert').waitFor();
  await search(page, 'kolon');
  await button(page, 'Kolon flying frame').waitFor();
  // Two failed requests give one alert, the search in between does not remove it, and no table of
  // the previous item is left.
  expect([await page.getByRole('alert').count(), await page.getByRole('table').count()]).toEqual([1, 0]);

  // Availability works again while the locations still fail. That alone raises no alert; the item
  // shows without its Stock Locations block.
  await tellServer(page, 'fail=Items/Location');
  await button(page, 'Try again').click();
  await showsItem(page, 'Aurel sub 15');
  expect([await page.getByRole('alert').count(), await block(page, 'Stock Locations').count()]).toEqual([
    0, 0,
  ]);
});

test('the next item shows at the same place with the same tab, even if it is picked while the way back loads', async () => {
  // The low window makes the page long enough to be scrolled by 300 pixels.
  const page = await openPage('/#/items/1', { size: { width: 1280, height: 400 } });
  await search(page, 'aurel');
  await button(page, 'Aurel 12 loudspeaker').click();
  await showsItem(page, 'Aurel 12 loudspeaker');
  await page.getByRole('tab', { name: 'Associated Item' }).click();
  await page.evaluate(() => scrollTo(0, 300));
  const answer = await holdBack(page, /Items\/Details\/3/);
  await button(page, 'Aurel 15 loudspeaker').click();
  // Measured from the top of the window, so a positive value means the bar is not scrolled out
  // above. A missing box fails as well.
  const progress = await page.locator('#divItems').getByRole('progressbar').boundingBox();
  expect(progress?.y).toBeGreaterThan(0);
  answer();
  await showsItem(page, 'Aurel 15 loudspeaker');
  expect(await page.getByRole('tab', { selected: true }).innerText()).toBe('Associated Item');
  expect(await page.evaluate(() => scrollY)).toBe(300);

  const release = await holdBack(page, /Items\/Details\/2/);
  // Makes sure that the way back is really waiting for its answer before another item is picked.
  const isAsked = page.waitForRequest(/Items\/Details\/2/);
  await page.goBack();
  await isAsked;
  await button(page, 'Aurel sub 15').click();
  await showsItem(page, 'Aurel sub 15');
  release();
  // Gives the late answer time to arrive. The item already showed before, and only a second look
  // proves that it was not replaced.
  await page.waitForLoadState('networkidle');
  await showsItem(page, 'Aurel sub 15');
});

test('a search that finds thousands draws a few, and the keyboard reaches the last', async () => {
  const page = await openPage('/#/items');
  await button(page, 'Sound').waitFor();
  // Shelves of 100 parts each: Part 100 opens Shelf 1, and Part 4999 closes Shelf 49. All carry
  // the type 2, so any of them opens Aurel 12.
  const json = Array.from({ length: 5000 }, (_, index) => ({
    ...{
      CategoryParent: 'All',
      Category: `Shelf ${Math.floor(index / 100)}`,
      IdStockType: 2,
      Caption: `Part ${index}`,
    },
  }));
  // The pattern is case-sensitive: it catches the search, which asks for items/list, but not the
  // tree, which asks for Items/List.
  await page.route(/items\/list/, (route) => route.fulfill({ json }));
  await search(page, 'part');
  // Folding Shelf 0 takes its 100 parts away, which brings Part 100 near enough to be drawn.
  await button(page, 'Shelf 0').press('ArrowLeft');
  await button(page, 'Part 100').waitFor();
  expect(await page.getByRole('listitem').count()).toBeLessThan(60);
  await page.keyboard.press('End');
  // The last row must be drawn and also have the focus, or Enter would go elsewhere.
  await button(page, 'Part 4999').and(page.locator(':focus')).press('Enter');
  await showsItem(page, 'Aurel 12 loudspeaker');
});

/**
 * Source text for a regular expression, put into larger patterns below; String.raw keeps its
 * backslashes.
 */
const moment = String.raw`[\d-]+T[\d:.]+`;

// Each row gives the version, the list types of the first tree and of the search, the end of the
// availability query, its length in days, and the words that must and must not show.
test.each([
  [
    '6.0',
    'Book',
    'book',
    `enddate=${moment}Z`,
    6,
    ['Owner', 'Width / Height / Depth'],
    ['Condition', 'Start Date'],
  ],
  ['6.2', 'view', 'view', `enddate=${moment}Z`, 6, ['Condition'], ['Stock Location', 'Start Date']],
  [
    '6.4',
    'view',
    'view',
    'Z&allstocks=true',
    8,
    ['Stock Locations', 'Start Date', 'Valbrune'],
    ['Include Proposals'],
  ],
  ['6.6', 'view', 'view', '00:00:00.000&allstocks=true&inclproposed=false', 8, ['Include Proposals'], []],
])(
  'a %s server gets its own queries and shows its own rows',
  async (api, first, searched, end, days, shown, missing) => {
    const page = await openPage(`/V${api}/#/activity`, { server: { api } });
    await page.locator('[data-row]').first().waitFor();
    const requests = watchPaths(page, /^Items\/(List|Avail)/i);
    // Takes the server's real answer and changes three values: a name with markup, a condition,
    // and a weight of null that must not be drawn as a word.
    await page.route(/Items\/Details/, async (route) => {
      const json = (await (await route.fetch()).json()) as object;
      await route.fulfill({ json: { ...json, Caption: '<img src=x>', Condition: 2, Weight: null } });
    });
    await visit(page, '/items/2');
    await showsItem(page, '<img src=x>');
    await search(page, 'haze');
    await button(page, 'Haze machine').waitFor();

    const availability = requests.find((request) => request.includes('Avail')) ?? '';
    expect(requests.filter((request) => request !== availability)).toEqual([
      `Items/List/?type=${first}&style=Tree`,
      `items/list?searchtext=haze&style=Tree&type=${searched}`,
    ]);
    expect(availability).toMatch(new RegExp(`${end}$`));
    const [from = NaN, until = NaN] =
      availability.match(new RegExp(`${moment}Z?`, 'g'))?.map(Date.parse) ?? [];
    // Eight local days across a change of clocks are 191 or 193 hours, about 7.96 or 8.04 days,
    // hence the rounding. A date that was not found stays NaN and fails.
    expect(Math.round((until - from) / 86_400_000)).toBe(days);
    const text = await page.locator('main').innerText();
    // The filter keeps the order, so equality means that each expected word is there and none of
    // the others, nor “null”.
    expect([...shown, ...missing, 'null'].filter((word) => text.includes(word))).toEqual(shown);
    expect(await page.getByRole('heading', { level: 1 }).innerText()).toBe('Items');
  },
);

test('the stored filter holds from the first tree on, and a script gets its hooks and places', async () => {
  const page = await openPage('/#/activity', {
    storage: { UserFilter_2: '201' },
    server: { CustomizingEnabled: true },
  });
  await page.locator('[data-row]').first().waitFor();
  const requests = watchPaths(page, /^(Items|UserFilter)\/List/i);
  // Returns a handle to the array inside the page, so entries pushed later are still there when it
  // is read at the end. A reload would lose it.
  const calls = await page.evaluateHandle(() => {
    type Controller = { itemDetailModel?: { Caption: string }; itemsModel: unknown[] };
    const calls: string[] = [];
    const note = (hook: string) => (controller: Controller) =>
      calls.push(`${hook} ${controller.itemDetailModel?.Caption} ${controller.itemsModel.length}`);
    Object.assign(window, {
      customItemsViewAfterRender: note('drawn'),
      customItemsControllerAfterItemModelSet: note('set'),
      customItemsControllerLoadItemDetails: note('loaded'),
      templateCustomElement: (_controller: Controller, place: string) => calls.push(place),
    });
    // Changed only after the hooks are in place, so the first drawing of the items page already
    // finds them.
    location.hash = '/items/1';
    return calls;
  });
  await button(page, 'Sound').click();
  await button(page, 'Mixing desks').click();
  await button(page, 'Digital desk Vela 16').click();
  await showsItem(page, 'Digital desk Vela 16');
  await page.setViewportSize({ width: 420, height: 800 });
  await button(page, 'Selection').waitFor();

  expect(requests).toEqual([
    'UserFilter/List?table=2',
    'Items/List/?type=view&style=Tree&IdUserFilter=201',
    'Items/List/?searchtext=&type=view&style=Tree&IdCategoryParent=1&IdCategory=104&IdUserFilter=201',
  ]);
  // An item reached by its address is only drawn, while one picked in the tree is set and then
  // loaded. The change to the narrow layout asks for its own place and draws again.
  expect(await calls.jsonValue()).toEqual([
    'itemsLargeTreeFilter',
    'drawn Aurel 8 loudspeaker 5',
    'set Digital desk Vela 16 5',
    'loaded Digital desk Vela 16 5',
    'itemsSideTreeFilter',
    'drawn Digital desk Vela 16 5',
  ]);
});
