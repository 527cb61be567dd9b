import type { Locator, Page } from 'playwright-core';
import { folderOf, openPage, watchRequests, type PageOptions } from './page';
import { apiPathOf } from './requests';

/** The time card on a server of this version. */
export const openTimeCard = (api: string, options: PageOptions = {}) =>
  openPage(`${folderOf(api)}#/timetracking`, {
    ...options,
    server: { api, ...options.server },
  });

/** The paths of all that is posted to the time card, with `…` for a moment. */
export const watchPosts = (page: Page): string[] =>
  watchRequests(page, (request) => {
    const path = apiPathOf(request) ?? '';
    const isWanted = request.method() === 'POST' && /^timecard/i.test(path);
    return isWanted ? path.replace(/d=\d{4}-[^&]+/, 'd=…') : undefined;
  });

/** Presses a button, and gives the body of what it posts. */
export async function posted(page: Page, pressed: Locator): Promise<Record<string, unknown>> {
  const request = page.waitForRequest((one) => one.method() === 'POST' && /\/timecard\//i.test(one.url()));
  await pressed.click();
  return (await request).postDataJSON() as Record<string, unknown>;
}
