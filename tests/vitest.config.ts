import { defineConfig } from 'vitest/config';

export default defineConfig({
  root: new URL('..', import.meta.url).pathname,
  test: {
    include: ['tests/**/*.test.ts'],
    globalSetup: 'tests/browser.ts',
    // The pages live in the same zone; both have summer time, which catches what UTC hides.
    env: { TZ: 'Europe/Berlin' },
    // Tests of one worker share their connection to the browser; all else belongs to a page.
    isolate: false,
    testTimeout: 30_000,
    expect: { poll: { timeout: 5_000 } },
  },
});
