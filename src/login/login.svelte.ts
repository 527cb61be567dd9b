import { App, setDefaultSettings } from '../core/app.svelte';
import { openPageOfVersion } from '../core/bundles';
import { getAjaxErrorText } from '../core/failures';
import { LoginRequest, LoginRequestAuthCode, type TokenResponse } from '../core/session/grants';
import type { GlobalServerWebSettings, GlobalWebSettings } from '../core/records';
import { getDataPromiseAnonymous, getDataWaitAcessToken, RequestFailure } from '../core/requests';
import { router, type Screen, type Visit } from '../core/router.svelte';
import { getAccessToken } from '../core/session/session';
import { setCustomizing } from '../core/settings';
import { byVersion } from '../core/versions';
import { ForwardToExternalSAMLService, readParameter, restoreReferLink } from './externalLogin';
import { beginSession, forward, hideSecret, isCodeMissing, startAnew, untilLeft } from './handOver';
import { labels } from './labels';

export { default as view } from './Login.svelte';

const rules = byVersion({
  '6.0': { hasExternalLogin: false, remembersPassword: true },
  // From here on a refresh token renews the session.
  '6.7': { hasExternalLogin: true, remembersPassword: false },
});

/** Where a session starts that has nowhere to return to. The layout-view page shows only what its address names. */
const home = App.IszvObjectView ? '/objectdetails' : App.isLayoutView ? undefined : '/dashboard';

/** What the user waits for: one thing at a time, and an answer counts only while it is the one. */
interface Step {
  is: 'connecting' | 'reconnecting' | 'loggingIn' | 'external' | 'exchangingCode' | 'forwarding';
}

export class Controller implements Screen {
  userName = $state('');
  password = $state('');
  totpcode = $state('');
  /** Once asked for, the code field stays until somebody else's name is typed. */
  totpInputVisible = $state(false);
  errorMessage = $state('');
  /** The line was down: the user tries it before logging in again. */
  reconnectEnable = $state(false);
  /** The settings of the server that the form logs in at. Until they are there it can't. */
  globalSettingsModel = $state.raw<GlobalServerWebSettings | null>(null);
  step = $state.raw<Step>();
  readonly samlAuthEnabled = $derived(
    rules.hasExternalLogin && this.globalSettingsModel?.SAMLAuthEnabled === true,
  );
  title = $state<string>();
  #authCode: string | undefined;
  #externalError: string | undefined;

  async load(): Promise<void> {
    if (App.isMobileApp && !App.AccessServer) return forward('/connectionsetting');
  }

  enter({ params }: Visit): void {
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
    let server: GlobalServerWebSettings;
    try {
      server = await getDataPromiseAnonymous<GlobalServerWebSettings>('Common/GetGlobalWebSettings');
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.step !== step) return;
      this.step = undefined;
      this.errorMessage = getAjaxErrorText(failure);
      this.reconnectEnable = true;
      return;
    }
    if (this.step !== step) return;
    this.errorMessage = '';
    this.reconnectEnable = false;
    setCustomizing(server);
    this.step = { is: 'forwarding' };
    if (App.isMobileApp) {
      const page = openPageOfVersion(String(server.WebApiVersion));
      if (page === 'update') return forward('/versioncontrol/updateApp');
      if (page === 'other') return;
    }
    if (getAccessToken() && home) return forward(home);
    if (server.CompanyName != null) this.title = `${server.CompanyName} - Login`;
    if (!server.WebAppEnabled && !server.TimeCardEnabled) return forward('/error/notallowed');
    this.step = undefined;
    this.globalSettingsModel = server;
    if (this.samlAuthEnabled) await this.#continueExternalLogin();
  }

  async #continueExternalLogin(): Promise<void> {
    const code = this.#authCode;
    this.#authCode = undefined; // it serves once
    this.errorMessage = this.#externalError ?? '';
    // A log-out by the user leaves no way back. The external login would undo it at once, here or in a tab in the
    // background that has noticed it.
    const hasLoggedOut = App.currentRouterActive !== null && App.ReferLink === null;
    if (code) await this.handleAuthenticationCodeLogin(code);
    else if (!this.errorMessage && !hasLoggedOut && !document.hidden) await this.samlLoginClick(false);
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
    return this.#logIn({ is: 'exchangingCode' }, () => LoginRequestAuthCode(code));
  }

  loginClick(): Promise<void> {
    const code = this.totpInputVisible ? this.totpcode : '';
    return this.#logIn({ is: 'loggingIn' }, () => LoginRequest(this.userName, this.password, code));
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
      const user = await getDataWaitAcessToken<GlobalWebSettings>(
        grant.access_token,
        'common/getwebsettings',
      );
      if (this.step === step) await this.#handleSuccessLogin(grant, server, user);
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      if (this.step !== step) return;
      if (isCodeMissing(failure) && !this.samlAuthEnabled) {
        this.totpInputVisible = true;
        return;
      }
      this.errorMessage = getAjaxErrorText(failure);
      this.reconnectEnable = grant !== undefined || (failure.status === 0 && !this.samlAuthEnabled);
    } finally {
      if (this.step === step) this.step = undefined;
    }
  }

  async #handleSuccessLogin(
    grant: TokenResponse,
    server: GlobalServerWebSettings,
    user: GlobalWebSettings,
  ): Promise<void> {
    const userPassword = rules.remembersPassword ? this.password : '';
    this.password = '';
    App.isTerminalLogin = false;
    if (!server.WebAppEnabled && !(server.TimeCardEnabled && user.IsTimeCardUser)) {
      this.errorMessage = labels.notAllowed;
      return;
    }
    const lastUser = App.readLocal('lastUserName');
    await beginSession(grant, server, user, { saveCredentials: App.isMobileApp, userPassword });
    const path = server.WebAppEnabled ? App.ReferLink?.replace(/^#/, '') : '/timetracking';
    App.ReferLink = null;
    if (lastUser && lastUser !== App.readLocal('lastUserName')) return startAnew(path ?? home ?? '/');
    if (path) router.go(path);
    else router.replace(home ?? '/');
    return untilLeft();
  }

  /** A code belongs to its user. */
  typeUserName(name: string): void {
    if (name !== this.userName) this.totpInputVisible = false;
    this.userName = name;
  }
}
