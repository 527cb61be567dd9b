import { svelte } from '@sveltejs/vite-plugin-svelte';
import { defineConfig } from 'vitest/config';
import { startPagesPlugin } from './build/startPages.ts';
import { demoPlugin } from './demo/mount.ts';

export default defineConfig({
  // The pages lie in folders of their own and are served from any path, or opened as files by the phone app.
  base: './',
  appType: 'custom',
  plugins: [svelte(), startPagesPlugin(), demoPlugin()],
  build: {
    target: 'es2022',
    rolldownOptions: { input: 'src/main.ts' },
  },
  test: {
    environment: 'happy-dom',
    include: ['{src,demo,build}/**/*.test.ts'],
    setupFiles: ['src/testing/setup.ts'],
  },
  resolve: process.env.VITEST ? { conditions: ['browser'] } : {},
});
