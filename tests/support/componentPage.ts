import { existsSync } from 'node:fs';
import { basename, join } from 'node:path';
import type { Page } from 'playwright-core';
import { build } from 'vite';
import { beforeAll } from 'vitest';
import { openPage, type PageOptions } from './page';

/**
 * For what no screen shows yet: builds a script of the tests in place of the client's own, and gives an `openPage`
 * for it.
 */
export function componentPage(input: string): typeof openPage {
  const built = join(import.meta.dirname, '../../.cache', basename(input, '.ts'));
  beforeAll(async () => {
    await build({
      logLevel: 'error',
      build: { outDir: built, emptyOutDir: true, rolldownOptions: { input } },
    });
  }, 60_000);

  return async (path: string, options: PageOptions = {}): Promise<Page> => {
    const page = await openPage(path, options);
    const fileOf = ({ pathname }: URL) => join(built, pathname.replace(/\/$/, '/index.html'));
    await page.route(
      (url) => existsSync(fileOf(url)),
      (route) => route.fulfill({ path: fileOf(new URL(route.request().url())) }),
    );
    await page.reload();
    return page;
  };
}
