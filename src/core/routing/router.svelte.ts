import { tick, type Component } from 'svelte';
import { whenAtRest } from '../../platform/idle';
import { App } from '../app.svelte';
import { addEntries, addLocation, replaceScreen } from './closeRequests';
import { matchRoute } from './matchRoute';
import { pageMessage } from '../pageMessage.svelte';
import { AccTErr, LoggedOut, RequestFailure } from '../server/transport';
import { ScrollPositions } from './scrollPositions';
import type { Drafts } from '../session/interruption.svelte';

/** One entry into a screen: which route, with which values. Made anew each time. */
export interface Visit {
  readonly route: Route;
  /** The values of the path's `:parameters`, as texts of the location. */
  readonly params: Readonly<Record<string, string>>;
  /** What stands behind the location's `?`, as it stands there. */
  readonly query: string;
  /** Fires when the visit is over: overtaken while it loads, or left. For `getData` and its kin. */
  readonly signal: AbortSignal;
}

/** For `load` to throw where the server has answered, but there is nothing to show: its text stands alone. */
export class NothingToShow extends Error {}

/**
 * The controller of a screen: one object for as long as one user works on the page. The router makes it and calls
 * its steps in this order, once for each visit; they are the place for requests, not effects of the component.
 */
export interface Screen<Loaded = unknown> {
  /**
   * For the title bar, and behind the company's name for the document's title. A screen outside the shell
   * gives the document's whole title.
   */
  readonly title?: string;
  /** Where a tap on the title leads, such as `#/addressbook`. */
  readonly titleUrl?: string;
  /** What stands behind the company's name in the document's title, where that is not `title`. */
  readonly documentTitle?: string;
  /** What the title bar shows over a failure of `load`. Without it, it is what the menu calls the screen. */
  readonly whenFailed?: Pick<Screen, 'title' | 'titleUrl' | 'documentTitle' | 'goBack'>;
  /** What is being entered and outlasts a login: `keptOverLogin(this, 'dialog')`. */
  readonly drafts?: Drafts;
  /**
   * The requests that the screen opens with. The visit before still shows, and this one may never be entered: so it
   * gives what it has loaded, and stores nothing that belongs to one record. What it throws stands alone in the
   * screen's place, with "Try again"; a screen that is of use without an answer catches that failure itself.
   */
  load?(visit: Visit): Promise<Loaded>;
  /** This visit has won, and its `load` gave `loaded`. The component is drawn next, anew for each visit. */
  enter?(visit: Visit, loaded: Loaded): void;
  /** Another screen takes over: end timers and whatever else the visit started. */
  leave?(): void;
  /** The desktop host has changed something that the screen shows. */
  refreshContent?(): unknown;
  /** The title bar shows its back button while this is there, and in the small layout for every open pane. */
  readonly goBack?: (() => void) | undefined;
  /** While it is there, the title bar shows this day, with ways to others that it tells `currentDateChanged`. */
  readonly currentSelectedDate?: Date | undefined;
  currentDateChanged?(day: Date): void;
  /** Shows that day: `shell/DateBar.svelte`. It comes with its screen, so that no other one waits for it. */
  readonly dateBar?: Component<{ date: Date; onchange: ((day: Date) => void) | undefined }>;
  /** Slides in at the left like the menu, which closes it. With older servers the title bar has its button. */
  readonly sidePanel?: { readonly isOpen: boolean; toggle(): void } | undefined;
}

export interface ScreenModule {
  /** Gets the controller as its property `controller`. */
  view: Component<never>;
  Controller?: new () => Screen;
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
        /** Loads what is likely to follow, such as another screen. That is fetched while the user reads. */
        next?: readonly (() => Promise<unknown>)[];
      }
    | {
        /** The location to go on to: the route has no screen of its own. */
        forward: (visit: Visit) => string | Promise<string>;
      }
  );

/** What shows. It has a `view` once it is entered; before that, or in its place, there may be a `failure`. */
interface Current extends Visit {
  readonly view?: Component<{ controller: Screen | undefined }> | undefined;
  readonly controller?: Screen | undefined;
  readonly failure?: unknown;
}

type Guard = (visit: Visit) => Promise<boolean>;

/** Turns the location's hash into a screen. */
class Router {
  /** The screen that shows. It stays until the next one has its answers. */
  current = $state.raw<Current>();
  #routes: readonly Route[] = [];
  #guard: Guard = () => Promise.resolve(true);
  readonly #controllers = new Map<new () => Screen, { controller: Screen; isOpen: boolean }>();
  /** The visit that is on its way: where it leads, and what gives it up. */
  #coming = $state.raw<{ place: string; end: AbortController }>();
  /** Ends the visit that shows. */
  #showing: AbortController | undefined;
  readonly #scrollPositions = new ScrollPositions();
  /** The location of what shows, which stays while the next screen loads. */
  #place = '';

  /** From now on every change of the location is followed, whoever makes it. */
  start(routes: readonly Route[], guard: Guard): void {
    this.#routes = routes;
    this.#guard = guard;
    // The browser would scroll the old screen, which still shows while the next one loads.
    history.scrollRestoration = 'manual';
    addEventListener('hashchange', () => void this.follow());
    void this.follow();
  }

  get isLoading(): boolean {
    return this.#coming !== undefined;
  }

  /** Whether somebody has followed this link, whose screen is on its way. */
  isFollowing(href: string): boolean {
    return href === `#${this.#coming?.place}`;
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
    replaceScreen(path);
  }

  /**
   * The screen has opened another of its records by itself: a new entry in the history, without a visit. Back and
   * forward do visit. It does nothing once the user is on the way elsewhere.
   */
  writeLocation(path: string): void {
    const isOfScreen = (place: string) =>
      matchRoute(this.#routes, place)?.route.name === this.current?.route.name;
    if (this.isLoading || path === this.location || !isOfScreen(this.location) || !isOfScreen(path)) return;
    this.#scrollPositions.keep();
    addLocation(path);
    this.#place = path;
    this.#scrollPositions.markEntry();
    addEntries();
  }

  /**
   * The user has chosen another of the screen's records. Had that been while a visit was on its way, its late answer
   * would replace the choice. So the choice is then a visit of its own, which overtakes that one, and this gives true.
   */
  overtake(path: string): boolean {
    if (!this.isLoading) return false;
    this.go(path);
    return true;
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

  /**
   * The user has signed out, or somebody else's session begins: the screens start without anything that they have
   * found, shown or kept. One that shows goes at once, so the caller leads on. Those that need no session, such as the
   * login, are nobody's and stay.
   */
  forgetScreens(): void {
    if (this.current && !this.current.route.open) {
      this.#leave();
      this.current = undefined;
    }
    for (const [Controller, { isOpen }] of this.#controllers) {
      if (!isOpen) this.#controllers.delete(Controller);
    }
    for (const { name, open } of this.#routes) {
      if (!open) Reflect.deleteProperty(App.controllers, name);
    }
    pageMessage.clear();
  }

  /** Enters the screen of the location, also when it is the one that shows. */
  async follow(): Promise<void> {
    const match = matchRoute(this.#routes, this.location);
    if (!match) return;
    // Somebody who has gone on in the meantime must not be taken back by a late answer.
    this.#coming?.end.abort();
    const coming = (this.#coming = { place: this.location, end: new AbortController() });
    const visit = { ...match, signal: coming.end.signal };
    const isOvertaken = () => visit.signal.aborted;
    const { route } = visit;
    try {
      if ('forward' in route) {
        if (!(await this.#mayEnter(visit))) return;
        const path = await route.forward(visit);
        if (!isOvertaken()) this.replace(path);
        return;
      }
      // The screen's files come while the guard asks the server. `#open` waits for them, and tells of a failure.
      const files = route.screen();
      files.catch(() => undefined);
      if (!(await this.#mayEnter(visit))) return;
      await this.#open(visit, files);
    } catch (failure) {
      if (isOvertaken()) return;
      // The guard could not reach the server.
      if (!(failure instanceof RequestFailure)) throw failure;
      await this.#show({ ...visit, failure });
    } finally {
      // It was not entered: the guard has led elsewhere, or the session has ended.
      if (this.#coming === coming) {
        coming.end.abort();
        this.#coming = undefined;
      }
    }
  }

  async #mayEnter(visit: Visit): Promise<boolean> {
    return (visit.route.open ?? (await this.#guard(visit))) && !visit.signal.aborted;
  }

  async #open(visit: Visit, files: Promise<ScreenModule>): Promise<void> {
    let module: ScreenModule;
    try {
      module = await files;
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) reportError(failure);
      return this.#show({ ...visit, failure });
    }
    if (visit.signal.aborted) return;
    // The frame shows while the page's first screen loads, but its requests leave before that is drawn.
    if (!this.current) setTimeout(() => !visit.signal.aborted && (this.current ??= visit));
    const controller = this.#controllerOf(visit.route, module);
    let loaded: unknown;
    try {
      loaded = await controller?.load?.(visit);
    } catch (failure) {
      if (visit.signal.aborted || failure instanceof AccTErr || failure instanceof LoggedOut) throw failure;
      if (!(failure instanceof RequestFailure || failure instanceof NothingToShow)) reportError(failure);
      return this.#show({ ...visit, failure, controller: controller?.whenFailed });
    }
    if (visit.signal.aborted) return;
    // The screens were forgotten meanwhile: this was loaded for the user before.
    if (controller !== this.#controllerOf(visit.route, module)) return this.follow();
    return this.#show({ ...visit, view: module.view as Current['view'], controller }, loaded);
  }

  #controllerOf(route: Route, { Controller }: ScreenModule): Screen | undefined {
    if (!Controller) return undefined;
    const controller = this.#controllers.get(Controller)?.controller ?? new Controller();
    this.#controllers.set(Controller, { controller, isOpen: route.open ?? false });
    App.controllers[route.name] = controller;
    return controller;
  }

  async #show(next: Current, loaded?: unknown): Promise<void> {
    if (next.signal.aborted) return;
    this.#scrollPositions.keep();
    pageMessage.leaveBehind();
    this.#leave();
    [this.#showing, this.#coming] = [this.#coming?.end, undefined];
    this.current = next;
    this.#place = this.location;
    try {
      next.controller?.drafts?.restore();
      next.controller?.enter?.(next, loaded);
    } catch (failure) {
      this.fail(failure);
    }
    this.#scrollPositions.markEntry();
    await tick();
    this.#scrollPositions.restore();
    if (next.view) whenAtRest(() => this.#fetchNext(next));
  }

  /** Fetches the code of what is likely to follow, once the screen has its answers. */
  #fetchNext(visit: Visit): void {
    const { route, signal } = visit;
    if (signal.aborted || !('next' in route)) return;
    if (App.currentOpenConnections > 0) return whenAtRest(() => this.#fetchNext(visit));
    // A failure is ignored here. It shows if the user really goes there.
    for (const fetch of route.next ?? []) fetch().catch(() => undefined);
  }

  #leave(): void {
    const controller = this.current?.controller;
    controller?.leave?.();
    controller?.drafts?.keep(this.#place);
    this.#showing?.abort();
  }

  /** The screen broke while it was entered or drawn: the frame stays, with the reason in the screen's place. */
  fail(failure: unknown): void {
    reportError(failure);
    if (this.current) this.current = { ...this.current, view: undefined, failure };
  }
}

export const router = new Router();
