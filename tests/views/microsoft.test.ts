import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { withStandIn } from '../../demo/standIn';
import { button, tab } from '../support/find';
import { openPage, tellServer, watchRequests } from '../support/page';
import { tour } from '../support/project';
import { allAnswered, changeAnswer, holdBack } from '../support/requests';

/** Answers the sign-in window that `step` opens, or closes it. */
async function signIn(page: Page, step: () => Promise<unknown>, answer = 'Allow'): Promise<void> {
  // The wait for the window begins together with the step, as the window may open before the step
  // is done.
  const [popup] = await Promise.all([page.waitForEvent('popup'), step()]);
  await popup.getByRole('heading', { name: /Stand-in/ }).waitFor();
  if (answer === 'close') await popup.close();
  else await popup.getByRole('link', { name: answer }).click({ noWaitAfter: true });
}

/**
 * Gives the kind of each token request, such as "refresh_token", and undefined for requests
 * without that field. This tells a renewal from a full sign-in.
 */
const watchGrants = (page: Page) =>
  watchRequests(page, (request) => /grant_type=(\w+)/.exec(request.postData() ?? '')?.[1]);

const alert = (page: Page, text: string | RegExp) =>
  page.getByRole('alert').filter({ hasText: text }).waitFor();

/** Only rows in view are drawn, and the attachments stand below 40 jobs. */
const tallPhone = { width: 420, height: 3600 };

async function openTeam(page: Page): Promise<void> {
  await tab(page, 'Dashboard').click();
  await button(page, 'Team').click();
}

const choose = (page: Page, name: string, buffer: Buffer) =>
  page.locator('.sharepointUploadFile').setInputFiles({ name, mimeType: 'application/octet-stream', buffer });

test('Teams tells why a sign-in failed, shows the channel after one, and renews without a window', async () => {
  const page = await openPage(`/${tour}`, { user: 'clara' });
  const grants = watchGrants(page);
  // An `open` that returns null acts like a browser that blocks the window. The closing
  // `undefined` keeps `evaluate` from having to hand a function back to the test.
  await page.evaluate('window.realOpen = window.open; window.open = () => null; undefined');
  await openTeam(page);
  await page.getByText('Sign in to Microsoft').waitFor();
  // A blocked window is not a failure to report: the page just offers the sign-in as a button.
  expect(await page.getByRole('alert').count()).toBe(0);
  await page.evaluate('window.open = window.realOpen; undefined');
  await signIn(page, () => button(page, 'Sign in').click(), 'Deny');
  const tryAgain = () => button(page, 'Try again').click();
  await alert(page, 'access_denied');
  await signIn(page, tryAgain, 'close');
  await alert(page, 'closed by user');

  // A token good for 30 seconds is as good as expired, so the next visit has to renew it. This
  // must be in place before the sign-in that fetches the token.
  await changeAnswer(page, /v2\.0\/token/, { expires_in: 30 });
  await signIn(page, tryAgain);
  const messages = page.getByRole('article');
  await page.frameLocator('article iframe').first().locator('b', { hasText: 'has changed' }).waitFor();
  expect([await messages.count(), await page.evaluate('window.wasAttacked')]).toEqual([13, undefined]);
  // The `s` flag lets the dot run across line breaks, since name and text stand on separate lines.
  // "<no signal>" has to appear as text and not vanish as a tag.
  expect((await messages.allInnerTexts()).slice(0, 5)).toEqual(
    [/^Anna.*loading bay/s, /^Tom/, /^Anna.*5:30 at/s, /^Tour Planner/, /<no signal>/].map((text) =>
      expect.stringMatching(text),
    ),
  );

  await tab(page, 'Main Data').click();
  await openTeam(page);
  await messages.first().waitFor();
  // Coming back to the channel took no window, so the second token can have come from renewal
  // alone.
  expect(grants).toEqual(['authorization_code', 'refresh_token']);
});

test.each([
  ['clara', '#/project/1'],
  ['anna', tour],
])('%s has no channel at %s, and is not asked to sign in', async (user, project) => {
  const page = await openPage(`/${project}`, { user });
  await openTeam(page);
  await page.getByText('There is no data available for this view.').waitFor();
  // The page itself is the one page of the browser, hence no sign-in window was opened.
  expect(page.context().pages()).toHaveLength(1);
});

test('a large file goes into a subfolder of the library, and comes back as it was', async () => {
  const page = await openPage(`/${tour}`, { user: 'clara', mayFail: ['/children', '/upload/'] });
  const ranges = watchRequests(page, (request) => request.headers()['content-range']);
  await signIn(page, () => tab(page, 'Attachments').click());
  await button(page, 'Halls').click();
  await button(page, 'Valbrune').click();
  // A file without content has no range of bytes to send, and is refused with a message of its
  // own.
  await choose(page, 'Empty.txt', Buffer.alloc(0));
  await alert(page, 'An empty file cannot be uploaded.');

  // Space, hash and percent sign each have a meaning in addresses, so the name survives only if it
  // is escaped correctly.
  const name = 'Take #1 at 100%.wav';
  // Made in the page, since handing it over takes longer than all the rest.
  await page.locator('.sharepointUploadFile').evaluate((input: HTMLInputElement, name) => {
    // A file input accepts a list of files but not an array, and `DataTransfer` is the way for a
    // script to build one.
    const files = new DataTransfer();
    // "eleven signs" has 12 characters, which makes 12,000,000 bytes.
    files.items.add(new File(['eleven signs'.repeat(1_000_000)], name));
    input.files = files.files;
    // Setting the files by script raises no event, so the page would not notice them without this
    // one.
    input.dispatchEvent(new Event('change', { bubbles: true }));
  }, name);
  await page.locator('.justSaved').getByRole('button', { name }).waitFor();
  // Pieces of 5,242,880 bytes, with both ends counted in. The third holds the remaining 1,514,240
  // and ends at 11,999,999, one below the total.
  expect(ranges).toEqual(
    ['0-5242879', '5242880-10485759', '10485760-11999999'].map((range) => `bytes ${range}/12000000`),
  );
  expect(await page.getByRole('alert').count()).toBe(0);
  // Records the address instead of opening it, so that the test can fetch the file and compare it
  // byte by byte.
  await page.evaluate('window.open = (address) => { window.opened = address }; undefined');
  await button(page, name).click();
  const download = await page.request.get(await page.evaluate<string>('window.opened'));
  expect((await download.body()).equals(Buffer.alloc(12_000_000, 'eleven signs'))).toBe(true);

  // The folder outlasts the other layout, and the answer for one that was left changes nothing.
  await page.setViewportSize(tallPhone);
  const rows = page.getByRole('list', { name: 'SharePoint' });
  const open = (caption: string) => rows.getByRole('button', { name: caption }).click();
  await open('Back');
  // The answer for Valbrune is held while the user goes back to Halls. It arrives after Halls is
  // drawn, and must not put its entries there.
  const release = await holdBack(page, /valbrune\/children/);
  await open('Valbrune');
  await open('Back');
  await rows.getByText('Caretakers.txt').waitFor();
  release();
  await allAnswered(page);
  expect(await rows.getByText('Loading bay').count()).toBe(0);
  await tellServer(page, 'fail=children:503');
  await open('Back');
  await page.getByRole('status').filter({ hasText: 'Sharepoint: Error 503' }).waitFor();
  // Replaces the failure set before, so folders load again and uploads fail from here on.
  await tellServer(page, 'fail=/upload/:507');
  await button(page, 'Try again').click();
  await rows.getByText('Invoices').waitFor();
  expect(await rows.locator('strong').first().innerText()).toBe('Halls');

  // An upload that fails behind the user's back is told all the same.
  const fail = await holdBack(page, /\/upload\//);
  await choose(page, 'Late.txt', Buffer.from('late'));
  await button(page, 'Attachments').click();
  await rows.waitFor({ state: 'detached' });
  // Let go after the list has been closed, so the failure arrives when the place that would show
  // it is gone.
  fail();
  await alert(page, 'Sharepoint: Error 507');
});

test('on a phone the documents show without scrolling, and a folder with fewer entries opens from any row', async () => {
  const page = await openPage(`/${tour}`, { user: 'clara', size: 'small' });
  // As if the project had few jobs: then nothing scrolls when the documents come.
  await page.addStyleTag({ content: '[aria-label=Jobs] { display: none }' });
  await button(page, 'Main Data').tap();
  await signIn(page, () => button(page, 'Attachments').tap());
  const rows = page.getByRole('list', { name: 'SharePoint' });
  await rows.getByText('Schedule.csv').waitFor();
  // The button below the documents serves as a mark: if the list changed its height, this would
  // move.
  const placeBelow = () => button(page, 'Activities').boundingBox();
  const place = await placeBelow();
  const release = await holdBack(page, /\/children/);
  await rows.getByRole('button', { name: 'Invoices' }).tap();
  await rows.getByRole('button', { name: 'Back' }).waitFor();
  // Compared while the folder's answer is still held, so a list that shrinks during loading would
  // be caught.
  expect(await placeBelow()).toEqual(place);
  release();
  await page.getByText('No entries').waitFor();
  await rows.getByRole('button', { name: 'Back' }).tap();
  await rows.getByText('Schedule.csv').waitFor();
});

test.each([
  ['Android', /\/common\/oauth2\/nativeclient\?code=/],
  ['iOS', /\/msauth\.htm\?code=/],
] as const)(
  '%s signs in through its own browser, and keeps the tokens in its safe place',
  async (system, redirect) => {
    const page = await openPage(`/${tour}`, { user: 'clara', size: tallPhone, phone: { system } });
    // Collects the addresses handed to the phone's own browser. No window opens here, so the test
    // plays that browser through `onClose` and `onLoad`.
    const opened = () =>
      page.evaluate<string[]>(
        "phonePlatform.calls.filter(([name]) => name === 'openBrowser').map(([, url]) => url)",
      );
    await button(page, 'Attachments').click();
    await expect.poll(opened).toHaveLength(1);
    await page.evaluate('phonePlatform.browser.onClose()');
    await alert(page, 'Sharepoint: Login popup was closed without login.');

    await button(page, 'Try again').click();
    await expect.poll(opened).toHaveLength(2);
    const signInPage = await (await page.request.get((await opened())[1] ?? '')).text();
    // Takes the address behind "Allow" out of the page's markup, in place of a click on it.
    const [, allowed = ''] = /href="([^"]+)">Allow/.exec(signInPage) ?? [];
    expect(allowed).toMatch(redirect);
    // The first address carries a code as well but belongs to another host, so it must not end the
    // sign-in. The second one does.
    for (const url of ['https://elsewhere.example/?code=theirs', allowed]) {
      await page.evaluate(`phonePlatform.browser.onLoad(${JSON.stringify(url)})`);
    }
    await page.getByText('Schedule.csv').waitFor();
    const caches = "[localStorage.azureIntegration, localStorage['credentials:azureIntegration']]";
    // The tokens must lie under the key for credentials, with nothing under the plain one.
    expect(await page.evaluate(caches)).toEqual([undefined, expect.stringContaining('RefreshToken')]);

    await page.evaluate('SignOut()');
    // Another user logs in after the log-out and must find neither store filled.
    const { authcode } = (await (await tellServer(page, 'signin=anna')).json()) as { authcode: string };
    await page.evaluate(`SignIn('${authcode}')`);
    expect(await page.evaluate(caches)).toEqual(['', '']);
  },
);

test('a token that arrives after the log-out is not left for the next user', async () => {
  const page = await openPage(`/${tour}`, { user: 'clara' });
  const release = await holdBack(page, /v2\.0\/token/);
  // Waits until the token has been asked for. A log-out before that would leave no late answer to
  // test.
  await Promise.all([
    page.waitForRequest(/v2\.0\/token/),
    signIn(page, () => tab(page, 'Attachments').click()),
  ]);
  await page.evaluate('SignOut()');
  release();
  await allAnswered(page);
  expect(await page.evaluate('localStorage.azureIntegration')).toBe('');
});

test("the picker's script works in a page that has nothing of the client", async () => {
  // Any plain page of the server will do, to be written over.
  const page = await openPage('/msauth.htm', { user: null, mayFail: ['/items/invoices'] });
  const markup = readFileSync(new URL('../support/pickerHost.html', import.meta.url), 'utf8');
  // Writing over the content keeps the page's address, so the script still runs under the server's
  // origin.
  await page.setContent(withStandIn(markup, new URL(page.url()).host));
  await expect(page.evaluate('new zoSharepointFileSelect(picker)')).rejects.toThrow(
    "'settings' parameter was not set.",
  );
  expect(await page.locator('#picker > div').count()).toBe(3);

  await signIn(page, () => page.evaluate('showPicker()'));
  const item = (name: string) => page.locator('.driveItem', { hasText: name });
  const names = () => page.locator('.driveItemCaption').allInnerTexts();
  const way = () => page.locator('.folderBreadcrumbContainer .folder').allInnerTexts();
  await item('Orchestra tour').click();
  await expect.poll(names).toEqual(['Halls', 'Invoices', 'Seating of the orchestra.svg']);
  await item('Halls').click();
  // With the answer held, the second click of the double click falls into the loading. The path
  // checked below must hold Valbrune once, not twice.
  const release = await holdBack(page, /items\/valbrune/);
  await item('Valbrune').dblclick();
  release();
  await item('Stage plan').click();
  expect(await way()).toEqual(['root', 'Orchestra tour', 'Halls', 'Valbrune']);
  expect(await page.evaluate('picked')).toEqual(['events', 'documents', 'stage']);
  expect(await page.locator('.thumbnail').getAttribute('style')).toContain('/thumbnail/stage');

  // A click on a folder in the path goes back to it and drops those behind it.
  await button(page, 'Orchestra tour').click();
  await tellServer(page, 'fail=invoices:403');
  await item('Invoices').click();
  await alert(page, 'Error 403');
  await tellServer(page, 'fail=');
  await button(page, 'Try again').click();
  await page.getByText('This folder is empty.').waitFor();
  // The retry must not add the folder to the path a second time, and has to take the alert away.
  expect([await way(), await page.getByRole('alert').count()]).toEqual([
    ['root', 'Orchestra tour', 'Invoices'],
    0,
  ]);
});
