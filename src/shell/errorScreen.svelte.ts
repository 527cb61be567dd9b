/*
 * Shows why a location has no screen: it is unknown, the module is not enabled, or the anonymous
 * sign-in failed. `load` first makes sure of the server's settings, because `enter` reads from
 * them whether a customizing script may still supply the location. If so, the screen waits and
 * follows the location once more, otherwise it shows the error.
 */
import { App, setDefaultSettings } from '../core/app.svelte';
import { getDataWaitAnonymous, RequestFailure } from '../core/server/requests';
import { router, type Screen, type Visit } from '../core/routing/router.svelte';
import { loadServerSettings, setCustomizing } from '../core/settings';
import { texts } from '../core/language/texts';
import { byVersion } from '../core/versions';

export { default as view } from './ErrorScreen.svelte';

export const rules = byVersion({
  '6.0': { knowsAnonymousError: false, triesAgain: false, hasWayBack: false },
  '6.5': { knowsAnonymousError: true },
  '6.6': { triesAgain: true, hasWayBack: true },
});

const labels = texts({
  notFound: [
    'Die eingegebene Seite konnte nicht gefunden werden.',
    'The URL you entered could not be found.',
    'La page saisie est introuvable.',
  ],
});

type Kind = 'notfound' | 'notallowed' | 'anonymouserror';

const titles: Record<Kind, string> = {
  notfound: 'Page not found',
  notallowed: 'The WebApp module is not enabled.',
  anonymouserror: 'Anonymous authorization error.',
};

/**
 * Any unknown or missing type becomes 'notfound'. So does 'anonymouserror' in versions whose rules
 * do not know it.
 */
function kindOf({ params: { errortype } }: Visit): Kind {
  if (errortype === 'notallowed') return errortype;
  return errortype === 'anonymouserror' && rules.knowsAnonymousError ? errortype : 'notfound';
}

export class Controller implements Screen {
  kind = $state<Kind>('notfound');
  /** The customizing script may yet bring the screen of this location. */
  isWaiting = $state(false);
  title = $derived(titles[this.kind]);
  /**
   * Never reset, so a second arrival at this controller shows the error instead of waiting again
   * and again.
   */
  #hasTriedAgain = false;
  #timer: number | undefined;

  get message(): string {
    if (this.kind === 'notfound') return labels.notFound;
    return this.kind === 'notallowed'
      ? 'The WebApp module is not enabled.'
      : 'An error occured during anonymous authentication.';
  }

  async load(visit: Visit): Promise<void> {
    // Settings that are already there are kept. The other two kinds never wait for a script and
    // need none.
    if (!rules.triesAgain || kindOf(visit) !== 'notfound' || App.GlobalServerWebSettings) return;
    try {
      const server = await loadServerSettings(getDataWaitAnonymous, visit.signal);
      App.GlobalServerWebSettings = server;
      setCustomizing(server);
    } catch (failure) {
      // Only a failed request is made up for by the defaults. Anything else, such as an aborted
      // visit, is passed on.
      if (!(failure instanceof RequestFailure)) throw failure;
      setDefaultSettings();
    }
  }

  enter(visit: Visit): void {
    this.kind = kindOf(visit);
    this.isWaiting =
      this.kind === 'notfound' &&
      rules.triesAgain &&
      !this.#hasTriedAgain &&
      App.GlobalServerWebSettings?.CustomizingEnabled === true;
    if (this.isWaiting) {
      this.#hasTriedAgain = true;
      // Gives the script 2.5 seconds before the location is tried again.
      this.#timer = window.setTimeout(() => void router.follow(), 2500);
    } else if (!App.GlobalWebSettings) setDefaultSettings();
  }

  leave(): void {
    // Otherwise the router would follow again after the user has gone elsewhere.
    clearTimeout(this.#timer);
  }
}
