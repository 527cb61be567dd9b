/** Pages that hang in halls and foyers: nobody is there to press a button. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { day } from '../../demo/dates';
import { demoOf, hashOf, openPage, tellServer, type PageOptions } from '../support/page';

/**
 * Loads an image first, so that the false clock is in place before any script of the display sets
 * a timer. Nobody is signed in unless the options name a user, and the caller's permitted failures
 * are added to the favicon, not put in its place.
 */
async function openDisplay(path: string, { mayFail = [], ...options }: PageOptions = {}): Promise<Page> {
  const page = await openPage('/icon.png', { user: null, mayFail: [...mayFail, 'favicon'], ...options });
  await page.clock.install({ time: day(0, '12:00') });
  await page.goto(new URL(path, page.url()).href);
  return page;
}

const band = (page: Page, caption: string) => page.locator('[data-band]').getByText(caption, { exact: true });

/** Half a minute is the longest that a display waits before it tries again. */
const passHalfMinute = (page: Page) => page.clock.runFor(31_000);

/**
 * Ends the session on the server alone. The page keeps its token and can notice the end only when
 * it next uses it.
 */
async function endSession(page: Page): Promise<void> {
  const token = await page.evaluate(() =>
    (window as unknown as { App: { readLocal(key: string): string } }).App.readLocal('accessToken'),
  );
  demoOf(page).sessions.close(token);
}

/** Each breaks a request of the start, and gives what mends it. */
const faults: [string, string, RegExp, (page: Page) => Promise<() => Promise<unknown>>][] = [
  ['its sign-in fails', 'anonymous authentication', /token/, breakServer('token:503')],
  ['its plan fails', '500', /Rooms\/Calendar/, breakServer('Rooms/Calendar')],
  [
    'its files are out of reach',
    'Connection error',
    /roomplan.*\.js/,
    async (page) => {
      await page.route('**/roomplan*.js', (route) => route.abort());
      return () => page.unroute('**/roomplan*.js');
    },
  ],
];

/**
 * Runs while the table above is being built, so it touches no page yet. The function it returns
 * sets the fault, and that one gives back another which clears it: 'token:503' sends
 * 'fail=token:503' first and 'fail=' later.
 */
function breakServer(fault: string) {
  return async (page: Page) => {
    await tellServer(page, `fail=${fault}`);
    return () => tellServer(page, 'fail=');
  };
}

test.each(faults)(
  'a room plan that starts while %s tries again by itself',
  async (_name, text, request, breakIt) => {
    // Stays on the image for now, because the fault has to be in place before the room plan
    // starts.
    const page = await openDisplay('/icon.png', { mayFail: [''] });
    const mend = await breakIt(page);
    await page.goto(new URL('/roomplan.html#/room/3', page.url()).href);
    await page.getByRole('alert').getByText(text).waitFor();
    // The next try is over before the clock runs on, or a busy machine's would count as too late.
    const nextTry = page.waitForRequest(request).then((request) => request.response());
    await passHalfMinute(page);
    await nextTry;
    // The fault is still there, so the first new try must end in the same message. The plan then
    // has to come from a further try, which shows that the display does not give up after one.
    await page.getByRole('alert').getByText(text).waitFor();
    await mend();
    await passHalfMinute(page);
    await band(page, 'Foyer').waitFor();
    expect([hashOf(page), await band(page, 'Great Hall').count()]).toEqual(['#/room/3', 0]);
  },
);

test('a plan that begins today moves on with the day', async () => {
  const page = await openDisplay('/roomplan.html');
  await band(page, 'Great Hall').waitFor();
  // The Swedish locale writes a date as year-month-day, the form that the request uses. The page's
  // clock stands near noon, so 24 hours more is tomorrow even where the clocks change that night.
  const tomorrow = await page.evaluate(() => new Date(Date.now() + 86_400_000).toLocaleDateString('sv'));
  const plan = page.waitForRequest(new RegExp(`Rooms/Calendar/.*startdate=${tomorrow}`));
  // Jumps ahead and fires each due timer at most once, where runFor would play through every tick
  // of the day.
  await page.clock.fastForward('24:00:00');
  await plan;
});

test('a room plan whose session ends while the server is away shows on, and signs in as soon as it can', async () => {
  const page = await openDisplay('/roomplan.html', { mayFail: ['401', '/token'] });
  await band(page, 'Great Hall').waitFor();
  await page.getByRole('combobox', { name: 'Site' }).selectOption('Valbrune');
  await band(page, 'Orangerie').waitFor();
  await page.uncheck('#jobRejectedCb');

  await endSession(page);
  // Set before the clock runs on, so that the display finds its session closed and cannot open a
  // new one either.
  await tellServer(page, 'fail=token:503');
  const refusal = page.waitForResponse('**/token');
  await passHalfMinute(page);
  await refusal;
  await tellServer(page, 'fail=');
  const plan = page.waitForResponse(/Rooms\/Calendar/);
  await passHalfMinute(page);
  // The choices made before the session ended must be in the new request: the second site, and the
  // states 2 and 1 with no third between them and the next parameter, since one box was unchecked.
  expect((await plan).url()).toMatch(/idstock=2&.*&idjobstates%5B%5D=2&idjobstates%5B%5D=1&showroomuse/);
  expect([await band(page, 'Orangerie').count(), hashOf(page)]).toEqual([1, '']);
});

test.each(['/terminal.html', '/V6.2/#/tcalogin'])(
  '%s asks again for a list that has failed, but not while somebody types',
  async (path) => {
    const page = await openDisplay(path, {
      server: { fail: 'UserList' },
      mayFail: ['UserList'],
    });
    await page.getByRole('button', { name: 'Reconnect' }).waitFor();
    await page.getByLabel('Password').fill('tom-2468');
    // The server answers again from here on, so during the next half minute it is only the typed
    // password that holds the list back.
    await tellServer(page, 'fail=');
    await passHalfMinute(page);
    await page.getByLabel('Password').fill('');
    expect(await page.getByRole('button', { name: 'Stefan Weber' }).count()).toBe(0);
    await passHalfMinute(page);
    await page.getByRole('button', { name: 'Stefan Weber' }).click();
    await page.getByRole('button', { name: 'OK' }).waitFor();
    expect(await page.getByRole('button', { name: 'Reconnect' }).count()).toBe(0);
  },
);

test('a terminal signs off whoever has left a time card that could not be loaded', async () => {
  const page = await openDisplay('/terminal.html', { mayFail: ['TimeCard/Details', 'common/logout'] });
  await page.getByRole('button', { name: 'Stefan Weber' }).click();
  await page.getByLabel('Password').fill('2468');
  // Set after the list of users has come and just before signing in, so that the time card is what
  // fails.
  await tellServer(page, 'fail=TimeCard/Details');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Try again' }).waitFor();
  // Eleven minutes of the page's time, in steps of one minute. Nobody touches the page meanwhile,
  // and the password field at the end shows that the user was signed off.
  for (let minutes = 0; minutes < 11; minutes++) await page.clock.runFor(60_000);
  await page.getByLabel('Password').waitFor();
});

test('the time card inside the desktop program, where nobody is signed off, comes back by itself', async () => {
  const page = await openDisplay('/terminal.html', {
    user: 'anna',
    desktopHost: { webapiclient: 'TCADashboard' },
    server: { fail: 'TimeCard/Details' },
    mayFail: ['TimeCard/Details'],
  });
  await page.getByRole('button', { name: 'Try again' }).waitFor();
  await tellServer(page, 'fail=');
  await passHalfMinute(page);
  // No button is pressed here: it has to go by itself once a new try succeeds.
  await page.getByRole('button', { name: 'Try again' }).waitFor({ state: 'detached' });
});
