import { sendErrorReport } from './errorReport';
import { getAjaxErrorText } from './server/failures';
import { pageMessage } from './pageMessage.svelte';
import { Aborted, AccTErr, LoggedOut, RequestFailure } from './server/requests';
import { referToLoginExpiredToken } from './session/session';

/** For a pane that could not be loaded, where the screen has no place to say so. */
export function showOnPage(failure: RequestFailure): void {
  pageMessage.show(getAjaxErrorText(failure), { isOfPane: true });
}

const reported: string[] = [];

/** What nobody has caught ends here, whatever it was. */
export function registerErrorHandler(): void {
  addEventListener('error', (event) => handle(event, event.error, event.message));
  addEventListener('unhandledrejection', (event) => handle(event, event.reason));
}

function handle(event: Event, error: unknown, message?: string): void {
  if (error instanceof LoggedOut || error instanceof Aborted) event.preventDefault();
  else if (error instanceof AccTErr) {
    event.preventDefault();
    void referToLoginExpiredToken();
  } else if (error instanceof RequestFailure) {
    event.preventDefault();
    pageMessage.show(getAjaxErrorText(error));
  } else {
    // Not a fault: a size has changed once more while the page was drawn.
    if (message?.startsWith('ResizeObserver loop')) return;
    const [text, stack] = error instanceof Error ? [error.message, error.stack] : [message ?? String(error)];
    // A fault in something that repeats would fill the server's log.
    const key = `${text} ${stack}`;
    if (reported.includes(key)) return;
    reported.push(key);
    sendErrorReport(text, stack);
  }
}
