import type { Locator, Page } from 'playwright-core';
import { watchRequests } from './page';

/** The first row of a function with this name, in either layout. */
export const functionRow = (page: Page, name: string): Locator =>
  page.getByRole('button', { name: new RegExp(`(^|Name: )${name} `) }).first();

/** The requests from now on whose path matches: without the stamp that reads get, and with the body of a post. */
export const watchCalls = (page: Page, path: RegExp): string[] =>
  watchRequests(page, (request) => {
    const address = request
      .url()
      .split('/api.json/')[1]
      ?.replace(/[?&]_=\d+$/, '');
    if (!address || !path.test(address)) return undefined;
    return request.method() === 'POST' ? `${address} ${request.postData()}` : address;
  });

/** Holds back the requests to a path until the returned function is called. */
export async function holdBack(page: Page, path: RegExp): Promise<() => void> {
  let release = (): void => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  await page.route(path, (route) => released.then(() => route.fallback()));
  return release;
}
