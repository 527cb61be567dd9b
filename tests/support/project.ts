/** What the tests of the project screen do again and again. */
import type { Page } from 'playwright-core';
import { watchRequests } from './page';

/** 40 jobs without a category. The last ones can be changed, and the very last has a status that isn't offered. */
export const tour = '#/project/102';

export const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });
export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/** Counted from 1. */
export const jobTab = (page: Page, position: number) =>
  page.getByRole('tablist', { name: 'Jobs' }).getByRole('tab').nth(position);

/** The reads of the Web API from now on, without what keeps caches away. */
export const watchReads = (page: Page) =>
  watchRequests(page, (request) =>
    request.method() === 'GET'
      ? request
          .url()
          .split('/api.json/')[1]
          ?.replace(/[?&]_=\d+$/, '')
      : undefined,
  );

/** Presses a head's Save and gives what the server gets, once that has answered. */
export async function save(page: Page, caption = 'Save'): Promise<Record<string, unknown>> {
  const [response] = await Promise.all([
    page.waitForResponse(/\/Save/),
    button(page, caption).last().click(),
  ]);
  return response.request().postDataJSON() as Record<string, unknown>;
}

export async function pickAddress(page: Page, opener: string, name: string): Promise<void> {
  await button(page, opener).click();
  await page.getByRole('searchbox').fill(name);
  await page
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .first()
    .click();
  await page.locator('#modalNewAdress').waitFor({ state: 'detached' });
}

/** From now on the client gets these fields in the answer, whatever the server says. */
export async function changeAnswer(page: Page, path: RegExp, fields: object): Promise<void> {
  await page.route(path, async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, json: { ...((await response.json()) as object), ...fields } });
  });
}

/** Keeps the requests of a path waiting until the returned function is called. */
export async function hold(page: Page, path: RegExp): Promise<() => void> {
  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  await page.route(path, (route) => held.then(() => route.continue()));
  return release;
}
