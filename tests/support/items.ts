import type { Page } from 'playwright-core';
import { watchRequests } from './page';

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** The requests whose path matches, from now on, without what keeps caches away. */
export const requestsOf = (page: Page, path: RegExp) =>
  watchRequests(page, (request) => {
    const text = decodeURIComponent(request.url()).split('/api.json/')[1];
    return text && path.test(text) ? text.replace(/[?&]_=\d+$/, '') : undefined;
  });

export async function search(page: Page, text: string): Promise<void> {
  await page.getByRole('searchbox').fill(text);
  await page.getByRole('searchbox').press('Enter');
}
