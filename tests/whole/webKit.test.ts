/*
 * Drives the whole app in WebKit, on the demo server that comes with each page, and skips its
 * tests where `findWebKit` finds none. Every test opens a page of its own, so none depends on what
 * another has saved or left in the history. Control goes back and forth between two places:
 * functions given to `evaluate` and `waitFor` run inside the page, see none of the variables here
 * and take what they need as an argument, while `page.demo.data` is read directly in the test.
 */
import { setTimeout } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { findWebKit } from '../../scripts/webKit';
import { isAtRest, sampleLocations } from '../support/routes';
import { openWebKit, returnKey } from '../support/webKit';

// `npm test` installs WebKit, and says so where it can't.
const inWebKit = test.runIf(findWebKit());

inWebKit('somebody signs in and saves an activity in WebKit, also in one without popovers', async () => {
  const page = await openWebKit({ size: 'small' });
  await page.open('/#/login', { user: null });
  await page.type('#userName', 'anna');
  // The return key at the end of the password sends the form, so no button is pressed for it.
  await page.type('#passWord', `anna-2468${returnKey}`);
  await page.click('button', 'Menu');
  await page.click('nav a', 'Activities');
  await page.click('button', 'Add');
  await page.type('#modalActivityDetail [data-serialize=Caption]', 'Call from an iPhone');

  // Taken away only now, so signing in and the menu have run with popovers where WebKit has them,
  // and the calendar opens without. `Reflect.deleteProperty` does not throw where the method is
  // missing already.
  await page.evaluate(() => Reflect.deleteProperty(HTMLElement.prototype, 'showPopover'));
  await page.click('#modalActivityDetail button', 'Calendar');
  await page.click('[data-calendar-day]', '15');

  // A tap on a label selects the text as one on the field does.
  await page.click('#modalActivityDetail label', 'End time');
  // Runs in the page. A field without a selection of its own reports null for both ends, which
  // gives an empty text and so fails the pattern below, as a mere caret does.
  const selected = () => {
    const { value, selectionStart, selectionEnd } = document.activeElement as HTMLInputElement;
    return value.slice(selectionStart ?? 0, selectionEnd ?? 0);
  };
  expect(await page.evaluate(selected)).toMatch(/^\d\d:\d\d$/);
  await page.click('button', 'Save');
  await page.waitFor(() => !document.querySelector('#modalActivityDetail'));
  await page.waitFor(isAtRest);

  // Read only after the form has gone and the page is at rest, since the server has the activity
  // by then. The new one is expected last in the order of the values.
  const saved = [...page.demo.data.activities.values()].at(-1);
  expect(saved).toMatchObject({ Caption: 'Call from an iPhone' });
  // The 15th exists in every month, so the test runs on any date. A missing start date becomes an
  // invalid one, whose day is NaN, and fails here.
  expect(new Date(saved?.StartDate ?? '').getDate()).toBe(15);
});

// The history is built up as Dashboard, Activities, New Activity, Choose address, and each step
// back has to take off exactly one of them.
inWebKit('Back closes only what lies on top in WebKit, and the next one leaves the screen', async () => {
  const page = await openWebKit({ size: 'small' });
  const caption = '#modalActivityDetail [data-serialize=Caption]';
  const waitForTitle = (title: string) =>
    page.waitFor((title) => document.querySelector('#headText')?.textContent.trim() === title, title);
  await page.open('/#/dashboard');
  await page.click('button', 'Menu');
  await page.click('nav a', 'Activities');
  await page.click('button', 'Add');
  await page.type(caption, 'Call from an iPhone');
  await page.click('#modalActivityDetail button', 'Edit');
  await waitForTitle('Choose address');

  // Only the choice of an address may close. The caption is still there afterwards only if the
  // form below was kept and not built anew.
  await page.goBack();
  await waitForTitle('New Activity');
  expect(
    await page.evaluate((field) => document.querySelector<HTMLInputElement>(field)?.value, caption),
  ).toBe('Call from an iPhone');
  await page.goBack();
  await waitForTitle('Activities');
  await page.goBack();
  await waitForTitle('Dashboard');

  // What was opened and closed leaves nothing behind that a saved form would lead back to.
  await page.click('button', 'Menu');
  await page.click('nav a', 'Address Book');
  await page.click('button', 'Add Lead');
  await waitForTitle('Lead');
  // The menu is opened and closed while the form is open. After saving, a single step back still
  // has to reach the Address Book, not the menu or the empty form.
  await page.click('button', 'Menu');
  await page.click('button', 'Menu');
  await page.type('[data-serialize=Company]', 'Harbour Stage');
  await page.click('button', 'Save');
  await waitForTitle('Harbour Stage');
  await page.goBack();
  await waitForTitle('Address Book');
});

inWebKit('what is read stays in its place in WebKit when a row above it goes', async () => {
  const page = await openWebKit({ size: 'small' });
  await page.open('/#/dashboard');
  const topOfRow = () => page.evaluate(() => document.querySelector('#asked')?.getBoundingClientRect().top);
  const countImportant = () =>
    page.evaluate(() => document.querySelectorAll('[aria-label=Important] [role=listitem]').length);
  // The row gets an id because its text may change once it is confirmed, and the later look-ups
  // must find the same one. It lies in the list "From today", while the row that goes lies above
  // it in "Important". `confirm` is replaced so that no dialog stops the page.
  await page.evaluate(() => {
    window.confirm = () => true;
    const rows = [...document.querySelectorAll('[aria-label="From today"] [role=listitem]')];
    const row = rows.find(({ textContent }) => textContent.includes('Requested'));
    row?.setAttribute('id', 'asked');
    row?.scrollIntoView({ block: 'center' });
  });
  await page.click('#asked [aria-expanded]');
  // Nothing is held while the page scrolls.
  await setTimeout(500);
  const [top, count] = [await topOfRow(), await countImportant()];
  // A row that was not found gives undefined and fails here, before it could be compared with
  // itself.
  expect(top).toBeGreaterThan(0);

  await page.click('#asked button', 'Confirm');
  await expect.poll(countImportant).toBe(count - 1);
  await page.waitFor(isAtRest);
  // With 0 digits the two may differ by less than half a pixel: from 300 a move to 300.4 passes,
  // one to 300.6 does not.
  expect(await topOfRow()).toBeCloseTo(top ?? NaN, 0);
});

inWebKit('Back shows nothing of a user who has signed out, though WebKit has kept the page', async () => {
  // A mark on the window itself. It is lost when the page is loaded anew, so finding it again
  // proves that WebKit has brought back the old page.
  interface Kept {
    isKept?: true;
  }
  const page = await openWebKit();
  // Both names lead to the same machine and port but are different origins, so each change loads a
  // new document instead of only changing the hash.
  const goTo = (host: string, path: string) =>
    page.evaluate(([host = '', path]) => location.assign(`//${host}:${location.port}${path}`), [host, path]);
  await page.open('/#/addressbook');
  await page.evaluate(() => ((window as Kept).isKept = true));
  await goTo('127.0.0.1', '/blank');
  await page.waitFor(() => location.pathname === '/blank');
  await goTo('localhost', '/#/dashboard');
  await page.click('button', 'Sign Out');
  await page.waitFor(() => document.querySelector('#passWord'));

  // One step has to lead from the sign-in form to the blank page, so signing out may not add an
  // entry to the history.
  await page.goBack();
  await page.waitFor(() => location.pathname === '/blank');
  await page.goBack();
  await page.waitFor(() => (window as Kept).isKept);
  // Read as soon as the old page is back and before its sign-in form is awaited, so that rows
  // which would vanish a moment later count too.
  expect(await page.evaluate(() => document.body.innerText)).not.toContain('Keller');
  await page.waitFor(() => document.querySelector('#passWord'));
});

inWebKit('every route opens in WebKit', { timeout: 300_000 }, async () => {
  const page = await openWebKit();
  const locations = await sampleLocations(page.demo.data);
  // Makes sure that the samples reach beyond the main page to the terminal's, or the loop could
  // pass with a part of the routes.
  expect(locations.map(({ path }) => path)).toContain('/terminal.html#/tcalogin');
  for (const { route, path, options } of locations) {
    await page.open(path, options);
    if (route.open) continue;
    // A screen that has failed, or has not let its user in, has proved nothing.
    const { hash, failure } = await page.evaluate(() => ({
      hash: location.hash,
      failure: document.querySelector('[role=alert]')?.textContent.trim() ?? '',
    }));
    // Soft, so that one run names every route that fails, each by its path.
    expect.soft(hash, path).not.toMatch(/^#\/(login|tcalogin|error)/);
    expect.soft(failure, path).toBe('');
  }
});

inWebKit(
  'a row of the time card is as high in WebKit as its text when it loses or gains a button',
  async () => {
    const page = await openWebKit({ size: { width: 390, height: 800 } });
    const heights = () =>
      page.evaluate(() =>
        [...document.querySelectorAll<HTMLElement>('.entry')].map((row) => row.offsetHeight),
      );
    await page.open('/#/timetracking');
    await page.click('button', 'Arrival');
    await page.waitFor(() => document.querySelector('.isAtWork'));
    await page.waitFor(isAtRest);
    // Measured on rows that changed in place, then compared with the same rows drawn from scratch.
    // A row that kept the height of a button it has lost would differ, as would the number of
    // rows.
    const changed = await heights();
    await page.open('/#/timetracking');
    expect(changed).toEqual(await heights());
  },
);
