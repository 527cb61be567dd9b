/*
 * Changes the user of a running page in several ways and checks that the next one finds neither
 * the former search text nor the former name. Each entry of the table brings a label, a start path
 * and a callback that changes the user. The shared test leaves a search behind, runs the callback,
 * and only then returns to the address book by a change of hash, since a reload would clear the
 * memory it wants to examine. A second test lets one SignIn overtake another.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { visit } from '../support/find';
import { hashOf, openPage } from '../support/page';

interface Globals {
  App: { GlobalWebSettings: { UserName?: string }; controllers: Record<string, object | undefined> };
  SignIn(code: string): Promise<void>;
  SignOut(): Promise<void>;
}

const signOut = (page: Page) => page.evaluate(() => (window as unknown as Globals).SignOut());

/**
 * The code goes in as an argument because the function runs in the browser, where variables of the
 * test do not exist.
 */
const signIn = (page: Page, code: string) =>
  page.evaluate((text) => (window as unknown as Globals).SignIn(text), code);

const userName = (page: Page) =>
  page.evaluate(() => (window as unknown as Globals).App.GlobalWebSettings.UserName);

/**
 * The password follows from the name: jonas signs in with jonas-2468. The wait at the end keeps
 * later steps from running while the hash still names a login.
 */
async function logIn(page: Page, name: string): Promise<void> {
  await page.locator('#userName').fill(name);
  await page.locator('#passWord').fill(`${name}-2468`);
  await page.keyboard.press('Enter');
  await expect.poll(() => hashOf(page)).not.toContain('login');
}

async function ticketOf(page: Page, name: string): Promise<{ token: string; authcode: string }> {
  // The leading slash drops the path and hash of the page, so a page under /V6.2/ asks the same
  // /demo/ address as one at the root.
  const answer = await page.request.get(new URL(`/demo/?signin=${name}`, page.url()).href);
  return (await answer.json()) as { token: string; authcode: string };
}

/** Without loading the page anew. */
async function openSearch(page: Page) {
  await visit(page, '#/addressbook');
  const search = page.getByRole('searchbox');
  await search.waitFor();
  return search;
}

async function secondTab(page: Page): Promise<Page> {
  const other = await page.context().newPage();
  await other.goto(page.url());
  await other.getByRole('searchbox').waitFor();
  return other;
}

const ways: [string, string, (page: Page) => Promise<unknown>][] = [
  ['the login', '/', (page) => signOut(page).then(() => logIn(page, 'jonas'))],
  [
    "the terminal's login",
    '/V6.2/',
    async (page) => {
      await visit(page, '#/tcalogin');
      await logIn(page, 'jonas');
    },
  ],
  [
    'an access card',
    '/V6.2/',
    async (page) => {
      const { token } = await ticketOf(page, 'jonas');
      await visit(page, `#/tcalogin/${token}`);
      await expect.poll(() => hashOf(page)).toBe('#/timetracking');
    },
  ],
  ["the host's SignIn", '/', async (page) => signIn(page, (await ticketOf(page, 'jonas')).authcode)],
  [
    'a login here after one in another tab',
    '/',
    async (page) => {
      const other = await secondTab(page);
      await signOut(other);
      // This tab has to show its own login first, having followed the sign-out of the other.
      await page.getByLabel('Password').waitFor();
      await logIn(other, 'jonas');
      await logIn(page, 'jonas');
    },
  ],
  [
    'another tab, while this one shows an error',
    '/',
    async (page) => {
      const other = await secondTab(page);
      await visit(page, '#/error/notallowed');
      await page.getByRole('searchbox').waitFor({ state: 'detached' });
      await signOut(other);
      await logIn(other, 'jonas');
      await expect.poll(() => userName(page)).toBeUndefined();
    },
  ],
];

test.each(ways)("who comes in by %s finds nothing of the last user's", async (_name, path, changeUser) => {
  const page = await openPage(`${path}#/addressbook`);
  await page.getByRole('searchbox').fill('Her secret');
  // The wait is set up before Enter is pressed, otherwise a quick answer could pass unnoticed.
  await Promise.all([page.waitForResponse(/searchtext=Her/), page.keyboard.press('Enter')]);
  await changeUser(page);
  const search = await openSearch(page);
  expect([await userName(page), await search.inputValue()]).toEqual(['jonas', '']);
});

test('in a desktop host the last SignIn counts, and starts with new screens', async () => {
  const page = await openPage('/objectdetails.html', { desktopHost: { webapiclient: 'ZvDesktop' } });
  const screen = () =>
    page.evaluate(() => (window as unknown as Globals).App.controllers['index.objectdetails'] && 'there');
  await expect.poll(screen).toBe('there');
  // A handle keeps the object itself in the browser, so that it can be compared by identity after
  // the user has changed.
  const hers = await page.evaluateHandle(
    () => (window as unknown as Globals).App.controllers['index.objectdetails'],
  );

  // A handler that neither answers nor continues leaves the request hanging. With times at 1 only
  // marie's request is caught, and the one for jonas goes through.
  await page.route(/getwebsettings/, () => undefined, { times: 1 });
  const asked = page.waitForRequest(/getwebsettings/);
  const overtaken = signIn(page, (await ticketOf(page, 'marie')).authcode);
  await asked;
  await signIn(page, (await ticketOf(page, 'jonas')).authcode);
  // The overtaken call must settle too, although its request never got an answer.
  await overtaken;
  expect([await userName(page), await screen()]).toEqual(['jonas', 'there']);
  const isHers = (old: unknown) =>
    (window as unknown as Globals).App.controllers['index.objectdetails'] === old;
  expect(await page.evaluate(isHers, hers)).toBe(false);
});
