/*
 * Covers how a session starts, lasts and ends: token renewal, log-out, idle time, unreachable or
 * unsuitable servers, the phone app, desktop hosts, and what scripts and error reports may do.
 * Tabs of one context share localStorage, and through it they learn of each other's logins, while
 * each page keeps its own App object. Tests therefore prepare the storage, open one or two pages,
 * steer the server's answers and then compare the hash route with what is stored. Failures that
 * belong to a test are named in mayFail. Where time itself matters, Playwright's clock stands in
 * for waiting.
 */
import { type Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { App } from '../src/core/app.svelte';
import { newestVersion } from '../src/core/packagedVersions';
import { button, isGone, stored, visit } from './support/find';
import { hashOf, openPage, tellServer, watchRequests, type PageOptions } from './support/page';

/** The paths that all tabs of the page's context ask for from now on, without their queries. */
const collectRequests = (page: Page, pattern: RegExp) =>
  watchRequests(page, (request) => {
    const { pathname } = new URL(request.url());
    return pattern.test(pathname) ? pathname : undefined;
  });

test('two tabs with an expired token renew it once', async () => {
  // The slow server keeps one tab's renewal under way while the other starts, which is when a
  // second one could happen.
  const page = await openPage('/#/projects', { server: { delay: 400 } });
  // A list still to be asked for would begin the renewal, and the reload would cut that off.
  await page.getByRole('row').nth(1).waitFor();
  const grants = collectRequests(page, /token$/);
  const token = await stored(page, 'accessToken');
  // A time just after the start of 1970, so the token counts as expired in every tab.
  await page.evaluate(() => localStorage.setItem('validUntil', '1'));
  const other = await page.context().newPage();
  await Promise.all([page.reload(), other.goto(page.url())]);
  await expect.poll(() => stored(page, 'accessToken')).not.toBe(token);
  // Both tabs must have come to rest before the count, or a late second renewal would go
  // unnoticed.
  await other.waitForLoadState('networkidle');
  await page.waitForLoadState('networkidle');
  expect(grants).toHaveLength(1);
  expect([hashOf(page), hashOf(other)]).toEqual(['#/projects', '#/projects']);
});

test('a page opened again after hours asks who is there', async () => {
  // The last use lies three hours back, 10,800,000 milliseconds. Though a refresh token may still
  // be there, the page has to ask for the password and drop the token.
  const storage = { validUntil: '1', lastUseTime: String(Date.now() - 3 * 3_600_000) };
  const page = await openPage('/#/projects', { storage });
  await page.getByLabel('Password').waitFor();
  expect(await stored(page, 'refreshToken')).toBe('null');
});

test('a session that cannot be renewed leads to the login, which knows the way back', async () => {
  const storage = { validUntil: '1', refreshToken: 'spent' };
  const page = await openPage('/#/projects', { storage, mayFail: ['/token'] });
  await expect.poll(() => hashOf(page)).toBe('#/login');
  // The route that was wanted is kept in App, so the login can lead back to it.
  expect(await page.evaluate(() => (window as unknown as { App: { ReferLink: string } }).App.ReferLink)).toBe(
    '#/projects',
  );
  expect(await stored(page, 'accessToken')).toBe('null');
});

/**
 * App is imported as a type alone. Nothing of the app runs in the test process; the object is read
 * inside the page.
 */
type Opened = Window & { App: typeof App };

test('a log-out in one tab ends the others, and the next login brings them back', async () => {
  const page = await openPage('/#/projects', { storage: { azureIntegration: 'tokens' } });
  const other = await page.context().newPage();
  await other.goto(page.url());
  await other.waitForLoadState('networkidle');
  const logouts = collectRequests(page, /Logout$/);
  await other.evaluate(() => (window as unknown as { SignOut(): Promise<void> }).SignOut());
  await expect.poll(() => [hashOf(other), hashOf(page)]).toEqual(['#/login', '#/login']);
  // Both tabs end at the login, but just the one where the user signed out may tell the server.
  expect(logouts).toHaveLength(1);
  // Nothing is left for whoever comes next.
  for (const tab of [other, page]) {
    // The names of the screens still alive in the tab. Anything besides the login would still hold
    // data of the ended session.
    const controllers = () => tab.evaluate(() => Object.keys((window as never as Opened).App.controllers));
    await expect.poll(controllers).toEqual(['login']);
  }
  expect(await stored(page, 'azureIntegration')).toBe('');
  await other.getByLabel('Password').fill('anna-2468');
  await other.keyboard.press('Enter');
  // The tab that signed out by hand begins at the dashboard, whereas the one that was ended from
  // outside returns to where it was.
  await expect.poll(() => [hashOf(other), hashOf(page)]).toEqual(['#/dashboard', '#/projects']);
  await page.getByRole('table').waitFor();
});

/**
 * The settings are missing until the server has sent them, so callers poll or wait before they
 * rely on the name.
 */
const userName = (page: Page) =>
  page.evaluate(() => (window as never as Opened).App.GlobalWebSettings?.UserName);

test.each([
  ['an answer', { json: { UserName: 'late', LNG: 1, GlobalizeCulture: 'en' } }],
  ['a refusal', { status: 401, json: {} }],
])('%s that comes after the log-out leaves the next session alone', async (_name, reply) => {
  const page = await openPage('/#/dashboard', { mayFail: ['getwebsettings'] });
  await expect.poll(() => userName(page)).toBe('anna');
  let answerLate: (() => Promise<void>) | undefined;
  // The first request after this is kept open and its reply stored as a function. Later ones go on
  // to the server, so the new session gets its proper settings.
  await page.route('**/common/getwebsettings*', (route) => {
    if (answerLate) return route.continue();
    answerLate = () => route.fulfill(reply);
  });
  await page.reload();
  // The sign-out must not start before the old request is really under way, or there would be no
  // late reply to test.
  await expect.poll(() => answerLate).toBeDefined();
  await page.evaluate(() => (window as unknown as { SignOut(): Promise<void> }).SignOut());
  await page.getByLabel('Password').fill('anna-2468');
  await page.keyboard.press('Enter');
  await expect.poll(() => hashOf(page)).toBe('#/dashboard');
  await answerLate?.();
  // Gives the late reply time to do harm. If it counted, the name would be "late", or the refusal
  // would lead to the login.
  await page.waitForTimeout(300);
  expect([hashOf(page), await userName(page)]).toEqual(['#/dashboard', 'anna']);
});

test.each(['jonas', 'anna'])('a tab that slept while %s signed in is theirs', async (name) => {
  const other = await openPage('/#/projects');
  const page = await other.context().newPage();
  // It hears of the other tab only when it wakes up.
  await page.addInitScript(() => {
    const missed: (string | null)[] = [];
    // Registered before the app's own listeners, so it can stop the browser's events from reaching
    // them. Events dispatched by script are not trusted and pass, which is how wakeUp delivers the
    // missed ones later, in their order but with the key alone.
    addEventListener('storage', (event) => {
      if (!event.isTrusted) return;
      event.stopImmediatePropagation();
      missed.push(event.key);
    });
    const wakeUp = () => missed.forEach((key) => dispatchEvent(new StorageEvent('storage', { key })));
    Object.assign(window, { wakeUp });
  });
  await page.goto(other.url());
  await page.getByRole('table').waitFor();
  await other.evaluate('SignOut()');
  await other.getByLabel('User Name').fill(name);
  await other.getByLabel('Password').fill(`${name}-2468`);
  await other.keyboard.press('Enter');
  await expect.poll(() => hashOf(other)).toBe('#/dashboard');
  // Waking up must fetch the list again, also when the same user has come back, because the old
  // session's data no longer counts.
  await Promise.all([page.waitForResponse(/projects\/list/), page.evaluate('wakeUp()')]);
  await page.getByRole('table').waitFor();
  expect([hashOf(page), await userName(page)]).toEqual(['#/projects', name]);
});

test.each([
  ['/', '500', '#/projects'],
  ['/', '401', '#/login'],
  ['/V6.1/', '401', '#/login'],
])('%s after a keep-alive answered with %s is at %s', async (path, fault, end) => {
  const page = await openPage(`${path}#/projects`, {
    server: { fail: `keepalive:${fault}` },
    mayFail: ['keepalive'],
  });
  // The clock is installed before the reload so that the page sets its timers on it from the
  // start.
  await page.clock.install();
  await page.reload();
  await page.waitForLoadState('networkidle');
  const answer = page.waitForResponse('**/common/keepalive');
  // Half a minute brings the keep-alive. A fault of 500 leaves the session alone, while 401 ends
  // it.
  await page.clock.runFor(30_000);
  await answer;
  await page.clock.runFor(1000);
  await expect.poll(() => hashOf(page)).toBe(end);
});

test('ten idle minutes end the session, work keeps it', async () => {
  // The clock may run past the log-out's time-out before its answer is there, or the log-out overtake a sign of life.
  const page = await openPage('/#/projects', { mayFail: ['common/logout', 'common/keepalive'] });
  await page.clock.install();
  await page.reload();
  await page.waitForLoadState('networkidle');
  // Goes forward minute by minute, so the page's timers fire in turn.
  const pass = async (minutes: number) => {
    for (let i = 0; i < minutes; i++) await page.clock.runFor(60_000);
  };
  // Nine minutes, a key press and nine more make 18, yet no idle stretch reaches ten. The next two
  // bring the last stretch to 11, which ends the session.
  await pass(9);
  await page.keyboard.press('Tab');
  await pass(9);
  expect(hashOf(page)).toBe('#/projects');
  await pass(2);
  await expect.poll(() => hashOf(page)).toBe('#/login');
});

// None of these faults says that the session is invalid. The last row needs an expired token, as
// otherwise no new one would be asked for at the start.
test.each([
  ['getwebsettings:500', {}],
  ['getwebsettings:offline', {}],
  ['getwebsettings:428', {}],
  ['token:503', { validUntil: '1' }],
])('a start that meets %s keeps the session and its place', async (fail, storage) => {
  const page = await openPage('/#/projects', {
    storage,
    server: { fail },
    mayFail: ['getwebsettings', 'token'],
  });
  const tryAgain = page.getByRole('button', { name: 'Try again' });
  await tryAgain.waitFor();
  await tellServer(page, 'fail=');
  await tryAgain.click();
  await page.getByRole('table').waitFor();
  expect(hashOf(page)).toBe('#/projects');
});

test.each<[string, RegExp, string, PageOptions]>([
  ['#/login', /GetGlobalWebSettings/, 'Reconnect', { user: null }],
  ['#/projects', /GetGlobalWebSettings/, 'Try again', {}],
  ['#/activity', /getwebsettings/, 'Try again', {}],
  ['', /GetGlobalWebSettings/, 'Save', { user: null, phone: {} }],
])('a start at /%s that gets nothing from %s can be repeated by "%s"', async (hash, path, name, options) => {
  // A picture gives the page its origin and storage without starting the app, so the route below
  // is in place before the first real request.
  const page = await openPage('/icon.png', { ...options, mayFail: ['favicon'] });
  // Status 204 is a success without content, which the start has to treat as a failure although no
  // error is raised.
  await page.route(path, (route) => route.fulfill({ status: 204 }));
  await page.goto(new URL(`/index.html${hash}`, page.url()).href);
  await page.getByRole('alert').waitFor();
  await page.unrouteAll();
  await button(page, name).click();
  await button(page, name).waitFor(isGone);
});

// Each row gives the folder the app starts in, the version the server reports, what is stored and
// the expected address. Version 6.10 has to count as newer, although as text it would sort before
// 6.4.
test.each([
  ['an older server', '/', '6.4', {}, '/V6.4/index.html#/login'],
  ['the older server of the last start', '/', '6.4', { serverApiVersion: '6.4' }, '/V6.4/index.html#/login'],
  ['another older server', '/V6.3/', '6.5', {}, '/V6.5/index.html#/login'],
  ['a newer server', '/', '6.10', {}, '/index.html#/versioncontrol/updateApp'],
  ['its own server', '/', newestVersion, { trustUnsecureCertificate: 'true' }, '/index.html#/login'],
])('the phone app opens the page for %s', async (_name, start, api, storage, end) => {
  const page = await openPage(`${start}index.html`, {
    phone: { system: 'iOS' },
    user: null,
    server: { api },
    storage,
  });
  // The origin is cut off because it belongs to the test server and not to the expectation.
  await expect.poll(() => page.url().replace(/^http:\/\/[^/]+/, '')).toBe(end);
  const hidden = () =>
    page.evaluate(() =>
      (window.phonePlatform as unknown as { calls: string[][] }).calls.map(([name]) => name),
    );
  await expect.poll(hidden).toContain('hideSplashScreen');
  // The call that accepts unverified certificates may appear in the row that has the setting
  // stored, and in no other.
  expect((await hidden()).includes('trustUnverifiedCertificates')).toBe(
    'trustUnsecureCertificate' in storage,
  );
});

test('the phone app asks a server again that was too new at the last start', async () => {
  const page = await openPage('/index.html', { phone: {}, user: null, server: { api: '6.10' } });
  await page.getByText('requires a higher version').waitFor();
  const { origin } = new URL(page.url());
  await tellServer(page, `api=${newestVersion}`);
  // The address is given without a hash, so the app starts from the beginning and not at the hint
  // to update.
  await page.goto(`${origin}/index.html`);
  await page.getByLabel('Password').waitFor();
});

test('the phone app finds its server where iOS has cleared the storage', async () => {
  // Opened for its server's address, which the second page is to find in the phone's own storage.
  const first = await openPage('/', { phone: {}, user: null });
  const kept = { serveraddress: new URL(first.url()).origin, trustunsecurecertificate: 'true' };
  const storage = { serverAddress: 'null' };
  const phone = { storage: { serverConnection: JSON.stringify(kept) } };
  const page = await openPage('/', { phone, storage, user: null });
  await expect.poll(() => stored(page, 'serverApiVersion')).toBe(newestVersion);
  // The kept address is taken over, whereas the kept "true" for unverified certificates ends up as
  // "false".
  expect(await stored(page, 'serverAddress')).toBe(kept.serveraddress);
  expect(await stored(page, 'trustUnsecureCertificate')).toBe('false');
});

test('the phone app lets its user sign in at a proxy in front of the server', async () => {
  const server = { fail: 'getwebsettings:html' };
  const page = await openPage('/index.html#/projects', { phone: {}, server, mayFail: ['getwebsettings'] });
  const address = new URL(page.url()).origin;
  await page.waitForFunction(() => (window.phonePlatform as unknown as { browser?: object }).browser);
  // The wait for the reload comes first, since the call below can set it off at once.
  const start = page.waitForEvent('load');
  await page.evaluate((url) => {
    const { browser } = window.phonePlatform as unknown as { browser: { onLoad(url: string): void } };
    // The proxy's own page must change nothing. When the browser then arrives at the server's
    // address, the sign-in is over and the app starts again.
    browser.onLoad('https://proxy.example/login');
    browser.onLoad(url);
  }, address);
  await start;
  // Its requests may go without what that has left in the browser beside it.
  await page.getByText('does not get past it').waitFor();
  // The browser has been closed, and the failed start has not cost the session its token.
  expect(await page.evaluate('phonePlatform.browser')).toBeUndefined();
  expect(await stored(page, 'accessToken')).not.toBe('null');
});

test.each([
  ['/terminal.html', 'TCADashboard', '#/timetracking', '#/tcalogin?reason=NoAccessToken'],
  ['/V6.4/terminal.html', 'TCATerminal', '#/timetracking', '#/tcalogin'],
  ['/objectdetails.html', 'ZvDesktop', '#/objectdetails', '#/login?reason=NoAccessToken'],
])('%s signs in with what its desktop host hands over', async (path, webapiclient, first, end) => {
  const page = await openPage(path, { desktopHost: { webapiclient } });
  await expect.poll(() => hashOf(page)).toBe(first);
  await page.locator('.autcodeloadingblankscreen').waitFor({ state: 'detached' });
  const request = page.waitForRequest('**/Logout');
  await page.evaluate(() => {
    // From here on the host hands over nothing. Otherwise the page would sign itself in again
    // right after the log-out and would not stay at the login.
    Object.assign(window.desktopHost ?? {}, { GetSettings: () => '{}' });
    return (window as unknown as { SignOut(): Promise<void> }).SignOut();
  });
  expect((await request).headers()['zv-webapi-client']).toBe(webapiclient);
  await expect.poll(() => hashOf(page)).toBe(end);
});

test.each([
  ['/terminal.html', '#/timetracking'],
  ['/objectdetails.html', '#/objectdetails'],
])('%s can try again when its host has opened it while the server was away', async (path, first) => {
  // The host's sign-in meets a server that answers 503. The page must offer another try, and that
  // try has to finish the sign-in and remove the blank screen.
  const page = await openPage(path, {
    desktopHost: { webapiclient: 'ZvDesktop' },
    server: { fail: 'token:503' },
    mayFail: ['503'],
  });
  await page.getByText('Error 503').waitFor();
  await tellServer(page, 'fail=');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(() => hashOf(page)).toBe(first);
  await page.locator('.autcodeloadingblankscreen').waitFor({ state: 'detached' });
});

test('the room plan signs in as guest, alone in its browser', async () => {
  const page = await openPage('/roomplan.html#/room/6', { user: null });
  await page.getByLabel('Room group').waitFor();
  expect(hashOf(page)).toBe('#/room/6');
  // A second tab shares the first one's storage. That it is sent to the login shows that the
  // guest's session cannot be used there.
  const beside = await page.context().newPage();
  await beside.goto(new URL('/', page.url()).href);
  await expect.poll(() => hashOf(beside)).toBe('#/login');
});

test.each([
  ['before the server has answered', { fail: 'GetGlobalWebSettings:silent' }, '=>'],
  ['with a customizing script', { CustomizingEnabled: true }, 'Customizing'],
])('scripts come from the server alone, and forms go nowhere else, %s', async (_name, server, hook) => {
  const page = await openPage('/#/projects', { server, mayFail: ['elsewhere.example'] });
  // String gives a function's source text, which tells which version of the hook is in place: an
  // arrow is enough in the first row, the word Customizing is needed in the second.
  await page.waitForFunction(
    (text) => String((window as never)['customProjectOpenNewJob']).includes(text),
    hook,
  );
  const blocked = await page.evaluate(async () => {
    const addresses: string[] = [];
    const bothTold = new Promise<void>((resolve) =>
      addEventListener('securitypolicyviolation', ({ blockedURI }) => {
        // push returns the new length, so the promise resolves with the second violation.
        if (addresses.push(blockedURI) === 2) resolve();
      }),
    );
    const script = document.createElement('script');
    script.src = 'https://elsewhere.example/script.js';
    const form = document.createElement('form');
    form.action = 'https://elsewhere.example/form';
    // The script starts to load once it is in the document, and a form has to be there too before
    // it can be submitted.
    document.head.append(script, form);
    form.submit();
    // After 20 seconds the list is returned as it is, so a missing violation shows up as a
    // difference and not as a hanging test.
    await Promise.race([bothTold, new Promise((resolve) => setTimeout(resolve, 20_000))]);
    return addresses;
  });
  expect(blocked).toEqual(['https://elsewhere.example/script.js', 'https://elsewhere.example/form?']);
});

test('a phone app that is told another server takes scripts from that one', async () => {
  const other = await openPage('/', { user: null, server: { CustomizingEnabled: true } });
  // This page begins at a server of its own that was not told to customize, so the hook checked at
  // the end can come from the other one alone.
  const page = await openPage('/index.html', { phone: {}, user: null });
  await expect.poll(() => hashOf(page)).toBe('#/login');
  await page.waitForLoadState('networkidle');
  await page.goto(`${new URL(page.url()).origin}/index.html#/connectionsetting`);
  await page.getByLabel('Server address').fill(new URL(other.url()).origin);
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.poll(() => hashOf(page)).toBe('#/login');
  await page.waitForFunction(() =>
    String((window as never)['customProjectOpenNewJob']).includes('Customizing'),
  );
});

test('a script error is reported once, without what signs somebody in', async () => {
  const page = await openPage('/#/projects', { mayFail: ['broken'] });
  await page.waitForLoadState('networkidle');
  const token = (await stored(page, 'accessToken')) ?? '';
  const reports: URL[] = [];
  // The listener is added before the errors are raised and collects each report as a URL, so that
  // its query can be read decoded.
  page.on('request', (request) => {
    if (request.url().includes('LogError')) reports.push(new URL(request.url()));
  });
  await page.evaluate((secret) => {
    const error = new Error(`broken: /print/1?access_token=${secret}&access_key=short#/login/code`);
    // A hundred stack lines of over 50 characters make more than 5,000, so the report has to be
    // shortened to stay under 2,000.
    error.stack += '\n    at draw (https://example.com/assets/main.js:1:2)'.repeat(100);
    // Three unhandled rejections of the same error, raised outside the evaluated function so that
    // it can return normally.
    for (let i = 0; i < 3; i++) setTimeout(() => Promise.reject(error));
  }, token);
  await expect.poll(() => reports.length).toBe(1);
  const message = reports[0]?.searchParams.get('message');
  expect(message).toBe('broken: /print/1?access_token=…&access_key=…#/login/…');
  // The stack repeats the message with the token, so the whole address is searched and not just
  // the message.
  expect(reports[0]?.href).not.toContain(token);
  expect(reports[0]?.href.length).toBeLessThan(2000);
});

test('a customizing script brings a screen of its own, which a link from outside reaches', async () => {
  // The route exists once the server's script has run, so a start directly at it shows that the
  // app waits for the script before it decides where to go.
  const page = await openPage('/#/hello/Berlin', { server: { CustomizingEnabled: true } });
  await page.locator('main').getByText('Hello Berlin, says Anna').waitFor();
  expect(await page.locator('h1').innerText()).toBe('Greeting');
  await visit(page, '/hello/Paris');
  await page.getByText('Hello Paris').waitFor();
  // The same screen with another parameter has to replace the earlier one and not stand beside it.
  expect(await page.getByText('Hello Berlin').count()).toBe(0);
});
