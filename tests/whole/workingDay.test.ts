/*
 * Follows one project through a working day on three pages that share a demo server: the office
 * plans it, the rigger confirms and clocks in on a phone, and the warehouse scans the items out.
 * The helpers above the test each do one person's step and wait for its visible result, because
 * the next step starts from the screen and the data that the last one left. Their order is
 * therefore fixed. Afterwards the office and the phone look up what the others did, in
 * availability, calendar, time recording, costs and status.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { makeData } from '../../demo/data';
import { day } from '../../demo/dates';
import { found } from '../../demo/feature';
import { answerQuestion, bars } from '../support/calendar';
import { block, button, field, isGone, press, search, tab, visit } from '../support/find';
import { hashOf, openPage } from '../support/page';
import { jobTab } from '../support/project';
import { functionRow } from '../support/resources';
import { isAtRest } from '../support/routes';
import { field as codeField, scan, shows } from '../support/scanning';

/**
 * The phone, the warehouse and the calendar find the project by this name, so no project of the
 * demo data may share it.
 */
const project = 'Lantern parade';
/**
 * The id opens the item's page, the name finds it in lists, and the code is what the scanner
 * reads.
 */
const item = { id: 53, name: 'XLR cable 10 m', code: '116-053' };
/** The last of the staff is planned nowhere, and has no right but that to his time card. */
const rigger = found(makeData(1).accounts.at(-1)).user;

const pane = (page: Page) => page.getByRole('dialog');

/** From this midnight until tomorrow evening, so that it runs at whatever hour the test does. */
async function createProject(office: Page): Promise<void> {
  // The date fields take only the first ten characters of what `day` gives, the date without its
  // time. The end time stays as the form offers it.
  await visit(office, '/projects');
  await button(office, 'Create Project').click();
  await pane(office).getByLabel('Project Name').fill(project);
  await pane(office).getByLabel('Start Date').fill(day(0).slice(0, 10));
  await pane(office).getByLabel('Start time').fill('00:00');
  await pane(office).getByLabel('End Date').fill(day(1).slice(0, 10));
  await button(office, 'Save').click();
  // The address has a number only once the project is saved, and the test reads it right after
  // this.
  await office.waitForURL(/#\/project\/\d+$/);
}

/**
 * Starts on the job's page. The quantity, the days and the price give the sum awaited below: 3 × 2
 * × 50 = 300.00.
 */
async function bookItems(office: Page): Promise<void> {
  await tab(office, 'Items').click();
  await button(office, 'Edit').click();
  await button(office.locator('aside'), 'Sound').waitFor();
  await search(office, item.name);
  await button(office.locator('aside'), item.name).click();
  await pane(office).getByLabel('Item Quantity').fill('3');
  await pane(office).getByLabel('Days', { exact: true }).fill('2');
  await pane(office).getByLabel('Price (€)', { exact: true }).fill('50');
  await button(office, 'Save').click();
  await office.getByRole('row', { name: item.name }).getByText('300.00').waitFor();
  // Leads out of the item list and back to the job, where `planRigger` expects the tabs.
  await office.getByRole('heading', { level: 1 }).getByRole('link').click();
}

/**
 * The function has to be saved first, since the person is then assigned to it. The days, hours and
 * rate entered here go into the resource costs that the test checks at the end.
 */
async function planRigger(office: Page): Promise<void> {
  await tab(office, 'Staff/Vehicles').click();
  await button(office, 'Edit').click();
  await button(office, 'Add').click();
  await field(office, 'IdResourceFunction').selectOption('Rigger');
  await field(office, 'IdResourceRate').selectOption('Weekend');
  await field(office, 'DaysInAction').fill('2');
  await field(office, 'HoursInAction').fill('3');
  await button(office, 'Save').click();
  await button(office, 'Assign').click();
  await search(office, rigger.UserDisplayName);
  await pane(office).getByRole('button', { name: rigger.UserDisplayName }).click();
  await office.getByLabel(`Status: ${rigger.UserDisplayName}`).waitFor();
}

async function confirmAndClockIn(phone: Page): Promise<void> {
  const asked = phone.getByRole('list', { name: 'Important' }).getByRole('listitem');
  const allocation = asked.filter({ hasText: project });
  await allocation.getByRole('button', { name: 'Rigger' }).tap();
  // Not awaited, because the question only comes with the tap below. Waiting for it here would
  // hold up the very tap that raises it.
  void answerQuestion(phone, 'accept');
  await button(phone, 'Confirm').tap();
  await allocation.waitFor(isGone);

  // The phone has to offer the project as ticked before the arrival is recorded.
  await phone.getByRole('checkbox', { name: project, checked: true }).waitFor();
  await button(phone, 'Arrival').tap();
  await button(phone, /^Departure/).waitFor();
}

async function scanOut(warehouse: Page, idJob: string): Promise<void> {
  await codeField(warehouse).waitFor();
  await scan(warehouse, `J${idJob}`);
  await press(warehouse, 'Load Job');
  // Three are booked and none is scanned yet, hence "3 0" before the name.
  await warehouse.getByRole('row', { name: `3 0 ${item.name}` }).waitFor();
  // One scan for each of the three pieces. With fewer the job would not be reported as complete.
  await scan(warehouse, item.code, item.code, item.code);
  await shows(warehouse, 'Everything is complete.');
  await warehouse.getByLabel('Check out').check();
  await press(warehouse, 'Finalize');
  await warehouse.getByRole('row', { name: new RegExp(`Out .* ${project}`) }).waitFor();
}

/** How many of the item are free today, tomorrow and the day after. A new project is a proposal. */
async function availability(office: Page): Promise<number[]> {
  await visit(office, `/items/${item.id}`);
  const table = block(office, 'Availability');
  // `all()` does not wait for rows, so the first cell has to be there before they are counted.
  await table.getByRole('cell').first().waitFor();
  await office.getByLabel('Include Proposals').check();
  await office.waitForFunction(isAtRest);
  // Leaves out the heading and takes three days. The second cell of each holds the number.
  const rows = (await table.getByRole('row').all()).slice(1, 4);
  return Promise.all(rows.map(async (row) => Number(await row.getByRole('cell').nth(1).innerText())));
}

/**
 * Does not wait: while the row is missing it gives an empty list, so the first call has to be
 * polled.
 */
const planLine = (office: Page, name: RegExp) =>
  office.getByRole('row', { name }).getByRole('cell').allInnerTexts();

test('what office, rigger and warehouse do in a day, each finds again', async () => {
  const office = await openPage('/#/');
  // Taken before the project exists, as the measure for the comparison after the scan.
  const [today = 0, tomorrow = 0, afterwards] = await availability(office);

  await createProject(office);
  const projectHash = hashOf(office);
  await jobTab(office, 1).click();
  await office.waitForURL(/job\/\d+$/);
  const jobHash = hashOf(office);
  await bookItems(office);
  await planRigger(office);

  const phone = await openPage('/#/', { beside: office, user: rigger.UserName, size: 'small' });
  await confirmAndClockIn(phone);
  const warehouse = await openPage('/#/barcodescan', { beside: office });
  // The job's id is the last part of its address: a hash that ends in `job/34` gives 34, scanned
  // as `J34`.
  await scanOut(warehouse, found(jobHash.split('/').at(-1)));

  // The project covers today and tomorrow. If 40 were free on each day, 37, 37 and 40 would be
  // now: pieces that are both booked and checked out count once, and the day after is untouched.
  expect(await availability(office)).toEqual([today - 3, tomorrow - 3, afterwards]);

  await visit(phone, '/calendar');
  await button(phone, 'Next month').waitFor();
  await bars(phone, `${project}, Confirmed`).first().waitFor();
  await visit(office, '/calendar');
  await office.locator('.bar').getByRole('link', { name: project }).first().click();
  await expect.poll(() => hashOf(office)).toBe(projectHash);

  await tab(office, 'Time Recording').click();
  await office.getByRole('row', { name: rigger.UserDisplayName }).getByText('On site').waitFor();
  await tab(office, 'Cost Planner').click();
  // The columns are price, cost and margin: 105 of 300 is 35 %, which leaves 65 %. For the
  // resources, 690 of 1,150 is 60 %, which leaves 40 %.
  await expect.poll(() => planLine(office, /^Items/)).toEqual(['300.00 €', '105.00 €', '65.00 %']);
  expect(await planLine(office, /^Resources/)).toEqual(['1,150.00 €', '690.00 €', '40.00 %']);

  await jobTab(office, 1).click();
  // The office has not set this status itself at any point of the test.
  await expect.poll(() => office.getByLabel('Status').locator(':checked').innerText()).toBe('On site');
  await tab(office, 'Staff/Vehicles').click();
  await functionRow(office, 'Rigger').click();
  await office.getByRole('row', { name: rigger.UserDisplayName }).getByText('Confirmed').waitFor();
});
