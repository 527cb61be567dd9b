/*
 * Drives a page of long tables in a browser and checks which rows exist, where they stand and
 * which one has the focus. The helpers find a row by its exact accessible name and read its
 * rounded distance from the top of the window. Rows are drawn and put in order some time after a
 * scroll, so the tests wait or poll before they compare. The numbers rest on rows 36 pixels high:
 * a scroll to 36,000 brings up Row 1000.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { componentPage } from './support/componentPage';

const openPage = componentPage('tests/support/pages/tablesPage.ts');

const tableOf = (page: Page, name: string) => page.getByRole('table', { name });
const rowOf = (table: Locator, number: number) =>
  table.getByRole('button', { name: `Row ${number}`, exact: true });
const topOf = async (row: Locator) => Math.round((await row.boundingBox())?.y ?? NaN);
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent.trim());
const scrollPage = (page: Page, top: number) => page.evaluate((top) => scrollTo(0, top), top);
const reload = (page: Page, from: number, length: number) =>
  page.evaluate(({ from, length }) => window.reloadRows(from, length), { from, length });

/**
 * Cuts "Row " off each text and wants the numbers strictly rising in document order, so a row
 * drawn twice fails too. Without rows the answer is true, hence the wait for a row before this is
 * asked.
 */
async function isInOrder(table: Locator): Promise<boolean> {
  const numbers = (await table.getByRole('button').allTextContents()).map((text) => Number(text.slice(4)));
  return numbers.every((number, position) => position === 0 || number > (numbers[position - 1] ?? NaN));
}

test('scrolling reuses the rows unmoved but for the focused one; rest or a key brings their order back', async () => {
  const page = await openPage('/');
  const jobs = tableOf(page, 'Jobs');
  await rowOf(jobs, 2).focus();
  await scrollPage(page, 36_000);
  await rowOf(jobs, 1000).waitFor();
  expect(await focused(page)).toBe('Row 2');
  await expect.poll(() => isInOrder(jobs)).toBe(true);

  // In one go, so that the time of rest cannot come between.
  const orders = await jobs.evaluate(async (table) => {
    const elements = () => [...table.querySelectorAll('button')];
    // The browser sends the scroll event with a later frame, so a listener added after `scrollBy`
    // still hears it.
    const scrollOn = async () => {
      scrollBy(0, 360);
      await new Promise((resolve) => addEventListener('scroll', resolve, { once: true }));
    };
    // From the first of two fast steps on, more rows are drawn ahead.
    await scrollOn();
    const before = elements();
    const read = () => ({
      isUnmoved: elements().every((element, position) => element === before[position]),
      texts: elements().map((element) => element.textContent),
    });
    await scrollOn();
    const scrolled = read();
    // The event is dispatched synchronously and the rows are read right after it, so their order
    // must be back before the key's handlers return.
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Shift', bubbles: true }));
    return { scrolled, afterKey: read() };
  });
  const sorted = [...orders.scrolled.texts].sort((one, other) => +one.slice(4) - +other.slice(4));
  expect(sorted.length).toBeLessThan(40);
  expect(orders.scrolled.isUnmoved).toBe(true);
  // Shows that the reuse did leave rows out of order; otherwise the check after the key would
  // prove nothing.
  expect(orders.scrolled.texts).not.toEqual(sorted);
  expect(orders.afterKey.texts).toEqual(sorted);

  await scrollPage(page, 35_700);
  await rowOf(jobs, 990).waitFor();
  await expect.poll(() => isInOrder(jobs)).toBe(true);

  for (const [key, number] of [
    ['ArrowDown', 3],
    ['End', 4999],
    ['ArrowUp', 4998],
    ['Shift+Tab', 4997],
    ['Home', 0],
    ...Array.from({ length: 9 }, (_, index) => ['ArrowDown', index + 1] as const),
    // The tenth opens nothing.
    ['ArrowDown', 11],
    ['ArrowUp', 9],
  ] as const) {
    // The focus is still on Row 2, far above the window, so the first step must lead to 3 and
    // scroll back there. Row 10 is passed over both ways, from 9 to 11 and back to 9.
    await page.keyboard.press(key);
    expect(await focused(page)).toBe(`Row ${number}`);
    const top = await topOf(rowOf(jobs, number));
    expect(top, `${key} shows its row`).toSatisfy((top: number) => top > 52 && top < 800);
  }
});

test('a reload leaves place and focus alone, in the window and in a pane', async () => {
  const page = await openPage('/');
  const jobs = tableOf(page, 'Jobs');
  await rowOf(jobs, 0).waitFor();
  await scrollPage(page, 3600);
  await rowOf(jobs, 105).focus();
  const top = await topOf(rowOf(jobs, 105));
  // Rows come in front, go, and come again.
  for (const from of [-500, 90, 0]) {
    // From -500 puts 500 rows in front, and from 90 takes rows 0 to 89 away. Row 105 is in all
    // three loads, so it must keep its place on the screen.
    await reload(page, from, 5000);
    expect(await topOf(rowOf(jobs, 105))).toBe(top);
    expect(await focused(page)).toBe('Row 105');
  }

  await page.keyboard.press('Enter');
  const details = tableOf(page, 'Details');
  await rowOf(details, 0).press('End');
  const topInPane = await topOf(rowOf(details, 4999));
  // Rows 50 to 4999 are left, so the focused last row is still the last.
  await reload(page, 50, 4950);
  expect(await topOf(rowOf(details, 4999))).toBe(topInPane);
  const head = details.getByRole('row').first();
  const scroller = details.locator('..');
  expect(await topOf(head), 'no rows show above the head').toBe(await topOf(scroller));
  await page.keyboard.press('Escape');
  await expect.poll(() => focused(page)).toBe('Row 105');

  // Enter must not open another record in place of one that is gone.
  await reload(page, 106, 5000);
  expect(await page.locator('button:focus').count()).toBe(0);
});

test('rows show wherever their table comes into view, and grow with the text', async () => {
  const page = await openPage('/');
  const times = tableOf(page, 'Times');
  // Far below the window, and yet there for the Tab key.
  await rowOf(times, 0).waitFor();

  await page.getByRole('button', { name: 'Jobs' }).click();
  await page.setViewportSize({ width: 1280, height: 2000 });
  await rowOf(times, 48).waitFor();

  // What stands above a table may go without any scrolling.
  await times.evaluate((table) => {
    // Otherwise the browser itself could adjust the scroll position as the table moves up by 3600
    // pixels, which is 100 rows.
    document.documentElement.style.overflowAnchor = 'none';
    table.style.marginTop = '-3600px';
  });
  await rowOf(times, 140).waitFor();

  await page.evaluate(() => (document.documentElement.style.fontSize = '200%'));
  // At twice the text size a row is 72 pixels high, so those 3600 pixels now hold 50 rows instead
  // of 100.
  await rowOf(times, 50).waitFor();
  expect((await topOf(rowOf(times, 51))) - (await topOf(rowOf(times, 50)))).toBe(72);
});
