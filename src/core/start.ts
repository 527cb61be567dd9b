import { phone, type PhonePlatform } from '../platform/phone';
import { App } from './app.svelte';
import { openPageOfVersion } from './bundles';
import { ApplyAccessibilitySettings } from './fontScale';
import { changeLocation } from './routing/closeRequests';
import { signInAtHost } from './session/hostLogin.svelte';
import { getAccessToken, store } from './session/loginData';
import { getDataPromiseAnonymous, RequestFailure } from './server/requests';
import { readKeptConnection, trustUnverifiedCertificates } from './server/serverConnection';
import { allowScriptsOfServer, loadServerSettings } from './settings';

/** Why the phone app could not ask its server at the start. It then shows the connection settings. */
export let startFailure: RequestFailure | undefined;

/** Until the page knows its server and may show a screen. False when another page takes over. */
export async function start(): Promise<boolean> {
  if (phone) {
    const isStaying = await startPhone(phone);
    // The next page hides it when it is ready.
    if (isStaying) phone.hideSplashScreen();
    return isStaying;
  }
  allowScriptsOfServer();
  if (App.isTCAMode || App.IszvObjectView) await signInAtHost();
  return true;
}

async function startPhone(platform: PhonePlatform): Promise<boolean> {
  ApplyAccessibilitySettings(platform.device.fontScale);
  if (platform.device.system === 'iOS') platform.overlayStatusBar(false);
  if (!App.AccessServer) await takeKeptConnection(platform);
  if (!App.AccessServer) return true;

  const trust = App.readLocal('trustUnsecureCertificate');
  if (trust) await trustUnverifiedCertificates(platform, trust === 'true');

  const hosted = /^\[(.*)\]$/.exec(App.AccessServer)?.[1];
  if (hosted !== undefined) {
    location.assign(`${hosted}/index.html`);
    platform.hideSplashScreen();
    return false;
  }

  const lastVersion = App.readLocal('serverApiVersion');
  // A session outlasts a server that is out of reach: its first screen asks for the version, and can try again.
  if (!lastVersion && getAccessToken()) return true;
  const version = lastVersion || (await askForVersion());
  if (version === undefined) {
    changeLocation('/connectionsetting');
    return true;
  }
  const page = openPageOfVersion(version);
  if (page === 'update') changeLocation('/versioncontrol/updateApp');
  return page !== 'other';
}

/** '' when the server does not say it, nothing when there is no answer. */
async function askForVersion(): Promise<string | undefined> {
  try {
    const settings = await loadServerSettings(getDataPromiseAnonymous);
    return String(settings.WebApiVersion ?? '');
  } catch (failure) {
    if (!(failure instanceof RequestFailure)) throw failure;
    startFailure = failure;
    return undefined;
  }
}

async function takeKeptConnection(platform: PhonePlatform): Promise<void> {
  const kept = await readKeptConnection(platform);
  if (!kept || !/http/i.test(kept.serveraddress)) return;
  App.AccessServer = kept.serveraddress;
  store('serverAddress', kept.serveraddress);
  store('trustUnsecureCertificate', kept.trustunsecurecertificate);
}
