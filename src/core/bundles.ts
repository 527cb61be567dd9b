import { App } from './app.svelte';
import { store } from './session/loginData';
import { packagedVersions } from './packagedVersions';
import { webApiVersion } from './versions';

/**
 * The page that serves a server of this version: this one, another start page of the package, which then takes
 * over, or none before the app is updated.
 */
export function openPageOfVersion(serverVersion: string): 'this' | 'other' | 'update' {
  const isKnown = packagedVersions.some((version) => version === serverVersion);
  // The next start goes by it. A server that is too new for the app may be another by then, and is asked again.
  store('serverApiVersion', isKnown ? serverVersion : null);
  if (serverVersion === webApiVersion) return 'this';
  if (App.WebApiVersionNewest && !isKnown) return 'update';
  location.replace(App.WebApiVersionNewest ? `V${serverVersion}/index.html` : '../index.html');
  return 'other';
}
