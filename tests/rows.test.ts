/*
 * Drives the app in a browser and looks at how rows are marked: after a save, while the target of
 * a tap is loading, and where a list stands after a search. What is painted decides, by way of
 * computed colours, boxes and the element at a point. Requests are held back before the tap that
 * causes them, so that the state in between lasts long enough to be measured.
 */
import { expect, test } from 'vitest';
import { day } from '../demo/dates';
import { enter, field, isGone, press, tab } from './support/find';
import { openPage } from './support/page';
import { holdBack } from './support/requests';

test.each([
  { path: 'activity', size: 'large' },
  { path: 'activity', size: 'small' },
  { path: 'address/1001', size: 'large' },
  { path: 'dashboard', size: 'small' },
] as const)('a row that was saved comes into view and is marked for a moment: %o', async ({ path, size }) => {
  const page = await openPage(`/#/${path}`, { size, server: { delay: 100 } });
  // A locator is looked up anew at each use, so this one serves for the marks of both saves.
  const row = page.locator('.justSaved').first();
  if (path === 'address/1001') await tab(page, 'Activities').click();
  if (path !== 'dashboard') {
    await press(page, 'Add');
    await enter(page, 'Start Date', day(60).slice(0, 10));
  } else {
    // The whole row: a second try of the click would leave all but the text that it aims at below the window.
    await page.getByRole('listitem').filter({ hasText: 'Quotation for' }).first().click();
  }
  await field(page, 'Caption').fill('Order new straps');
  await press(page, 'Save');
  await row.waitFor();
  expect(await row.innerText()).toContain('Order new straps');
  // True if the row, or something inside it, lies on top at the row's centre. Outside the window
  // elementFromPoint gives null, and contains(null) is false: a row 40 high at y 900 in a window
  // 800 high has its centre at 920 and doesn't count.
  const isInView = () =>
    row.evaluate((element) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    });
  await expect.poll(isInView).toBe(true);
  // Or it would be marked again when its section is folded and unfolded.
  await row.waitFor(isGone);

  // Also where the row shows nothing of what was changed.
  await page
    .getByRole(size === 'large' ? 'row' : 'listitem')
    .getByText('Order new straps')
    .first()
    .click();
  // Only the text changes here. The first mark had to go before this save, or the wait below would
  // be met by it.
  await page.getByRole('textbox', { name: 'Text', exact: true }).fill('Two of each');
  await press(page, 'Save');
  await row.waitFor();
  expect(await row.innerText()).toContain('Order new straps');
});

test.each(['large', 'small'] as const)(
  'the row that was tapped last stays marked until its screen is there, %s',
  async (size) => {
    const page = await openPage('/#/addressbook', { size });
    const rows = page.getByRole(size === 'large' ? 'row' : 'listitem');
    const row = rows.filter({ hasText: 'Bühler Treuhand' }).first();
    const colorOf = () =>
      row.evaluate((element) => getComputedStyle(element.querySelector('.row') ?? element).backgroundColor);
    const before = await colorOf();
    await holdBack(page, /addresses\/details/i);
    await row.getByRole('link').click();
    // The pointer leaves the row, as a hover colour could pass for the mark.
    await page.mouse.move(0, 0);
    // A poll would be content with a short flash. After half a second the colour must still
    // differ.
    await page.waitForTimeout(500);
    expect(await colorOf()).not.toBe(before);

    await rows.filter({ hasText: 'Baumann' }).first().getByRole('link').click();
    await page.mouse.move(0, 0);
    expect(await colorOf()).toBe(before);
  },
);

test.each([
  { path: 'project/1/job/1', section: 'Staff/Vehicles', opens: /Resources\/Details/ },
  { path: 'timetracking', opens: /TimeCard\/GetFormData/ },
])('a tapped row is marked until its pane is there: $path', async ({ path, section, opens }) => {
  const page = await openPage(`/#/${path}`, { size: 'small' });
  if (section) await press(page, section);
  const tapped = page.locator('button.row').first();
  const colorOf = () => tapped.evaluate((element) => getComputedStyle(element).backgroundColor);
  const before = await colorOf();
  const open = await holdBack(page, opens);
  await tapped.tap();
  await expect.poll(colorOf).not.toBe(before);
  open();
  await page.getByRole('dialog').waitFor();
  await expect.poll(colorOf).toBe(before);
});

test.each(['addressbook', 'activity'])(
  'what a search finds shows from its first row, at %s',
  async (path) => {
    const page = await openPage(`/#/${path}`);
    if (path === 'activity') {
      await press(page, 'Add');
      await page.getByRole('dialog').getByRole('button', { name: 'Edit' }).first().click();
    }
    const rows = page.locator(path === 'activity' ? '[role=dialog] [data-row]' : '[data-row]');
    const firstRow = rows.and(page.locator('[data-row="0"]'));
    await firstRow.waitFor();
    // Each try brings the last rendered row into view, until the list has dropped row 0 from the
    // page.
    const scroll = async () => {
      await rows.last().evaluate((row) => row.scrollIntoView());
      return firstRow.count();
    };
    await expect.poll(scroll).toBe(0);
    // Listening starts before the typing, or a quick answer would be missed.
    const answer = page.waitForResponse(/searchtext=ag/i);
    await page.getByRole('searchbox').fill('ag');
    await answer;
    await expect.poll(() => firstRow.boundingBox().then((box) => box?.y)).toBeGreaterThan(0);
  },
);
