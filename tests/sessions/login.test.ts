/*
 * Goes through the ways of signing in: by password, with a second factor, through the company's
 * own sign-in, and by a code in the address. The switches for the demo server are passed when a
 * page opens or changed later by tellServer, and the result is mostly read from the hash, which
 * tells where the user has ended up. Listeners for requests are set before the step that sends
 * them. Where something must not happen there is nothing to wait for, so those tests pause for 300
 * ms and look then.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { hashOf, openPage, tellServer, type PageOptions } from '../support/page';

/**
 * Starts signed out. The options come last, so a test can still name a user.
 */
const open = (path: string, options: PageOptions = {}) => openPage(path, { user: null, ...options });

/**
 * The password follows from the name unless one is given: anna gets 'anna-2468'. Enter is pressed
 * while the password field has the focus.
 */
const logIn = async (page: Page, name: string, password = `${name}-2468`): Promise<void> => {
  await page.getByLabel('User Name').fill(name);
  await page.getByLabel('Password').fill(password);
  await page.keyboard.press('Enter');
};

const focusedId = (page: Page) => page.evaluate(() => document.activeElement?.id);

test('a password manager knows the fields, and a wrong password leaves them as they are', async () => {
  const page = await open('/', { size: 'small', mayFail: ['/token'] });
  await logIn(page, 'anna', 'wrong');
  expect(await page.getByRole('alert').textContent()).toContain('The user could not be logged in.');
  const fields = page.locator('form input');
  // Compares the whole list in order, so a further input in the form would fail here as well.
  expect(await fields.evaluateAll((all) => all.map((field) => field.getAttribute('autocomplete')))).toEqual([
    'username',
    'current-password',
  ]);
  expect(await page.getByLabel('Password').inputValue()).toBe('wrong');
});

test('the second factor is asked for, sent as typed, and belongs to its user', async () => {
  const page = await open('/', { mayFail: ['/token'] });
  const bodies: (string | null)[] = [];
  // Collects the bodies in the order they are sent, so that they can be compared in one go below.
  page.on('request', (request) => request.url().endsWith('/token') && bodies.push(request.postData()));
  await logIn(page, 'clara');
  const code = page.getByLabel('2-FA Code');
  await code.waitFor();
  await expect.poll(() => focusedId(page)).toBe('totpcode');

  // Sends the form with the code left empty. This must ask for the code again, and the request
  // must look just like the first one, without a totp.
  await page.getByRole('button', { name: 'Login' }).click();
  await expect.poll(() => focusedId(page)).toBe('totpcode');
  await code.fill('1357 ');
  await code.press('Enter');
  expect(await page.getByRole('alert').textContent()).toContain('The code is wrong');
  const grant = 'grant_type=password&username=clara&password=clara-2468';
  // The blank typed after 1357 is sent along as %20 and not trimmed.
  expect(bodies).toEqual([grant, grant, `${grant}&totp=1357%20`]);

  // Merely passing through the name keeps the code field. Changing the name to 'clar' removes it,
  // as the code was asked for on behalf of clara.
  await page.getByLabel('User Name').press('Tab');
  expect(await code.count()).toBe(1);
  await page.getByLabel('User Name').fill('clar');
  expect(await code.count()).toBe(0);
});

test('two taps log in once and lead back to where the user was', async () => {
  // The delay keeps the first login under way while the second Enter arrives.
  const page = await open('/#/projects', { server: { delay: 50 } });
  let logins = 0;
  page.on('request', (request) => request.url().endsWith('/token') && logins++);
  await logIn(page, 'anna');
  await page.keyboard.press('Enter');
  await expect.poll(() => hashOf(page)).toBe('#/projects');
  await page.getByRole('heading', { name: 'Projects' }).waitFor();
  expect(logins).toBe(1);
});

test('a lost line is tried again without losing what was typed', async () => {
  const page = await open('/', { server: { fail: 'GetGlobalWebSettings:offline' }, mayFail: ['ERR_EMPTY'] });
  const reconnect = page.getByRole('button', { name: 'Reconnect' });
  await reconnect.waitFor();
  await logIn(page, 'anna'); // nothing to log in at yet
  expect(await page.getByRole('button', { name: 'Login' }).isDisabled()).toBe(true);
  // Replaces the first fault with another: the settings can be loaded now, so Reconnect does its
  // work, and the login is the next to lose its line.
  await tellServer(page, 'fail=token:offline');
  await reconnect.click();
  await reconnect.waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Login' }).click();
  await reconnect.waitFor();
  await tellServer(page, 'fail=');
  await page.getByLabel('Password').press('Enter'); // works while the button rests
  await expect.poll(() => hashOf(page)).toBe('#/dashboard');
});

test.each([
  ['a signed-in user', { user: 'anna', server: { SAMLAuthEnabled: true } }, '#/dashboard'],
  [
    'a server without modules',
    { server: { WebAppEnabled: false, TimeCardEnabled: false } },
    '#/error/notallowed',
  ],
])('%s is sent on', async (_name, options, target) => {
  const page = await open('/#/login', options);
  await expect.poll(() => hashOf(page)).toBe(target);
});

test('without the web app only time-card users get in', async () => {
  const page = await open('/', { server: { WebAppEnabled: false } });
  await logIn(page, 'olivia');
  expect(await page.getByRole('alert').textContent()).toContain('does not have the required rights');
  // A removed token and one stored as the text 'null' both count as none.
  expect(await page.evaluate(() => localStorage.getItem('accessToken') ?? 'null')).toBe('null');
  await logIn(page, 'tom');
  await expect.poll(() => hashOf(page)).toBe('#/timetracking');
});

test('a browser that stores nothing says so and logs in all the same', async () => {
  const page = await open('/');
  // Such a script runs at the next load, which is why the page is reloaded. Changing the prototype
  // reaches localStorage and sessionStorage alike.
  await page.addInitScript(() => {
    Storage.prototype.setItem = () => {
      throw new Error('private');
    };
  });
  await page.reload();
  await page.getByText('Private Browsing Mode').waitFor();
  await logIn(page, 'anna');
  await expect.poll(() => hashOf(page)).toBe('#/dashboard');
});

test('the company signs its people in and brings them back, until they log out', async () => {
  const page = await open('/#/projects', { server: { SAMLAuthEnabled: true } });
  await page.getByRole('link', { name: 'Cancel' }).click();
  expect(await page.getByRole('alert').textContent()).toContain('Your company has not let you in.');
  await page.getByRole('button', { name: 'External Login' }).click();
  await page.getByRole('link', { name: 'Anna Keller' }).click();
  await expect.poll(() => hashOf(page)).toBe('#/projects');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('navigation').getByRole('button', { name: 'Sign Out' }).click();
  await page.getByRole('button', { name: 'External Login' }).waitFor();
  // It would have left by now.
  await page.waitForTimeout(300);
  expect(hashOf(page)).toBe('#/login');
});

test("a tab in the background goes on to the company's sign-in when it shows, but not after a log-out", async () => {
  // Signs anna in, or whoever is the default user, without starting the application. The tabs
  // opened later in the same context share that storage.
  const page = await openPage('/icon.png', { server: { SAMLAuthEnabled: true }, mayFail: ['favicon'] });
  const context = page.context();
  await context.addInitScript(() => {
    // Replaces the browser's own answer, so that a tab counts as hidden until it is marked as
    // shown. The mark lies in sessionStorage, which each tab has for itself, so showing one leaves
    // the others hidden.
    Object.defineProperty(document, 'hidden', { get: () => sessionStorage.getItem('isShown') === null });
  });
  const openTab = async () => {
    const tab = await context.newPage();
    await tab.goto(new URL('/#/projects', page.url()).href);
    return tab;
  };
  const show = (tab: Page) =>
    tab.evaluate(() => {
      // The mark comes first, because whoever hears the event will read document.hidden at once.
      // The event has to be sent by hand, as the tab was never really hidden.
      sessionStorage.setItem('isShown', 'true');
      document.dispatchEvent(new Event('visibilitychange'));
    });
  const externalLogin = (tab: Page) => tab.getByRole('button', { name: 'External Login' });

  const [signedIn, beside] = [await openTab(), await openTab()];
  for (const tab of [signedIn, beside]) await tab.getByRole('heading', { name: 'Projects' }).waitFor();
  await signedIn.getByRole('button', { name: 'Menu' }).click();
  await signedIn.getByRole('navigation').getByRole('button', { name: 'Sign Out' }).click();
  // The log-out was made in the other tab, and this one has to follow although it is in the
  // background.
  await externalLogin(beside).waitFor();
  await show(beside);
  await beside.waitForTimeout(300); // it would have left by now
  expect(hashOf(beside)).toBe('#/login');

  // This tab opens after the log-out and has not seen it happen. It waits at the login while
  // hidden, and once shown it must go on to the company's page.
  const opened = await openTab();
  await externalLogin(opened).waitFor();
  await show(opened);
  await opened.getByRole('link', { name: 'Anna Keller' }).click();
  await expect.poll(() => hashOf(opened)).toBe('#/projects');
});

test("a refusal without a text does not lead back to the company's sign-in, round and round", async () => {
  const page = await open('/#/login?error=', { server: { SAMLAuthEnabled: true } });
  await page.getByRole('button', { name: 'External Login' }).waitFor();
  await page.waitForTimeout(300);
  // The hash must be untouched: the page has neither left nor gone through the login once more.
  expect(hashOf(page)).toBe('#/login?error=');
});

test("a stored token that the server refuses leads on to the company's sign-in, and back", async () => {
  const page = await openPage('/#/projects', {
    storage: { accessToken: 'withdrawn' },
    server: { SAMLAuthEnabled: true },
    mayFail: ['401'],
  });
  // No press of External Login comes before this: the refused token alone has to lead to the
  // company's page.
  await page.getByRole('link', { name: 'Anna Keller' }).click();
  await expect.poll(() => hashOf(page)).toBe('#/projects');
});

test('an authorization code is decoded once and leaves the address', async () => {
  const page = await open('/', { mayFail: ['/token'] });
  await page.getByLabel('Password').waitFor(); // this page would otherwise leave for the company's sign-in
  await tellServer(page, 'SAMLAuthEnabled=true');
  const grant = page.waitForRequest('**/token');
  // The query makes this a new address, so the page really loads; a different hash alone would not
  // do that. The code a%252Fb decoded once is a%2Fb, and encoding that for the request gives
  // a%252Fb again. Decoded twice it would be a/b and go out as a%2Fb.
  await page.goto(new URL('/?again#/login/a%252Fb', page.url()).href);
  expect((await grant).postData()).toBe('grant_type=authorization_code&code=a%252Fb');
  // The code must not stay in the address, where a reload would send it a second time.
  expect(hashOf(page)).toBe('#/login');
});
