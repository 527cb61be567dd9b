/*
 * Drives a job's cost list and cost plan in a browser and checks two sides of each step: what the
 * page shows, and which calls it sends. Each test opens a page of its own and reaches the plan or
 * the list by its tab or button. The arrays from watchCalls go on filling while a test runs, so
 * watching begins before the step whose calls count, and comparing a whole array also proves that
 * nothing else was sent. Amounts are read as text and turned into numbers by numberOf; where an
 * answer has to arrive first, eventually repeats the reading until it fits.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { button, field, isGone } from '../support/find';
import { openPage, sizes, tellServer } from '../support/page';
import { holdBack, watchCalls } from '../support/requests';

const job = '/#/project/1/job/1';
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();
const form = (page: Page) => page.locator('#modalFixedCost');
/**
 * Runs read again and again until the matcher that follows holds, for at most 30 seconds. The
 * result has to be awaited, or the test would go on without the check.
 */
const eventually = <Value>(read: () => Value | Promise<Value>) => expect.poll(read, { timeout: 30_000 });

/**
 * Drops all but digits, points and minus signs, so "1,234.50 €" becomes 1234.5. It fits amounts
 * with a decimal point only: "1.234,50" would come out as 1.2345.
 */
const numberOf = (text: string) => Number(text.replace(/[^\d.-]/g, ''));
const total = async (page: Page) => numberOf(await field(page, 'RentalPriceSum').inputValue());
const figure = async (page: Page, row: RegExp) =>
  numberOf(await page.getByRole('row', { name: row }).getByRole('cell').first().innerText());

test('a fixed cost is entered against all odds, and the plan counts it', async () => {
  const page = await openPage(job, { mayFail: ['Addresses/Details'] });
  await openTab(page, 'Cost Planner');
  const before = await total(page);
  const calls = watchCalls(page, /^FixedCosts/);
  await openTab(page, 'Job Costs');
  await button(page, 'Add').click();
  await field(page, 'Cost').fill('80.5');
  await field(page, 'CustomerShare').fill('100');
  await button(page, 'Save').click();
  // Saving without a caption has to mark that field. The locator matches only once the class
  // input-error is there, so filling it waits for the mark as well.
  await page.locator('[data-serialize=Caption].input-error').fill('Parking');

  const pickSupplier = async () => {
    await form(page).getByRole('button', { name: 'Edit' }).click();
    await page.getByRole('searchbox').fill('Sommer Events');
    await page.getByRole('button', { name: /^Sommer Events/ }).click();
  };
  await tellServer(page, 'fail=Addresses/Details');
  await pickSupplier();
  await form(page).getByText('told to fail').waitFor();
  await tellServer(page, 'fail=');
  await pickSupplier();
  await form(page).getByText('Sommer Events GmbH').waitFor();

  // The window is wide again before the compact rows have arrived.
  await holdBack(page, /style=compact/);
  await page.setViewportSize(sizes.small);
  await eventually(() => calls.at(-1)).toBe('FixedCosts/List2Job/1?style=compact');
  await page.setViewportSize(sizes.large);
  await eventually(() => calls.at(-1)).toBe('FixedCosts/List2Job/1?style=list');
  // Emptied in place, since the watcher goes on pushing into this same array.
  calls.length = 0;
  // While the Save is held back, the second click of the double click meets a Save that is still
  // under way. The list of calls below has room for one only.
  const release = await holdBack(page, /FixedCosts\/Save/);
  await button(page, 'Save').dblclick();
  release();
  await page.getByRole('row', { name: 'Accommodation Parking 100.00 80.50 Sommer Events GmbH' }).waitFor();
  expect(calls).toEqual([
    'FixedCosts/Save {"IdFixedCostType":1,"Caption":"Parking","Cost":80.5,"CustomerShare":100,"IdJob":1,"Supplier":{"IdAddress":1001}}',
    'FixedCosts/List2Job/1?style=list',
  ]);
  await openTab(page, 'Cost Planner');
  // The plan grows by the customer's share of 100, not by the cost of 80.5: a total of 5,000 would
  // become 5,100.
  await eventually(() => total(page)).toBeCloseTo(before + 100);
});

// A result of "3" means that the amount was replaced as a whole, "2.003" that the caret stood
// behind it. In "Tab, 7, right" the 7 replaces 2.00 and the click then only sets the caret, which
// leaves 73.
test.each([
  ['Tab, left', '3'],
  ['Tab, right', '3'],
  ['left, left', '3'],
  ['right, right', '2.003'],
  ['right, right, left', '3'],
  ['Tab, 7, right', '73'],
  ['Tab, menu', '3'],
])(
  'typed behind a key or clicks at the sides of an amount (%s), "3" makes %s of 2.00',
  async (steps, text) => {
    const page = await openPage(job);
    await openTab(page, 'Job Costs');
    await button(page, 'Add').click();
    const cost = field(page, 'Cost');
    await cost.fill('2');
    // Leaves the field so that the 2 is written out as 2.00, and puts the focus just before it, so
    // that a Tab step leads back in.
    await page.keyboard.press('Shift+Tab');
    const { width, height } = (await cost.boundingBox()) ?? { width: 0, height: 0 };
    for (const step of steps.split(', ')) {
      // Steps missing from this table, such as Tab or 7, give undefined and are pressed as keys.
      // The clicks land 5 pixels inside an edge: at 5 or 195 in a field 200 wide.
      const x = { left: 5, right: width - 5, menu: width - 5 }[step];
      if (x === undefined) await page.keyboard.press(step);
      // Each is a click of its own: two quick ones would select a word.
      else
        await cost.click({
          position: { x, y: height / 2 },
          delay: 600,
          button: step === 'menu' ? 'right' : 'left',
        });
    }
    await page.keyboard.press('3');
    expect(await cost.inputValue()).toBe(text);
  },
);

test('a wrong number is marked without pushing away the button that is being pressed', async () => {
  const page = await openPage(job);
  await openTab(page, 'Job Costs');
  await button(page, 'Add').click();
  await field(page, 'Cost').fill('4o');
  const place = await button(form(page), 'Cancel').boundingBox();
  if (!place) throw new Error('There is no button.');
  // Pressing takes the focus from Cost, which brings up the mark. A click counts only if press and
  // release hit the same button, and this close to its top edge even a small shift downwards would
  // make the release miss it.
  await page.mouse.move(place.x + place.width / 2, place.y + 3);
  await page.mouse.down();
  // Long enough for the page to be drawn anew.
  await page.waitForTimeout(100);
  await page.mouse.up();
  await form(page).waitFor(isGone);
});

test('a retired type is kept, and a locked cost shows in the culture without form data', async () => {
  const page = await openPage(`/V6.4${job}`, { user: 'jonas', size: 'small' });
  await button(page, 'Jobkosten').tap();
  const calls = watchCalls(page, /^FixedCosts\/(Details|GetFormData|Save)/);
  await page.getByRole('button', { name: /^Permit/ }).tap();
  await form(page).getByText('1.234,50').waitFor();
  expect(await form(page).locator('input, select').or(button(page, 'Speichern')).count()).toBe(0);
  await button(page, 'Zurück').tap();
  await page.getByRole('button', { name: /^Spare lamp/ }).tap();
  await field(page, 'Cost').fill('12,5');
  await button(page, 'Speichern').tap();
  await form(page).waitFor(isGone);
  // The locked cost 3 asks for its details alone, the open cost 4 for form data too. Only Cost was
  // typed: type 9 is sent back though nobody chose it here, and "12,5" goes out as the number
  // 12.5.
  expect(calls).toEqual([
    'FixedCosts/Details/3',
    'FixedCosts/Details/4',
    'FixedCosts/GetFormData/4',
    'FixedCosts/Save {"IdFixedCostType":9,"Caption":"Spare lamp by express","Cost":12.5,"CustomerShare":53,"IdFixedCost":4,"IdJob":1,"Supplier":null}',
  ]);
});

test('a list keeps its first rows when the browser measures them too early, as WebKit may', async () => {
  const page = await openPage(job, { size: 'small' });
  await field(page, 'Caption').waitFor();
  await page.evaluate(() => {
    // Shared by the observers created from here on, so a single report in the whole page is
    // falsified. Those created before keep the native class, which is why this runs before the
    // list is opened.
    let isEarly = true;
    window.ResizeObserver = class extends ResizeObserver {
      constructor(report: ResizeObserverCallback) {
        super((entries, observer) => {
          if (!isEarly || !entries.some(({ target }) => target.matches(':has(> [data-row])'))) {
            return report(entries, observer);
          }
          isEarly = false;
          // A size of zero by zero takes the place of the real measurement, which is not handed on
          // later: the native observer speaks again only when a size changes.
          const empty = entries.map(({ target }) => ({ target, contentRect: new DOMRect() }));
          report(empty as unknown as ResizeObserverEntry[], observer);
        });
      }
    };
  });
  await button(page, 'Job Costs').tap();
  await page.getByRole('button', { name: /^Rooms for the crew/ }).tap();
  await form(page).waitFor();
});

test('the editors of a plan post what is changed and nothing else', async () => {
  const page = await openPage(job);
  await openTab(page, 'Cost Planner');
  const [items, undiscounted] = [await figure(page, /^Items/), await total(page)];
  const posts = watchCalls(page, /^Jobs\/Set/);
  await button(page, 'Resources').click();
  await field(page, 'RentalPriceSum').fill('');
  await page.keyboard.press('Tab');
  expect(await total(page)).toBe(undiscounted);

  // What cannot be read is marked and not sent, until something else changes the amount.
  await field(page, 'RentalPriceSum').fill('5000,,');
  await page.keyboard.press('Tab');
  await page.getByText('Enter a number, such as 1,234.50').waitFor();
  expect(await field(page, 'RentalPriceSum').inputValue()).toBe('5000,,');

  await field(page, 'DiscountPercent').fill('10');
  await page.keyboard.press('Tab');
  // The ten percent are taken from the items alone: with items of 2,000 the total falls by 200.
  // They are posted as the factor 0.9.
  await eventually(() => total(page)).toBeCloseTo(undiscounted - items / 10, 1);
  expect(await figure(page, /^Tax/)).toBeCloseTo((await total(page)) * 0.19, 1);
  // The amount has changed and was locked under the user's hands, who goes on from there.
  expect(await page.locator(':focus').getAttribute('data-serialize')).toBe('DiscountValue');
  expect(await field(page, 'DiscountValue').isDisabled()).toBe(true);
  // Apply posts the undiscounted amount as the rental price, which is refused as long as the
  // discount is fixed.
  await button(page, 'Apply').click();
  await page.getByRole('alert').getByText('The discount is fixed.').waitFor();
  await page.getByLabel('Fix discount').uncheck();

  await field(page, 'RentalPriceSum').fill('1');
  await page.keyboard.press('Tab');
  await page.getByRole('alert').getByText('cannot exceed').waitFor();
  await eventually(() => total(page)).toBeCloseTo(undiscounted - items / 10, 1);

  // What is typed while a reload is on its way stays.
  const release = await holdBack(page, /Jobs\/Costplan/);
  await field(page, 'RentalPriceSum').fill(String(undiscounted - 20));
  await field(page, 'DiscountValue').fill('5');
  release();
  await eventually(() => figure(page, /^Tax/)).toBeCloseTo((undiscounted - 20) * 0.19, 1);
  // The 5 typed during the reload must still be there with the caret behind it: the 0 makes it 50,
  // and the amount posted is the undiscounted one less 50.
  await page.keyboard.type('0');
  await page.keyboard.press('Tab');
  await field(page, 'IdVatType').selectOption('Tax-free');
  await eventually(() => figure(page, /^Total incl/)).toBeCloseTo(undiscounted - 50);

  const amount = (value: number) => `Jobs/SetRentalPrice/1?value=${Number(value.toFixed(2))} {}`;
  expect(posts).toEqual([
    'Jobs/SetDiscount/1?value=0.9&fix=1 {}',
    amount(undiscounted),
    'Jobs/SetDiscount/1?value=0.9&fix=0 {}',
    ...[1, undiscounted - 20, undiscounted - 50].map(amount),
    'Jobs/SetVatType/1?idvattype=3 {}',
  ]);
  expect(await page.getByText('Resource total').count()).toBe(0);
});

test('on a slow line the amounts are locked and free as the box beside them shows', async () => {
  const page = await openPage(job, { server: { delay: 600 } });
  await openTab(page, 'Cost Planner');
  const undiscounted = await total(page);
  const posts = watchCalls(page, /^Jobs\/Set/);
  await field(page, 'DiscountPercent').fill('10');
  await page.keyboard.press('Tab');
  // These keys arrive while the answer about the discount is still on its way. They must not
  // become an amount: the three posts are those of the percentage, the box and the 250.
  await page.keyboard.type('111');
  await page.getByLabel('Fix discount').uncheck();
  await field(page, 'DiscountValue').click();
  await page.keyboard.type('250', { delay: 600 });
  await page.keyboard.press('Tab');
  await eventually(() => total(page)).toBeCloseTo(undiscounted - 250);
  expect(posts).toHaveLength(3);
});

test('an amount that is being typed when the tablet is turned can be typed to its end', async () => {
  const page = await openPage(job);
  await openTab(page, 'Cost Planner');
  const undiscounted = await total(page);
  const posts = watchCalls(page, /^Jobs\/Set/);
  await field(page, 'DiscountValue').click();
  // Each row holds what has been typed so far and the size to turn to; only the last character is
  // pressed. The single post at the end shows that no turn sent a partial amount.
  for (const [typed, size] of [
    ['2', 'small'],
    ['25', 'large'],
    ['250', 'small'],
  ] as const) {
    await page.keyboard.type(typed.slice(-1));
    await page.setViewportSize(sizes[size]);
    await page.locator(size === 'small' ? '#collapseJobCostplan' : '#jobCostplanTab').waitFor();
    await eventually(() => page.locator(':focus').inputValue()).toBe(typed);
  }
  await page.keyboard.press('Tab');
  await eventually(() => total(page)).toBeCloseTo(undiscounted - 250);
  expect(posts).toHaveLength(1);
});

test('a plan recovers from a failure, and that of a project or an empty one has no editors', async () => {
  const page = await openPage('/#/project/1', { server: { fail: 'Costplan' }, mayFail: ['Costplan'] });
  await openTab(page, 'Cost Planner');
  await button(page, 'Try again').waitFor();
  await tellServer(page, 'fail=');
  await button(page, 'Try again').click();
  await page.getByText('Total incl. Tax').waitFor();
  expect(await page.locator('#projectCostplan :is(input, select)').count()).toBe(0);

  await page.route(/Jobs\/Costplan/, (route) => route.fulfill({ json: [] }));
  await openTab(page, 'Sound and video');
  // The project page has a Cost Planner tab too. Waiting for Job Costs makes sure that the job is
  // open before the next click, which could otherwise hit the project's tab.
  await page.getByRole('tab', { name: 'Job Costs' }).waitFor();
  await openTab(page, 'Cost Planner');
  await page.locator('#jobCostplanTab').getByText('No entries').waitFor();
});
