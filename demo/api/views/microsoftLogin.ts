/*
 * Plays an OAuth sign-in against in-memory stores. The authorize page issues a code and remembers
 * the query that asked for it. The token route trades that code, or an earlier refresh token, for
 * a new pair of tokens. The function handed back reads the same map of access tokens, so other
 * routes can learn which scopes a bearer token carries. Everything lives in the closure of one
 * call and is gone when the process ends.
 */
import { createHash, randomBytes } from 'node:crypto';
import { Failure, type Call, type Server } from '../../feature';
import { escapeHtml, htmlPage } from '../../pages';
import { AzureSettings, loginPath, otherOrigin } from '../../standIn';

/**
 * Lifetime of an access token. The client is told this number as it is, while the stored expiry
 * needs it in milliseconds: 3600 * 1000 = 3,600,000.
 */
const seconds = 3600;

/** With signs that an address has to encode, as real ones have. */
const secret = () => randomBytes(20).toString('base64');

/**
 * The short error code goes in twice, as the message of the failure and as a field of the body,
 * where an OAuth client looks for it.
 */
const refused = (error: string, error_description: string) =>
  new Failure(400, error, { error, error_description });

/** The scopes of an access token; nothing for one that is unknown or has expired. */
type ScopesOf = (token: string) => string[] | undefined;

/** The identity platform: a sign-in page that asks for no password, and tokens for its codes. */
export function microsoftLogin({ get, post }: Server): ScopesOf {
  /** With the query that asked for each. */
  const codes = new Map<string, URLSearchParams>();
  // Nothing is removed from here, so a refresh token stays usable after it has been exchanged.
  const refreshTokens = new Set<string>();
  // The field until is in milliseconds since the epoch, to be compared with Date.now().
  const accessTokens = new Map<string, { scopes: string[]; until: number }>();
  const nativeClient = `${loginPath}/common/oauth2/nativeclient`;

  // Both routes run this first. The tenant comes from the path, the other values from the query or
  // the form.
  function checkApplication({ path, url }: Call, fields: URLSearchParams | FormData): void {
    if (
      path['tenant'] !== AzureSettings.TenantID ||
      fields.get('client_id') !== AzureSettings.ApplicationID
    ) {
      throw refused('unauthorized_client', 'The tenant has no such application.');
    }
    // The addresses must match to the letter. One lies on the other origin, one on the origin of
    // this request. A missing address becomes the text "null" and matches neither.
    const registered = [`${otherOrigin(url.host)}/msauth.htm`, url.origin + nativeClient];
    if (!registered.includes(String(fields.get('redirect_uri')))) {
      throw refused('invalid_request', 'The redirect address is not registered.');
    }
  }

  function redeemCode(fields: FormData): void {
    const code = String(fields.get('code'));
    const asked = codes.get(code);
    // Deleted before the checks below, so a code is spent even when its redemption fails.
    codes.delete(code);
    if (!asked) throw refused('invalid_grant', 'The code is unknown or has been used.');
    if (asked.get('redirect_uri') !== fields.get('redirect_uri')) {
      throw refused('invalid_grant', 'The code was given to another redirect address.');
    }
    const verifier = String(fields.get('code_verifier'));
    // With S256 the challenge is the unpadded base64url form of the verifier's SHA-256; with
    // another method or none, the verifier itself is compared. A sign-in without a challenge left
    // null here, which no string equals, so its code is refused.
    const isHashed = asked.get('code_challenge_method') === 'S256';
    const challenge = isHashed ? createHash('sha256').update(verifier).digest('base64url') : verifier;
    if (challenge !== asked.get('code_challenge')) {
      throw refused('invalid_grant', 'The verifier does not match the challenge.');
    }
  }

  get(
    `${loginPath}/:tenant/oauth2/v2.0/authorize`,
    (call) => {
      const { query } = call;
      checkApplication(call, query);
      const code = secret();
      // The whole query is kept because redeemCode compares its redirect address and its challenge
      // later.
      codes.set(code, query);
      const link = (text: string, answer: string) =>
        `<a href="${escapeHtml(`${query.get('redirect_uri')}?${answer}`)}">${text}</a>`;
      return htmlPage(
        'Stand-in for the Microsoft sign-in',
        [
          'This page belongs to the demonstration server. Nothing is sent to Microsoft.',
          `The client asks for: ${query.get('scope')}`,
        ],
        `<p>${link('Allow', `code=${encodeURIComponent(code)}`)} &emsp; ${link('Deny', 'error=access_denied')}</p>`,
      );
    },
    'anybody',
  );

  // The client reads the address and closes the window.
  for (const path of ['/msauth.htm', nativeClient]) {
    get(path, () => htmlPage('One moment', ['This window closes by itself.']), 'anybody');
  }

  post<FormData>(
    `${loginPath}/:tenant/oauth2/v2.0/token`,
    (call) => {
      const { body } = call;
      checkApplication(call, body);
      // Any other grant type is handled as a refresh.
      if (body.get('grant_type') === 'authorization_code') redeemCode(body);
      else if (!refreshTokens.has(String(body.get('refresh_token')))) {
        throw refused('invalid_grant', 'The refresh token is unknown.');
      }
      const [access_token, refresh_token, scope] = [secret(), secret(), String(body.get('scope'))];
      accessTokens.set(access_token, { scopes: scope.split(' '), until: Date.now() + seconds * 1000 });
      refreshTokens.add(refresh_token);
      return { token_type: 'Bearer', scope, expires_in: seconds, access_token, refresh_token };
    },
    'anybody',
  );

  // An expired token answers like an unknown one, though its entry stays in the map.
  return (token) => {
    const grant = accessTokens.get(token);
    return grant && grant.until > Date.now() ? grant.scopes : undefined;
  };
}
