import type { GlobalServerWebSettings, GlobalWebSettings } from './records';

/** The state of the page, whatever screen is open. Customizing scripts reach it as `window.App`. */
class ApplicationState {
  /** The server's base address; nothing in a phone app that has not been told one. */
  AccessServer = $state<string | null>(location.origin);
  GlobalWebSettings = $state.raw<GlobalWebSettings | null>(null);
  GlobalServerWebSettings = $state.raw<GlobalServerWebSettings | null>(null);
  /** Requests under way, behind the title bar's progress bar. */
  currentOpenConnections = $state(0);
  /** A window up to this many pixels wide gets the small layout. */
  readonly minWidthDevice = 991;
}

export const App = new ApplicationState();
