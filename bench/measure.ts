/** What a file in `measures/` is made of. All times are milliseconds, taken in the page once it has painted. */
import { gzipSync } from 'node:zlib';
import type { Locator, Page } from 'playwright-core';
import type { Settings } from '../demo/settings';

/** A line of the table. */
export interface Figure {
  /** With its unit. */
  name: string;
  value: number;
  /** `ratio` is the most that the client may take of the hand-written page's value. */
  aim?: { ratio: number } | { atMost: number } | { atLeast: number };
}

export interface Measure {
  /** Stands over its lines of the table. */
  title: string;
  /** Where the client opens, with anna signed in. */
  client: string;
  /** The page in `byHand/` that does the same, if there is one. */
  byHand?: string;
  server?: Partial<Settings>;
  /** Called in every round for each of the two, as soon as the page begins to load. */
  run(page: Page): Promise<Figure[]>;
}

interface Frames {
  framesPerSecond: number;
  longestFrame: number;
}

declare global {
  interface Window {
    /** See `inPage.js`. */
    probes: {
      painted(selector: string): Promise<number>;
      /** A list that gets the time of each frame from now on. */
      frameTimes(): number[];
      paintedAfterClick(button: Element, selector: string): Promise<number>;
      scroll(selector: string, direction: 'top' | 'left'): Promise<Frames>;
    };
  }
}

/** From the request for the page until such an element shows. */
export function timeUntil(page: Page, selector: string): Promise<number> {
  return page.evaluate((selector) => window.probes.painted(selector), selector);
}

/** From a click until such an element shows. The page first gets the time that a user needs to find the button. */
export async function timeAfterClick(button: Locator, selector: string): Promise<number> {
  await button.page().waitForTimeout(2000);
  return button.evaluate((button, selector) => window.probes.paintedAfterClick(button, selector), selector);
}

/** Kilobytes of the client's scripts that were asked for before this time, compressed. */
export async function scriptsUntil(page: Page, time: number): Promise<number> {
  const asked = await page.evaluate((time) => {
    const files = performance.getEntriesByType('resource').filter(({ startTime }) => startTime <= time);
    return files.map(({ name }) => name).filter((name) => /\/assets\/.*\.js$/.test(name));
  }, time);
  let bytes = 0;
  // The client asks twice for most of them, the second time in the browser's cache.
  for (const name of new Set(asked)) bytes += gzipSync(await (await fetch(name)).arrayBuffer()).length;
  return bytes / 1024;
}

/** Scrolls the box around such an element fast, for two seconds; sideways with `left`. */
export function framesWhileScrolling(
  page: Page,
  selector: string,
  direction: 'top' | 'left' = 'top',
): Promise<Frames> {
  return page.evaluate(({ selector, direction }) => window.probes.scroll(selector, direction), {
    selector,
    direction,
  });
}
