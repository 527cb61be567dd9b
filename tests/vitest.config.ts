import { fileURLToPath } from 'node:url';
import { svelte } from '@sveltejs/vite-plugin-svelte';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  root: fileURLToPath(new URL('..', import.meta.url)),
  // For reading the client's table of routes.
  plugins: [svelte()],
  test: {
    include: ['tests/**/*.test.ts'],
    globalSetup: 'tests/support/browser.ts',
    setupFiles: 'tests/support/midnight.ts',
    // The pages live in the same zone; both have summer time, which catches what UTC hides.
    env: { TZ: 'Europe/Berlin' },
    // Tests of one worker share their connection to the browser; all else belongs to a page.
    isolate: false,
    // Patience costs nothing where all goes well, and a busy machine needs it.
    testTimeout: 240_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000 } },
  },
});
