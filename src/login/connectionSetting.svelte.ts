import { isNullString } from '../common/values';
import { StoppKeepAliveTimer } from '../core/session/idleTime';
import { App, setDefaultSettings } from '../core/app.svelte';
import { openPageOfVersion } from '../core/bundles';
import { getAjaxErrorText, type Reason } from '../core/server/failures';
import { clearLogInDataLocalStorage, store } from '../core/session/loginData';
import { getDataPromiseAnonymous, RequestFailure } from '../core/server/requests';
import type { Screen } from '../core/routing/router.svelte';
import { loadServerSettings } from '../core/settings';
import { startFailure } from '../core/start';
import {
  keepConnection,
  readKeptConnection,
  trustUnverifiedCertificates,
} from '../core/server/serverConnection';
import { byVersion } from '../core/versions';
import { phone } from '../platform/phone';
import { forward, untilLeft } from './handOver';

export { default as view } from './ConnectionSetting.svelte';

const rules = byVersion({
  '6.0': { keepsConnection: false, opensHostedPage: false },
  '6.3': { keepsConnection: true },
  '6.7': { opensHostedPage: true },
});

/** The phone that keeps a copy of the connection. */
const keeper = rules.keepsConnection && phone?.device.system === 'iOS' ? phone : undefined;

/** The paths of the requests begin with a slash of their own. */
function withScheme(address: string): string {
  const server = address.trim().replace(/\/+$/, '');
  return /^https?:\/\//i.test(server) ? server : `http://${server}`;
}

/** In square brackets stands a server that delivers the app's pages itself. */
const hostedPage = (address: string) => (rules.opensHostedPage ? /^\[(.+)\]$/.exec(address)?.[1] : undefined);

function normalize(typed: string): string {
  const address = typed.trim();
  const hosted = hostedPage(address);
  // Without its scheme the app would look for that server's page among its own, at every start.
  if (hosted) return `[${withScheme(hosted)}]`;
  return rules.opensHostedPage && address.startsWith('[') ? address : withScheme(address);
}

export class Controller implements Screen {
  serverAddress = $state('');
  allowUntrustedCertificate = $state(false);
  /** A text or a failed request, whose text follows the language: the device tells that one late. */
  #failure = $state.raw<RequestFailure | string>(startFailure ?? '');
  /** The save that is under way. */
  save = $state.raw<object>();
  readonly isEmpty = $derived(isNullString(this.serverAddress));
  readonly showAllowUntrustedCertificate = $derived(!this.isEmpty && /https/i.test(this.serverAddress));

  get errorHandling(): Reason {
    return typeof this.#failure === 'string' ? this.#failure : getAjaxErrorText(this.#failure);
  }

  /** The address is there before anybody can type over it. */
  async load(): Promise<void> {
    if (!App.isMobileApp) return forward('/login');
    const stored = App.readLocal('serverAddress');
    this.serverAddress = stored || ((keeper && (await readKeptConnection(keeper)))?.serveraddress ?? '');
  }

  enter(): void {
    setDefaultSettings();
    StoppKeepAliveTimer();
    this.allowUntrustedCertificate = App.readLocal('trustUnsecureCertificate') === 'true';
  }

  leave(): void {
    this.save = undefined;
    this.#failure = '';
  }

  async saveConnectionSettings(): Promise<void> {
    if (this.isEmpty || this.save) return;
    const save = (this.save = {});
    const address = normalize(this.serverAddress);
    const trust = this.showAllowUntrustedCertificate && this.allowUntrustedCertificate;
    const keep = async (serveraddress: string) =>
      keeper && keepConnection(keeper, { serveraddress, trustunsecurecertificate: trust });
    try {
      await useServer(address, trust);
      const hosted = hostedPage(address);
      if (hosted) {
        await keep(hosted);
        location.assign(`${hosted}/index.html`);
        return;
      }
      const version = await askForVersion();
      if (!isNaN(parseFloat(version))) await keep(address);
      if (this.save === save) await this.#openServer(version);
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.save === save) this.#failure = failure;
    } finally {
      if (this.save === save) this.save = undefined;
    }
  }

  async #openServer(version: string): Promise<void> {
    if (isNaN(parseFloat(version))) {
      this.#failure = 'Zelvano Web Access Result could not be interpreted!';
      store('serverAddress', ''); // the next start asks again
      return;
    }
    const page = openPageOfVersion(version);
    if (page === 'update') return forward('/versioncontrol/updateApp');
    if (page === 'other') return untilLeft();
    return forward('/login');
  }
}

/** '' where something else has answered, such as the company's web site. */
async function askForVersion(): Promise<string> {
  try {
    const settings = await loadServerSettings(getDataPromiseAnonymous);
    return String(settings.WebApiVersion ?? '');
  } catch (failure) {
    if (failure instanceof RequestFailure && failure.statusText === 'parsererror') return '';
    throw failure;
  }
}

/** Ends the session, also when the address stays the same. */
async function useServer(address: string, trust: boolean): Promise<void> {
  store('serverAddress', address);
  store('trustUnsecureCertificate', trust);
  if (phone) await trustUnverifiedCertificates(phone, trust);
  // A way back to a record of the other server would lead to a stranger's.
  if (address !== App.AccessServer) App.ReferLink = '';
  App.AccessServer = address;
  await clearLogInDataLocalStorage();
  setDefaultSettings();
}
