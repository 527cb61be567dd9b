/*
 * Plays through the editing of a job's items in a browser: an item is picked from the tree, or a
 * line from the bill, and a dialog opens in which it is booked, changed or deleted. The helpers
 * keep these three places apart, since the same name can stand in the tree and in the bill. Most
 * checks compare the page with the bodies it posts, which watchBodies hands over once and then
 * forgets, so each call covers the steps since the last one. Routes and held answers are set up
 * before the step that triggers the request.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { day } from '../../demo/dates';
import { button, search, visit } from '../support/find';
import { hashOf, openPage, tellServer, watchRequests } from '../support/page';
import { holdBack, loseAnswers, watchPaths } from '../support/requests';

/**
 * Has no leading slash, so that visit can take it as it is and openPage can put a slash or a
 * version such as /V6.0/ in front.
 */
const editor = '#/project/1/job/1/items';
const ofJob = { IdJob: 1, IdStockType2JobType: 1 };

const pane = (page: Page) => page.getByRole('dialog');
const field = (page: Page, label: string) => pane(page).getByLabel(label, { exact: true });
const treeItem = (page: Page, name: string) =>
  page.locator('aside').getByRole('button', { name, exact: true });
/**
 * The name matches as a part, unlike in treeItem: "Aurel 12" also finds a line called "Aurel 12
 * loudspeaker".
 */
const line = (page: Page, name: string) => page.locator('.divItemsEditTable').getByRole('button', { name });
/**
 * Reads the cells as they are at this moment, without waiting for a new bill. After a change it
 * therefore has to be called through expect.poll.
 */
const cellsOf = (page: Page, name: string) =>
  page.getByRole('row', { name }).getByRole('cell').allInnerTexts();

/** Takes the bodies that have been posted for items since it was last asked. */
function watchBodies(page: Page): () => unknown[] {
  const bodies = watchRequests(page, (request) =>
    request.method() === 'POST' && request.url().includes('/Items/') ? (request.postData() ?? '') : undefined,
  );
  // splice empties the array that the watcher fills instead of replacing it, so later bodies still
  // arrive and the next call returns only those.
  return () => bodies.splice(0).map((body) => JSON.parse(body) as unknown);
}

/**
 * Waits until the dialog has left the page, so that what follows cannot find the fields of the old
 * one. It fits only presses that end in closing; a refused Save would run into the timeout.
 */
async function pressAndClose(page: Page, name: string): Promise<void> {
  await button(page, name).click();
  await pane(page).waitFor({ state: 'detached' });
}

async function pick(page: Page, name: string): Promise<void> {
  await search(page, name);
  await treeItem(page, name).click();
  await pane(page).waitFor();
}

test('an item is booked, raised and discounted, another deleted, and the tree stays as it was', async () => {
  const page = await openPage('/#/project/1/job/1');
  const sent = watchBodies(page);
  const item = 'Lumo Wash 19';
  const itemsTab = page.getByRole('tab', { name: 'Items', exact: true });
  await itemsTab.click();
  await page.getByRole('row', { name: 'Aurel 12' }).waitFor();
  await button(page, 'Edit').click();
  await treeItem(page, 'Sound').waitFor();
  await pick(page, item);
  // Watched from here, after the search made by pick, so whatever is recorded is a reload of the
  // tree that booking or deleting caused. The test expects none.
  const trees = watchPaths(page, /items\/list/i);
  expect(await page.title()).toMatch(/ - \d+-0001-1 .+ Item$/);

  // Spares cost half, which only that group's details tell.
  await field(page, 'Item Quantity').fill('4');
  await field(page, 'Group').selectOption('Spares');
  await expect.poll(() => field(page, 'Discount (%)').inputValue()).toBe('50.00');
  // Going back to Foyer has to take the discount away again: the booking below carries the full
  // price of 33.00 and not the half.
  await field(page, 'Group').selectOption('Foyer');
  await button(page, 'Save').dblclick();
  await line(page, item).waitFor();
  // Saving a new item takes two posts, first the booking and then its time factor and price. The
  // rest must be empty, although Save was clicked twice.
  const [booking, update, ...further] = sent();
  const terms = { TimeFactor: '1.00', Price: '33.00', IdStockType: 20, ...ofJob };
  expect([booking, further]).toEqual([{ IdStockType2JobGroup: '2', Quantity: '4', ...terms }, []]);
  expect(update).toEqual({ IdStockType2Job: expect.any(Number) as number, TimeFactor: 1, Price: 33 });

  await line(page, item).click();
  await field(page, 'Item Quantity').fill('6');
  await field(page, 'Price (€)').fill('20');
  // Passing through the discount without changing it must not work out the price anew, so the 20
  // that was typed is still there afterwards.
  await field(page, 'Discount (%)').focus();
  await field(page, 'Days').focus();
  expect(await field(page, 'Price (€)').inputValue()).toBe('20.00');
  await field(page, 'Discount (%)').fill('10');
  await pressAndClose(page, 'Save');
  // Ten percent off the base price of 33.00 gives 29.70, and six of them make 178.20. The 20 typed
  // before gives way to the discount.
  await expect
    .poll(() => cellsOf(page, item))
    .toEqual(['Wash', '6', item, '1', '33.00', '10.00', '29.70', '178.20', '']);
  // For a booked line the difference is posted, not the new quantity: from 4 to 6 makes 2.
  expect(sent()[0]).toEqual({ ...terms, IdStockType2JobGroup: 2, Quantity: 2, Price: '29.70' });

  // Noted before the deletion, since the line that followed the deleted one is looked up in it
  // afterwards. A Tab from the focused row has to lead there, so the keyboard user goes on at the
  // same place.
  const lines = await line(page, '').allInnerTexts();
  await line(page, 'Aurel 12').click();
  await pressAndClose(page, 'Delete');
  await line(page, 'Aurel 12').waitFor({ state: 'detached' });
  await page.locator('[data-row]:focus').waitFor();
  await page.keyboard.press('Tab');
  const next = lines[lines.findIndex((name) => name.includes('Aurel 12')) + 1];
  expect(await page.locator(':focus').innerText()).toBe(next);
  expect([await page.getByRole('searchbox').inputValue(), trees]).toEqual([item, []]);

  await page.getByRole('heading', { level: 1 }).getByRole('link').click();
  await itemsTab.click();
  await page.getByRole('cell', { name: '178.20' }).waitFor();
  expect([hashOf(page), await page.getByText('Aurel 12').count()]).toEqual(['#/project/1/job/1', 0]);
});

test('an agreed price and the days that were entered hold for any group', async () => {
  const page = await openPage(`/${editor}`);
  const sent = watchBodies(page);
  await pick(page, 'Lumo Wash 19');
  await field(page, 'Days').fill('3');
  // Typing the very price that was proposed still counts as agreeing on it. Spares would otherwise
  // halve it, but 33.00 is what must be posted.
  await field(page, 'Price (€)').fill('33'); // as proposed
  await field(page, 'Group').selectOption('Spares');
  await pressAndClose(page, 'Save');
  expect(sent()[0]).toMatchObject({ TimeFactor: '3.00', Price: '33.00' });
});

test.each([0, 12])('with %i days of availability the pane of a line has no blank areas', async (count) => {
  const page = await openPage(`/${editor}`);
  const days = Array.from({ length: count }, (_, index) => ({ CalcDay: day(index), Inventory: 5 }));
  await page.route(/Items\/Avail/, (route) => route.fulfill({ json: days }));
  await line(page, 'Aurel 12').click();
  // An element without a box gives NaN, and no comparison with NaN holds, so a missing text fails
  // the test instead of passing as position 0.
  const top = async (text: string) =>
    (await pane(page).getByText(text, { exact: true }).boundingBox())?.y ?? NaN;
  expect((await top('Main Data')) - (await top('Item Quantity'))).toBeLessThan(100);
  // With no days to show, the images have to move up into the place beside Edit that the
  // availability takes otherwise.
  const beside = count ? 'Availability' : 'Images';
  expect(Math.abs((await top(beside)) - (await top('Edit')))).toBeLessThan(30);
});

test('a group gets a free line, which is changed and deleted', async () => {
  const page = await openPage(`/${editor}`, { user: 'jonas' });
  const sent = watchBodies(page);
  const questions = watchPaths(page, /GetNext/);
  await button(page, 'Gruppe').click();
  await button(page, 'Speichern').click();
  await field(page, 'Gruppenbezeichnung').fill('Foyer');
  await button(page, 'Speichern').click();
  await pane(page).getByText('Diese Gruppe gibt es schon.').waitFor();
  await field(page, 'Gruppenbezeichnung').fill('Licht & Ton?');
  await pressAndClose(page, 'Speichern');
  await page.locator('.justSaved').getByRole('row', { name: 'Licht & Ton?' }).waitFor();
  // Save was pressed three times but posted twice: the missing name was stopped in the page, the
  // name already in use was refused by the server. Both bodies are empty objects, so the name
  // travels outside them, where its & and ? need escaping.
  expect(sent()).toEqual([{}, {}]);

  await button(page, 'Freie Zeile').click();
  await field(page, 'Gruppe').selectOption('Licht & Ton?');
  await field(page, 'Preis').fill('12,5');
  await button(page, 'Speichern').click();
  await pane(page).locator('[data-serialize=Caption].input-error').fill('Kabelbinder');
  await pressAndClose(page, 'Speichern');
  const saved = { Quantity: '1', Caption: 'Kabelbinder', Price: 12.5, IdJob: 1, IdStockType2JobType: 3 };
  expect(sent()[1]).toEqual({ ...saved, IdStockType2JobGroup: expect.stringMatching(/^\d+$/) as string });

  await line(page, 'Kabelbinder').click();
  await pane(page).getByText('Licht & Ton?').waitFor();
  await field(page, 'Anzahl').fill('3');
  await field(page, 'Tage').fill('2,5');
  await pressAndClose(page, 'Speichern');
  // Three pieces for 2.5 days at 12.50 make 93.75.
  await page.getByRole('cell', { name: '93,75' }).waitFor();
  // A free line posts its new quantity of 3 as a whole, where a booked item would post the
  // difference of 2.
  expect(sent()).toEqual([
    { ...saved, Quantity: '3', TimeFactor: 2.5, IdStockType2Job: expect.any(Number) as number },
  ]);

  await line(page, 'Kabelbinder').click();
  await pressAndClose(page, 'Löschen');
  await line(page, 'Kabelbinder').waitFor({ state: 'detached' });
  expect(questions).toEqual([]);
});

test('beside the catalogue a bill shows each name and amount whole, and each heading over its group', async () => {
  // Starts on another page, so that the route is in place before the bill is first asked for. Only
  // the first line of the real answer is then made long.
  const page = await openPage('/#/activity', { size: { width: 1024, height: 800 } });
  await page.route(/BillOfItems/, async (route) => {
    const [first, ...others] = (await (await route.fetch()).json()) as object[];
    const long = { Caption: 'Profile spot 575 W with zoom 15 to 30 degrees, black', Qty: 12000 };
    const prices = { BasePrice: 1234.5, Price: 1234.5, Total: 123456.78 };
    await route.fulfill({ json: [{ ...first, ...long, ...prices }, ...others] });
  });
  await visit(page, editor);
  await line(page, 'Profile spot').waitFor();
  const table = page.locator('.divItemsEditTable').getByRole('table');
  // Content wider than its box makes scrollWidth exceed clientWidth. The texts are returned rather
  // than a count, so that a failure names what is cut.
  const isCut = (elements: Element[]) =>
    elements
      .filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)
      .map((one) => one.textContent);
  expect(await table.locator('[role=cell], [role=cell] > *').evaluateAll(isCut)).toEqual([]);
  const heading = table.getByRole('row').nth(1).getByRole('cell');
  const [cell, row] = [await heading.boundingBox(), await table.boundingBox()];
  expect(cell?.width).toBeGreaterThan((row?.width ?? Infinity) - 30);
});

test('a bill that is too wide scrolls sideways, and only then', async () => {
  const page = await openPage('/#/activity', { size: { width: 992, height: 800 } });
  await page.route(/BillOfItems/, async (route) => {
    const lines = (await (await route.fetch()).json()) as object[];
    const prices = { BasePrice: 1234567.5, Price: 1234567.5, Total: 12345678.9 };
    await route.fulfill({ json: lines.map((one) => ({ ...one, ...prices })) });
  });
  await visit(page, editor);
  const bill = page.locator('.divItemsEditTable');
  const rightOf = async (one: Locator) => {
    const { x = NaN, width = NaN } = (await one.boundingBox()) ?? {};
    return x + width;
  };
  const total = bill.getByRole('cell', { name: '12,345,678.90' }).first();
  await total.waitFor();
  // The browser limits this to the furthest possible position. If the total then still ends
  // outside the bill, part of it can never be scrolled into view.
  await bill.evaluate((box) => (box.scrollLeft = 9999));
  expect(await rightOf(total)).toBeLessThanOrEqual(await rightOf(bill));
  const overflow = () => bill.evaluate((box) => getComputedStyle(box).overflowX);
  expect(await overflow()).toBe('auto');
  // The head stays in view where nothing scrolls sideways.
  await page.setViewportSize({ width: 1600, height: 800 });
  await expect.poll(overflow).toBe('visible');
});

test('the quantity is marked by the figures that show, and overbooking raises its question', async () => {
  const page = await openPage(`/${editor}`);
  await page.route(/Items\/Avail/, (route) => {
    // The same item has 2 left with proposals and 50 without. A quantity of 50 thus just uses up
    // the stock at first and is too much once the box is checked.
    const Inventory = route.request().url().includes('inclproposed=true') ? 2 : 50;
    return route.fulfill({ json: [{ CalcDay: '2030-05-06T00:00:00', Inventory }] });
  });
  const asked = watchPaths(page, /Avail/);
  await pick(page, 'Haze machine');
  expect(asked).toEqual([
    expect.stringMatching(
      /\/27\?startdate=[\d-]+T08:00:00&enddate=[\d-]+T18:30:00&stock=1&inclproposed=false$/,
    ),
  ]);
  await field(page, 'Item Quantity').fill('50');
  await pane(page).getByText('nothing will be left').waitFor();
  await field(page, 'Include Proposals').check();
  await pane(page).getByText('not enough available').waitFor();

  // Booked, but not saved with its price yet: nothing in the pane may move under the eyes.
  const release = await holdBack(page, /Items\/SaveLine/);
  // The wait begins before the click, or a quick request could be over before anyone listens for
  // it. Once it resolves, SaveLine is under way with its answer held back.
  const saving = page.waitForRequest(/Items\/SaveLine/);
  await button(page, 'Save').click();
  await saving;
  expect(await pane(page).getByText('not enough available').isVisible()).toBe(true);
  expect(await button(page, 'Delete').count()).toBe(0);
  release();
  await pane(page).getByText('“Haze machine” is overbooked.').waitFor();
});

test('a changed quantity counts once, also where the answer to its first Save was lost', async () => {
  const page = await openPage(`/${editor}`, { mayFail: ['Items/Book'] });
  await line(page, 'XLR cable').click();
  await field(page, 'Item Quantity').fill('17');
  await loseAnswers(page, /Items\/Book/, { times: 1 });
  await button(page, 'Save').click();
  await pane(page).getByText('It may have been saved all the same.').waitFor();
  // The first Save may have reached the server although its answer was lost. Adding the difference
  // once more would overshoot: from 10 to 17 it would end at 24.
  await pressAndClose(page, 'Save');
  await expect.poll(() => cellsOf(page, 'XLR cable')).toContain('17');
});

test('after a failure or refusal the input stays, and no second Save doubles a quantity', async () => {
  const page = await openPage(`/${editor}`, {
    server: { fail: 'ReferenceList' },
    mayFail: ['ReferenceList', 'Items/SaveLine', 'BillOfItems'],
  });
  const sent = watchBodies(page);
  await pick(page, 'Lumo Wash 19');
  await pane(page).getByRole('alert').waitFor();
  expect(await button(page, 'Save').count()).toBe(0);
  await tellServer(page, 'fail=Items/SaveLine');
  await button(page, 'Try again').click();

  await field(page, 'Item Quantity').fill('4');
  await field(page, 'Price (€)').fill('1');
  await button(page, 'Save').click();
  await pane(page).getByText('told to fail').waitFor();
  // The line is in the bill although saving its price failed, so the booking itself went through
  // and must not be repeated.
  await page.locator('.divItemsEditTable').getByText('Lumo Wash 19').waitFor();
  await tellServer(page, 'fail=');
  await button(page, 'Save').click();
  await pane(page).getByText('below half the base price').waitFor();
  await field(page, 'Item Quantity').fill('5');
  await field(page, 'Price (€)').fill('30');
  await pressAndClose(page, 'Save');
  await expect.poll(() => cellsOf(page, 'Lumo Wash 19')).toContain('150.00');
  // Bodies without a quantity are dropped, while the 0 is kept, as ?? passes over null and
  // undefined only. The bookings add up to the 5 wanted: 4 at first, 0 on the retry, and 1 for the
  // raise from 4 to 5. Five at 30 make the 150.00 above.
  expect(sent().flatMap((body) => (body as { Quantity?: unknown }).Quantity ?? [])).toEqual(['4', 0, 1]);

  await line(page, 'Digital desk').click();
  await button(page, 'Delete').click();
  await pane(page).getByText('This line is locked.').waitFor();
  await pressAndClose(page, 'Cancel');

  // An accessory opens too, and has its group's name looked up.
  await line(page, 'XLR cable').click();
  await pane(page).getByText('Main room').waitFor();
  // Here the deletion succeeds and only the bill cannot be loaded anew. The dialog closes all the
  // same, and the tree stays usable beside the offer to try again.
  await tellServer(page, 'fail=BillOfItems');
  await pressAndClose(page, 'Delete');
  await button(page, 'Try again').waitFor();
  await treeItem(page, 'Lumo Wash 19').waitFor();
});

test('saved filters that could not be loaded are tried again beside the tree', async () => {
  const page = await openPage(`/${editor}`, { server: { fail: 'UserFilter' }, mayFail: ['UserFilter'] });
  await treeItem(page, 'Sound').waitFor();
  await tellServer(page, 'fail=');
  await button(page, 'Try again').click();
  await button(page, 'Filter').waitFor();
  await page.getByRole('alert').waitFor({ state: 'detached' });
});

test.each([
  ['6.0', 'Item selection', 'Book item', 'book'],
  ['6.6', 'Item', 'Add Item', 'Book'],
])(
  'on a phone in %s the side panel books, and the back button sends nothing',
  async (api, opener, heading, type) => {
    const page = await openPage(`/V${api}/${editor}`, { size: 'small', server: { api } });
    const sent = watchBodies(page);
    await line(page, 'Aurel 12').waitFor();
    expect(await page.getByRole('searchbox').isVisible()).toBe(false);
    const asked = watchPaths(page, /items\/list|LineItemDetails/i);
    await button(page, opener).click();
    await pick(page, 'Haze machine');
    await pane(page).getByRole('heading', { name: heading }).waitFor();
    await pressAndClose(page, 'Back');
    expect(sent()).toEqual([]);
    expect(asked).toEqual([
      `items/list?searchtext=Haze machine&style=Tree&type=${type}`,
      'Items/LineItemDetails/?idst=27&idjob=1',
    ]);

    await button(page, opener).click();
    // Clicked without a new search, so the side panel has to have kept the one from before the
    // Back.
    await treeItem(page, 'Haze machine').click();
    await field(page, 'Item Quantity').fill('');
    await pressAndClose(page, 'Save');
    await line(page, 'Haze machine').waitFor();

    // The line's own group is not among the choices.
    await page.route(/GetLineItemFormData/, (route) =>
      route.fulfill({ json: { GroupSelection: [{ Id: 2, Caption: 'Foyer' }] } }),
    );
    await line(page, 'Aurel 12').click();
    await field(page, 'Item Quantity').fill('3');
    // A booking in another group would leave the line where it is.
    expect(await pane(page).getByRole('combobox').count()).toBe(0);
    await pressAndClose(page, 'Save');
    // The emptied quantity is booked as one piece. The line is lowered from 4 to 3, which posts
    // -1, and it keeps its own group 1 although the form data offer only group 2.
    expect(sent()).toEqual([
      { IdStockType2JobGroup: '1', Quantity: '1', IdStockType: 27, ...ofJob },
      { IdStockType2JobGroup: '1', Quantity: -1, IdStockType: 2, ...ofJob },
    ]);
  },
);

test('on a phone the tapped item or line stays in view, marked, until its form is there', async () => {
  const page = await openPage(`/${editor}`, { size: 'small' });
  await button(page, 'Item').tap();
  await search(page, 'Lumo');
  for (const row of [treeItem(page, 'Lumo Wash 19'), line(page, 'Aurel 12')]) {
    const release = await holdBack(page, /LineItemDetails/);
    await row.tap();
    // Both locators must match the same element, so the mark has to sit on the very row that was
    // tapped while its details are held back.
    await row.and(page.locator('.isOpening')).waitFor();
    release();
    await pane(page).waitFor();
    await treeItem(page, 'Lumo Wash 19').waitFor({ state: 'hidden' });
    await pressAndClose(page, 'Back');
    // Closing returns the focus to where the user came from: to the button that opened the panel
    // in the first round, to the line in the second.
    expect(await page.locator(':focus').innerText()).toMatch(/^Item|Aurel 12/);
  }
});

test('a sales job has its own catalogue, and a job without the right leads back', async () => {
  const page = await openPage('/#/activity');
  await page.locator('[data-row]').first().waitFor();
  const trees = watchPaths(page, /items\/list/i);
  await visit(page, '/project/91/job/195/items');
  await treeItem(page, 'Light').click();
  await treeItem(page, 'Control').click();
  await treeItem(page, 'Haze machine').waitFor();
  await search(page, 'sub');
  await treeItem(page, 'Aurel sub 15').waitFor();
  // A request that lacks the type or the filter gives undefined here, so the comparison fails for
  // it too and not only for a wrong type.
  expect(trees.map((request) => /type=(\w+).*IdUserFilter=0/.exec(request)?.[1])).toEqual(
    Array(3).fill('BookSales'),
  );

  // The word boundary keeps the route to job 1; without it Details/195 would match as well.
  await page.route(/Jobs\/Details\/1\b/, async (route) => {
    const json = (await (await route.fetch()).json()) as object;
    await route.fulfill({ json: { ...json, AllowItemEdit: false } });
  });
  await visit(page, editor);
  await page.waitForURL(/job\/1$/);
  // Going back reaches job 195 only if the redirect took the editor's place in the history.
  // Otherwise the editor would open again and send the user forward once more.
  await page.goBack();
  await page.waitForURL(/job\/195\/items$/);
});

test('a script sees each pane before it shows, and can keep an answer to itself', async () => {
  const page = await openPage(`/${editor}`);
  const sent = watchBodies(page);
  await line(page, 'Aurel 12').waitFor();
  // The handle keeps pointing to the array inside the page, so each jsonValue reads what the hooks
  // have added by then.
  const calls = await page.evaluateHandle(() => {
    type Controller = Record<'itemDetailModel' | 'freeLineDetails', { Caption: string }> & {
      itemNewAdded: boolean;
    };
    const calls: unknown[] = [];
    // push returns the new length, which is never below 0, so this notes the outcome and always
    // returns false. That tells the page to leave the answer to the script.
    const keep = (_controller: Controller, { Success }: { Success: boolean }) => calls.push(Success) < 0;
    Object.assign(window, {
      customJobItemEditControllerBeforeShowModal: (controller: Controller) =>
        calls.push(`${controller.itemDetailModel.Caption} ${controller.itemNewAdded}`),
      customJobItemEditControllerBeforeShowFreeLineModal: (controller: Controller) =>
        calls.push(controller.freeLineDetails.Caption),
      customJobItemEditControllerAfterSaveItem: keep,
      customJobItemEditControllerAfterSaveFreeLine: keep,
    });
    return calls;
  });
  const saveUntil = async (count: number) => {
    await button(page, 'Save').click();
    await expect.poll(async () => (await calls.jsonValue()).length).toBe(count);
  };

  await line(page, 'Aurel 12').click();
  await field(page, 'Item Quantity').fill('5');
  await saveUntil(2);
  await saveUntil(3);
  // The dialog stays open after the first Save, but its quantity is booked: from 4 to 5 posts 1,
  // and the second Save has nothing left to add and posts 0.
  expect(sent()).toMatchObject([{ Quantity: 1 }, { Quantity: 0 }]);
  await pressAndClose(page, 'Cancel');

  await line(page, 'Gaffer tape').click();
  await field(page, 'Name').fill('');
  await saveUntil(5);
  expect(await calls.jsonValue()).toEqual([
    'Aurel 12 loudspeaker false',
    true,
    true,
    'Gaffer tape, black',
    false,
  ]);
  // The refusal of the empty name reached the script, so the page itself must show no alert and
  // leave the dialog open.
  expect([await pane(page).count(), await page.getByRole('alert').count()]).toEqual([1, 0]);
});
