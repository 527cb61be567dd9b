import { describeFailure, loginHost, SignInFailure, type AzureConfig } from './config';
import { makeProof, type Proof } from './pkce';
import type { AzureTokenCache, TokenAnswer } from './records';
import { askForCode, PopupBlocked } from './signInWindow';

const cacheKey = 'azureIntegration';
/** Seconds that a token must have left for its way to Graph. */
const margin = 30;

interface Grant {
  token: string;
  scopes: string[];
  config: AzureConfig;
}

/** One for the whole page, so that views which load together share one sign-in window. */
let running: Promise<Grant> | undefined;

const covers = (granted: string[], wanted: string[]) => wanted.every((scope) => granted.includes(scope));

/** Gets tokens for Graph: from the cache, by a refresh token, or by asking the user to sign in. */
export class AzureIntegration {
  readonly #config: AzureConfig;
  #cache: AzureTokenCache | undefined;
  /** All that a host's hook has been asked for. */
  readonly #scopesOfHook = new Set<string>();
  /** Of a sign-in whose window the browser has refused. */
  #blocked: Proof | undefined;

  constructor(config: AzureConfig) {
    this.#config = config;
  }

  /** Throws a `SignInFailure`, also when it has waited for another caller's request and that fails. */
  async getToken(scopes: string[] = []): Promise<string> {
    const { tenantID, applicationID } = this.#config;
    while (running) {
      const { token, scopes: granted, config } = await running;
      const isOurs = config.tenantID === tenantID && config.applicationID === applicationID;
      if (isOurs && covers(granted, scopes)) return token;
    }
    running = this.#obtain(scopes).finally(() => (running = undefined));
    return (await running).token;
  }

  async #obtain(scopes: string[]): Promise<Grant> {
    const config = this.#config;
    this.#cache ??= await this.#readCache();
    const { AccessToken, RefreshToken, ExpiresAt = 0, Scopes } = this.#cache;
    if (AccessToken && ExpiresAt > Date.now() && covers(Scopes, scopes)) {
      return { token: AccessToken, scopes: Scopes, config };
    }
    if (config.requestAccessToken) return this.#askHook(scopes);

    // The click that follows a blocked window has to open it at once: Safari does not let it wait for anything.
    if (RefreshToken && !this.#blocked) {
      try {
        return await this.#requestToken('refresh_token', scopes, {
          refresh_token: RefreshToken,
          redirect_uri: config.redirectURL,
        });
      } catch (failure) {
        if (!(failure instanceof SignInFailure)) throw failure;
      }
    }
    return this.#signIn(scopes, this.#blocked ?? (await makeProof()));
  }

  #askHook(wanted: string[]): Promise<Grant> {
    const config = this.#config;
    for (const scope of wanted) this.#scopesOfHook.add(scope);
    const scopes = [...this.#scopesOfHook];
    return new Promise((resolve, reject) => {
      config.requestAccessToken?.([...scopes], (token, error) => {
        if (token) resolve({ token, scopes, config });
        else reject(new SignInFailure(error ?? ''));
      });
    });
  }

  async #signIn(scopes: string[], proof: Proof): Promise<Grant> {
    const { applicationID, redirectURL } = this.#config;
    const query = [
      `client_id=${applicationID}`,
      'response_type=code',
      `redirect_uri=${encodeURIComponent(redirectURL)}`,
      'response_mode=query',
      `scope=${encodeURIComponent(scopes.join(' '))}`,
      `code_challenge=${proof.challenge}`,
      `code_challenge_method=${proof.method}`,
    ].join('&');

    this.#blocked = undefined;
    const code = await askForCode(`${this.#endpoint}/authorize?${query}`, this.#config).catch((failure) => {
      if (failure instanceof PopupBlocked) this.#blocked = proof;
      throw failure;
    });
    const fields = { code, redirect_uri: redirectURL, code_verifier: proof.verifier };
    return this.#requestToken('authorization_code', scopes, fields);
  }

  async #requestToken(grant_type: string, scopes: string[], fields: Record<string, string>): Promise<Grant> {
    const config = this.#config;
    const form = { client_id: config.applicationID, grant_type, scope: scopes.join(' '), ...fields };
    const answer = (await config.postFormData(`${this.#endpoint}/token`, form).catch((failure) => {
      throw config.signal?.aborted ? failure : new SignInFailure(describeFailure(config, failure));
    })) as TokenAnswer | null;
    // Such as the page of a guest network, which answers every request with 200.
    if (!answer?.access_token) throw new SignInFailure(describeFailure(config, undefined));

    this.#cache = {
      AccessToken: answer.access_token,
      RefreshToken: answer.refresh_token,
      ExpiresAt: Date.now() + ((answer.expires_in ?? 0) - margin) * 1000,
      Scopes: scopes,
    };
    try {
      await config.localStorage.setItem(cacheKey, JSON.stringify(this.#cache));
    } catch {
      // The token serves this page all the same, and the next one signs in anew.
    }
    return { token: answer.access_token, scopes, config };
  }

  /** The stored scopes are not trusted, so a page's first request renews the token. */
  async #readCache(): Promise<AzureTokenCache> {
    try {
      const stored: unknown = JSON.parse((await this.#config.localStorage.getItem(cacheKey)) ?? '');
      return { ...(typeof stored === 'object' && stored), Scopes: [] };
    } catch {
      // This is not reported, because a parser's error quotes the text, which holds tokens.
      return { Scopes: [] };
    }
  }

  get #endpoint(): string {
    return `${loginHost}/${this.#config.tenantID}/oauth2/v2.0`;
  }
}
