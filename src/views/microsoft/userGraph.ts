/** Graph for the client's own screens, by the settings of the signed-in user. */
import { App } from '../../core/app.svelte';
import {
  getExternalData,
  postExternalData,
  postExternalFormData,
  putFileExternalData,
} from '../../core/server/externalRequests';
import { getAjaxErrorText } from '../../core/server/failures';
import type { GlobalWebSettings } from '../../core/records';
import { LoggedOut } from '../../core/server/requests';
import { sessionSignal } from '../../core/session/loginData';
import { phone } from '../../platform/phone';
import { loginHost, type TokenStorage } from './config';
import { GraphApiIntegration } from './graph';

type AzureSettings = NonNullable<GlobalWebSettings['AzureSettings']>;

/** Lives as long as the user's record, which each login replaces. */
const clients = new WeakMap<AzureSettings, { api: GraphApiIntegration; session: AbortSignal }>();

/** One for all views of a session. Nothing where the server has no Microsoft 365. */
export function GetAzureGraphApi(): GraphApiIntegration | undefined {
  const settings = App.GlobalWebSettings?.AzureSettings;
  if (!settings) return undefined;
  const session = sessionSignal();
  const known = clients.get(settings);
  if (known?.session === session) return known.api;

  const api = connect(settings, session);
  clients.set(settings, { api, session });
  return api;
}

function connect({ TenantID, ApplicationID }: AzureSettings, signal: AbortSignal): GraphApiIntegration {
  /** No portion goes out after a log-out, and no late token is stored for the next user to find. */
  async function inSession(send: () => Promise<unknown>): Promise<unknown> {
    if (signal.aborted) throw new LoggedOut();
    return send().finally(() => {
      if (signal.aborted) throw new LoggedOut();
    });
  }

  return new GraphApiIntegration({
    tenantID: TenantID,
    applicationID: ApplicationID,
    redirectURL:
      phone?.device.system === 'Android'
        ? `${loginHost}/common/oauth2/nativeclient`
        : `${App.AccessServer}/msauth.htm`,
    useInAppBrowser: App.isMobileApp,
    localStorage: tokenStorage(),
    getData: (address, token) => inSession(() => getExternalData(address, {}, token)),
    postData: (address, body, token) => inSession(() => postExternalData(address, body, token)),
    postFormData: (address, fields) => inSession(() => postExternalFormData(address, fields)),
    putFileData: (address, body, headers, type) =>
      inSession(() => putFileExternalData(address, body, { ...headers, 'Content-Type': type })),
    getXHRErrorMessage: (failure) => String(getAjaxErrorText(failure)),
    signal,
  });
}

function tokenStorage(): TokenStorage {
  const place = phone?.credentials;
  if (!place) return App.GeneratedLocalStorage;
  return { getItem: (key) => place.get(key), setItem: (key, text) => place.set(key, text) };
}
