/** The company's own sign-in, on pages that the server leads through. */
import { App } from '../core/app.svelte';
import { getWebApiClientObject, isAtServer } from '../core/server/transport';
import { phone, type PhonePlatform } from '../platform/phone';
import { untilLeft } from './handOver';

interface ExternalAnswer {
  /** For one grant at the token endpoint. */
  code?: string | undefined;
  error?: string | undefined;
}

/** The value behind `name=`, wherever in the address it stands. */
export function readParameter(address: string, name: string): string | undefined {
  const text = new RegExp(`${name}=([^&]*)`).exec(address)?.[1];
  try {
    return text && decodeURIComponent(text);
  } catch {
    return text; // whoever wrote the message has not encoded it
  }
}

/** A browser leaves the client and comes back to the login with a code or an error. */
export function ForwardToExternalSAMLService(isStartedByUser: boolean): Promise<ExternalAnswer> {
  const address = `${App.AccessServer}/api.json/saml/login?zvwebapiclient=${getWebApiClientObject()}`;
  if (phone) return signInBeside(phone, address);
  App.GeneratedSessionStorage.setItem('ReferLink', App.ReferLink ?? '');
  if (isStartedByUser) location.assign(address);
  // The back button would otherwise lead to this page, which leads there again.
  else location.replace(address);
  return untilLeft();
}

/** The way back that was kept while the browser was away. */
export function restoreReferLink(): void {
  const link = App.GeneratedSessionStorage.getItem('ReferLink');
  App.GeneratedSessionStorage.removeItem('ReferLink');
  if (link && link !== 'null' && !App.currentRouterActive) App.ReferLink ??= link;
}

/** Answers nothing when the user closes the window before the server has led back. */
function signInBeside({ device, openBrowser }: PhonePlatform, address: string): Promise<ExternalAnswer> {
  return new Promise((resolve) => {
    const browser = openBrowser(address, {
      target: device.system === 'iOS' ? '_blank' : '_self',
      onLoad(url) {
        if (url === address || !isAtServer(url)) return;
        const error = readParameter(url, 'error');
        resolve(error ? { error } : { code: readParameter(url, 'code') });
        browser.close();
      },
      onClose: () => resolve({}),
    });
  });
}
