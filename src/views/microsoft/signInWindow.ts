/** The window in which the user signs in to Microsoft: a popup, or the phone app's own browser. */
import { phone, type PhonePlatform } from '../../platform/phone';
import { SignInFailure, type AzureConfig } from './config';

const notSignedIn = 'Login popup was closed without login.';
const longestSignIn = 180_000;

/** Browsers open a window only in answer to a click. */
export class PopupBlocked extends SignInFailure {}

/** Shows the sign-in page at `address`, and gives the code with which that leads back. */
export async function askForCode(address: string, config: AzureConfig): Promise<string> {
  const redirect =
    config.useInAppBrowser && phone
      ? await openInAppBrowser(phone, address, config)
      : await openPopup(address, config);
  const values = readQuery(redirect);
  const code = values.get('code');
  if (code) return code;
  throw new SignInFailure(values.get('error') || 'Error occured while requesting authorize code.');
}

/** Not by `URLSearchParams`, which would make a blank of a code's plus sign. */
function readQuery(address: string): Map<string, string> {
  const [, query = ''] = /\?([^#]*)/.exec(address) ?? [];
  const values = new Map<string, string>();
  for (const part of query.split('&')) {
    const [name = '', ...pieces] = part.split('=');
    const value = pieces.join('=');
    try {
      values.set(name, decodeURIComponent(value));
    } catch {
      values.set(name, value);
    }
  }
  return values;
}

function openPopup(address: string, { signal }: AzureConfig): Promise<string> {
  const features = 'width=600,height=400,status=yes,scrollbars=yes,resizable=no';
  const popup = window.open(address, 'Zelvano Azure Integration', features);
  if (!popup) throw new PopupBlocked(notSignedIn);
  const deadline = Date.now() + longestSignIn;

  return new Promise((resolve, reject) => {
    const watch = setInterval(() => {
      if (Date.now() > deadline || signal?.aborted) end(new SignInFailure(notSignedIn));
      else if (popup.closed) end(new SignInFailure('Login popup was closed by user without login.'));
      else if (queryOf(popup)) end(queryOf(popup));
    }, 500);

    const end = (outcome: string | SignInFailure) => {
      clearInterval(watch);
      if (typeof outcome === 'string') resolve(outcome);
      else reject(outcome);
      closeQuietly(popup);
    };
  });
}

/** Empty while the window shows a page of Microsoft, whose address is not ours to read. */
function queryOf(popup: Window): string {
  try {
    return popup.location.search;
  } catch {
    return '';
  }
}

function openInAppBrowser(
  platform: PhonePlatform,
  address: string,
  { redirectURL, signal }: AzureConfig,
): Promise<string> {
  return new Promise((resolve, reject) => {
    const close = () => {
      signal?.removeEventListener('abort', close);
      closeQuietly(browser);
      reject(new SignInFailure(notSignedIn));
    };
    const browser = platform.openBrowser(address, {
      target: '_blank',
      onLoad(url) {
        // The user may wander off to any page, and that may have a code of its own in its address.
        if (pageOf(url) !== pageOf(redirectURL)) return;
        resolve(url);
        close();
      },
      onClose() {
        signal?.removeEventListener('abort', close);
        reject(new SignInFailure(notSignedIn));
      },
    });
    signal?.addEventListener('abort', close);
  });
}

/** The server's address is as the user has typed it, that of a loaded page as the browser writes it. */
function pageOf(address: string): string {
  const [page = ''] = address.split(/[?#]/);
  try {
    return new URL(page).href;
  } catch {
    return page;
  }
}

function closeQuietly(view: { close(): void }): void {
  try {
    view.close();
  } catch {
    // The sign-in is over either way, and the user can close the window by hand.
  }
}
