import { requestRules, send, serverAddress } from './transport';

/** The token endpoint's answer. */
export interface TokenResponse {
  access_token: string;
  expires_in?: number;
  refresh_token?: string;
  userName?: string;
}

/** The fields in the order given, a blank as `%20`. */
export function formBody(fields: Record<string, string>): string {
  return Object.entries(fields)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&');
}

async function requestToken(fields: Record<string, string>, timeOut?: number): Promise<TokenResponse> {
  return send(serverAddress('/token'), {
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    body: formBody(fields),
    timeOut,
  });
}

/** `totp` is the code of an account with two-factor login; the answer "missing_totp" asks for it. */
export function LoginRequest(userName: string, password: string, totp = ''): Promise<TokenResponse> {
  const fields = { grant_type: 'password', username: userName, password };
  return requestToken(totp ? { ...fields, totp } : fields, requestRules.timeOut);
}

export function LoginRequestAuthCode(code: string): Promise<TokenResponse> {
  return requestToken({ grant_type: 'authorization_code', code }, requestRules.timeOut);
}

/** Without a time-out: an answer that nobody waits for any more would take the next refresh token with it. */
export function RefreshTokenLoginRequest(refreshToken: string): Promise<TokenResponse> {
  return requestToken({
    grant_type: 'refresh_token',
    refresh_token: refreshToken,
    client_id: 'TokenBasedAuthentication',
  });
}
