/*
 * Starts the app as a phone would and follows it from the choice of a server to the login, through
 * bad addresses, unsuitable versions, lost connections and an external sign-in. Most tests open
 * the page with storage and server faults prepared, wait for the message or button that results,
 * then lift the fault and try again. What the app has kept by then is read back from storage, both
 * its own entries and the one with the native prefix. openNew serves the tests that begin without
 * a server address.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newestVersion } from '../../src/core/packagedVersions';
import { press, stored } from '../support/find';
import { hashOf, openPage, tellServer, type PageOptions } from '../support/page';
import { holdBack } from '../support/requests';

/** A phone app that has not been told its server, and the address of one. */
async function openNew(options: PageOptions = {}): Promise<{ page: Page; server: string }> {
  // The options are spread last and replace whole entries: a caller that passes its own phone
  // loses the iOS setting unless it repeats it.
  const page = await openPage('/index.html', {
    user: null,
    size: 'small',
    phone: { system: 'iOS' },
    storage: { serverAddress: '' },
    ...options,
  });
  await page.getByLabel('Server address').waitFor();
  // The host carries the port but no scheme, so the tests can see which scheme the app puts in
  // front.
  return { page, server: new URL(page.url()).host };
}

const save = async (page: Page, address: string): Promise<void> => {
  await page.getByLabel('Server address').fill(address);
  await page.getByLabel('Server address').press('Enter');
};

test('the server is named once, then the login opens', async () => {
  const { page, server } = await openNew();
  expect(await page.getByRole('button', { name: 'Save' }).isDisabled()).toBe(true);
  await save(page, ` ${server}/ `);
  await page.getByLabel('Password').waitFor();
  expect(await stored(page, 'serverAddress')).toBe(`http://${server}`);
  expect(await stored(page, 'serverApiVersion')).toBe(newestVersion);
  expect(JSON.parse((await stored(page, 'native:serverConnection')) ?? '')).toEqual({
    serveraddress: `http://${server}`,
    trustunsecurecertificate: false,
  });
});

test('a phone set to German has its login in German', async () => {
  const page = await openPage('/index.html', { user: null, phone: { language: 'de-CH' } });
  await page.getByLabel('Passwort').waitFor();
  expect(await page.locator('html').getAttribute('lang')).toBe('de');
});

test('an unverified certificate is trusted before the first request', async () => {
  const { page, server } = await openNew({ mayFail: ['ERR_SSL'] });
  // The server speaks plain http, so a request by https fails in the handshake, which is why
  // ERR_SSL is allowed here. The message must repeat the address as it was typed, capitals
  // included.
  await page.getByLabel('Server address').fill(`HTTPS://${server}`);
  await page.getByLabel('Allow unverified certificates').check();
  await page.getByRole('button', { name: 'Save' }).click();
  expect(await page.getByRole('alert').textContent()).toContain(`server: HTTPS://${server}`);
  const calls = await page.evaluate(() => (window.phonePlatform as unknown as { calls: unknown[][] }).calls);
  expect(calls).toContainEqual(['trustUnverifiedCertificates', true]);
  // Saving the bare host brings the app back to http, and the permission for unverified
  // certificates must not outlive the https address.
  await save(page, server);
  await page.getByLabel('Password').waitFor();
  expect(await stored(page, 'trustUnsecureCertificate')).toBe('false');
});

// As text, 6.10 would sort before 6.2, yet it has to count as the newer version. A version that is
// no number leaves the user at the connection settings instead of asking for an update.
test.each([
  ['newer', '6.10', '#/versioncontrol/updateApp'],
  ['unknown', 'soon', '#/connectionsetting'],
])('a server of %s version is not logged in at', async (_name, api, target) => {
  const { page, server } = await openNew({ server: { api } });
  await save(page, server);
  await page.getByText(/requires a higher version|could not be interpreted/).waitFor();
  expect(hashOf(page)).toBe(target);
});

test('the address of a web site is not kept for the next start', async () => {
  const { page, server } = await openNew();
  // The request succeeds but brings a web page instead of settings, so success alone must not be
  // enough for the address to be stored.
  await page.route(/GetGlobalWebSettings/, (route) =>
    route.fulfill({ contentType: 'text/html; charset=utf-8', body: '<title>Welcome</title>' }),
  );
  await save(page, server);
  await page.getByText('Zelvano Web Access Result could not be interpreted!').waitFor();
  expect(await stored(page, 'serverAddress')).toBe('');
  expect(await stored(page, 'native:serverConnection')).toBeNull();
});

test('an app that cannot reach its server at the start says so, in the language of the device', async () => {
  const page = await openPage('/', {
    user: null,
    size: 'small',
    phone: { language: 'de-DE' },
    server: { fail: 'GetGlobalWebSettings:offline' },
    mayFail: ['ERR_EMPTY'],
  });
  await page.getByLabel('Serveradresse').waitFor();
  expect(await page.getByRole('alert').textContent()).toContain('Verbindungsfehler');
  // An empty fail ends the fault, after which saving the unchanged address is enough to reach the
  // login.
  await tellServer(page, 'fail=');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await page.getByLabel('Passwort').waitFor();
});

// The columns after the label are the version stored at the last start, the one the server reports
// once it answers, and the page where the app ends. In the last row 6.6 is stored but the server
// has moved on, so the app stays at /index.html and stores the new version.
test.each([
  ['an older server', '6.6', '6.6', '/V6.6/index.html'],
  ['an older server that has not told its version yet', '', '6.6', '/V6.6/index.html'],
  ['a server that has been updated since', '6.6', newestVersion, '/index.html'],
])('without a line the app of %s keeps its session, and can try again', async (_name, last, api, end) => {
  const page = await openPage('/index.html', {
    size: 'small',
    phone: {},
    storage: { serverApiVersion: last },
    server: { api, fail: 'api.json:offline' },
    mayFail: ['ERR_EMPTY'],
  });
  await page.getByRole('button', { name: 'Try again' }).waitFor();
  await tellServer(page, 'fail=');
  await press(page, 'Try again');
  await page.getByText('Important').first().waitFor();
  expect(new URL(page.url()).pathname).toBe(end);
  expect(await stored(page, 'serverApiVersion')).toBe(api);
});

test.each([
  ['its settings', /getwebsettings/, {}],
  ['a new token', /\/token/, { validUntil: '1' }],
])(
  'an app that waits in vain for %s offers another try, and keeps its session',
  async (_name, path, storage) => {
    // A picture of the same origin runs no app, which leaves time to install the clock and hold
    // back the answer before the app starts.
    const page = await openPage('/icon.png', { size: 'small', phone: {}, storage, mayFail: ['favicon'] });
    await page.clock.install();
    const answer = await holdBack(page, path);
    const request = page.waitForRequest(path);
    await page.goto(new URL('/index.html', page.url()).href);
    await request;
    // The app's own timers run on the installed clock, so its timeout passes without 16 real
    // seconds of waiting.
    await page.clock.runFor(16_000);
    await page.getByRole('alert').getByText('timeout').waitFor();
    answer();
    await press(page, 'Try again');
    await page.getByText('Important').first().waitFor();
  },
);

test("the company's sign-in opens beside the app", async () => {
  const page = await openPage('/', {
    user: null,
    size: 'small',
    phone: {},
    server: { SAMLAuthEnabled: true },
  });
  const { origin } = new URL(page.url());
  // Plays the part of the separate browser by reporting that it has loaded an address. Without an
  // open browser the call does nothing, so the test first waits until the button is busy.
  const play = (url: string) =>
    page.evaluate((address) => {
      const { browser } = window.phonePlatform as unknown as { browser?: { onLoad(url: string): void } };
      browser?.onLoad(address);
    }, url);
  const button = page.getByRole('button', { name: 'External Login' });
  await expect.poll(() => button.getAttribute('aria-busy')).toBe('true');
  await play(`${origin}/api.json/saml/login?zvwebapiclient=AndroidApp`);
  // The added 0 makes another origin that still begins with the same text: one ending in :4173
  // becomes one ending in :41730. Its error must be ignored, so the button stays busy.
  await play(`${origin}0/?error=a%20stranger`);
  expect(await button.getAttribute('aria-busy')).toBe('true');
  await play(`${origin}/done?error=Not%20today&more`);
  expect(await page.getByRole('alert').textContent()).toContain('Not today');
  const { authcode } = (await (await page.request.get(`${origin}/demo/?signin=anna`)).json()) as {
    authcode: string;
  };
  // The error has ended the first attempt, so a second click is needed before a code can be
  // accepted.
  await button.click();
  await play(`${origin}/done?code=${authcode}`);
  await expect.poll(() => hashOf(page)).toBe('#/dashboard');
});
