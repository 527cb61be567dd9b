import { desktopHost, getHostWebSettings } from '../platform/desktopHost';
import { phone } from '../platform/phone';
import {
  checkLocalStorageFunction,
  localStorageAlternative,
  type KeyValueStorage,
} from '../platform/storage';
import type { Currency, GlobalServerWebSettings, GlobalWebSettings } from './records';
import type { Route } from './routing/router.svelte';
import { newestVersion, type Version } from './packagedVersions';
import { byVersion, webApiVersion } from './versions';

/** Named by the start page in `<html data-flags>`, or set on `window` by the page that embeds the client. */
type PageFlag =
  'isTCAHtml' | 'isTCAMode' | 'isRoomplanMode' | 'isMSTeamsApp' | 'isLayoutView' | 'IszvObjectView';

const pageFlags = document.documentElement.dataset['flags']?.split(' ') ?? [];

function isFlagged(flag: PageFlag): boolean {
  return pageFlags.includes(flag) || (window as { [Flag in PageFlag]?: unknown })[flag] === true;
}

const rules = byVersion({
  '6.0': {
    timeOutCredentials: 172_199_000,
    defaultTextsAreGerman: true,
    hostedPagesForget: false,
  },
  '6.1': { timeOutCredentials: 86_099_500 },
  '6.2': { defaultTextsAreGerman: false },
  '6.7': { hostedPagesForget: true },
});

/** The client's own version for each of the server's. */
const appVersions: Record<Version, string> = {
  '6.0': '6.0.109',
  '6.1': '6.0.111',
  '6.2': '6.0.126',
  '6.3': '6.0.140',
  '6.4': '6.0.144',
  '6.5': '6.0.156',
  '6.6': '6.0.166',
  '6.7': '6.0.187',
};

/** The state of the page, whatever screen is open. Customizing scripts reach it as `window.App`. */
class ApplicationState {
  readonly isMobileApp = phone !== undefined;
  /** The time-card terminal, in a browser or in its desktop host. */
  readonly isTCAHtml = isFlagged('isTCAHtml');
  /** The time-card terminal inside its desktop host. */
  readonly isTCAMode = isFlagged('isTCAMode') || (this.isTCAHtml && desktopHost !== undefined);
  readonly IszvObjectView = isFlagged('IszvObjectView');
  readonly isRoomplanMode = isFlagged('isRoomplanMode');
  readonly isLayoutView = isFlagged('isLayoutView');
  readonly isMSTeamsApp = isFlagged('isMSTeamsApp');
  /** By which the page has its locations and what stands around its screens. */
  readonly pageKind = this.isTCAHtml
    ? 'terminal'
    : this.isRoomplanMode
      ? 'roomplan'
      : this.isLayoutView
        ? 'layoutview'
        : this.IszvObjectView
          ? 'objectdetails'
          : 'main';
  /** The room plan hangs in halls and foyers: it signs in as the server's guest. */
  readonly useAnonymousLogin = this.isRoomplanMode;
  readonly #isHosted = this.isTCAMode || this.IszvObjectView;

  readonly WebApiVersion = webApiVersion;
  readonly WebApiVersionNewest = webApiVersion === newestVersion;
  readonly AppVersion = appVersions[webApiVersion];

  /**
   * False where the browser refuses to store anything, and on the pages that sign in by themselves: inside a desktop
   * host, and the room plan, whose guest would otherwise be signed in in every tab.
   */
  readonly NonPrivateBrowsingMode =
    !this.useAnonymousLogin && !(rules.hostedPagesForget && this.#isHosted) && checkLocalStorageFunction();
  readonly GeneratedLocalStorage: KeyValueStorage = this.NonPrivateBrowsingMode
    ? localStorage
    : localStorageAlternative;
  readonly GeneratedSessionStorage: KeyValueStorage = this.NonPrivateBrowsingMode
    ? sessionStorage
    : localStorageAlternative;

  /** Whether the session began at the time-card terminal, to whose login a log-out returns. */
  get isTerminalLogin(): boolean {
    return this.GeneratedSessionStorage.getItem('TCALogin') === 'true';
  }

  set isTerminalLogin(isTerminalLogin: boolean) {
    this.GeneratedSessionStorage.setItem('TCALogin', String(isTerminalLogin));
  }

  /** The server's base address; nothing in a phone app that has not been told one. */
  AccessServer = $state<string | null>(null);
  /** As the server has told it last; until then that of the page. */
  serverVersion = $state<string>(webApiVersion);
  /** `TCADashboard` for the time card inside the desktop program, `TCATerminal` for the terminal. */
  readonly TCAModeClientType = this.isTCAMode ? getHostWebSettings().webapiclient : undefined;
  readonly ObjectViewClientType = this.IszvObjectView ? getHostWebSettings().webapiclient : undefined;

  GlobalWebSettings = $state.raw<GlobalWebSettings | null>(null);
  GlobalServerWebSettings = $state.raw<GlobalServerWebSettings | null>(null);
  /** Both records above are the server's, not the defaults of `setDefaultSettings`. */
  isSetGlobalWebSettings = $state(false);
  isSetCustomizing = false;
  /** A place for whatever a customizing script wants to keep. */
  readonly CustomSettings: Record<string, unknown> = {};
  /** By their routes' names, for customizing scripts: those of the screens that have been opened so far. */
  readonly controllers: Record<string, unknown> = {};
  readonly CurrenciesPlotter = $derived(
    new Map<number, Currency>(this.GlobalWebSettings?.Currencies?.map((currency) => [currency.ID, currency])),
  );

  /** The screen that a signed-in user has opened last. */
  currentRouterActive: Route | null = null;
  /** Where the next login leads, after a session that ended by itself. */
  ReferLink: string | null = null;
  /** The last session was ended on purpose, not by time or by the server. */
  hasLoggedOut = false;
  /** Requests under way, behind the title bar's progress bar. */
  currentOpenConnections = $state(0);
  keepAliveTimerActive = $state(false);

  readonly timeOutUserInactive = 600_000;
  readonly timeOutCredentials = rules.timeOutCredentials;
  readonly timeOutKeepAlive = 30_000;
  /** A window up to this many pixels wide gets the small layout. */
  readonly minWidthDevice = 991;

  constructor() {
    if (this.isMobileApp) this.AccessServer = this.readLocal('serverAddress') || null;
    else if (this.#isHosted) this.AccessServer = getHostWebSettings().url ?? null;
    else this.AccessServer = location.origin;
  }

  /** A stored text; '' when there is none, however the storage at hand says so. */
  readLocal(key: string): string {
    const text = this.GeneratedLocalStorage.getItem(key);
    return text === null || text === 'null' ? '' : text;
  }
}

export const App = new ApplicationState();

/** Language, culture and server settings for as long as nobody is signed in. */
export function setDefaultSettings(): void {
  const english = { LNG: rules.defaultTextsAreGerman ? 0 : 1, GlobalizeCulture: 'en' };
  App.GlobalWebSettings = english;
  App.GlobalServerWebSettings = { CustomizingEnabled: false };
  App.isSetGlobalWebSettings = false;
  phone?.preferredLanguage?.().then(
    (language) => {
      // A user who has signed in meanwhile keeps the language of their own settings.
      if (App.GlobalWebSettings !== english || language.split('-')[0] !== 'de') return;
      App.GlobalWebSettings = { LNG: 0, GlobalizeCulture: 'de' };
    },
    () => undefined,
  );
}
