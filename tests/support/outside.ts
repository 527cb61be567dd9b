import type { HostWebSettings } from '../../src/platform/desktopHost';
import type {
  InAppBrowserOptions,
  PhonePlatform,
  PhoneUpload,
  PhoneUploadFailure,
} from '../../src/platform/phone';

/**
 * Stand-ins for what lies outside the page. Each function runs in the page before the client starts and is
 * handed over as text, so it uses nothing from around it. What the client asks of them is listed in their
 * `calls`, for a test to read: `await page.evaluate(() => window.phonePlatform.calls)`.
 */

export interface PhoneOptions {
  system?: 'iOS' | 'Android' | 'Windows';
  fontScale?: number;
  /** The language of the device, such as "de-CH". */
  language?: string;
  /** What the next scan reads. */
  barcode?: string;
  /** Entries of the phone's own storage, such as `serverConnection`. */
  storage?: Record<string, string>;
}

export function placePhonePlatform({
  system = 'Android',
  fontScale = 1,
  language = 'en-GB',
  barcode = '',
}: PhoneOptions): void {
  const calls: unknown[][] = [];
  const listeners: Record<'pause' | 'resume', (() => void)[]> = { pause: [], resume: [] };

  // Kept beside the page's own entries, as `native:serverConnection` and `credentials:lastUserPassword`, so that it
  // outlives a reload as the phone's storage does.
  const store = (name: string) => ({
    get: (key: string) => Promise.resolve(localStorage.getItem(`${name}:${key}`)),
    set: (key: string, text: string) => Promise.resolve(localStorage.setItem(`${name}:${key}`, text)),
    remove: (key: string) => Promise.resolve(localStorage.removeItem(`${name}:${key}`)),
  });

  const note =
    (name: string) =>
    (...values: unknown[]): void => {
      calls.push([name, ...values]);
    };
  const phone = {
    calls,
    device: { system, uuid: 'phone-of-the-tests', fontScale },
    preferredLanguage: () => Promise.resolve(language),
    onPause: (listener: () => void) => listeners.pause.push(listener),
    onResume: (listener: () => void) => listeners.resume.push(listener),
    hideSplashScreen: note('hideSplashScreen'),
    overlayStatusBar: note('overlayStatusBar'),
    trustUnverifiedCertificates: note('trustUnverifiedCertificates'),
    storage: store('native'),
    credentials: store('credentials'),
    /** The browser that the client opened last; a test plays its pages: `browser.onLoad('https://…')`. */
    browser: undefined as InAppBrowserOptions | undefined,
    openBrowser(url: string, options: InAppBrowserOptions) {
      calls.push(['openBrowser', url, options.target]);
      phone.browser = options;
      return {
        close() {
          calls.push(['closeBrowser']);
          options.onClose?.();
        },
      };
    },
    takePhoto: () => Promise.resolve('file:///photos/1.jpg'),
    async uploadFile(upload: PhoneUpload): Promise<string> {
      calls.push(['uploadFile', upload]);
      const form = new FormData();
      for (const [name, value] of Object.entries(upload.fields ?? {})) form.append(name, value);
      form.append('file', new Blob(['photo'], { type: 'image/jpeg' }), upload.fileName);
      const request = { method: 'POST', headers: upload.headers, body: form };
      const answer = await fetch(upload.url, request).catch(() => Response.error());
      const body = await answer.text();
      if (!answer.ok) return Promise.reject({ status: answer.status, body } satisfies PhoneUploadFailure);
      return body;
    },
    scanBarcode: () => Promise.resolve(barcode),
    /** A test sends the app to the background and back. */
    pause: () => listeners.pause.forEach((listener) => listener()),
    resume: () => listeners.resume.forEach((listener) => listener()),
  };
  Object.assign(window, { phonePlatform: phone satisfies PhonePlatform });
}

export function placeDesktopHost(host: {
  server: string;
  user: string | null;
  /** What the program answers beside its user's ticket. */
  settings: HostWebSettings;
}): void {
  const { server, user, settings } = host;
  const calls: unknown[][] = [];
  const note =
    (name: string) =>
    (...values: unknown[]): void => {
      calls.push([name, ...values]);
    };
  const desktopHost = {
    calls,
    GetSettings() {
      let ticket = {};
      if (user !== null) {
        // A code signs in once, so every call brings a fresh one.
        const request = new XMLHttpRequest();
        request.open('GET', `${server}/demo/?signin=${user}`, false);
        request.send();
        ticket = JSON.parse(request.responseText) as object;
      }
      return JSON.stringify({ url: server, ...ticket, ...settings });
    },
    ButtonClick: note('ButtonClick'),
    PostAction: note('PostAction'),
    CloseMe: note('CloseMe'),
  };
  // The program marks its terminal page itself.
  Object.assign(window, { desktopHost, isTCAMode: location.pathname.endsWith('/terminal.html') });
}
