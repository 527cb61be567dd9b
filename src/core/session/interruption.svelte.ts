import { App } from '../app.svelte';
import { getAccessToken } from './loginData';

const visitOf = (place: string | null) => `${App.readLocal('lastUserName')} ${place}`;

/**
 * Keeps what somebody is entering when the session ends by itself, such as during a long phone call: the login leads
 * back to the screen, where it goes on.
 */
export class Interruption<Input> {
  #input: Input | undefined;
  #visit = '';

  /** For the screen's `leave`. A user who leaves of his own accord has nothing to come back to. */
  keep(input: Input | undefined): void {
    this.#input = App.ReferLink ? input : undefined;
    this.#visit = visitOf(App.ReferLink);
  }

  /** For its `enter`: nothing for another user, or at another place. */
  take(): Input | undefined {
    const input = this.#visit === visitOf(location.hash) ? this.#input : undefined;
    this.#input = undefined;
    return input;
  }
}

/**
 * For the component of a dialog: leaving the screen, or opening the next dialog, closes this one, loaded or not. When
 * the session ends the screen goes too, but what is open waits for the login.
 */
export function closeWithScreen(dialog: () => { close(): void } | undefined): void {
  $effect(() => {
    const shown = dialog();
    return () => {
      if (getAccessToken()) shown?.close();
    };
  });
}
