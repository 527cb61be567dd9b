import { readFileSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Page, Request } from 'playwright-core';
import type { Demo } from '../../../demo/server';
import type { User } from '../../../demo/users';
import { comeToRest, findFaults, press, visit, type Wanted } from './inPage';
import { placeLine, type Change, type Line, type Sent } from './line';
import { placeDesktopHost, placePhonePlatform } from '../outside';
import { demoOf, openPage } from '../page';
import { screenStates, type ScreenState, type Step } from './screens';
import { sessionOf } from '../session';

export interface WalkOptions {
  size: 'large' | 'small';
  /** Changes every user's settings, such as `{ LNG: 0, GlobalizeCulture: 'de' }`. */
  settings?: Partial<User>;
  change?: Change;
}

export type Place = Pick<ScreenState, 'location' | 'user' | 'desktopHost' | 'phone'>;

/** A walk opens a hundred screens and more, while all other tests run beside it. */
export const patience = { timeout: 900_000 };

/** To save time a sweep takes one layout, and `BOTH_LAYOUTS=1` makes it take the other too. */
export const layoutsFor = (size: WalkOptions['size']): WalkOptions['size'][] =>
  process.env['BOTH_LAYOUTS'] ? ['large', 'small'] : [size];

const threeTexts = /(?:\[|say\()\s*'([^']+)',\s*'([^']+)'(?:,\s*(?:'([^']*)'|"([^"]*)"))?/g;
let translations: string[][] | undefined;

/** An English label in every language, read from the texts of client and server. */
function namesOf(english: string): string[] {
  translations ??= ['src', 'demo']
    .flatMap((folder) => readdirSync(folder, { recursive: true }).map((file) => join(folder, String(file))))
    .filter((file) => /\.(ts|svelte)$/.test(file))
    .flatMap((file) => [...readFileSync(file, 'utf8').matchAll(threeTexts)])
    .map((triple) => triple.slice(1).filter(Boolean));
  const [first = '', second] = english.split(/: ?/);
  if (second !== undefined) {
    return namesOf(first).flatMap((verb) => namesOf(second).map((noun) => `${verb}: ${noun}`));
  }
  return [english, ...translations.filter((triple) => triple[1] === english).flat()];
}

function controlOf(step: Exclude<Step, { scan: string }>): Wanted {
  if (typeof step === 'string') return { names: namesOf(step) };
  const control = 'css' in step ? { css: step.css, index: step.index ?? 0 } : { names: namesOf(step.name) };
  return step.under ? { ...control, headings: namesOf(step.under) } : control;
}

const statesOf = ({ size }: WalkOptions) => screenStates.filter(({ only = size }) => only === size);

/** Places a stand-in at each load for which the walk has left its options under this name. */
const whenWanted = (name: string, place: (options: never) => void) =>
  `if (window === top && sessionStorage.${name}) (${String(place)})(JSON.parse(sessionStorage.${name}));`;

/**
 * One page and one server for many screens: the page is loaded anew only for another start page or user. What goes
 * wrong on the way does not end the test, but waits for `takeFaults`.
 *
 *     const walk = await Walk.start({ size: 'small' });
 *     for (const state of walk.states) {
 *       await walk.open(state);
 *       expect.soft(await walk.takeFaults(), state.name).toEqual([]);
 *     }
 */
export class Walk {
  readonly demo: Demo;
  /** Those of its layout. */
  readonly states: ScreenState[];
  /** The start page and who has it open. */
  #loaded = '';
  #faults: string[] = [];
  readonly #files = new Set<Request>();
  #filesAsked = 0;
  /** Those that `settle` has not waited for yet. */
  #newScripts: string[] = [];

  static async start(options: WalkOptions): Promise<Walk> {
    const page = await openPage('/icon.png', { user: null, size: options.size, mayFail: [''] });
    await page.addInitScript(
      whenWanted('line', placeLine) +
        whenWanted('desktopHost', placeDesktopHost) +
        whenWanted('phone', placePhonePlatform),
    );
    await page.emulateMedia({ reducedMotion: 'reduce' });
    return new Walk(page, options);
  }

  /** Hands each state of the layout to one of several walks, which go side by side. */
  static async overStates(
    options: WalkOptions,
    tryState: (walk: Walk, state: ScreenState) => Promise<void>,
  ): Promise<void> {
    const waiting = statesOf(options);
    const goOn = async (): Promise<void> => {
      const walk = await Walk.start(options);
      for (let state = waiting.shift(); state; state = waiting.shift()) await tryState(walk, state);
    };
    await Promise.all([goOn(), goOn()]);
  }

  private constructor(
    readonly page: Page,
    readonly options: WalkOptions,
  ) {
    this.demo = demoOf(page);
    this.states = statesOf(options);
    this.#applySettings();
    page.on('dialog', (question) => void question.accept().catch(() => undefined));
    page.on('pageerror', (error) => this.#faults.push(error.stack ?? String(error)));
    page.on('console', (message) => {
      // The line tells of the Web API's refusals. The picture that shows between two loads names no icon.
      if (message.type() !== 'error' || /\/api\.json\/|favicon\.ico/.test(message.location().url)) return;
      this.#faults.push(`${message.text()} (${message.location().url})`);
    });
    page.on('request', (request) => {
      if (request.url().includes('/api.json/') || request.resourceType() === 'image') return;
      this.#files.add(request);
      this.#filesAsked++;
      if (/\/assets\/.+\.js$/.test(request.url())) this.#newScripts.push(request.url());
    });
    page.on('requestfinished', (request) => this.#files.delete(request));
    page.on('requestfailed', (request) => this.#files.delete(request));
  }

  /** Goes all the way. Gives the step at which that ended, if it has not found its control. */
  async open(state: Place & { steps?: Step[] }): Promise<Step | undefined> {
    await this.enter(state);
    for (const step of state.steps ?? []) if (!(await this.take(step))) return step;
    return undefined;
  }

  /** A new visit, with no load begun. `holds` makes all its requests wait for `answerHeld`. */
  async enter(place: Place, { holds = false } = {}): Promise<void> {
    const { location, user = 'anna', desktopHost, phone } = place;
    const [startPage, hash] = location.split('#');
    const wanted = JSON.stringify([startPage, user, desktopHost, phone]);
    const line = { change: this.options.change, fails: false, held: holds ? [] : undefined };
    if (hash === undefined) {
      this.#loaded = '';
      return this.#load({ ...place, user }, line);
    }
    if (wanted !== this.#loaded) {
      // A start whose settings fail ends at the login, and no screen would be tried.
      await this.#load({ ...place, user }, { ...line, held: undefined });
      this.#loaded = wanted;
      if (!holds) return;
    }
    await this.page.evaluate(visit, { hash, line });
    await this.settle();
  }

  async #load({ location, user, desktopHost, phone }: Place, line: Partial<Line>): Promise<void> {
    const server = new URL(this.page.url()).origin;
    const session = user && !desktopHost ? sessionOf(this.demo, user) : {};
    await this.page.goto(`${server}/icon.png`);
    await this.page.evaluate(
      ({ local, placed }) => {
        localStorage.clear();
        sessionStorage.clear();
        Object.assign(localStorage, local);
        for (const [name, options] of Object.entries(placed)) {
          if (options) sessionStorage.setItem(name, JSON.stringify(options));
        }
      },
      {
        local: { ...session, ...(phone && { serverAddress: server }) },
        placed: { line, phone, desktopHost: desktopHost && { server, user, settings: desktopHost } },
      },
    );
    this.#files.clear();
    this.#newScripts = [];
    await this.page.goto(server + location);
    await this.page.waitForFunction(() => window.line.sent.length > 0 || document.body.innerText.trim());
    await this.settle();
  }

  /** From now on requests wait for `answerHeld`. */
  async hold(): Promise<void> {
    await this.page.evaluate(() => (window.line.held ??= []));
  }

  /** Lets the waiting requests go, to the server or to their failure, and tells how many there were. */
  async answerHeld(fails: Line['fails'] = false): Promise<number> {
    const count = await this.page.evaluate((fails) => {
      window.line.fails = fails;
      return window.line.held?.splice(0).map((go) => go()).length ?? 0;
    }, fails);
    if (count > 0) await this.settle();
    return count;
  }

  /** Keeps the waiting requests back while later ones go through, until the function that it gives is called. */
  async overtakeHeld(): Promise<() => Promise<void>> {
    const late = await this.page.evaluateHandle(() => {
      const { held = [] } = window.line;
      window.line.held = undefined;
      return held;
    });
    return async () => {
      await late.evaluate((held) => held.forEach((go) => go()));
      await this.settle();
    };
  }

  /** The line is quick again, and sound unless it still `fails`. */
  async stopHolding(fails: Line['fails'] = false): Promise<void> {
    await this.page.evaluate((fails) => {
      const { held } = window.line;
      Object.assign(window.line, { fails, held: undefined });
      for (const go of held ?? []) go();
    }, fails);
  }

  /** False where the step finds no control. */
  async take(step: Step, { twice = false } = {}): Promise<boolean> {
    if (typeof step !== 'string' && 'scan' in step) {
      await this.page.keyboard.insertText(step.scan);
      await this.page.keyboard.press('Enter');
    } else {
      const wanted = controlOf(step);
      if (!(await this.page.evaluate(press, { ...wanted, twice }))) {
        // Some parts are drawn only once the page is idle.
        await this.page.evaluate(() => new Promise((idle) => requestIdleCallback(idle, { timeout: 2000 })));
        await this.settle();
        if (!(await this.page.evaluate(press, { ...wanted, twice }))) return false;
      }
    }
    await this.settle();
    return true;
  }

  /** Until the page has the files and the answers that it has asked for, and has drawn them. */
  async settle(): Promise<void> {
    const end = Date.now() + 30_000;
    let asked;
    do {
      if (Date.now() > end) throw new Error(`${this.page.url()} does not come to rest.`);
      asked = this.#files.size > 0 ? -1 : this.#filesAsked;
      await this.page.evaluate(comeToRest, this.#newScripts.splice(0));
    } while (asked !== this.#filesAsked);
  }

  /** The requests since the last call. */
  takeRequests(): Promise<Sent[]> {
    return this.page.evaluate(() => window.line.sent.splice(0));
  }

  /** Script errors and refused requests since the last call, and what is wrong with the page as it stands. */
  async takeFaults(): Promise<string[]> {
    const shown = await this.page.evaluate(findFaults);
    const refused = (await this.takeRequests())
      .filter(({ status, path }) => status >= 400 || /\b(undefined|NaN)\b|\/null\b/.test(path))
      .map(({ method, path, status }) => `${status} for ${method} ${path}`);
    return [...this.#faults.splice(0), ...refused, ...shown];
  }

  /** Takes back what was saved. */
  resetData(): void {
    this.demo.reset();
    this.#applySettings();
  }

  #applySettings(): void {
    for (const { user } of this.demo.data.accounts) Object.assign(user, this.options.settings);
  }
}
