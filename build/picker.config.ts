import { svelte } from '@sveltejs/vite-plugin-svelte';
import { defineConfig } from 'vite';

/** The SharePoint file picker as one plain script, with its styles inside, beside the built client. */
export default defineConfig({
  publicDir: false,
  plugins: [svelte({ emitCss: false })],
  build: {
    target: 'es2022',
    emptyOutDir: false,
    lib: {
      entry: 'src/views/microsoft/picker/main.ts',
      formats: ['iife'],
      // Asked for, but unused: the script exports nothing.
      name: 'sharepointPicker',
      fileName: () => 'sharepoint-picker.js',
    },
  },
});
