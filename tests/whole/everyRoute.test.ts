/*
 * Walks a browser through the demonstration version by version and reports what goes wrong on each
 * screen. The first test lets four walks share one list of versions; in each version a walk enters
 * the sample locations, then the links it found there, then the routes that need no user. The
 * second test opens states by their steps, in one version for the large layouts and another for
 * the small ones. Faults are taken after each screen, so that a message names the place to which
 * they belong.
 */
import { expect, test } from 'vitest';
import { makeData } from '../../demo/data';
import { packagedVersions } from '../../src/core/packagedVersions';
import { readAlerts, readLinks } from '../support/walk/inPage';
import { hashOf } from '../support/page';
import { everyLocation, type SampleLocation } from '../support/routes';
import { inVersion } from '../support/walk/versions';
import { layoutsFor, patience, Walk, type Place } from '../support/walk/walk';

const locations = await everyLocation(makeData(1));

/** A screen that has failed, or has not let its user in, has proved nothing. */
async function faultsOfScreen(walk: Walk): Promise<string[]> {
  const faults = [...(await walk.takeFaults()), ...(await walk.page.evaluate(readAlerts))];
  const isTurnedAway = /^#\/(login|tcalogin|error)/.test(hashOf(walk.page));
  const isUnknown = (await walk.page.title()) === 'Page not found';
  return isTurnedAway || isUnknown ? [...faults, `Ends at ${hashOf(walk.page)}`] : faults;
}

async function walkRoutes(walk: Walk, routes: SampleLocation[]): Promise<void> {
  /** One link of each shape that a start page offers. */
  const links = new Map<string, Place>();
  // Signed-in routes come first because their pages supply the links; the open ones are judged by
  // other rules in the last loop.
  const signedIn = routes.filter(({ route }) => !route.open);
  for (const { path, options } of signedIn) {
    await walk.enter({ location: path, ...options });
    expect.soft(await faultsOfScreen(walk), path).toEqual([]);
    for (const hash of await walk.page.evaluate(readLinks)) {
      const location = path.replace(/#.*/, hash);
      // Digits after the hash become `:id`, so `#/project/12/job/3` and `#/project/4/job/5` share
      // the key `#/project/:id/job/:id`, and the one read last is visited. Digits before the hash
      // stay as they are.
      links.set(location.replace(/(?<=#.*)\d+/g, ':id'), { location, ...options });
    }
  }

  for (const place of links.values()) {
    // The first loop has already been at such a place.
    if (signedIn.some(({ path }) => path === place.location)) continue;
    await walk.enter(place);
    expect.soft(await faultsOfScreen(walk), `The link to ${place.location}`).toEqual([]);
  }

  for (const { path, options } of routes.filter(({ route }) => route.open)) {
    await walk.enter({ location: path, ...options });
    // The sample of a code or token is one that the server refuses.
    const isExpected = (fault: string) => path.endsWith('/spent') && /\b40[01]\b/.test(fault);
    const faults = (await walk.takeFaults()).filter((fault) => !isExpected(fault));
    expect.soft(faults, path).toEqual([]);
    expect.soft(await walk.page.locator('body').innerText(), path).not.toBe('');
  }
}

test.for(['large', 'small'] as const)(
  'every route and link of every version opens in the %s layout',
  patience,
  async (size) => {
    const waiting = [...packagedVersions];
    const walkVersions = async (): Promise<void> => {
      const walk = await Walk.start({ size });
      // Nothing is awaited between looking at the list and taking from it, so no two walks get the
      // same version. A walk ends once the list is empty.
      for (let version = waiting.pop(); version; version = waiting.pop()) {
        const routes = locations.filter(({ startPage }) => startPage.version === version);
        await walkRoutes(walk, routes);
        expect(walk.demo.settings.api).toBe(version);
      }
    };
    await Promise.all(Array.from({ length: 4 }, walkVersions));
  },
);

// The oldest version lacks most paths, and 6.4 is the last with the older forms and dates.
test.for([
  ...layoutsFor('large').map((size) => ({ version: packagedVersions[0], size })),
  ...layoutsFor('small').map((size) => ({ version: '6.4', size })),
])('every tab and pane of $version opens in the $size layout', patience, async ({ version, size }) => {
  const opened: string[] = [];
  await Walk.overStates({ size }, async (walk, newest) => {
    const state = inVersion(newest, version, locations);
    if (!state?.steps.length) return;
    // Some controls have come with a later version.
    if (!(await walk.open(state))) opened.push(state.name);
    expect.soft(await walk.takeFaults(), state.name).toEqual([]);
    expect(walk.demo.settings.api).toBe(version);
  });
  // Missing controls are tolerated above, so without this the test could pass with nothing opened.
  // Other names may be in the list too.
  expect(opened).toEqual(expect.arrayContaining(['job: cost', 'job items: line', 'loading: finish']));
});
