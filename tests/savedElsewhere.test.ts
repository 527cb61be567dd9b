/*
 * Checks when the app says in words that something was saved: if the screen shows no trace of it,
 * but not if the new entry is in sight or an entry was deleted. A table gives each case a path, a
 * day offset and a function that fills in the form. The common test then saves, looks for the
 * message with that day, and sends it away with a click elsewhere.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { day } from '../demo/dates';
import { block, button, enter, isGone, press } from './support/find';
import { openPage } from './support/page';
import { jobs, scan } from './support/scanning';

const form = (page: Page): Locator => page.getByRole('dialog');
/**
 * Only a status that begins with Saved, after blanks, matches. The message of a repair begins with
 * Service and needs a locator of its own.
 */
const told = (page: Page): Locator => page.getByRole('status').filter({ hasText: /^\s*Saved/ });
/** As a user with British dates reads it. */
const written = (offset: number): string =>
  new Date(day(offset)).toLocaleDateString('en-GB', { dateStyle: 'medium' });

/**
 * Save is looked for inside the dialog, and the function returns once that has closed, so callers
 * can look at the screen behind it.
 */
async function save(page: Page): Promise<void> {
  await button(form(page), 'Save').click();
  await form(page).waitFor(isGone);
}

async function addToTimeCard(page: Page, kind: string, offset: number): Promise<void> {
  await button(block(page, kind), 'Add').first().click();
  await enter(form(page), 'Date', written(offset));
}

async function addActivity(page: Page, name: string): Promise<void> {
  await press(page, 'Add');
  await form(page).getByLabel('Name', { exact: true }).fill(name);
}

async function addState(page: Page, offset: number): Promise<void> {
  await press(page, 'Add Resource Status');
  await enter(form(page), 'Start Date', written(offset));
  await enter(form(page), 'End Date', written(offset));
}

// Where the function sets a date, its offset must equal the third entry, from which the expected
// message is made: -3 in both places for the expense.
test.each<[what: string, path: string, offset: number, fill: (page: Page) => Promise<void>]>([
  ['an expense', '/#/timetracking', -3, (page) => addToTimeCard(page, 'Travel Expenses', -3)],
  ['a recording', '/#/timetracking', -3, (page) => addToTimeCard(page, 'Recordings', -3)],
  ['a qualification', '/#/timetracking', -3, (page) => addToTimeCard(page, 'Qualifications', -3)],
  ['an absence', '/#/calendar', 70, (page) => addState(page, 70)],
  [
    'an activity for a colleague',
    '/#/activity',
    0,
    async (page) => {
      await addActivity(page, 'Fetch the van');
      // Index 2 is the third option. The date is left as the form gives it, so offset 0 expects
      // today's.
      await form(page).locator('[data-serialize=IdUser]').selectOption({ index: 2 });
    },
  ],
  [
    'an activity moved to another month',
    '/#/calendar',
    70,
    async (page) => {
      await page
        .locator('.bar')
        .getByRole('button', { name: /guest list|light plot/ })
        .first()
        .click();
      await enter(form(page), 'Start Date', written(70));
      await enter(form(page), 'End Date', written(70));
    },
  ],
])('%s that the screen does not show is said to be saved, until the user goes on', async (...given) => {
  const [, path, offset, fill] = given;
  const page = await openPage(path, { size: 'small' });
  await button(page, /^Add/).first().waitFor();
  const title = page.locator('#headLine');
  const before = await title.innerText();
  await fill(page);
  await save(page);
  await told(page)
    .getByText(`Saved for ${written(offset)}`)
    .waitFor();
  // An unchanged headline means that the save has not moved the screen to the saved day.
  expect(await title.innerText()).toBe(before);
  await title.click();
  await told(page).waitFor(isGone);
});

test('nothing is said of what shows, or of a deletion', async () => {
  const page = await openPage('/#/timetracking');
  const expenses = block(page, 'Travel Expenses');
  await addToTimeCard(page, 'Travel Expenses', 0);
  await save(page);
  // count doesn't wait. Without this line, 0 messages could just mean that the answer is still to
  // come.
  await expenses.locator('.justSaved').waitFor();
  expect(await told(page).count()).toBe(0);
  await expenses.locator('.entry').getByRole('button').first().click();
  await press(page, 'Delete');
  await form(page).waitFor(isGone);
  expect(await told(page).count()).toBe(0);
});

test('a repair that is noted while loading is said to be saved, until the next scan', async () => {
  const page = await openPage(`/#/load/job/${jobs.toLoad.IdJob}`);
  await page.getByRole('table', { name: 'Item Name' }).waitFor();
  await press(page, 'Settings', 'Service');
  await scan(page, '116-053');
  await press(page, 'Save');
  const last = page.getByRole('status').getByText('Service saved: XLR cable 10 m');
  await last.waitFor();
  await press(page, 'Service');
  await scan(page, '107-022');
  await last.waitFor(isGone);
});
