import type { GlobalWebSettings } from '../records';
import { sendToApi } from '../server/transport';
import { loadServerSettings, loadUserSettings, setCustomizing, SettingsAfterInitialize } from '../settings';
import type { TokenResponse } from './grants';
import { setLogInDataLocalStorage, type LogInData } from './loginData';

/** What sets one way in apart from the others. */
interface Terms {
  /** Without it everybody gets in whose token the server takes. */
  admits?: (user: GlobalWebSettings) => boolean;
  credentials?: Pick<LogInData, 'saveCredentials' | 'userPassword'>;
  /** Gives the login up: it throws `Aborted`, and nothing is stored. */
  signal?: AbortSignal | undefined;
}

/**
 * The one way from a token to a session. Gives the user's settings, or nothing for somebody who is not admitted.
 * Afterwards the page is this user's alone, and the caller leads on to the first screen.
 */
export async function beginSession(
  grant: TokenResponse,
  terms: Terms = {},
): Promise<GlobalWebSettings | undefined> {
  const ask = <Answer>(path: string) => sendToApi<Answer>(path, grant.access_token, { signal: terms.signal });
  // A login form may have stood open since before the server was updated.
  const [user, server] = await Promise.all([loadUserSettings(ask), loadServerSettings(ask)]);
  if (terms.admits?.(user) === false) return undefined;

  await setLogInDataLocalStorage({
    ...grant,
    saveCredentials: false,
    ...terms.credentials,
    userName: grant.userName ?? user.UserName ?? '',
    CompanyName: server.CompanyName ?? null,
    isTimeCardUser: user.IsTimeCardUser ?? false,
  });
  setCustomizing(server);
  SettingsAfterInitialize(server, user);
  return user;
}
