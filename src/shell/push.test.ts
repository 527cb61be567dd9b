/*
 * Runs `startPush` against a made-up phone platform and checks what is registered, which messages
 * lead to a location and when a failure signs the user out. Only the request and the logout are
 * replaced; the other exports of both modules stay real, so failures are judged by the real code.
 */
import { expect, test, vi } from 'vitest';
import { importAt } from '../testing/setup';

vi.mock('../core/server/requests', async (original) => ({
  ...(await original<object>()),
  saveData: vi.fn(),
}));
vi.mock('../core/session/session', async (original) => ({
  ...(await original<object>()),
  LogMeOutAndReferToLogin: vi.fn(),
}));

/** The phone app, whose platform brings messages. */
async function openPhone() {
  // Does nothing until `startPush` connects its listener through `onMessage`.
  let tell: (data: unknown) => void = () => {};
  const push = {
    getToken: vi.fn(() => Promise.resolve('a/b:c+d')),
    onMessage: vi.fn((listener: typeof tell) => void (tell = listener)),
  };
  // Without an access token `isEntering` stays true, and messages would be held back.
  localStorage.setItem('accessToken', 'token');
  Object.assign(window, { phonePlatform: { push, device: { system: 'iOS' } } });
  return importAt('6.7', async () => {
    const { RequestFailure, saveData } = await import('../core/server/requests');
    const { LogMeOutAndReferToLogin } = await import('../core/session/session');
    const { startPush } = await import('./push');
    vi.mocked(saveData).mockReset();
    vi.mocked(LogMeOutAndReferToLogin).mockReset();
    return {
      push,
      // Wrapped, since `tell` is reassigned later; passed directly it would stay the empty
      // function.
      tell: (data: unknown) => tell(data),
      startPush,
      saveData: vi.mocked(saveData),
      LogMeOutAndReferToLogin,
      RequestFailure,
    };
  });
}

test('every sign-in registers the device, whose messages are heard once', async () => {
  const { push, tell, startPush, saveData } = await openPhone();
  await startPush();
  await startPush();
  // The registration is sent per sign-in, but the stored `connection` keeps the listener from
  // being added twice.
  expect(saveData.mock.calls).toEqual(Array(2).fill(['common/registerpush/a%2Fb%3Ac%2Bd', {}]));
  expect(push.onMessage).toHaveBeenCalledOnce();

  const hashes: string[] = [];
  for (const data of [
    { IdTable: '3', IdObject: 17, Action: 'OPEN' },
    { IdTable: 34, IdObject: 'x', Action: 'open' },
    { IdTable: 34, IdObject: 5, Action: 'close' },
    { IdTable: 34, IdObject: 5 },
    null,
    { IdTable: 102, IdObject: '9', Action: 'open' },
  ]) {
    // Reset each time, so that a message without effect shows as '#/'.
    location.hash = '#/';
    tell(data);
    await new Promise((done) => setTimeout(done));
    hashes.push(location.hash);
  }
  expect(hashes).toEqual(['#/project/17', '#/', '#/', '#/', '#/', '#/dashboard/workflowtrigger/9']);
});

test('only a session that is over ends with a failed registration', async () => {
  const { push, startPush, saveData, LogMeOutAndReferToLogin, RequestFailure } = await openPhone();
  // The text 'null' counts as an empty token, so nothing is sent.
  push.getToken.mockResolvedValueOnce('null');
  await startPush();
  expect(saveData).not.toHaveBeenCalled();
  saveData.mockRejectedValueOnce(new RequestFailure(500, 'error'));
  await startPush();
  expect(LogMeOutAndReferToLogin).not.toHaveBeenCalled();
  saveData.mockRejectedValueOnce(new RequestFailure(403, 'Forbidden'));
  await startPush();
  expect(LogMeOutAndReferToLogin).toHaveBeenCalledExactlyOnceWith(true);
});
