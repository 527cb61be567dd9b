import CustomScreenView from './CustomScreenView.svelte';
import type { Screen, ScreenModule, Visit } from './routing/router.svelte';

/** A screen as a customizing script describes it. Such a script is plain JavaScript, and knows nothing of Svelte. */
export interface CustomRoute {
  name: string;
  path: string;
  title?: string;
  /** Fills the screen's empty element, once for each visit. */
  draw(element: HTMLElement, visit: Pick<Visit, 'params' | 'query' | 'signal'>): unknown;
}

export interface CustomController extends Screen {
  draw(element: HTMLElement): void;
}

/** The router knows a controller by its class, so each route keeps the one that it got. */
const screens = new WeakMap<CustomRoute, ScreenModule>();

export function screenOf(route: CustomRoute): ScreenModule {
  class Controller implements CustomController {
    readonly title = route.title ?? '';
    #visit: Visit | undefined;

    enter(visit: Visit): void {
      this.#visit = visit;
    }

    draw(element: HTMLElement): void {
      if (this.#visit) route.draw(element, this.#visit);
    }
  }

  const screen = screens.get(route) ?? { view: CustomScreenView, Controller };
  screens.set(route, screen);
  return screen;
}
