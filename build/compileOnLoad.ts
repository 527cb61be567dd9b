import type { Plugin } from 'vite';

/**
 * With this as its first line, Chromium compiles a chunk while it loads, and not each function at its first call.
 * No banner will do: Vite writes a line of its own above that.
 */
export function compileOnLoadPlugin(): Plugin {
  return {
    name: 'compile-on-load',
    generateBundle: {
      order: 'post',
      handler(_options, bundle) {
        for (const file of Object.values(bundle)) {
          if (file.type === 'chunk') file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
        }
      },
    },
  };
}
