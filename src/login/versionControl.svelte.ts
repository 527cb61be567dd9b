import { StoppKeepAliveTimer } from '../core/session/idleTime';
import { App, setDefaultSettings } from '../core/app.svelte';
import type { Screen, Visit } from '../core/routing/router.svelte';
import { phone } from '../platform/phone';
import { forward } from './handOver';

export { default as view } from './VersionControl.svelte';

/** The app in the store of its system. Whoever packages the app writes its ids into the start page. */
const { androidStoreId = 'com.zelvano.mobile', appStoreNumber = '0000000000' } =
  document.documentElement.dataset;

const storeLinks: Partial<Record<string, string>> = {
  Android: `market://details?id=${androidStoreId}`,
  iOS: `https://apps.apple.com/app/id${appStoreNumber}`,
};

/** The server speaks a newer version than the app knows. */
export class Controller implements Screen {
  needsUpdate = $state(false);

  async load(): Promise<void> {
    if (!App.isMobileApp) return forward('/login');
  }

  enter({ params }: Visit): void {
    setDefaultSettings();
    StoppKeepAliveTimer();
    this.needsUpdate = params['version'] === 'updateApp';
  }

  openStore(): void {
    const link = phone && storeLinks[phone.device.system];
    if (link) phone?.openBrowser(link, { target: '_system' });
  }
}
