import { App } from './app.svelte';
import { store } from './session/loginData';
import { packagedVersions } from './packagedVersions';
import { webApiVersion } from './versions';

/**
 * The page that serves a server of this version: this one, another start page of the package, which then takes
 * over, or none before the app is updated.
 */
export function openPageOfVersion(serverVersion: string): 'this' | 'other' | 'update' {
  if (serverVersion === webApiVersion) return 'this';
  // The next start asks the server again: it may be another by then.
  store('serverApiVersion', null);
  // Only the newest page knows all the others.
  if (App.WebApiVersionNewest && !packagedVersions.some((version) => version === serverVersion))
    return 'update';
  location.replace(App.WebApiVersionNewest ? `V${serverVersion}/index.html` : '../index.html');
  return 'other';
}
