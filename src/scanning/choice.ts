import { ofSession } from '../core/session/loginData';
import { tellLost } from './queue.svelte';

/**
 * The way of a job or project from the screen on which it is chosen to the one that loads or unloads it. Nobody stops
 * scanning meanwhile.
 */
export class Choice {
  /** By the location that was chosen, which holds only an id. */
  captionOf: (location: string) => string | null | undefined = () => undefined;
  #codes: string[] = [];

  /** The one that both screens know. */
  static get current(): Choice {
    return ofSession(Choice);
  }

  scan(...codes: readonly string[]): void {
    this.#codes.push(...codes);
  }

  takeCodes(): string[] {
    return this.#codes.splice(0);
  }

  /**
   * The screen of the choice is left. Codes that nobody has taken were scanned in vain, such as when the login came
   * first.
   */
  end(): void {
    this.captionOf = () => undefined;
    tellLost(this.takeCodes());
  }
}
