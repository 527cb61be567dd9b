import type { Component } from 'svelte';
import { AccTErr, RequestFailure } from './requests';

/** One entry into a screen: which route, with which values. Made anew each time. */
export interface Visit {
  readonly route: Route;
  /** The values of the path's `:parameters`, as texts of the location. */
  readonly params: Readonly<Record<string, string>>;
  /** What stands behind the location's `?`, as it stands there. */
  readonly query: string;
  /** The request of `load` that failed; the shell shows its text above the screen. */
  readonly failure?: RequestFailure;
}

/**
 * The controller of a screen: one object for the page's life. The router calls its steps in this order,
 * once for each visit; they are the place for requests, not effects of the component.
 */
export interface Screen {
  /** For the title bar, and behind the company's name for the document's title. */
  readonly title?: string;
  /** Where a tap on the title leads, such as `#/addressbook`. */
  readonly titleUrl?: string;
  /** The requests that the screen opens with. A failure does not keep it from entering. */
  load?(visit: Visit): Promise<unknown>;
  /** The answers are there; the component is drawn next. */
  enter?(visit: Visit): void;
  /** Another screen takes over: end timers and whatever else the visit started. */
  leave?(): void;
}

export interface ScreenModule {
  view: Component;
  controller?: Screen;
}

export interface Route {
  /** `index.` in front means that the screen stands inside the shell. */
  name: string;
  /** `:name` takes one segment of the location, `*name` all the rest. */
  path: string;
  /** Loaded at the first visit. */
  screen: () => Promise<ScreenModule>;
  /** Entered without a session, such as the login. */
  open?: true;
}

interface Current extends Visit, ScreenModule {}

type Guard = (visit: Visit) => Promise<boolean>;

const segmentsOf = (path: string) => path.split('/').filter(Boolean);

/** The route that a location without its `#` leads to: fixed words beat parameters, everything beats `*`. */
export function matchRoute(routes: readonly Route[], location: string): Visit | undefined {
  const [path = '', query = ''] = location.split(/\?(.*)/s);
  const segments = segmentsOf(path);
  let best: { visit: Visit; rank: number } | undefined;
  for (const route of routes) {
    const pattern = segmentsOf(route.path);
    const takesRest = pattern.at(-1)?.startsWith('*') ?? false;
    if (takesRest ? segments.length < pattern.length : segments.length !== pattern.length) continue;
    const params: Record<string, string> = {};
    const fits = pattern.every((part, index) => {
      const segment = segments[index] ?? '';
      if (part.startsWith(':')) params[part.slice(1)] = segment;
      else if (part.startsWith('*')) params[part.slice(1)] = segments.slice(index).join('/');
      else return part === segment;
      return true;
    });
    const rank = takesRest ? Infinity : Object.keys(params).length;
    if (fits && (!best || rank < best.rank)) {
      best = { rank, visit: { route, params, query } };
    }
  }
  return best?.visit;
}

/** Turns the location's hash into a screen. */
class Router {
  /** The screen that shows. It stays until the next one has its answers. */
  current = $state.raw<Current>();
  #routes: readonly Route[] = [];
  #guard: Guard = () => Promise.resolve(true);
  #latest: Visit | undefined;

  /** From now on every change of the location is followed, whoever makes it. */
  start(routes: readonly Route[], guard: Guard): void {
    this.#routes = routes;
    this.#guard = guard;
    addEventListener('hashchange', () => void this.follow());
    void this.follow();
  }

  get location(): string {
    return location.hash.slice(1) || '/';
  }

  /** `go('/project/12')`: a new entry in the history. */
  go(path: string): void {
    location.hash = path;
  }

  /** As `go`, in place of the current entry: the back button does not return to it. */
  replace(path: string): void {
    location.replace(`#${path}`);
  }

  /** The location of a route by its name, with the values of its parameters in their order. */
  pathOf(name: string, ...values: (string | number)[]): string {
    const route = this.#routes.findLast((candidate) => candidate.name === name);
    if (!route) throw new Error(`There is no route ${name}.`);
    const rest = [...values];
    return route.path.replace(/:\w+/g, () => encodeURIComponent(rest.shift() ?? ''));
  }

  /** Enters the screen of the location, also when it is the one that shows. */
  async follow(): Promise<void> {
    const visit = matchRoute(this.#routes, this.location);
    if (!visit) return;
    this.#latest = visit;
    // Somebody who has gone on in the meantime must not be taken back by a late answer.
    const isOvertaken = () => this.#latest !== visit;
    if (!visit.route.open && !(await this.#guard(visit))) return;
    if (isOvertaken()) return;
    const module = await visit.route.screen();
    if (isOvertaken()) return;
    let failure: RequestFailure | undefined;
    try {
      await module.controller?.load?.(visit);
    } catch (error) {
      if (error instanceof AccTErr || !(error instanceof RequestFailure)) throw error;
      failure = error;
    }
    if (isOvertaken()) return;
    this.current?.controller?.leave?.();
    const entered = failure ? { ...visit, failure } : visit;
    module.controller?.enter?.(entered);
    this.current = { ...module, ...entered };
    scrollTo(0, 0);
  }
}

export const router = new Router();
