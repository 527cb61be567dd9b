/** Watching, changing and holding back what the client and its server tell each other. */
import type { Page, Request } from 'playwright-core';
import { expect } from 'vitest';
import { watchRequests } from './page';

/** Path and query below the Web API, without the stamp that keeps caches away. Nothing for any other request. */
export const apiPathOf = (request: Request): string | undefined =>
  request
    .url()
    .split('/api.json/')[1]
    ?.replace(/[?&]_=\d+$/, '');

/** The paths of this sort from now on, decoded. */
export const watchPaths = (page: Page, sort: RegExp): string[] =>
  watchRequests(page, (request) => {
    const path = decodeURIComponent(apiPathOf(request) ?? '');
    return path && sort.test(path) ? path : undefined;
  });

/** The paths of this sort from now on, as they are sent, and a post with its body. */
export const watchCalls = (page: Page, sort: RegExp): string[] =>
  watchRequests(page, (request) => {
    const path = apiPathOf(request);
    if (!path || !sort.test(path)) return undefined;
    return request.method() === 'POST' ? `${path} ${request.postData()}` : path;
  });

/** The paths of all reads from now on, as they are sent. */
export const watchReads = (page: Page): string[] =>
  watchRequests(page, (request) => (request.method() === 'GET' ? apiPathOf(request) : undefined));

/** From now on, or so many `times`, the client gets these fields in the answer, whatever the server says. */
export async function changeAnswer(
  page: Page,
  path: RegExp,
  fields: object,
  options?: { times: number },
): Promise<void> {
  await page.route(
    path,
    async (route) => {
      const response = await route.fetch();
      await route.fulfill({ response, json: { ...((await response.json()) as object), ...fields } });
    },
    options,
  );
}

/** Keeps the requests of a path, or so many `times` one, waiting until the returned function is called. */
export async function holdBack(page: Page, path: RegExp, options?: { times: number }): Promise<() => void> {
  let release = (): void => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  await page.route(path, (route) => released.then(() => route.fallback()), options);
  return release;
}

/** From now on, or so many `times`, the server carries out what the path asks for, and the client never hears of it. */
export const loseAnswers = (page: Page, path: RegExp, options?: { times: number }): Promise<unknown> =>
  page.route(
    path,
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    options,
  );

/** Until no request of the user's is on its way any more. */
export const allAnswered = (page: Page) =>
  expect.poll(() => page.evaluate('App.currentOpenConnections')).toBe(0);
