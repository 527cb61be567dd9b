import { App, setDefaultSettings } from '../core/app.svelte';
import { openPageOfVersion } from '../core/bundles';
import { beginSession } from '../core/session/beginSession';
import { LoginRequest, LoginRequestAuthCode, type TokenResponse } from '../core/session/grants';
import type { GlobalServerWebSettings } from '../core/records';
import { RequestFailure } from '../core/server/requests';
import { router, type Screen, type Visit } from '../core/routing/router.svelte';
import { getAccessToken } from '../core/session/loginData';
import { byVersion } from '../core/versions';
import { ForwardToExternalSAMLService, readParameter, restoreReferLink } from './externalLogin';
import { forward, hideSecret, untilLeft } from './handOver';
import { labels } from './labels';
import { isCodeMissing, LoginScreen } from './loginScreen.svelte';

export { default as view } from './Login.svelte';

const rules = byVersion({
  '6.0': { hasExternalLogin: false, remembersPassword: true },
  // From here on a refresh token renews the session.
  '6.7': { hasExternalLogin: true, remembersPassword: false },
});

/** Where a session starts that has nowhere to return to. The layout-view page shows only what its address names. */
const home = App.IszvObjectView ? '/objectdetails' : App.isLayoutView ? undefined : '/dashboard';

/**
 * What the user is waiting for. There is one step at a time, and an answer counts only while its step is the current
 * one.
 */
interface Step {
  is: 'connecting' | 'reconnecting' | 'loggingIn' | 'external' | 'exchangingCode' | 'forwarding';
}

export class Controller extends LoginScreen implements Screen {
  userName = $state('');
  password = $state('');
  totpcode = $state('');
  /** Once asked for, the code field stays until somebody else's name is typed. */
  totpInputVisible = $state(false);
  /** The settings of the server that the form logs in at. Until they are there it can't. */
  globalSettingsModel = $state.raw<GlobalServerWebSettings | null>(null);
  step = $state.raw<Step>();
  readonly samlAuthEnabled = $derived(
    rules.hasExternalLogin && this.globalSettingsModel?.SAMLAuthEnabled === true,
  );
  /** That of the present visit. */
  #signal: AbortSignal | undefined;
  #authCode: string | undefined;
  #externalError: string | undefined;

  async load(): Promise<void> {
    if (App.isMobileApp && !App.AccessServer) return forward('/connectionsetting');
  }

  enter({ params, signal }: Visit): void {
    this.#signal = signal;
    if (!App.isSetGlobalWebSettings) setDefaultSettings();
    restoreReferLink();
    this.#externalError = readParameter(router.location, 'error');
    this.#authCode = this.#externalError === undefined ? params['auth_code'] : undefined;
    if (this.#authCode) hideSecret('/login');
    this.userName = App.readLocal('lastUserName');
    this.password = this.totpcode = this.errorMessage = '';
    this.reconnectEnable = false;
    this.globalSettingsModel = null;
    void this.#connect({ is: 'connecting' });
  }

  leave(): void {
    this.step = undefined;
    this.password = this.totpcode = '';
  }

  async reconnectLoadGlobalSettings(): Promise<void> {
    if (!this.step) await this.#connect({ is: 'reconnecting' });
  }

  async #connect(step: Step): Promise<void> {
    this.step = step;
    const server = await this.loadServerSettings('Login', this.#signal);
    this.step = undefined;
    if (!server) return;
    this.step = { is: 'forwarding' };
    if (App.isMobileApp) {
      const page = openPageOfVersion(String(server.WebApiVersion));
      if (page === 'update') return forward('/versioncontrol/updateApp');
      if (page === 'other') return;
    }
    if (getAccessToken() && home) return forward(home);
    if (!server.WebAppEnabled && !server.TimeCardEnabled) return forward('/error/notallowed');
    this.step = undefined;
    this.globalSettingsModel = server;
    if (this.samlAuthEnabled) await this.#continueExternalLogin();
  }

  async #continueExternalLogin(): Promise<void> {
    const code = this.#authCode;
    this.#authCode = undefined; // it serves once
    this.errorMessage = this.#externalError ?? '';
    if (code) await this.handleAuthenticationCodeLogin(code);
    // The external login would undo a log-out at once. After a refusal, even one without a text, it would refuse again
    // and again.
    else if (this.#externalError !== undefined || App.hasLoggedOut) return;
    else if (!document.hidden) await this.samlLoginClick(false);
    else this.#connectWhenShown();
  }

  /** By then somebody may have signed in or out in another tab. */
  #connectWhenShown(): void {
    const options = { once: true, ...(this.#signal && { signal: this.#signal }) };
    document.addEventListener('visibilitychange', () => void this.reconnectLoadGlobalSettings(), options);
  }

  async samlLoginClick(isStartedByUser = true): Promise<void> {
    if (this.step) return;
    const step = (this.step = { is: 'external' });
    const { code, error = '' } = await ForwardToExternalSAMLService(isStartedByUser);
    if (this.step !== step) return;
    this.step = undefined;
    this.errorMessage = error;
    if (code) await this.handleAuthenticationCodeLogin(code);
  }

  /** The back button has brought the page as it was when the user left it for the external login. */
  endExternalLogin(): void {
    if (this.step?.is === 'external') this.step = undefined;
  }

  handleAuthenticationCodeLogin(code: string): Promise<void> {
    return this.#logIn({ is: 'exchangingCode' }, () => LoginRequestAuthCode(code, { signal: this.#signal }));
  }

  loginClick(): Promise<void> {
    const code = this.totpInputVisible ? this.totpcode : '';
    return this.#logIn({ is: 'loggingIn' }, () =>
      LoginRequest(this.userName, this.password, code, { signal: this.#signal }),
    );
  }

  async #logIn(step: Step, requestGrant: () => Promise<TokenResponse>): Promise<void> {
    const server = this.globalSettingsModel;
    if (!server || this.step) return;
    this.step = step;
    this.errorMessage = '';
    this.reconnectEnable = false;
    let grant: TokenResponse | undefined;
    try {
      grant = await requestGrant();
      await this.#handleSuccessLogin(grant, server);
    } catch (failure) {
      if (isCodeMissing(failure) && !this.samlAuthEnabled) {
        this.totpInputVisible = true;
        return;
      }
      this.showFailure(failure);
      const isLineDown = failure instanceof RequestFailure && failure.status === 0;
      this.reconnectEnable = grant !== undefined || (isLineDown && !this.samlAuthEnabled);
    } finally {
      if (this.step === step) this.step = undefined;
    }
  }

  async #handleSuccessLogin(grant: TokenResponse, server: GlobalServerWebSettings): Promise<void> {
    const userPassword = rules.remembersPassword ? this.password : '';
    const user = await beginSession(grant, {
      signal: this.#signal,
      admits: ({ IsTimeCardUser }) =>
        Boolean(server.WebAppEnabled || (server.TimeCardEnabled && IsTimeCardUser)),
      credentials: { saveCredentials: App.isMobileApp, userPassword },
    });
    this.password = '';
    App.isTerminalLogin = false;
    if (!user) {
      this.errorMessage = labels.notAllowed;
      return;
    }
    const path = server.WebAppEnabled ? App.ReferLink?.replace(/^#/, '') : '/timetracking';
    App.ReferLink = null;
    router.replace(path || (home ?? '/'));
    return untilLeft();
  }

  /** A code belongs to its user. */
  typeUserName(name: string): void {
    if (name !== this.userName) this.totpInputVisible = false;
    this.userName = name;
  }
}
