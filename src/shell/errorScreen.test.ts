/*
 * Checks how long an unknown location is given before the error screen settles on its message. The
 * timers are fake, so each test moves the clock itself. `getLost` starts the router on such a
 * location and returns what the tests steer and read.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { importAt } from '../testing/setup';
import type { Controller } from './errorScreen.svelte';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Somebody at a location that no route knows, on a server with a customizing script. */
async function getLost(version = '6.7') {
  // Set before the router starts, so that its first location is already an unknown one.
  history.replaceState(null, '', '#/extras');
  return importAt(version, async () => {
    // Imported only after `importAt` has reset the modules, so that router, `App` and error screen
    // share one fresh set.
    const { router } = await import('../core/routing/router.svelte');
    const { App } = await import('../core/app.svelte');
    const errorScreen = await import('./errorScreen.svelte');
    App.GlobalServerWebSettings = { CustomizingEnabled: true };
    const known = (name: string) => ({
      name,
      path: `/${name}`,
      screen: () => Promise.resolve({ view: () => ({}) }),
    });
    const error = { name: 'error', path: '/*error', screen: () => Promise.resolve(errorScreen) };
    router.start([known('projects'), error], () => Promise.resolve(true));
    // Lets the pending promises of the first navigation settle before `App.controllers` is read
    // below.
    await vi.advanceTimersByTimeAsync(0);
    const open = (path: string, name: string) => {
      router.go(path);
      return vi.waitFor(() => expect(router.current?.route.name).toBe(name));
    };
    return { router, known, open, screen: App.controllers['error'] as Controller };
  });
}

test('the customizing script has 2500 ms to bring the missing screen', async () => {
  const { router, known } = await getLost();
  router.add(known('extras'));
  // 2400 ms lie within the wait; the further 200 make 2600 and pass its end.
  await vi.advanceTimersByTimeAsync(2400);
  expect(router.current?.route.name).toBe('error');
  await vi.advanceTimersByTimeAsync(200);
  expect(router.current?.route.name).toBe('extras');
});

test('the page tries once, and not after the user has left', async () => {
  const { router, open, screen } = await getLost();
  expect(screen.isWaiting).toBe(true);
  await open('/projects', 'projects');
  await vi.advanceTimersByTimeAsync(3000);
  expect(router.current?.route.name).toBe('projects');
  await open('/nowhere', 'error');
  expect(screen.isWaiting).toBe(false);
});

test('up to 6.5 the message comes at once', async () => {
  expect((await getLost('6.5')).screen.isWaiting).toBe(false);
});
