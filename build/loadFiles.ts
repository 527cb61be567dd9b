import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

const source = fileURLToPath(new URL('../src/core/loadFiles.ts', import.meta.url));

/** What Vite puts around every `import()`. The second function is for those with a `then`. */
const helper = '\0vite/preload-helper.js';
const replacement = `
import { loadFiles } from ${JSON.stringify(source)};
export const __vitePreload = loadFiles;
export const __vitePreloadThunk = (...load) => loadFiles(...load).then((next) => next?.());
`;

/** Has the built client load its files by `core/loadFiles`. */
export function loadFilesPlugin(): Plugin {
  let isInPlace = false;
  return {
    name: 'load-files',
    enforce: 'pre',
    apply: 'build',
    load: {
      order: 'pre',
      handler(id) {
        if (id !== helper) return undefined;
        isInPlace = true;
        return replacement;
      },
    },
    generateBundle() {
      if (!isInPlace)
        throw new Error('Vite loads the files of the client by itself: see build/loadFiles.ts.');
    },
  };
}
