import { textOrRethrow, type Reason } from '../core/server/failures';
import type { GlobalServerWebSettings } from '../core/records';
import { getDataPromiseAnonymous, RequestFailure } from '../core/server/requests';
import { loadServerSettings, setCustomizing } from '../core/settings';

/** What the user's login and the terminal's have in common. */
export class LoginScreen {
  title = $state<string>();
  errorMessage = $state.raw<Reason>('');
  /** The line was down: the user tries it before logging in again. */
  reconnectEnable = $state(false);

  /** How the server wants to be logged in at. Nothing when it can't be asked, and the screen says why. */
  protected async loadServerSettings(
    title: string,
    signal: AbortSignal | undefined,
  ): Promise<GlobalServerWebSettings | undefined> {
    let server: GlobalServerWebSettings;
    try {
      server = await loadServerSettings(getDataPromiseAnonymous, signal);
    } catch (failure) {
      this.showFailure(failure);
      this.reconnectEnable = true;
      return undefined;
    }
    this.endReconnect();
    setCustomizing(server);
    if (server.CompanyName != null) this.title = `${server.CompanyName} - ${title}`;
    return server;
  }

  /** Only the failure of the line is over: why somebody was refused has still to be read. */
  protected endReconnect(): void {
    if (this.reconnectEnable) this.errorMessage = '';
    this.reconnectEnable = false;
  }

  /** Whatever is not a failed request belongs to the page's own handler. */
  protected showFailure(failure: unknown): void {
    this.errorMessage = textOrRethrow(failure);
  }
}

/** The server wants the second factor too. */
export function isCodeMissing(failure: unknown): boolean {
  if (!(failure instanceof RequestFailure)) return false;
  return (failure.responseJSON as { error?: string } | undefined)?.error === 'missing_totp';
}
