import { RequestFailure, requestRules, send, serverAddress, type Exchange } from '../server/transport';

/** What the token endpoint has answered. */
export interface TokenResponse {
  access_token: string;
  /** Nothing when the token has no known end. */
  validUntil?: number;
  refresh_token?: string;
  userName?: string | undefined;
}

export type GrantOptions = Pick<Exchange, 'signal' | 'isBackground'>;

/** The fields in the order given, a blank as `%20`. */
export function formBody(fields: Record<string, string>): string {
  return Object.entries(fields)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&');
}

async function requestToken(fields: Record<string, string>, options: Exchange): Promise<TokenResponse> {
  // The token's life begins at the server, before its answer is here. Counted from the answer on, it would be sent
  // for a moment after its end, and the refusal of a keep-alive ends the session.
  const askedAt = Date.now();
  const answer = await send<(TokenResponse & { expires_in?: number }) | null>(serverAddress('/token'), {
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    body: formBody(fields),
    ...options,
  });
  if (!answer?.access_token) throw new RequestFailure(200, 'parsererror');
  const { expires_in = 0, ...grant } = answer;
  return expires_in > 0 ? { ...grant, validUntil: askedAt + expires_in * 1000 } : grant;
}

/** `totp` is the code of an account with two-factor login; the answer "missing_totp" asks for it. */
export function LoginRequest(
  userName: string,
  password: string,
  totp = '',
  options: GrantOptions = {},
): Promise<TokenResponse> {
  const fields = { grant_type: 'password', username: userName, password };
  return requestToken(totp ? { ...fields, totp } : fields, { ...options, timeOut: requestRules.timeOut });
}

export function LoginRequestAuthCode(code: string, options: GrantOptions = {}): Promise<TokenResponse> {
  return requestToken(
    { grant_type: 'authorization_code', code },
    { ...options, timeOut: requestRules.timeOut },
  );
}

/** Has no short time limit: the answer brings the next refresh token, which would be lost if nobody waited for it. */
export function RefreshTokenLoginRequest(
  refreshToken: string,
  options: GrantOptions,
): Promise<TokenResponse> {
  const fields = {
    grant_type: 'refresh_token',
    refresh_token: refreshToken,
    client_id: 'TokenBasedAuthentication',
  };
  return requestToken(fields, options);
}
