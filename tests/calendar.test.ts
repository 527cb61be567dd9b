/*
 * Works through the calendar: paging months, keeping resource states, answering allocations, and
 * what the older versions do differently. Dates are counted in months from the current one, so the
 * tests do not depend on the day they run. Most tests open a page, find an entry by its caption,
 * act in its dialog and then look at the bars again. Where it matters what was sent, a list of
 * request paths is collected from a chosen moment on and compared at the end, so it has to be
 * started after the steps that should not count.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { answerQuestion, bars, gatherBars } from './support/calendar';
import { button, isGone } from './support/find';
import { hashOf, openPage, tellServer } from './support/page';
import { holdBack, watchPaths } from './support/requests';

const stateDialog = (page: Page) => page.locator('#modalResourceState');
const allocationDialog = (page: Page) => page.locator('#modalDashboardResource');

/** A day of the month that lies so many months from this one. */
const dayIn = (months: number, day = 1) =>
  new Date(new Date().getFullYear(), new Date().getMonth() + months, day);
/**
 * The button that names the month on show, written out with its year. Waiting for it proves which
 * month has been reached, and pressing it opens the picker.
 */
const title = (page: Page, month: Date) =>
  button(page, month.toLocaleDateString('en-GB', { month: 'long', year: 'numeric' }));

/**
 * A date is typed as day, month and year. Playwright's fill leaves the focus in the field, so the
 * blur is needed for whatever the page does with a finished entry.
 */
async function type(page: Page, label: string, text: string | Date): Promise<void> {
  const input = page.getByRole('textbox', { name: label });
  await input.fill(typeof text === 'string' ? text : text.toLocaleDateString('en-GB'));
  await input.blur();
}

test('on a phone a bar can be hit and shows that it was, in two lines and without a tick for what is done', async () => {
  const page = await openPage('/#/calendar', { size: 'small' });
  await gatherBars(page);
  // The title keeps its tick in both layouts, so it can find the bar even where the visible text
  // has none.
  const done = page.locator('.isDone [title^="✓ "]').first();
  await done.waitFor();
  const shown = () => done.evaluate((bar) => [bar.clientHeight, bar.textContent.trim().startsWith('✓')]);
  expect(await shown()).toEqual([32, false]);
  // A scroll height equal to the bar's own 32 pixels means that nothing of its text is cut off.
  const text = await done.evaluate((bar) => [bar.scrollHeight, bar.firstElementChild?.clientHeight]);
  expect(text).toEqual([32, 30]);
  await page.setViewportSize({ width: 1280, height: 800 });
  await expect.poll(async () => (await shown())[1]).toBe(true);

  // While the answer is held back the dialog cannot open, which gives time to see the mark on the
  // tapped bar.
  const answer = await holdBack(page, /api\.json/);
  await done.click();
  await page.locator('.bar.isTapped').waitFor();
  answer();
  await page.getByRole('dialog').waitFor();
  await page.locator('.bar.isTapped').waitFor(isGone);
});

test('months are paged and picked, also while the server is slow or fails', async () => {
  const page = await openPage('/#/calendar', { mayFail: ['dashboard/calendar'] });
  const tour = page.getByRole('link', { name: /Orchestra tour/ });
  await tour.first().waitFor();

  await tellServer(page, 'delay=300');
  // A request covers four, five or six whole weeks, so 28, 35 or 42 days. Month and day have no
  // leading zero: 3-9 fits the pattern and 03-09 does not.
  const answer = page.waitForResponse(
    /dashboard\/calendar\/\?days=(28|35|42)&startdate=\d{4}-[1-9]\d?-[1-9]\d?&/,
  );
  await button(page, 'Previous month').dblclick();
  // The double click pages twice, although the first answer is still under way. Date carries over
  // the turn of the year: January minus two months is November of the year before.
  await title(page, dayIn(-2)).waitFor();
  await answer;

  await tellServer(page, 'delay=0&fail=dashboard/calendar');
  await button(page, 'Next month').click();
  await page.getByRole('alert').getByText('told to fail').waitFor();
  // After a failure no bars of another month may remain, yet the weeks themselves are still drawn.
  expect(await page.locator('.week .bar').count()).toBe(0);
  expect(await page.getByRole('group', { name: /^Week \d+$/ }).count()).toBeGreaterThanOrEqual(4);

  await tellServer(page, 'fail=');
  // Paging has led from -2 to -1. Next year in the picker adds 12 and gives 11, Previous year
  // takes it back to -1, and Next month ends at 0, the current month.
  await title(page, dayIn(-1)).press('Enter');
  await button(page, 'Next year').press('Enter');
  await page.getByRole('alert').waitFor(isGone);
  expect(await page.getByRole('dialog').count()).toBe(0);
  // The title has the focus again.
  await title(page, dayIn(11)).waitFor();
  await page.keyboard.press('Enter');
  await button(page, 'Previous year').click();
  await button(page, 'Next month').click();
  await title(page, dayIn(0)).waitFor();

  await gatherBars(page);
  await page.getByText('Vehicle inspection').waitFor();
  // The text is on the page, yet it is not among the bars that can be found and opened.
  expect(await bars(page, 'Vehicle inspection').count()).toBe(0);
  await tour.first().click();
  await expect.poll(() => hashOf(page)).toMatch(/^#\/project\/\d+/);
});

test('a holiday is added, refused, changed and deleted on a phone', async () => {
  const page = await openPage('/#/calendar', { size: 'small' });
  // A locator is looked up anew at each use, so this one follows the bars through adding, changing
  // and deleting.
  const holiday = bars(page, 'Holiday Lisbon');
  await button(page, 'Next month').tap();
  await button(page, 'Next month').tap();
  // The calendar now stands two months ahead, which is why the dates below are built with
  // dayIn(2).
  const paths = watchPaths(page, /ResourceStates/);

  async function add(first: number, last: number): Promise<void> {
    await button(page, 'Add Resource Status').tap();
    // The second call comes after a state with notes was saved, so this also shows that a new form
    // does not inherit them.
    expect(await page.getByLabel('Notes').inputValue()).toBe('');
    // Otherwise the last day would be a working day.
    expect(await page.getByLabel('End time').inputValue()).toBe('18:00');
    await type(page, 'Start Date', dayIn(2, first));
    await type(page, 'End Date', dayIn(2, last));
    await page.getByLabel('Notes').fill('Lisbon');
    await button(page, 'Save').tap();
  }

  // Days 10 to 18 are nine days, more than a week can hold, and the one state is expected as two
  // bars.
  await add(10, 18);
  await page.locator('.bar.isSaved').getByText('Lisbon').first().waitFor();
  await expect.poll(() => holiday.count()).toBe(2);
  // Days 12 and 13 lie within the saved 10 to 18, so the server has to refuse them.
  await add(12, 13);
  await stateDialog(page).getByText('You already have a status in this period.').waitFor();
  // What was typed outlasts the refusal and the other layout.
  await page.setViewportSize({ width: 1280, height: 800 });
  expect(await page.getByLabel('Notes').inputValue()).toBe('Lisbon');
  await button(page, 'Cancel').click();

  await holiday.first().click();
  await type(page, 'End time', 'soon');
  await button(page, 'Save').click();
  await page.getByText('Enter a time').waitFor();
  await type(page, 'End time', '12:00');
  await page.getByLabel('Status', { exact: true }).selectOption('Training');
  await button(page, 'Save').click();
  await bars(page, 'Training Lisbon').first().click();
  await button(page, 'Delete').click();
  await expect.poll(() => bars(page, 'Lisbon').count()).toBe(0);

  const add1 = ['GetFormData/?idaddress=1', 'Save'];
  const open = ['Details/N', 'GetFormdata/N?idaddress=1'];
  // The first number after a slash becomes N, since ids differ between runs: Details/57 turns into
  // Details/N, while idaddress=1 stays. Both additions reach Save, the refused one too. The change
  // shows a single Save, so the end time "soon" was stopped in the page.
  expect(paths.map((path) => path.replace('ResourceStates/', '').replace(/\/\d+/, '/N'))).toEqual([
    ...[...add1, ...add1],
    ...[...open, 'Save'],
    ...[...open, 'Delete/N'],
  ]);
});

test('on a 12-hour clock the end that a new state begins with says nothing about a typed one', async () => {
  const page = await openPage('/#/calendar', { user: 'clara' });
  await button(page, 'Add Resource Status').click();
  await page.getByLabel('Start Time').fill('9');
  await page.getByLabel('End Time').fill('10');
  await page.keyboard.press('Tab');
  // The end was typed without AM or PM. It must become morning, even though the form begins with
  // an end of its own.
  expect(await page.getByLabel('End Time').inputValue()).toBe('10:00 AM');
});

test('on 6.4 a state keeps its retired type, others only show, and a failed one says so on the page', async () => {
  const page = await openPage('/V6.4/#/calendar', { mayFail: ['ResourceStates/Details'] });
  await gatherBars(page);
  const paths = watchPaths(page, /GetFormdata/i);
  await bars(page, 'Training').click();
  await button(page, 'Delete').waitFor();
  // This state can be deleted but not edited. The empty list below shows that its form data was
  // not even asked for.
  expect(await stateDialog(page).getByRole('textbox').or(button(page, 'Save')).count()).toBe(0);
  expect(paths).toEqual([]);
  await button(page, 'Cancel').click();

  await bars(page, 'Flexitime').click();
  const request = page.waitForRequest(/ResourceStates\/Save/);
  await button(page, 'Save').click();
  const utc = expect.stringMatching(/:00:00\.000Z$/);
  // Saving without a change must send the type back as it was, here as the text 9. Both times are
  // full hours in UTC.
  expect((await request).postDataJSON()).toEqual({
    ...{ StartDate: utc, EndDate: utc, IdResourceStateType: '9', Description: '' },
    ...{ IdResourceState: expect.any(Number), Address: { IdAddress: 1 } },
  });
  await stateDialog(page).waitFor(isGone);

  await tellServer(page, 'fail=ResourceStates');
  await bars(page, 'Sick').click();
  await page.getByRole('alert').getByText('told to fail').waitFor();
  expect(await stateDialog(page).count()).toBe(0);
});

test('an allocation is confirmed and declined after a question, and leads to its job', async () => {
  const page = await openPage('/#/calendar', { size: 'small', mayFail: ['AllocationDetails'] });
  await gatherBars(page);
  const posts = watchPaths(page, /(Confirm|Cancel)Allocation/);
  const requested = bars(page, 'Requested');
  await expect.poll(() => requested.count()).toBe(2);

  await requested.first().tap();
  // The answer is arranged before the tap that raises the question. Awaiting it first would block
  // the test, because nothing would have asked yet.
  const question = answerQuestion(page, 'dismiss');
  await button(page, 'Confirm').tap();
  expect(await question).toBe('Should the Resource Assignment be confirmed?');
  void answerQuestion(page, 'accept');
  await button(page, 'Confirm').tap();
  await expect.poll(() => requested.count()).toBe(1);
  // The dismissed question must have sent nothing, so one path is all there is after two taps.
  expect(posts).toEqual([expect.stringMatching(/^Resources\/ConfirmAllocation\/\d+$/)]);

  await tellServer(page, 'fail=AllocationDetails');
  await requested.tap();
  await button(page, 'Try again').waitFor();
  // A dialog whose details failed offers another try and shows no half-filled fields.
  expect(await allocationDialog(page).getByText('Resource Type').count()).toBe(0);
  await tellServer(page, 'fail=');
  await button(page, 'Try again').tap();
  await allocationDialog(page).getByRole('group', { name: 'Address' }).waitFor();
  void answerQuestion(page, 'accept');
  await button(page, 'Decline').tap();
  await requested.waitFor(isGone);
  expect(posts[1]).toMatch(/^Resources\/CancelAllocation\/\d+$/);

  await bars(page, 'Confirmed').last().tap();
  await button(page, 'Decline').waitFor();
  expect(await button(page, 'Confirm').count()).toBe(0);
  await button(page, 'Back').tap();
  await bars(page, 'Confirmed').last().tap();
  await button(page, 'Open Job').tap();
  await expect.poll(() => hashOf(page)).toMatch(/^#\/project\/\d+\/job\/\d+$/);
});

test('6.2 sets the state by its number, shows a refusal, and returns to this month after a change', async () => {
  const page = await openPage('/V6.2/#/calendar', { user: 'tom' });
  // The entry reaches from three months back to three months ahead, so it shows in the next month
  // as well as in this one.
  const entry = { IdT: 20, Caption: 'Driver', StartDate: dayIn(-3), EndDate: dayIn(3) };
  await gatherBars(page);
  const details = page.waitForResponse(/AllocationDetails/);
  await bars(page, 'Requested').first().click();
  // The id comes from a real allocation, so the server can still answer for the details of the
  // made-up entry.
  const { IdResourceAllocation: Id } = await (await details).json();
  // By key, since the pane grows with its answer and moves its buttons.
  await button(page, 'Cancel').press('Enter');

  await page.route(/dashboard\/calendar/, (route) => route.fulfill({ json: [{ ...entry, Id }] }));
  const refusal = { json: { Success: false, Message: 'Too late' } };
  // The refusal is given once. The second change of state goes on to the server and succeeds.
  await page.route(/SetAllocationState/, (route) => route.fulfill(refusal), { times: 1 });
  const posts = watchPaths(page, /SetAllocationState/);
  await button(page, 'Next month').click();
  await bars(page, /^Driver$/)
    .first()
    .click();
  await allocationDialog(page).getByText('Resource object', { exact: true }).waitFor();
  void answerQuestion(page, 'accept');
  await button(page, 'Decline').click();
  await allocationDialog(page).getByText('Too late').waitFor();
  void answerQuestion(page, 'accept');
  await button(page, 'Confirm').click();
  await title(page, dayIn(0)).waitFor();
  // Decline was pressed first and sent 3, Confirm came second and sent 1.
  expect(posts).toEqual([3, 1].map((state) => `Resources/SetAllocationState/${Id}/?newstate=${state}`));
});

test('6.1 opens activities only', async () => {
  const page = await openPage('/V6.1/#/calendar');
  await gatherBars(page);
  // A count does not wait. Without this line zero could be the result of a calendar that is still
  // empty.
  await page.getByText('Requested').first().waitFor();
  expect(
    await bars(page, /Requested|Holiday/)
      .or(button(page, 'Add Resource Status'))
      .count(),
  ).toBe(0);
  await page.locator('.bar').getByRole('button').last().click();
  await page.getByLabel('Name').fill('Ring the caretaker');
  await button(page, 'Save').click();
  await bars(page, 'Ring the caretaker').waitFor();
});
