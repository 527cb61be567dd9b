/*
 * Runs session checks, renewals, log-ins and log-outs against a stubbed `fetch` and the real
 * `localStorage` entries. A test stubs its globals first, then `load` writes the stored session
 * and imports the modules, and only then does it ask whether the session is alive. `replies`
 * decides what the server answers and may change between two calls; `sent` keeps the order of the
 * requests. Both start afresh before each test, as does the storage.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { importAt } from '../../testing/setup';

const minute = 60_000;
const day = 24 * 60 * minute;

type Reply = (signal?: AbortSignal | null) => Response | Promise<Response>;

/** By a word of the address. */
let replies: Record<string, Reply>;
let sent: string[];

const record = (body: unknown, status = 200) =>
  new Response(JSON.stringify(body), { status, headers: { 'Content-Type': 'application/json' } });

const grant: Reply = () => record({ access_token: 'new', refresh_token: 'next', expires_in: 3600 });
/**
 * A 400 counts as the server's refusal, which yields false after a wait of one second; it is not
 * thrown on like a lost connection.
 */
const refusal: Reply = () => record({ error: 'invalid_grant' }, 400);
const noLine: Reply = () => Promise.reject(new TypeError('Failed to fetch'));
/**
 * Settles only when the caller aborts, so a renewal that forgot to pass its signal on would hang
 * here.
 */
const silence: Reply = (signal) =>
  new Promise((_resolve, reject) => signal?.addEventListener('abort', reject));

beforeEach(() => {
  replies = { '/token': grant, getwebsettings: () => record({ IsTimeCardUser: true }) };
  sent = [];
  vi.stubGlobal('fetch', async (address: string, { body, signal }: RequestInit) => {
    // An address that matches no entry falls back to an empty word and a failed connection, so an
    // unexpected request shows up in `sent`.
    const [word = '', reply = noLine] =
      Object.entries(replies).find(([part]) => address.includes(part)) ?? [];
    // The body of a token request tells which grant was used and with which refresh token; for
    // other requests the word is enough.
    sent.push(word === '/token' ? String(body) : word);
    return reply(signal);
  });
  localStorage.clear();
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** The session as the storage has it; `used` and `ended` tell how long ago. */
async function load(entries: Record<string, string>, { used = 0, ended = -minute, isOnScreen = true } = {}) {
  const now = Date.now();
  // A negative `ended` lies in the future: by default the token is good for another minute, while
  // `ended: 1` makes it a millisecond too old.
  const session = { accessToken: 'old', validUntil: String(now - ended), lastUseTime: String(now - used) };
  // `entries` come last so that a test can override the times too, as the logged-out case does
  // with `lastUseTime`.
  Object.assign(localStorage, { ...session, ...entries });
  return importAt('6.7', async () => {
    const [alive, { App }] = [await import('./alive'), await import('../app.svelte')];
    // Without an active screen a session counts as not alive, unless an expired token leads to a
    // renewal first.
    if (isOnScreen) App.currentRouterActive = { name: 'index.dashboard', path: '/', forward: () => '/' };
    return { ...alive, App };
  });
}

/**
 * One complete renewal: the stored refresh token is exchanged, then the user's settings are
 * fetched with the new access token.
 */
const renewed = [
  'grant_type=refresh_token&refresh_token=first&client_id=TokenBasedAuthentication',
  'getwebsettings',
];

test.each([
  ['in use', {}, { used: minute }, true, []],
  ['idle for ten minutes', { refreshToken: 'first' }, { used: 10 * minute }, false, []],
  ['expired for hours', { refreshToken: 'first' }, { used: 9 * 60 * minute, ended: day }, false, []],
  ['expired before any screen', { refreshToken: 'first' }, { ended: 1, isOnScreen: false }, true, renewed],
  ['expired for good', {}, { ended: 1 }, true, []], // the server says so
  ['before any screen', {}, { isOnScreen: false }, false, []],
  ['logged out', { lastUseTime: 'null' }, {}, false, []],
])('a session %s', async (_name, entries: Record<string, string>, age, isAlive, requests) => {
  const { isAccesTokenAlive } = await load(entries, age);
  // The order of the checks shows here: idleness beats a refresh token, so hours later nothing is
  // sent, whereas an expired token is renewed even before a screen is active. Without a refresh
  // token the session passes as alive.
  expect(await isAccesTokenAlive()).toBe(isAlive);
  expect(sent).toEqual(requests);
});

test.each([
  ['a tab in Teams', { isMSTeamsApp: true }],
  ['the phone app', { phonePlatform: { device: { system: 'iOS' } } }],
])('%s is renewed after hours, since idleness does not end its session', async (_name, page) => {
  for (const [name, value] of Object.entries(page)) vi.stubGlobal(name, value);
  const entries = { refreshToken: 'first', serverAddress: 'https://server' };
  // The token is still valid for a minute, so only the nine hours since the last use can make a
  // renewal due.
  const { isAccesTokenAlive } = await load(entries, { used: 9 * 60 * minute });
  expect(await isAccesTokenAlive()).toBe(true);
});

test('however many ask, the refresh token is used once', async () => {
  const { isAccesTokenAlive } = await load({ refreshToken: 'first' }, { ended: 1 });
  const slow = 300;
  replies['getwebsettings'] = async () => {
    await new Promise((resolve) => setTimeout(resolve, slow));
    return record({ IsTimeCardUser: true });
  };
  // The calls begin together and share one pending promise, so the refresh token goes out once and
  // all three get the same answer.
  expect(await Promise.all([1, 2, 3].map(() => isAccesTokenAlive()))).toEqual([true, true, true]);
  expect(sent).toEqual(renewed);
  expect({ ...localStorage }).toMatchObject({
    accessToken: 'new',
    refreshToken: 'next',
    isTimeCardUser: 'true',
  });
  // The server has counted the token's hour since before its answer.
  const left = Number(localStorage['validUntil']) - Date.now();
  expect(left).toBeGreaterThan(59 * minute);
  // The end is counted from the moment of asking, and the settings alone take 300 ms after that,
  // so at most 3,599,705 ms remain. The 5 ms allow for a timer that fires early.
  expect(left).toBeLessThanOrEqual(60 * minute - slow + 5);
});

test.each<[string, Reply]>([
  ['no line', noLine],
  ["a portal's page", () => new Response('<h1>', { headers: { 'Content-Type': 'text/html' } })],
  ['an empty record', () => record({})],
  ['nothing', () => new Response(null, { status: 204 })],
  ['404', () => record({}, 404)],
  ['429', () => record({}, 429)],
])('a renewal that meets %s can be repeated', async (_name, reply) => {
  const { isAccesTokenAlive } = await load({ refreshToken: 'first' }, { ended: 1 });
  replies['/token'] = reply;
  await expect(isAccesTokenAlive()).rejects.toMatchObject({ name: 'RequestFailure' });
  // None of these answers is a refusal, and nothing is stored before a usable token arrives. The
  // old refresh token therefore remains for the second try.
  expect(localStorage).toMatchObject({ accessToken: 'old', refreshToken: 'first' });
  replies['/token'] = grant;
  expect(await isAccesTokenAlive()).toBe(true);
});

test('a new refresh token is kept, even if the settings that go with it fail', async () => {
  const { isAccesTokenAlive } = await load({ refreshToken: 'first' }, { ended: 1 });
  replies['getwebsettings'] = noLine;
  await expect(isAccesTokenAlive()).rejects.toMatchObject({ status: 0 });
  // The tokens are stored before the settings are requested, because the first refresh token is
  // already spent by then.
  expect(localStorage).toMatchObject({ accessToken: 'new', refreshToken: 'next' });
});

test('a refused renewal ends the session, unless another tab has just renewed it', async () => {
  const { isAccesTokenAlive } = await load({ refreshToken: 'first' }, { ended: 1 });
  replies['/token'] = refusal;
  expect(await isAccesTokenAlive()).toBe(false);
  replies['/token'] = (signal) => {
    // The other tab's token arrives after 200 ms, within the second that a refused renewal waits
    // before it compares tokens. It differs from `old`, so the session goes on.
    setTimeout(() => (localStorage['accessToken'] = 'of the other tab'), 200);
    return refusal(signal);
  };
  expect(await isAccesTokenAlive()).toBe(true);
});

test('a renewal for the keep-alive is no activity, and revives no idle session', async () => {
  const { App } = await load({ refreshToken: 'first' }, { used: 5 * minute, ended: 1 });
  const { saveData, AccTErr } = await import('../server/requests');
  const keepAlive = () => saveData('common/keepalive', {}, { isBackground: true });
  replies['keepalive'] = () => record(null);
  const lastUse = App.readLocal('lastUseTime');
  await keepAlive();
  expect(sent).toEqual([...renewed, 'keepalive']);
  // A background renewal must leave this entry alone, or the keep-alive itself would stop the user
  // from ever idling out.
  expect(App.readLocal('lastUseTime')).toBe(lastUse);

  // The device has slept.
  Object.assign(localStorage, { validUntil: '1', lastUseTime: String(Date.now() - 11 * minute) });
  // An end of 1 is long past but above zero, so a renewal would be due; the eleven idle minutes
  // are checked first and prevent it.
  await expect(keepAlive()).rejects.toBeInstanceOf(AccTErr);
});

test.each([
  ['a silent server', 0],
  ['a tab that waits for it too', 2 * minute],
  ['a tab that keeps the lock', day],
])('%s holds a renewal up for three minutes at most', async (_name, locked) => {
  // The entry names another holder and the time until which it keeps the lock: now, in two minutes
  // or in a day.
  const lock_renewal = `other ${Date.now() + locked}`;
  const { isAccesTokenAlive } = await load({ refreshToken: 'first', lock_renewal }, { ended: 1 });
  // Must come before the call below, so that the renewal's time limit runs on the fake clock.
  vi.useFakeTimers();
  replies['/token'] = silence;
  const ended = vi.fn();
  isAccesTokenAlive().catch(ended);
  // The limit covers waiting for the lock and for the server together: after two minutes of
  // waiting, one is left for the request.
  await vi.advanceTimersByTimeAsync(3 * minute + 200);
  expect(ended.mock.lastCall).toMatchObject([{ status: 0, statusText: 'timeout' }]);
  expect(localStorage['accessToken']).toBe('old');
});

test('a log-out ends a silent renewal, whose lock the next session needs', async () => {
  const { isAccesTokenAlive } = await load({ refreshToken: 'first' }, { ended: 1 });
  const { clearLogInDataLocalStorage } = await import('./loginData');
  replies['/token'] = silence;
  // The rejection is caught at once, since it comes while the log-out is still being awaited.
  const outcome = isAccesTokenAlive().catch((failure: unknown) => failure);
  // The log-out has to meet a request under way, when the renewal already holds its lock.
  await vi.waitUntil(() => sent.length);
  await clearLogInDataLocalStorage();
  expect(await outcome).toMatchObject({ name: 'LoggedOut' });
  expect(localStorage.getItem('lock_renewal')).toBeNull();
});

test('who logs out during a renewal stays logged out', async () => {
  const { isAccesTokenAlive } = await load({ refreshToken: 'first' }, { ended: 1 });
  replies['getwebsettings'] = () => {
    // Stands for a log-out after the new token was stored but before the settings arrive. The
    // renewal looks at the token once more and gives up.
    localStorage['accessToken'] = 'null';
    return record({});
  };
  expect(await isAccesTokenAlive()).toBe(false);
  expect(localStorage['accessToken']).toBe('null');
});

test('a phone that cannot keep a password lets its user in and out', async () => {
  const broken = () => Promise.reject(new Error('Locked'));
  const credentials = { get: broken, set: broken, remove: broken };
  vi.stubGlobal('phonePlatform', { device: { system: 'Android' }, credentials });
  vi.stubGlobal('reportError', vi.fn());
  const { isAccesTokenAlive } = await load({ serverAddress: 'https://server', saveCredentials: 'true' });
  const { clearLogInDataLocalStorage, setLogInDataLocalStorage } = await import('./loginData');
  const user = { userName: 'anna', userPassword: 'secret', isTimeCardUser: true, CompanyName: null };
  await setLogInDataLocalStorage({ access_token: 'old', saveCredentials: true, ...user });
  expect(await isAccesTokenAlive()).toBe(true);
  localStorage['lastUseTime'] = String(Date.now() - day);
  // After a day the app would sign in again, but the unreadable password counts as none, so the
  // answer is false and no error is thrown.
  expect(await isAccesTokenAlive()).toBe(false);
  await clearLogInDataLocalStorage();
  expect(localStorage['accessToken']).toBe('null');
});

test('the phone app signs in again with the password of its last login', async () => {
  const credentials = new Map<string, string>();
  vi.stubGlobal('phonePlatform', {
    device: { system: 'iOS' },
    credentials: {
      get: async (key: string) => credentials.get(key),
      set: async (key: string, text: string) => void credentials.set(key, text),
      remove: async (key: string) => void credentials.delete(key),
    },
  });
  const { isAccesTokenAlive } = await load({ serverAddress: 'https://server' });
  const { setLogInDataLocalStorage } = await import('./loginData');
  const login = { access_token: 'old', userName: 'anna', saveCredentials: true };
  const company = { CompanyName: 'Dreiland', isTimeCardUser: true };
  await setLogInDataLocalStorage({ ...login, ...company, userPassword: 'a&b=ü €' });
  // The password may lie in neither store in readable form.
  expect([...credentials.values(), ...Object.values({ ...localStorage })].join()).not.toContain('a&b');

  localStorage['lastUseTime'] = String(Date.now() - day);
  // There is no refresh token yet, so the day-old session is renewed with the remembered password.
  expect(await isAccesTokenAlive()).toBe(true);
  const password = encodeURIComponent('a&b=ü €');
  // The `&` and `=` in the password must be encoded, or they would split the form into further
  // fields.
  expect(sent).toEqual([`grant_type=password&username=anna&password=${password}`, 'getwebsettings']);
  // The answer brought a refresh token.
  expect([...credentials.values()].filter(Boolean)).toEqual([]);
});
