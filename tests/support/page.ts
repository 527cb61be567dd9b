import { chromium, type Browser, type Page, type Request } from 'playwright-core';
import { inject, onTestFinished } from 'vitest';
import type { Demo } from '../../demo/server';
import { type Settings } from '../../demo/settings';
import { serve, type Served } from '../../scripts/serve';
import { newestVersion } from '../../src/core/packagedVersions';
import type { HostWebSettings } from '../../src/platform/desktopHost';
import { placeDesktopHost, placePhonePlatform, type PhoneOptions } from './outside';
import { fillStorage, sessionOf } from './session';

export const sizes = {
  large: { width: 1280, height: 800 },
  small: { width: 420, height: 800 },
};

export interface PageOptions {
  /** The sign-in name of one of the demonstration server's users; `null` opens the page without a session. */
  user?: string | null;
  size?: keyof typeof sizes | { width: number; height: number };
  /** Entries of the page's local storage, beside those of the session. */
  storage?: Record<string, string>;
  /** The page is the phone app: `window.phonePlatform` is there before the client starts. */
  phone?: PhoneOptions;
  /** The page runs inside a desktop program, which signs its user in. */
  desktopHost?: HostWebSettings;
  /** How the demonstration server behaves, such as `{ fail: 'Activities:403' }`. */
  server?: Partial<Settings>;
  /** Another device on the server of this page, which sees what is saved there. */
  beside?: Page;
  /** Failures that belong to the test, each by a part of its message or address, such as `Activities/Save`. */
  mayFail?: string[];
}

/** Changes how the page's server behaves from now on, such as `fail=Activities:403`. */
export const tellServer = (page: Page, settings: string) =>
  page.request.get(new URL(`/demo/?${settings}`, page.url()).href);

/** Collects what `read` gives for each request of the page, and of its other tabs, from now on. */
export function watchRequests(page: Page, read: (request: Request) => string | undefined): string[] {
  const requests: string[] = [];
  page.context().on('request', (request) => {
    const text = read(request);
    if (text !== undefined) requests.push(text);
  });
  return requests;
}

export const hashOf = (page: Page) => new URL(page.url()).hash;

const servers = new WeakMap<Page, Served>();

/** The server behind a page of `openPage`. */
export function demoOf(page: Page): Demo {
  const demo = servers.get(page)?.demo;
  if (!demo) throw new Error('This page has no server of its own.');
  return demo;
}

let browser: Promise<Browser> | undefined;

async function serverFor({ beside, server }: PageOptions): Promise<Served> {
  const shared = beside && servers.get(beside);
  if (shared) return shared;
  const served = await serve(0, server);
  // These run last to first, so the pages are closed by then.
  onTestFinished(served.close);
  return served;
}

/** Where the start pages for servers of this version lie. */
export const folderOf = (version: string): string => (version === newestVersion ? '/' : `/V${version}/`);

/**
 * A page of the built client, signed in, against a demonstration server of its own: nothing that another test
 * saves is seen here. The path chooses start page and server version, as in `/V6.4/#/activity`. The test fails
 * when the page has a script error, writes an error to its console or has a request fail.
 */
export async function openPage(path: string, options: PageOptions = {}): Promise<Page> {
  const { user = 'anna', size = 'large', storage = {}, phone, desktopHost, mayFail = [] } = options;
  const served = await serverFor(options);
  const { address, demo } = served;
  const entries: Record<string, string> = user === null || desktopHost ? {} : sessionOf(demo, user);
  if (phone) entries['serverAddress'] = address;
  for (const [key, text] of Object.entries(phone?.storage ?? {})) entries[`native:${key}`] = text;
  Object.assign(entries, storage);

  browser ??= chromium.connect(inject('browserAddress'));
  const context = await (
    await browser
  ).newContext({
    viewport: typeof size === 'string' ? sizes[size] : size,
    hasTouch: size === 'small',
    locale: 'en-GB',
    timezoneId: 'Europe/Berlin',
  });
  // Below the test's own limit, so that the message tells what was waited for.
  context.setDefaultTimeout(30_000);
  await context.addInitScript(fillStorage, entries);
  if (phone) await context.addInitScript(placePhonePlatform, phone);
  if (desktopHost) {
    await context.addInitScript(placeDesktopHost, { server: address, user, settings: desktopHost });
  }

  const problems: string[] = [];
  const note = (problem: string): void => {
    if (!mayFail.some((expected) => problem.includes(expected))) problems.push(problem);
  };
  // Chromium writes failed requests, refused answers and breaches of the content policy to the console too.
  context.on('console', (message) => {
    if (message.type() === 'error') note(`${message.text()} (${message.location().url})`);
  });
  context.on('weberror', (error) => note(error.error().stack ?? String(error.error())));

  const page = await context.newPage();
  servers.set(page, served);
  // When a page's last route goes, the browser leaves some of the next requests without an answer. So one stays.
  const route = page.route.bind(page);
  page.route = async (...given) => {
    await context.route(/^never:/, () => undefined);
    return route(...given);
  };
  onTestFinished(async ({ task }) => {
    if (task.result?.state === 'fail') {
      const picture = `.cache/failed/${task.name.replace(/[^\w-]+/g, '-')}.png`;
      await page.screenshot({ path: picture }).then(
        () => console.log(`The page as the test left it: ${picture}`),
        () => undefined, // it has crashed or is closed
      );
    }
    // An answer that a test is still changing would otherwise fail the whole run. A page that is just loading anew
    // may never confirm this, so the end does not wait for it.
    page.unrouteAll({ behavior: 'ignoreErrors' }).catch(() => undefined);
    await context.close();
    if (problems.length > 0) throw new Error(`The page reported:\n${problems.join('\n')}`);
  });
  await page.goto(address + path);
  return page;
}
