/*
 * Loads the request functions for one server version and runs them with a mocked `fetch` or a
 * mocked phone, so that what is sent and what comes back can be checked without a network. A call
 * goes through the session check, then `sendToApi` and `transfer`, and its outcome is compared as
 * a plain value or as the fields of a `RequestFailure`. The session lives in `localStorage`, which
 * is filled anew before each test. A test that needs another session, answer or clock sets it up
 * before it sends.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { importAt } from '../../testing/setup';

const fetched = vi.fn<(address: string, request: RequestInit) => Promise<Response>>();

/**
 * A `Response` gives its body only once, so tests that send repeatedly build a new one for each
 * call. Without a `statusText`, `transfer` puts "error" in its place.
 */
const answer = (body: string, status = 200, type = 'application/json; charset=utf-8', statusText = '') =>
  new Response(body, { status, statusText, headers: { 'Content-Type': type } });

beforeEach(() => {
  vi.stubGlobal(
    'fetch',
    fetched.mockReset().mockImplementation(() => Promise.resolve(answer('{}'))),
  );
  localStorage.clear();
  localStorage.setItem('accessToken', 'token');
  localStorage.setItem('lastUseTime', String(Date.now()));
});

afterEach(() => {
  vi.unstubAllGlobals();
  // Tests that switch to fake timers don't switch back themselves; left on, they would stall later
  // tests that wait in real time.
  vi.useRealTimers();
});

/**
 * The imports stand inside the callback because `requestRules` is worked out while its module
 * loads, so the version has to be settled by then. Error classes for `toBeInstanceOf` are taken
 * from the result too, so that they belong to the same modules.
 */
async function load(version = '6.7') {
  return importAt(version, async () => {
    const [requests, { App }] = [await import('./requests'), await import('../app.svelte')];
    App.currentRouterActive = { name: 'index.dashboard', path: '/', forward: () => '/' };
    return { ...requests, App };
  });
}

test.each([
  ['no connection', () => Promise.reject(new TypeError('Failed to fetch')), 0, 'error', undefined],
  [
    'a refusal',
    () => answer('{"Message":"No."}', 403, undefined, 'Forbidden'),
    403,
    'Forbidden',
    { Message: 'No.' },
  ],
  ['an error page', () => answer('<h1>', 500, 'text/html'), 500, 'error', undefined],
  ['half a record', () => answer('{"Id":'), 200, 'parsererror', undefined],
  ["another service's login page", () => answer('<h1>', 200, 'text/html'), 200, 'parsererror', undefined],
])('%s is a failure', async (_name, reply, status, statusText, responseJSON) => {
  const { getData, App } = await load();
  fetched.mockImplementation(async () => reply());
  await expect(getData('Projects/List')).rejects.toMatchObject({ status, statusText, responseJSON });
  // The `finally` in `send` has to count down after a failure as well.
  expect(App.currentOpenConnections).toBe(0);
});

test('an answer without a body is null', async () => {
  const { getData } = await load();
  fetched.mockResolvedValueOnce(new Response(null, { status: 204 })).mockResolvedValueOnce(answer(''));
  expect([await getData('Rooms'), await getData('Rooms')]).toEqual([null, null]);
});

// Only a page of type exactly `text/html`, with a status below 500 and asked for in the
// foreground, opens the login. The row with 502 fails the second condition, the background row the
// third.
test.each([
  ['a proxy', 200, false, {}, 1],
  ['a proxy, as it renews its session', 200, false, { validUntil: '1', refreshToken: 'first' }, 1],
  ['a proxy, in the background', 200, true, {}, 0],
  ['a proxy whose server is away', 502, false, {}, 0],
])('the phone app that gets the page of %s', async (_name, status, isBackground, session, logins) => {
  // Closes by itself a moment later without having loaded a page, which counts as giving up.
  // Without `onClose` the login would never end, and the save would wait for it.
  const openBrowser = vi.fn((_url: string, { onClose }: { onClose(): void }) => setTimeout(onClose));
  vi.stubGlobal('phonePlatform', { device: { system: 'iOS' }, openBrowser });
  Object.assign(localStorage, { serverAddress: 'https://server', ...session });
  const { saveData } = await load();
  fetched.mockResolvedValue(answer('<h1>', status, 'text/html'));
  await expect(saveData('Jobs/Save', {}, { isBackground })).rejects.toMatchObject({ status });
  expect(openBrowser).toHaveBeenCalledTimes(logins);
});

test('the server makes the page start anew, but never under an open form', async () => {
  const reload = vi.spyOn(location, 'reload').mockReturnValue();
  const { saveData } = await load();
  const { reloadIfDue } = await import('./transport');
  fetched.mockImplementation(async () => answer('{}', 428));
  await expect(saveData('common/keepalive', {}, { isBackground: true })).rejects.toMatchObject({
    status: 428,
  });
  // In the background a 428 only sets `isReloadDue`. `reloadIfDue` then reloads at once and clears
  // the mark, and the foreground save sets it again and reloads by itself, which makes two.
  expect(reload).not.toHaveBeenCalled();
  void reloadIfDue();
  // It fails once the page should have gone, which on a busy machine is before the last test ends.
  void saveData('Jobs/Save', {}).catch(() => undefined);
  await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(2));
});

/**
 * Never answers, and rejects only when `transfer` hangs up. The value it rejects with doesn't
 * matter, since `transfer` looks at the signals to tell a timeout from a read that was given up.
 */
const silence = (_address: string, { signal }: RequestInit) =>
  new Promise<Response>((_resolve, reject) => signal?.addEventListener('abort', reject));

// Version 6.2 has no entry of its own in `requestRules` and goes by that of 6.0. `getDataWait` and
// `getBigData` pass no `timeOut`, so `longestWait` holds for them.
test.each([
  ['6.2', 'getData', 10_000],
  ['6.3', 'getData', 15_000],
  ['6.7', 'getDataWait', 180_000],
  ['6.7', 'getBigData', 180_000],
] as const)('on a silent line to a %s server %s ends after %i ms', async (version, name, timeOut) => {
  const requests = await load(version);
  vi.useFakeTimers();
  fetched.mockImplementation(silence);
  const ended = vi.fn();
  requests[name]('Jobs', {}).catch(ended);
  // One millisecond short, then the last one, pins the limit exactly. The async form also lets
  // pending promises run, which is needed because the timer starts only after the session check.
  await vi.advanceTimersByTimeAsync(timeOut - 1);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(ended.mock.lastCall).toMatchObject([{ status: 0, statusText: 'timeout' }]);
});

test.each([
  [{}, 180_000],
  [{ givesUpEarly: true }, 15_000],
])('a save with %o waits for its answer for %i ms, and may have arrived', async (options, timeOut) => {
  const { saveData, App } = await load();
  const { getAjaxErrorText } = await import('./failures');
  // Makes the labels come out in English, as the pattern below expects.
  App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en' };
  vi.useFakeTimers();
  fetched.mockImplementation(silence);
  const ended = vi.fn();
  saveData('Jobs/Save', {}, options).catch((failure: unknown) => ended(String(getAjaxErrorText(failure))));
  await vi.advanceTimersByTimeAsync(timeOut - 1);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  // Status 0 leads to the "Connection error" text even in the form of 6.7. As `noteSave` has
  // marked the failure, the hint is put between the reason and its details.
  expect(ended.mock.lastCall?.[0]).toMatch(
    /^Connection error\. It may have been saved all the same\. \(timeout/,
  );
});

const lost = () => Promise.reject(new TypeError('Failed to fetch'));

// A status from 400 to 499 means that nobody took the save on, and a 500 with a JSON record is the
// server's own word. A 504 leaves it open even with a record, as does a 200 whose JSON breaks off.
test.each([
  ['nobody', true, lost],
  ['a gateway', true, () => answer('{"message":"Timed out"}', 504)],
  ["a proxy's error page", true, () => answer('<h1>', 503, 'text/html')],
  ['half a record', true, () => answer('{"Success":')],
  ["the server's fault", false, () => answer('{"Message":"An error has occurred."}', 500)],
  ['a proxy that lets nothing so large through', false, () => answer('<h1>', 413, 'text/html')],
])('a save that is answered by %s may have been carried out: %s', async (_name, mayBeSaved, reply) => {
  const { saveData, uploadFile, getDataWait } = await load();
  fetched.mockImplementation(async () => reply());
  await expect(saveData('Jobs/Save', {})).rejects.toMatchObject({ mayBeSaved });
  await expect(uploadFile('ShortCuts/Upload/12', new FormData())).rejects.toMatchObject({ mayBeSaved });
  // Without `isSave` the failure never passes `noteSave`, so `mayBeSaved` keeps its initial false.
  // The read below is the same case.
  const scan = uploadFile('Common/BarcodeScan', new FormData(), { isSave: false });
  await expect(scan).rejects.toMatchObject({ mayBeSaved: false });
  await expect(getDataWait('Jobs')).rejects.toMatchObject({ mayBeSaved: false });
});

// Both failures arise before `sendToApi` has a promise to attach `noteSave` to: first while the
// session is renewed, then in `serverAddress`, which throws when there is no server.
test('a save that never left is not saved', async () => {
  const { saveData, App } = await load();
  Object.assign(localStorage, { validUntil: '1', refreshToken: 'first' });
  fetched.mockImplementation(lost);
  await expect(saveData('Jobs/Save', {})).rejects.toMatchObject({ status: 0, mayBeSaved: false });
  localStorage.removeItem('validUntil');
  App.AccessServer = null;
  await expect(saveData('Jobs/Save', {})).rejects.toMatchObject({ status: 0, mayBeSaved: false });
});

test('a read that is given up frees its connection, and the next one is not sent', async () => {
  const { getDataWait, Aborted, App } = await load();
  fetched.mockImplementation(silence);
  const reads = new AbortController();
  const read = getDataWait('Jobs/Details/1', {}, reads.signal);
  // Aborting before `fetch` has been called would end the read unsent, and the count of one call
  // below would not be reached.
  await vi.waitUntil(() => fetched.mock.calls.length);
  reads.abort();
  await expect(read).rejects.toBeInstanceOf(Aborted);
  await expect(getDataWait('Jobs/GetFormData/1', {}, reads.signal)).rejects.toBeInstanceOf(Aborted);
  expect([fetched.mock.calls.length, App.currentOpenConnections]).toEqual([1, 0]);
});

// The HTTP status is 200 here; it is `Success: false` in the body that makes `saveData` throw.
test('a save that the server refuses throws its answer', async () => {
  const { saveData } = await load();
  const refusal = { Success: false, Message: null, ErrorMessages: { Caption: 'Missing' } };
  fetched.mockResolvedValue(answer(JSON.stringify(refusal)));
  await expect(saveData('Jobs/Save', {})).rejects.toMatchObject({ answer: refusal });
});

/**
 * Months count from 0, so this is 2 March at ten o'clock local time. Up to 6.3 the date goes out
 * in UTC, while 6.7 gets the local time without a zone.
 */
const start = new Date(2026, 2, 2, 10);

test.each([
  ['6.2', null, null, start.toISOString()],
  ['6.3', 'Browser', null, start.toISOString()],
  ['6.7', 'Browser', /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}$/, '2026-03-02T10:00:00.000'],
])('a %s server gets its headers and dates', async (version, client, time, date) => {
  const { saveData } = await load(version);
  await saveData('Jobs/Save', { job: { StartDate: start } });

  const [address, { method, headers, body }] = fetched.mock.calls[0] ?? ['', {}];
  const sent = new Headers(headers);
  expect([method, address]).toEqual(['POST', `${location.origin}/api.json/Jobs/Save`]);
  expect(sent.get('Authorization')).toBe('Bearer token');
  expect(sent.get('zv-webapi-client')).toBe(client);
  if (time) expect(sent.get('zv-client-time')).toMatch(time);
  else expect(sent.has('zv-client-time')).toBe(false);
  expect(body).toBe(`{"job":{"StartDate":"${date}"}}`);
});

test('the query holds lists and records, and never the same number twice', async () => {
  const { getDataWait } = await load();
  await getDataWait('Items/List/?style=List', { search: 'a&b', ids: [1, 2], range: { from: 3 } });
  await getDataWait('Items/List');
  const [first = '', second = ''] = fetched.mock.calls.map(([address]) => address);
  // The path already has a `?`, so the rest is joined with `&`. A list repeats `ids[]`, a record
  // becomes `range[from]`, and the brackets are percent-encoded.
  expect(first).toMatch(/\/List\/\?style=List&search=a%26b&ids%5B%5D=1&ids%5B%5D=2&range%5Bfrom%5D=3&_=\d+$/);
  expect(new URL(first).searchParams.get('_')).not.toBe(new URL(second).searchParams.get('_'));
});

test('without a session nothing is sent', async () => {
  const { getData, AccTErr } = await load();
  localStorage.setItem('lastUseTime', 'null');
  await expect(getData('Projects/List')).rejects.toBeInstanceOf(AccTErr);
  expect(fetched).not.toHaveBeenCalled();
});

// The name left out is the `zv-webapi-client` header, which this road doesn't set. `fileName`
// falls back to what follows the last slash of the file's address.
test('the phone sends a file of its own, with the session but without a name', async () => {
  const uploadFile = vi.fn().mockResolvedValueOnce('{"Success":true}').mockRejectedValueOnce({ code: 3 });
  vi.stubGlobal('phonePlatform', { device: { system: 'Android' }, uploadFile });
  localStorage.setItem('serverAddress', 'https://server');
  const { uploadDeviceFile } = await load();
  const upload = () => uploadDeviceFile('ShortCuts/Upload/12?table=4', 'file:///photos/1.jpg');
  expect(await upload()).toEqual({ Success: true });
  expect(uploadFile).toHaveBeenCalledWith({
    url: 'https://server/api.json/ShortCuts/Upload/12?table=4',
    file: 'file:///photos/1.jpg',
    fileName: '1.jpg',
    headers: { Authorization: 'Bearer token', Connection: 'close' },
  });
  // The phone's error has no `status`, so it becomes 0. Nothing then shows that the file was
  // turned away, and it may have been stored.
  await expect(upload()).rejects.toMatchObject({ status: 0, mayBeSaved: true });
});
