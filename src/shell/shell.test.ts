/*
 * Mounts the whole page around one controller and checks the title bar, the menu, the side panel,
 * the Escape key and the progress bar in the rendered document. `showPage` sets version, flags and
 * desktop host first, then loads the modules, starts the router and mounts. Svelte updates the
 * document later by itself, so the tests call `flushSync` before they read it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { Screen } from '../core/routing/router.svelte';
import { importAt } from '../testing/setup';

/**
 * Replaced by each `showPage` with the unmounting of its page. The hook below calls it through a
 * function, so that it gets the latest one.
 */
let end = () => {};
afterEach(() => end());

interface Page {
  version?: string;
  /** Of the start page, such as `isTCAHtml`. */
  flags?: string;
  /** Of the desktop program around the page. */
  webapiclient?: string;
}

/** A page with one screen, whose controller the test brings. */
async function showPage(controller: Screen, { version = '6.7', flags = '', webapiclient }: Page = {}) {
  // Written on every call, also when empty, so that nothing stays from the test before. It must
  // come before the import, because `frame` decides what to show as its module loads.
  document.documentElement.dataset['flags'] = flags;
  const host = webapiclient && { GetSettings: () => JSON.stringify({ webapiclient }), CloseMe() {} };
  Object.assign(window, { desktopHost: host });
  return importAt(version, async () => {
    const { flushSync, mount, unmount } = await import('svelte');
    const { router } = await import('../core/routing/router.svelte');
    const { App } = await import('../core/app.svelte');
    const { default: Page } = await import('./Page.svelte');
    const { default: dateBar } = await import('./DateBar.svelte');
    App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en-GB', UserDisplayName: 'Anna Keller' };
    App.isSetGlobalWebSettings = true;
    const view = () => ({});
    // A constructor that returns an object makes `new` yield that object, so the page works with
    // the test's own controller. An arrow function could not be called with `new`.
    const Controller = function () {
      return Object.assign(controller, { dateBar });
    } as unknown as new () => Screen;
    router.start(
      [{ name: 'index.screen', path: '/', screen: () => Promise.resolve({ view, Controller }) }],
      () => Promise.resolve(true),
    );
    // Also reached when the screen's `load` fails, as one test below needs.
    await vi.waitFor(() => expect(router.isLoading).toBe(false));
    const page = mount(Page, {
      target: document.body,
      props: { barcodeLookup: () => import('../scanning/lookupPane/LookupPane.svelte') },
    });
    end = () => void unmount(page);
    flushSync();
    return {
      App,
      flushSync,
      press(name: string): void {
        document.querySelector<HTMLElement>(`button[aria-label="${name}"]`)?.click();
        flushSync();
      },
    };
  });
}

const textOf = (selector: string) => document.querySelector(selector)?.textContent?.trim();

test('the title bar steps by calendar day, also when the clocks change', async () => {
  const days: Date[] = [];
  const { press } = await showPage({
    currentSelectedDate: new Date(2026, 2, 29),
    currentDateChanged: (day) => void days.push(day),
  });
  expect(textOf('#divTimecardSelectDate')).toBe('Sun, 29. March 2026');
  press('Next day');
  press('Previous day');
  // The controller keeps its date, so both steps start from the 29th.
  expect(days).toEqual([new Date(2026, 2, 30), new Date(2026, 2, 28)]);
});

test('a screen whose requests failed keeps title, way back and menu', async () => {
  const goBack = vi.fn();
  const { press } = await showPage({
    title: 'The record before',
    whenFailed: { title: '<b>5</b>', titleUrl: '#/addressbook', goBack },
    // Imported here to get the class from the modules that the page itself uses; one from before
    // the reset would fail an `instanceof` check.
    async load() {
      const { RequestFailure } = await import('../core/server/requests');
      throw new RequestFailure(503, 'Busy');
    },
  });
  expect(textOf('main [role=alert]')).toMatch(/503: Busy/);
  expect(document.querySelector('h1 a')?.getAttribute('href')).toBe('#/addressbook');
  // The tags appear as text, so the title is not rendered as markup.
  expect(textOf('h1')).toBe('<b>5</b>');
  press('Back');
  expect(goBack).toHaveBeenCalledOnce();
  press('Menu');
  expect(document.querySelector('#mainFrame')?.className).toMatch(/pushed/);
});

test('menu and side panel are never open together', async () => {
  const sidePanel = { isOpen: true, toggle: vi.fn() };
  // `frame` has the side panel's button only before 6.2.
  const { press } = await showPage({ sidePanel }, { version: '6.1' });
  press('Menu');
  expect(sidePanel.toggle).toHaveBeenCalledOnce();
  press('Item selection');
  // The mock leaves `isOpen` true. Opening the menu toggles the panel once, and the panel's own
  // button makes it two and closes the menu.
  expect(sidePanel.toggle).toHaveBeenCalledTimes(2);
  expect(document.querySelector('#mainFrame')?.className).not.toMatch(/pushed/);
});

test('Escape closes what lies on top: the barcode lookup before the menu', async () => {
  const { App, flushSync, press } = await showPage({});
  App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en', AllowBarcodeScan: true };
  flushSync();
  press('Menu');
  [...document.querySelectorAll<HTMLElement>('nav button')]
    .find((row) => row.textContent.includes('Barcode'))
    ?.click();
  // The lookup pane is imported on demand, which can take long on a first load.
  await vi.waitUntil(() => document.querySelector('#modalBarcodeUpload'), 30_000);
  const open = ['#modalBarcodeUpload', '.pushed'].map((part) => () => document.querySelector(part) !== null);
  // Zero presses record the state at the start, one closes the lookup, the second the menu.
  const seen = [0, 1, 2].map((presses) => {
    if (presses) window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', cancelable: true }));
    flushSync();
    return open.map((isOpen) => isOpen());
  });
  expect(seen).toEqual([
    [true, true],
    [false, true],
    [false, false],
  ]);
});

test('the progress bar shows from 150 ms after the first request until the last has ended', async () => {
  const { App, flushSync } = await showPage({});
  // Faked only once the page is mounted, since the waiting in `showPage` needs real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const isShowing = () => document.querySelector('header [role=progressbar]') !== null;
  // Each count lasts 100 ms. After the first the bar is still hidden, after the second 200 ms have
  // passed and it shows. Zero hides it, and the last request starts a new wait, of which only 100
  // ms are over.
  const seen = [1, 2, 1, 0, 1].map((count) => {
    App.currentOpenConnections = count;
    flushSync();
    flushSync(() => vi.advanceTimersByTime(100));
    return isShowing();
  });
  // Comes before the assertion, so that a failure does not leave fake timers to the next test.
  vi.useRealTimers();
  expect(seen).toEqual([false, true, true, false, false]);
});

test.each<[Page, string]>([
  [{}, 'Menu, Back, Previous day, Sun, 29. March 2026, Next day, Time card, Anna Keller, Sign Out'],
  [{ version: '6.2' }, 'Menu, Back, Time card, Anna Keller, Sign Out'],
  [
    { flags: 'isTCAHtml', webapiclient: 'TCATerminal' },
    'Back, Previous day, Sun, 29. March 2026, Next day, Time card, Anna Keller, Sign Out',
  ],
  [
    { flags: 'isTCAHtml', webapiclient: 'TCADashboard' },
    'Back, Previous day, Sun, 29. March 2026, Next day, Time card, Anna Keller',
  ],
  [{ flags: 'isRoomplanMode' }, ''],
  [{ flags: 'isLayoutView' }, ''],
])('the title bar of %o', async (page, expected) => {
  await showPage({ title: 'Time card', goBack() {}, currentSelectedDate: new Date(2026, 2, 29) }, page);
  const shown = document.querySelectorAll('header button, h1, .name');
  // Buttons with an icon are read by their label, the rest by their text, in the order of the
  // document.
  const texts = [...shown].map((element) => element.getAttribute('aria-label') ?? element.textContent.trim());
  expect(texts.filter(Boolean).join(', ')).toBe(expected);
});
