import { App } from '../core/app.svelte';
import { beginSession } from '../core/session/beginSession';
import { LoginRequest } from '../core/session/grants';
import type { GlobalServerWebSettings, GlobalWebSettings } from '../core/records';
import { getDataWaitAnonymous } from '../core/server/requests';
import { router, type Screen, type Visit } from '../core/routing/router.svelte';
import { LogMeOut } from '../core/session/session';
import { getLngText, type Text } from '../core/language/texts';
import { byVersion } from '../core/versions';
import { desktopHost, getHostWebSettings, isInDesktopHost } from '../platform/desktopHost';
import { forward, hideSecret, untilLeft } from './handOver';
import { labels } from './labels';
import { isCodeMissing, LoginScreen } from './loginScreen.svelte';
import type { TimeCardUserListEntry } from './records';

export { default as view } from './TerminalLogin.svelte';

interface Rules {
  /** There is no page of its own for the terminal yet. */
  isOnMainPage: boolean;
  alwaysHasList: boolean;
  /** The keypad stays whoever logs in; later it gives way to a button for passwords with letters. */
  alwaysHasKeypad: boolean;
  hasClock: boolean;
  /** Why the desktop program shows no time card: the reason it is told, or always the same. */
  tellsReason: boolean;
  hostFailure: Text;
}

export const rules = byVersion<Rules>({
  '6.0': {
    isOnMainPage: true,
    alwaysHasList: true,
    alwaysHasKeypad: true,
    hasClock: false,
    tellsReason: false,
    hostFailure: ['Ungültige Zeitkarte', 'Invalid Time Card'],
  },
  '6.2': { alwaysHasList: false },
  '6.3': { isOnMainPage: false, alwaysHasKeypad: false },
  '6.5': {
    tellsReason: true,
    hostFailure: [
      'Beim Anzeigen der Zeitkarte ist ein Fehler aufgetretten.',
      'An error occurred while displaying the Time Card.',
    ],
  },
  '6.6': {
    hostFailure: [
      'Beim Anzeigen der Zeitkarte ist ein Fehler aufgetreten.',
      'An error occurred while displaying the Time Card.',
    ],
  },
  '6.7': {
    hasClock: true,
    hostFailure: [
      'Beim Anzeigen der Zeitkarte ist ein Fehler aufgetreten.',
      'An error occurred while displaying the Time Card.',
      "Une erreur s'est produite lors de l'affichage de la Carte de temps.",
    ],
  },
});

export class Controller extends LoginScreen implements Screen {
  /** Not where the access card or the desktop program logs in. */
  allowLogin = $state(false);
  showTimeCardUserList = $state(false);
  userList = $state.raw<TimeCardUserListEntry[]>([]);
  userNameC = $state('');
  passwordC = $state('');
  totpcode = $state('');
  totpInputVisible = $state(false);
  showT9Keyboard = $state(false);
  /** The culture of whoever was here last, for the clock. */
  clockCulture = $state('');
  /** The login under way. */
  attempt = $state.raw<AbortController>();
  readonly showCloseMe = rules.isOnMainPage ? isInDesktopHost : App.TCAModeClientType === 'TCATerminal';
  /** Goes on with what the present visit could not load. What somebody is typing stays. */
  reconnect!: () => Promise<void>;
  #server: GlobalServerWebSettings | undefined;
  #isListLoaded = false;

  /** Nobody stands in front of a login while somebody else is still signed in behind it. */
  async load({ params }: Visit): Promise<void> {
    if (params['access_token']) hideSecret('/tcalogin');
    await LogMeOut(false);
    if (!App.isTCAHtml && !rules.isOnMainPage) return forward('/login');
  }

  enter(visit: Visit): void {
    this.errorMessage = this.passwordC = this.totpcode = '';
    this.reconnectEnable = false;
    // The list of the last visit shows on until the new one is there, and so does the keypad that belongs to it.
    this.#showKeypad(this.userList.length > 0);
    this.clockCulture = rules.hasClock ? App.readLocal('prevUserLanguage') : '';
    const token = visit.params['access_token'];
    if (App.TCAModeClientType === 'TCADashboard') {
      this.allowLogin = false;
      this.errorMessage = hostMessage(new URLSearchParams(visit.query).get('reason'));
    } else if (token) void this.#takeOver(token, visit.signal);
    else void this.#connect(visit.signal);
  }

  leave(): void {
    this.#giveUp();
    this.#forgetPassword();
  }

  /** The keypad would add the next one to it, and OK would let anybody in with it. */
  #forgetPassword(): void {
    this.passwordC = this.totpcode = '';
  }

  async #connect(signal: AbortSignal): Promise<void> {
    this.reconnect = () => this.#connect(signal);
    const server = await this.loadServerSettings('TCA Login', signal);
    if (!server) return;
    if (!server.TimeCardEnabled) return leaveTerminal(server);
    this.#server = server;
    if (server.OnlyRFIDTimeCardLogin) {
      this.allowLogin = false;
      this.errorMessage ||= getLngText(
        'Loggen Sie sich mit ihrer Zugangskarte ein.',
        'Use your Access Card to logon.',
        "Connectez-vous avec votre carte d'accès.",
      );
      return;
    }
    this.showTimeCardUserList = rules.alwaysHasList || server.ShowTimeCardUserList === true;
    if (this.showTimeCardUserList) await this.#loadUserList(signal);
    else this.#forgetUserList();
    this.allowLogin = true;
  }

  async #loadUserList(signal: AbortSignal): Promise<void> {
    this.reconnect = () => this.#loadUserList(signal);
    this.#isListLoaded = false;
    const isFirst = this.userList.length === 0;
    try {
      const users = getDataWaitAnonymous<TimeCardUserListEntry[] | null>(
        'TimeCard/UserList',
        undefined,
        signal,
      );
      this.userList = (await users) || [];
      this.#isListLoaded = true;
      // From the last visit's list somebody may have picked a name meanwhile, and be typing the password.
      if (isFirst) this.#showKeypad(true);
      this.endReconnect();
    } catch (failure) {
      this.showFailure(failure);
      this.reconnectEnable = true;
      this.#forgetUserList();
    }
  }

  #forgetUserList(): void {
    this.userList = [];
    this.#showKeypad(false);
  }

  /** Somebody else, such as the reader of the access cards, has logged the user in. */
  async #takeOver(accessToken: string, signal: AbortSignal): Promise<void> {
    const access_token = escape(accessToken); // as the server knows it from these terminals
    try {
      if (await beginSession({ access_token }, { admits: hasTimeCard, signal })) {
        App.isTerminalLogin = true;
        router.replace('/timetracking');
        return;
      }
      this.errorMessage = labels.noTimeCardUser;
    } catch (failure) {
      this.showFailure(failure);
    }
    // Whoever comes next may have no card.
    await this.#connect(signal);
  }

  selectUser({ Loginname, AllowT9 }: TimeCardUserListEntry): void {
    this.#giveUp();
    this.userNameC = Loginname ?? '';
    this.passwordC = '';
    this.#showKeypad(AllowT9 >= 1);
  }

  /** The user has left the field with the name: only those in the list may log in. */
  checkUserName(): void {
    if (!this.showTimeCardUserList || !this.#isListLoaded || rules.alwaysHasKeypad) return;
    const name = this.userNameC.toLowerCase();
    const entry = this.userList.find(({ Loginname }) => Loginname?.toLowerCase() === name);
    if (entry) this.#showKeypad(entry.AllowT9 >= 1);
    else this.userNameC = '';
  }

  #showKeypad(isWanted: boolean): void {
    this.showT9Keyboard = isWanted || rules.alwaysHasKeypad;
  }

  addKey(key: string): void {
    this.passwordC += key;
  }

  cancel(): void {
    this.#giveUp();
    this.userNameC = this.passwordC = '';
  }

  /** Gives the running login up, so that the next person neither waits for it nor ends up in this user's time card. */
  #giveUp(): void {
    this.attempt?.abort();
    this.attempt = undefined;
  }

  closeMe(): void {
    desktopHost?.CloseMe?.();
  }

  async login(): Promise<void> {
    if (!this.#server || this.attempt) return;
    const attempt = (this.attempt = new AbortController());
    const { signal } = attempt;
    this.errorMessage = '';
    try {
      const code = this.totpInputVisible ? this.totpcode : '';
      const grant = await LoginRequest(this.userNameC, this.passwordC, code, { signal });
      const user = await beginSession(grant, { admits: hasTimeCard, signal });
      App.isTerminalLogin = true;
      if (!user) {
        this.errorMessage = labels.noTimeCardUser;
        this.#forgetPassword();
        return;
      }
      router.go('/timetracking');
      return await untilLeft();
    } catch (failure) {
      if (isCodeMissing(failure)) this.totpInputVisible = true;
      else {
        this.showFailure(failure);
        this.#forgetPassword();
      }
    } finally {
      if (this.attempt === attempt) this.attempt = undefined;
    }
  }
}

function hasTimeCard({ IsTimeCardUser }: GlobalWebSettings): boolean {
  return IsTimeCardUser ?? false;
}

function hostMessage(reason: string | null): string {
  if (rules.tellsReason) {
    if (reason === 'NoAccessToken') {
      return getLngText('Autorisierung fehlgeschlagen', 'Authorization failed', "Échec de l'autorisation");
    }
    if (reason === 'UserNotAllowed') {
      return getLngText('Ungültige Zeitkarte', 'Invalid Time Card', 'Carte de temps non valable');
    }
    // The page signs in with the host's code by itself.
    if (getHostWebSettings().authcode) return '';
  }
  const text = getLngText(...rules.hostFailure);
  return rules.tellsReason && reason ? `${text} (Reason: ${reason})` : text;
}

/** The time card is switched off. The terminal's own page has no other login. */
function leaveTerminal({ WebAppEnabled }: GlobalServerWebSettings): Promise<never> {
  if (!WebAppEnabled) return forward('/error/notallowed');
  if (rules.isOnMainPage) return forward('/login');
  location.replace('index.html#/login');
  return untilLeft();
}
