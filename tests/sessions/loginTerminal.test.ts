/*
 * Works the time card terminal as staff would: picking a name, typing a PIN, holding up a card, or
 * walking away halfway. The tests start at the terminal page with nobody signed in unless they say
 * otherwise, and tell success by the hash of the time recording screen. Because a terminal is
 * shared, many of them check what is left for the next person, such as a typed password, a token
 * in the history or a button that still has the focus. Requests are held back or made to fail to
 * reach the moments in between.
 */
import { expect, test } from 'vitest';
import { visit } from '../support/find';
import { hashOf, openPage, tellServer, type PageOptions } from '../support/page';
import { holdBack, watchPaths } from '../support/requests';
import { isAtRest } from '../support/routes';
import { scanWithoutPauses } from '../support/scanning';

/**
 * Options come after the default, so a test can still name a user of its own.
 */
const open = (path = '', options: PageOptions = {}) =>
  openPage(`/terminal.html${path}`, { user: null, ...options });

test('staff pick themselves and type on the keypad', async () => {
  const page = await open('', { mayFail: ['/token'] });
  let pictures = 0;
  page.on('request', (request) => request.url().includes('/thumb2/') && pictures++);
  const press = async (keys: string): Promise<void> => {
    // The name must match exactly, as a key is called by its single character and other buttons
    // may contain it. OK is pressed at the end, so one call makes one attempt.
    for (const key of keys) await page.getByRole('button', { name: key, exact: true }).click();
    await page.getByRole('button', { name: 'OK' }).click();
  };
  await page.getByRole('button', { name: 'Anna Keller' }).click();
  await page.getByRole('button', { name: 'Login' }).waitFor(); // her password has letters
  await page.getByRole('button', { name: 'Stefan Weber' }).click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  // Cancel takes back the chosen name as well as closing the keypad.
  expect(await page.getByLabel('User Name').inputValue()).toBe('');
  await page.getByRole('button', { name: 'Stefan Weber' }).click();
  const grant = page.waitForRequest('**/token');
  await press('12*#');
  // The form encoding leaves the star alone and turns # into %23, so 12*# arrives as 12*%23. An
  // unencoded # or a lost key would fail the match, which reaches to the end of the body.
  expect((await grant).postData()).toMatch(/&password=12\*%23$/);
  await page.getByRole('alert').waitFor();
  await press('2468'); // the refused one has gone
  await expect.poll(() => hashOf(page)).toBe('#/timetracking');
  expect(pictures).toBeLessThan(60); // of 120

  const logout = page.waitForRequest('**/Common/Logout');
  // Holding the list back before going back keeps the login in the state where it is shown but its
  // names are still being fetched.
  const release = await holdBack(page, /UserList/);
  await page.goBack();
  await logout;
  await page.getByRole('button', { name: 'OK' }).waitFor();
  expect(await page.getByLabel('User Name').inputValue()).toBe('stefan.weber');
  // With his PIN still there, OK would let anybody in as him.
  expect(await page.getByLabel('Password').inputValue()).toBe('');
  // Storage holds text only, so this is the word null and not a missing entry, for which getItem
  // would return null itself.
  expect(await page.evaluate(() => localStorage.getItem('accessToken'))).toBe('null');
  // Whoever picks herself before the new list is there keeps what she types her letters with.
  await page.getByRole('button', { name: 'Anna Keller' }).click();
  release();
  await page.waitForFunction(isAtRest);
  // The Login button belongs to the view with letters. If the late list had reset her choice, the
  // keypad with OK would be back.
  expect(await page.getByRole('button', { name: 'Login' }).count()).toBe(1);
});

test('a press that was dropped leaves the keypad alive', async () => {
  const page = await open('', { mayFail: ['/token'] });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.getByRole('button', { name: 'Stefan Weber' }).click();
  await press('1');
  await press('OK');
  await page.getByRole('alert').waitFor(); // it moves another key under the pointer
  // The mouse is not moved first, so the press lands where the click on OK left the pointer, on
  // whatever key is there now. A click count of 2 makes it the second half of a double click.
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  for (const key of '24') await press(key);
  // Only the two later keys count: neither the refused 1 nor the dropped press may show up in the
  // field.
  expect(await page.getByLabel('Password').inputValue()).toBe('24');
});

test('a small terminal shows the whole keypad', async () => {
  const page = await open('', { size: { width: 800, height: 480 } });
  await page.getByRole('button', { name: 'Stefan Weber' }).click();
  const panel = page.locator('.divTCALoginPanel');
  // A difference of 0 means that nothing of the panel is left to scroll to at a height of 480.
  expect(await panel.evaluate((column) => column.scrollHeight - column.clientHeight)).toBe(0);
});

test('a silent server keeps nobody from the terminal who cancels or picks his own name', async () => {
  // A silent server accepts the request and gives no answer, so the login would wait until someone
  // gives up.
  const page = await open('', { server: { fail: 'getwebsettings:silent' } });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const tries = [
    ['Stefan Weber', '2468', () => press('Cancel')],
    ['Anna Keller', 'anna-2468', () => press('Cancel')], // she has no keypad
    ['Tom Berger', 'tom-2468', () => page.getByRole('button', { name: 'Stefan Weber' }).click()],
  ] as const;
  for (const [name, password, giveUp] of tries) {
    await page.getByRole('button', { name }).click();
    await page.getByLabel('Password').fill(password);
    await Promise.all([page.waitForRequest(/getwebsettings/), page.keyboard.press('Enter')]);
    await page.getByText('Logon...').waitFor();
    // Giving up must abort the pending request, which the browser reports as failed. The listener
    // is registered before the click, so the event cannot be missed.
    await Promise.all([page.waitForEvent('requestfailed'), giveUp()]);
    await page.getByText('Logon...').waitFor({ state: 'detached' });
    expect(await page.getByLabel('Password').inputValue()).toBe('');
  }
  await tellServer(page, 'fail=');
  // No name has to be picked here: the last attempt was given up by choosing Stefan Weber, whose
  // PIN this is.
  await page.getByLabel('Password').fill('2468');
  await press('OK');
  await expect.poll(() => hashOf(page)).toBe('#/timetracking');
});

// A name can be judged only against a list that has arrived. With a failed or disabled list the
// terminal cannot know better and must leave the typed name alone.
test.each([
  ['goes with a loaded list', {}, ''],
  ['stays with a list that failed', { fail: 'UserList' }, 'somebody'],
  ['stays without a list', { ShowTimeCardUserList: false }, 'somebody'],
])('an unknown name %s', async (_name, server, expected) => {
  const page = await open('', { server, mayFail: ['UserList'] });
  await page.getByLabel('User Name').focus();
  await page.keyboard.type('somebody');
  await page.keyboard.press('Tab');
  expect(await page.getByLabel('User Name').inputValue()).toBe(expected);
});

test('a token hands the session over and stays in no history', async () => {
  const page = await open();
  const { origin } = new URL(page.url());
  const { token } = (await (await page.request.get(`${origin}/demo/?signin=tom`)).json()) as {
    token: string;
  };
  await page.getByLabel('Password').waitFor();
  await visit(page, `#/tcalogin/${token}`);
  await expect.poll(() => hashOf(page)).toBe('#/timetracking');
  expect(await page.evaluate(() => [localStorage['validUntil'], sessionStorage['TCALogin']])).toEqual([
    '0',
    'true',
  ]);
  // Going back must not reach the address with the token, or the next person could sign in with it
  // from the history.
  await page.goBack();
  await expect.poll(() => hashOf(page)).not.toContain(token);
});

test.each([
  ['somebody without a time card', 'olivia', {}, 'No Time Card user!'],
  ['a dead line', 'tom', { fail: 'getwebsettings:offline' }, 'Connection error'],
])('after the card of %s the login shows', async (_name, user, server, text) => {
  const page = await open('', { mayFail: ['getwebsettings'] });
  await page.getByLabel('Password').waitFor();
  const { origin } = new URL(page.url());
  const { token } = (await (await page.request.get(`${origin}/demo/?signin=${user}`)).json()) as {
    token: string;
  };
  await tellServer(page, new URLSearchParams(server).toString());
  // Going straight from the open terminal to an address that differs only in its hash would not
  // load the page. The blank page in between makes it a real start, as after a card.
  await page.goto('about:blank');
  await page.goto(`${origin}/terminal.html#/tcalogin/${token}`);
  await page.getByRole('button', { name: 'Stefan Weber' }).click();
  await page.getByRole('alert').getByText(text).waitFor();
});

test.each(['/V6.2/#/tcalogin', '/V6.5/terminal.html', '/terminal.html'])(
  'at %s the next card clocks nobody out who has forgotten to sign out',
  async (path) => {
    const page = await openPage(path, { user: null });
    // The paths are collected from before the login, so a booking at any later step would show up.
    const clocked = watchPaths(page, /WorkTime/);
    await page.getByRole('button', { name: 'Julia Fischer' }).click();
    await page.getByLabel('Password').fill('2468');
    await page.keyboard.press('Enter');
    // The button of their arrival has kept the focus.
    const departure = page.getByRole('button', { name: /^(Departure|CheckOut)/ });
    await departure.focus();
    await scanWithoutPauses(page);
    // A card reader types its digits and ends with Enter, and Enter on a focused button presses
    // it. The two line ends here would book the departure of whoever stood there before.
    await page.keyboard.type('0012345678\n\n');
    await page.waitForFunction(isAtRest);
    expect(clocked).toEqual([]);
    await scanWithoutPauses(page, 1000);
    await departure.press('Enter');
    // The match is tied to the start of the joined paths, so the closing of the work time must be
    // the first booking. It also proves that the guard against cards does not disable the button
    // for good.
    await expect.poll(() => clocked.join()).toMatch(/^TimeCard.CloseWorkTime/);
  },
);

test.each([
  ['only the access card', { OnlyRFIDTimeCardLogin: true }, 'Use your Access Card to logon.'],
  ['no time card', { TimeCardEnabled: false, WebAppEnabled: false }, 'The WebApp module is not enabled.'],
])('with %s nobody can type', async (_name, server, text) => {
  const page = await open('', { server });
  await page.getByText(text).waitFor();
  expect(await page.getByRole('textbox').count()).toBe(0);
});

// Inside the desktop program a login would be of no use, so the page gives the reason and offers
// no field, whether nobody is signed in or a user without a time card.
test.each([
  [null, 'Authorization failed'],
  ['olivia', 'Invalid Time Card'],
])('the desktop program is told why it shows no time card of %s', async (user, text) => {
  const page = await open('', { user, desktopHost: { webapiclient: 'TCADashboard' } });
  await page.getByText(text).waitFor();
  expect(await page.getByRole('textbox').count()).toBe(0);
});

test('the clock goes on by itself', async () => {
  const page = await open('', { storage: { prevUserLanguage: 'de' } });
  await page.clock.install({ time: new Date('2026-03-02T10:15:30+01:00') });
  // The reload starts the app under the installed clock, so its timers belong to that clock from
  // the beginning.
  await page.reload();
  await page.getByText('Montag, 2. März 2026').waitFor();
  expect(await page.locator('time').textContent()).toBe('10:15');
  // From 10:15:30 on, 36 seconds lead to 10:16:06 and another 60 to 10:17:06. The few seconds past
  // the minute keep the check away from the moment of change.
  await page.clock.runFor(36_000);
  expect(await page.locator('time').textContent()).toBe('10:16');
  await page.clock.runFor(60_000);
  expect(await page.locator('time').textContent()).toBe('10:17');
});

test('an older server has its terminal on the main page, and newer ones lead to the login', async () => {
  const old = await openPage('/V6.2/#/tcalogin', { user: null });
  await old.getByRole('button', { name: 'Stefan Weber' }).waitFor();
  // This page is opened with the default user instead of nobody, and the old terminal address
  // still has to end at the login.
  const page = await openPage('/#/tcalogin');
  await page.getByLabel('Password').waitFor();
  expect(hashOf(page)).toBe('#/login');
});
