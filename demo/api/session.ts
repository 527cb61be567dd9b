/*
 * Signs users in and out and tells clients about the server's settings and about their own
 * account. Signing in takes a password or a one-time code, opens an access token and, from 6.7 on,
 * issues a refresh token tied to it. A log-out closes the access token together with the refresh
 * token. All tokens live in the memory of one Sessions object, which is handed in from outside.
 */
import { randomUUID } from 'node:crypto';
import { Failure, saved, type Feature } from '../feature';
import type { Account, User } from '../users';

/** Who holds which token. It outlives the data, so that a fresh copy of the data signs nobody out. */
export class Sessions {
  /** What the links to pictures and documents carry beside the token. */
  readonly accessKey = randomUUID();
  readonly #access = new Map<string, { userName: string; until: number }>();
  /** Refresh tokens and authorization codes: each is good for one grant. */
  readonly #once = new Map<string, { userName: string; session?: string }>();

  /** An access token; with 0 seconds it holds until the log-out. */
  open(userName: string, seconds: number): string {
    const token = randomUUID();
    // Seconds become a moment in milliseconds: 3600 gives now plus 3,600,000.
    this.#access.set(token, { userName, until: seconds ? Date.now() + seconds * 1000 : Infinity });
    return token;
  }

  /** A refresh token, which ends with the session that it belongs to, or an authorization code. */
  issue(userName: string, session?: string): string {
    const code = randomUUID();
    this.#once.set(code, { userName, session });
    return code;
  }

  /**
   * Ends the access token and the refresh tokens issued with it. Codes issued without a session
   * stay, as undefined equals no token.
   */
  close(token: string): void {
    this.#access.delete(token);
    for (const [code, { session }] of this.#once) if (session === token) this.#once.delete(code);
  }

  /**
   * An expired token counts as unknown, though its entry stays in the map until close is called
   * with it.
   */
  userNameOf(token: string): string | undefined {
    const session = this.#access.get(token);
    return session && session.until > Date.now() ? session.userName : undefined;
  }

  /**
   * Reads the name before deleting the entry, so a second call with the same code finds nothing.
   */
  redeem(code: string): string | undefined {
    const userName = this.#once.get(code)?.userName;
    this.#once.delete(code);
    return userName;
  }
}

function refusedGrant(error: string, error_description?: string): Failure {
  return new Failure(400, error, { error, error_description });
}

export function session(sessions: Sessions): Feature {
  return ({ get, post, data, settings }) => {
    function signIn(field: (name: string) => string, withCode: boolean): Account {
      if (field('grant_type') !== 'password') {
        // Grant types other than password land here. An unknown or used code yields undefined,
        // which matches no account.
        const name = sessions.redeem(field('refresh_token') || field('code'));
        const account = data.accounts.find(({ user }) => user.UserName === name);
        if (!account) throw refusedGrant('invalid_grant');
        return account;
      }
      const name = field('username').toLowerCase();
      const account = data.accounts.find(({ user }) => user.UserName.toLowerCase() === name);
      // An unknown user name leaves undefined on the left, which differs from the string on the
      // right, so it gets the same refusal as a wrong password.
      if (account?.password !== field('password')) throw refusedGrant('invalid_grant');
      if (account.totp && withCode) {
        // A missing code has its own error, so that a client can tell it from a wrong one.
        if (!field('totp')) throw refusedGrant('missing_totp');
        if (field('totp') !== account.totp)
          throw refusedGrant('invalid_grant', 'The code is wrong or has expired.');
      }
      return account;
    }

    post<FormData>(
      '/token',
      ({ body, since }) => {
        const { user, locked } = signIn((name) => String(body.get(name) ?? ''), since('6.7'));
        if (locked) throw refusedGrant('invalid_grant', locked);
        const access_token = sessions.open(user.UserName, settings.expires);
        return {
          access_token,
          token_type: 'bearer',
          expires_in: settings.expires,
          refresh_token: since('6.7') ? sessions.issue(user.UserName, access_token) : undefined,
          userName: user.UserName,
        };
      },
      'anybody',
    );

    // Settings that begin with a small letter, such as expires, are held back; api goes out under
    // the name WebApiVersion.
    get(
      'Common/GetGlobalWebSettings',
      () => ({
        ...Object.fromEntries(Object.entries(settings).filter(([name]) => /^[A-Z]/.test(name))),
        WebApiVersion: settings.api,
      }),
      'anybody',
    );
    get('Common/GetWebSettings', ({ user, since }): User => ({
      ...user,
      AccessKey: sessions.accessKey,
      AzureSettings: since('6.7') ? user.AzureSettings : undefined,
    }));

    post('Common/KeepAlive', () => null, 'user', '6.1');
    post('Common/RegisterPush/:token', () => saved(), 'AllowPush', '6.6');
    post('Common/Logout', ({ token }) => sessions.close(token), 'user', '6.1');
    post(
      'Common/LogError',
      ({ query }) => console.warn(`Report of a client: ${query.get('message')}\n${query.get('stacktrace')}`),
      'anybody',
    );
  };
}
