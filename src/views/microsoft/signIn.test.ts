import { afterEach, expect, test, vi } from 'vitest';
import type { AzureConfig } from './config';
import { AzureIntegration } from './signIn';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** The popup shows `search` from the start. A token is named after its scopes. */
function setUp(search: string, stored = '', more: Partial<AzureConfig> = {}) {
  vi.useFakeTimers();
  // Without digests nothing waits for the real clock.
  vi.stubGlobal('crypto', { getRandomValues: (bytes: Uint8Array) => bytes.fill(10) });
  const popup = { closed: false, location: { search }, close: vi.fn() };
  const open = vi.fn<(address: string) => unknown>(() => popup);
  vi.stubGlobal('open', open);
  const post = vi.fn<AzureConfig['postFormData']>((_address, { scope }) =>
    Promise.resolve({ access_token: `for ${scope}`, refresh_token: 'again', expires_in: 3600 }),
  );
  const setItem = vi.fn();
  const signIn = new AzureIntegration({
    tenantID: 't',
    applicationID: 'a',
    redirectURL: 'https://server/msauth.htm',
    useInAppBrowser: false,
    localStorage: { getItem: () => stored, setItem },
    getData: vi.fn(),
    postData: vi.fn(),
    putFileData: vi.fn(),
    postFormData: post,
    getXHRErrorMessage: () => 'Error 400',
    ...more,
  });
  /** Asks for all at the same moment, and gives each token or failure. */
  async function ask(...scopes: string[]): Promise<string[]> {
    const asked = scopes.map((scope) => signIn.getToken([scope]).catch(({ message }: Error) => message));
    await vi.runAllTimersAsync();
    return Promise.all(asked);
  }
  const grants = () => post.mock.calls.map(([, fields]) => fields['grant_type']);
  return { ask, grants, popup, open, post, setItem };
}

test('one window serves all who ask, each with a token for his own scopes', async () => {
  const { ask, grants, open, post, setItem } = setUp('?code=a%2Fb+c==&session_state=1', '{broken');
  expect(await ask('A', 'A', 'B')).toEqual(['for A', 'for A', 'for B']);
  const verifier = '0a'.repeat(28);
  expect(open.mock.calls.map(([address]) => address)).toEqual([
    'https://login.microsoftonline.com/t/oauth2/v2.0/authorize?client_id=a&response_type=code' +
      '&redirect_uri=https%3A%2F%2Fserver%2Fmsauth.htm&response_mode=query&scope=A' +
      `&code_challenge=${verifier}&code_challenge_method=plain`,
  ]);
  expect(post.mock.calls[0]?.[1]).toMatchObject({ code: 'a/b+c==', code_verifier: verifier });
  expect(JSON.parse(setItem.mock.lastCall?.[1])).toEqual({
    AccessToken: 'for B',
    RefreshToken: 'again',
    ExpiresAt: Date.now() + 3_570_000,
    Scopes: ['B'],
  });

  await ask('B');
  expect(grants()).toEqual(['authorization_code', 'refresh_token']);
  vi.advanceTimersByTime(3_570_000);
  await ask('B');
  expect([grants().slice(2), open.mock.calls.length]).toEqual([['refresh_token'], 1]);
});

test.each([
  ['?error=access_denied', false, 'access_denied'],
  ['?code=', false, 'Error occured while requesting authorize code.'],
  ['', true, 'Login popup was closed by user without login.'],
  ['', false, 'Login popup was closed without login.'],
])('a window at "%s", closed: %s, fails all who wait', async (search, closed, message) => {
  const { ask, grants, popup, open } = setUp(search);
  popup.closed = closed;
  expect(await ask('A', 'B')).toEqual([message, message]);
  expect([grants(), open.mock.calls.length, popup.close.mock.calls.length]).toEqual([[], 1, 1]);
});

test('a refused renewal leads to the window; a failure there grants nothing to the old token', async () => {
  const stored = { AccessToken: 'old', RefreshToken: 'r', ExpiresAt: Date.now() + 1e6, Scopes: ['A'] };
  const { ask, grants, post, open } = setUp('?code=c', JSON.stringify(stored));
  post.mockRejectedValueOnce({ responseJSON: { error: 'invalid_grant' } });
  open.mockReturnValueOnce(null);
  expect(await ask('A')).toEqual(['Login popup was closed without login.']);
  expect(await ask('A')).toEqual(['for A']);
  expect(grants()).toEqual(['refresh_token', 'authorization_code']);
});

test("a host's hook is asked for all scopes so far, and nothing of it is stored", async () => {
  const { ask, setItem } = setUp('', '', {
    requestAccessToken: (scopes, answer) => answer(scopes.includes('C') ? null : scopes.join(), 'Not C.'),
  });
  expect(await ask('A', 'B', 'C')).toEqual(['A', 'A,B', 'Not C.']);
  expect(setItem).not.toHaveBeenCalled();
});
