import { App } from '../app.svelte';
import { getAccessToken } from './loginData';

const visitOf = (place: string | null) => `${App.readLocal('lastUserName')} ${place}`;

/** What the router does with a screen's drafts: `keep` after its `leave`, `restore` before its `enter`. */
export interface Drafts {
  /** `place` is the location at which the screen showed. */
  keep(place: string): void;
  restore(): void;
}

/**
 * Names the fields of a controller that hold what somebody is entering, a form or a dialog. They are closed and emptied
 * when the screen is left. If the session has ended by itself, such as during a long phone call, the login leads back, and
 * they are filled again before `enter`: not for another user, and not at another place.
 */
export function keptOverLogin<Controller extends object>(
  controller: Controller,
  ...fields: (keyof Controller)[]
): Drafts {
  let kept: { visit: string; drafts: unknown[] } | undefined;
  const fill = (drafts: unknown[]) =>
    fields.forEach((field, index) => Reflect.set(controller, field, drafts[index]));
  const unlessClosed = (draft: unknown) =>
    (draft as { isOpen?: boolean } | undefined)?.isOpen === false ? undefined : draft;
  return {
    keep(place) {
      const drafts = fields.map((field) => unlessClosed(controller[field]));
      // Drafts are kept only if the session has ended by itself, which is when there is a place to return to. That is
      // another one if the user was on the way there, perhaps to another record of this same screen.
      kept = App.ReferLink === `#${place}` ? { visit: visitOf(App.ReferLink), drafts } : undefined;
      if (!kept) for (const draft of drafts) (draft as { close?(): void } | undefined)?.close?.();
      fill([]);
    },
    restore() {
      fill(kept?.visit === visitOf(location.hash) ? kept.drafts : []);
      kept = undefined;
    },
  };
}

/**
 * For the component of a dialog: leaving the screen, or opening the next dialog, closes this one, loaded or not. When
 * the session ends the screen goes too, but what is open waits for the login.
 */
export function closeWithScreen(dialog: () => { close(): void } | undefined): void {
  // Reading the same dialog once more must not close it.
  const current = $derived(dialog());
  $effect(() => {
    const shown = current;
    return () => {
      if (getAccessToken()) shown?.close();
    };
  });
}
