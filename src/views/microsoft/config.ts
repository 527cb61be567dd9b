/**
 * What sign-in and Graph are handed. They use nothing of `core/`, since the file picker takes them into pages that
 * are not the client's.
 */

const { microsoftLogin, microsoftGraph } = document.documentElement.dataset;

/** Other hosts can be named only by the start page. If an answer could name one, it would receive the user's tokens. */
export const loginHost = microsoftLogin || 'https://login.microsoftonline.com';
export const baseURL = microsoftGraph || 'https://graph.microsoft.com/v1.0/';

/** A browser's storage answers at once, a phone's later. */
export interface TokenStorage {
  getItem(key: string): string | null | Promise<string | null>;
  setItem(key: string, text: string): void | Promise<void>;
}

export interface AzureConfig {
  tenantID: string;
  applicationID: string;
  redirectURL: string;
  useInAppBrowser: boolean;
  localStorage: TokenStorage;
  getData(address: string, token: string): Promise<unknown>;
  postData(address: string, body: unknown, token: string): Promise<unknown>;
  postFormData(address: string, fields: Record<string, string>): Promise<unknown>;
  putFileData(address: string, body: Blob, headers: Record<string, string>, type: string): Promise<unknown>;
  getXHRErrorMessage(failure: unknown): string;
  /** A host page that has tokens of its own supplies them here, and nobody is asked to sign in. */
  requestAccessToken?(scopes: string[], answer: (token?: string | null, error?: string) => void): void;
  /** Closes an open sign-in window when it is aborted. */
  signal?: AbortSignal;
}

/** Its message is for the user. */
export class MicrosoftFailure extends Error {}

/** There is no token, so Graph was not asked. */
export class SignInFailure extends MicrosoftFailure {}

/** The text for a request that has failed; Graph's own code and message stand on a line in front of it. */
export function describeFailure(config: AzureConfig, failure: unknown): string {
  type Failed = { responseJSON?: { error?: { code?: string; message?: string } | string | null } | null };
  const error = (failure as Failed | null | undefined)?.responseJSON?.error;
  const reason = typeof error === 'object' && [error?.code, error?.message].filter(Boolean).join(' ');
  return (reason ? `${reason}\n` : '') + config.getXHRErrorMessage(failure);
}
