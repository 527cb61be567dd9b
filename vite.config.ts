import { svelte } from '@sveltejs/vite-plugin-svelte';
import { defineConfig } from 'vitest/config';
import { barcodeInfoPagePlugin } from './build/barcodeInfoPage.ts';
import { groups, moduleSideEffects } from './build/chunks.ts';
import { compileOnLoadPlugin } from './build/compileOnLoad.ts';
import { loadFilesPlugin } from './build/loadFiles.ts';
import { startPagesPlugin } from './build/startPages.ts';
import { demoPlugin } from './demo/mount.ts';

export default defineConfig({
  // The pages lie in folders of their own and are served from any path, also from the phone app's own origin.
  base: './',
  appType: 'custom',
  publicDir: 'pages/public',
  // Browser tests write there while somebody types.
  server: { watch: { ignored: ['**/.cache/**'] } },
  plugins: [
    svelte(),
    demoPlugin(),
    startPagesPlugin(),
    barcodeInfoPagePlugin(),
    compileOnLoadPlugin(),
    loadFilesPlugin(),
  ],
  build: {
    target: 'es2022',
    // Otherwise a file that needs no other would not be named to `loadFiles`.
    modulePreload: { resolveDependencies: (file, others) => [...new Set([file, ...others])] },
    // The terms of the packages inside ask for their texts to go along.
    license: { fileName: 'licenses.md' },
    rolldownOptions: {
      input: 'src/main.ts',
      treeshake: { moduleSideEffects },
      checks: { pluginTimings: false },
      output: { codeSplitting: { groups } },
    },
  },
  test: {
    environment: 'happy-dom',
    include: ['{src,demo,build}/**/*.test.ts'],
    setupFiles: ['src/testing/setup.ts'],
    // The first test of a file also compiles what it loads.
    testTimeout: 60_000,
    // A zone with summer time catches what UTC hides.
    env: { TZ: 'Europe/Berlin' },
    // From version 25 on Node.js has a `localStorage` of its own, which hides the page's. Before 22 it has no such flag.
    execArgv: ['--no-experimental-webstorage'].filter((flag) =>
      process.allowedNodeEnvironmentFlags.has(flag),
    ),
  },
  resolve: process.env.VITEST ? { conditions: ['browser'] } : {},
});
