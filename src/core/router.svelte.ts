import { tick, type Component } from 'svelte';
import { App } from './app.svelte';
import { AccTErr, RequestFailure } from './requests';

/** One entry into a screen: which route, with which values. Made anew each time. */
export interface Visit {
  readonly route: Route;
  /** The values of the path's `:parameters`, as texts of the location. */
  readonly params: Readonly<Record<string, string>>;
  /** What stands behind the location's `?`, as it stands there. */
  readonly query: string;
  /** What kept `load` from its answers; its text shows above the screen. */
  readonly failure?: unknown;
}

/**
 * The controller of a screen: one object for the page's life. The router calls its steps in this order,
 * once for each visit; they are the place for requests, not effects of the component.
 */
export interface Screen {
  /**
   * For the title bar, and behind the company's name for the document's title. A screen outside the shell
   * gives the document's whole title.
   */
  readonly title?: string;
  /** Where a tap on the title leads, such as `#/addressbook`. */
  readonly titleUrl?: string;
  /** What stands behind the company's name in the document's title, where that is not `title`. */
  readonly documentTitle?: string;
  /** The requests that the screen opens with. A failure does not keep it from entering. */
  load?(visit: Visit): Promise<unknown>;
  /** The answers are there; the component is drawn next. */
  enter?(visit: Visit): void;
  /** Another screen takes over: end timers and whatever else the visit started. */
  leave?(): void;
  /** The desktop host has changed something that the screen shows. */
  refreshContent?(): unknown;
  /** The title bar shows its back button while this is there, and in the small layout for every open pane. */
  readonly goBack?: (() => void) | undefined;
  /** While it is there, the title bar shows this day, with ways to others that it tells `currentDateChanged`. */
  readonly currentSelectedDate?: Date | undefined;
  currentDateChanged?(day: Date): void;
  /** Slides in at the left like the menu, which closes it. Up to 6.1 the title bar has its button. */
  readonly sidePanel?: { readonly isOpen: boolean; toggle(): void } | undefined;
}

export interface ScreenModule {
  view: Component;
  controller?: Screen;
}

interface Location {
  /** `index.` in front means that the screen stands inside the shell. */
  name: string;
  /** `:name` takes one segment of the location, `*name` all the rest. */
  path: string;
  /** Entered without a session, such as the login. */
  open?: true;
}

export type Route = Location &
  (
    | {
        /** Loaded at the first visit. */
        screen: () => Promise<ScreenModule>;
      }
    | {
        /** The location to go on to: the route has no screen of its own. */
        forward: (visit: Visit) => string | Promise<string>;
      }
  );

/** The visit that shows. Without a `view` the screen is not there yet, or could not be loaded or drawn. */
interface Current extends Visit, Partial<ScreenModule> {}

type Guard = (visit: Visit) => Promise<boolean>;

const segmentsOf = (path: string) => path.split('/').filter(Boolean);

function decode(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return segment; // typed by hand, with a percent sign of its own
  }
}

/** The route that a location without its `#` leads to: fixed words beat parameters, everything beats `*`. */
export function matchRoute(routes: readonly Route[], location: string): Visit | undefined {
  const [path = '', query = ''] = location.split(/\?(.*)/s);
  const segments = segmentsOf(path).map(decode);
  let best: { visit: Visit; rank: number } | undefined;
  for (const route of routes) {
    const pattern = segmentsOf(route.path);
    const takesRest = pattern.at(-1)?.startsWith('*') ?? false;
    if (!takesRest && segments.length !== pattern.length) continue;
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
  /** The next screen is on its way. */
  isLoading = $state(false);
  #routes: readonly Route[] = [];
  #guard: Guard = () => Promise.resolve(true);
  #latest: Visit | undefined;
  /** How far down the user was, by the `entry` in the state of the browser's history. */
  #scrollPositions = new Map<number, number>();
  #entry = 0;

  /** From now on every change of the location is followed, whoever makes it. */
  start(routes: readonly Route[], guard: Guard): void {
    this.#routes = routes;
    this.#guard = guard;
    // The browser would scroll the old screen, which still shows while the next one loads.
    history.scrollRestoration = 'manual';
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

  /** For customizing scripts, which bring screens of their own. */
  add(route: Route): void {
    this.#routes = [...this.#routes, route];
  }

  /** Whether the running version and page have the route. */
  has(name: string): boolean {
    return this.#routes.some((route) => route.name === name);
  }

  /** Enters the screen of the location, also when it is the one that shows. */
  async follow(): Promise<void> {
    const visit = matchRoute(this.#routes, this.location);
    if (!visit) return;
    this.#latest = visit;
    // Somebody who has gone on in the meantime must not be taken back by a late answer.
    const isOvertaken = () => this.#latest !== visit;
    this.isLoading = true;
    // The screen's files come while the guard asks the server. `#load` waits for them, and tells of a failure.
    if ('screen' in visit.route) visit.route.screen().catch(() => undefined);
    try {
      if (!visit.route.open && !(await this.#guard(visit))) return;
      if (isOvertaken()) return;
      if ('forward' in visit.route) {
        const path = await visit.route.forward(visit);
        if (!isOvertaken()) this.replace(path);
        return;
      }
      this.current ??= visit; // the frame shows while the page's first screen loads
      const next = await this.#load(visit, visit.route.screen);
      if (!isOvertaken()) await this.#enter(next);
    } finally {
      if (!isOvertaken()) this.isLoading = false;
    }
  }

  async #load(visit: Visit, screen: () => Promise<ScreenModule>): Promise<Current> {
    let module: ScreenModule;
    try {
      module = await screen();
    } catch (error) {
      reportError(error); // the line is down, or a new version has replaced the file
      return { ...visit, failure: new RequestFailure(0, 'error') };
    }
    App.controllers[visit.route.name] = module.controller;
    try {
      await module.controller?.load?.(visit);
      return { ...visit, ...module };
    } catch (failure) {
      if (failure instanceof AccTErr) throw failure;
      if (failure instanceof RequestFailure) return { ...visit, ...module, failure };
      reportError(failure); // a fault of ours: what the screen would show is anybody's guess
      return { ...visit, failure };
    }
  }

  async #enter(next: Current): Promise<void> {
    this.#scrollPositions.set(this.#entry, scrollY);
    this.current?.controller?.leave?.();
    next.controller?.enter?.(next);
    this.current = next;
    const state = history.state as { entry?: number } | null;
    this.#entry = state?.entry ?? Date.now();
    if (!state?.entry) history.replaceState({ ...state, entry: this.#entry }, '');
    await tick();
    this.#scrollTo(this.#scrollPositions.get(this.#entry) ?? 0, this.#entry);
  }

  /** A long list learns how high its rows are while it draws them, and moves them in the first frames. */
  #scrollTo(top: number, entry: number, frames = 12): void {
    if (entry !== this.#entry) return;
    scrollTo(0, top);
    if (top > 0 && frames > 0) requestAnimationFrame(() => this.#scrollTo(top, entry, frames - 1));
  }

  /** The screen broke while it was drawn: the frame stays, with the reason in the screen's place. */
  fail(failure: unknown): void {
    reportError(failure);
    if (this.current) this.current = { ...this.current, view: undefined, failure };
  }
}

export const router = new Router();
