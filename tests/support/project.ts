/** What the tests of the project screen do again and again. */
import type { Page } from 'playwright-core';
import { button } from './find';

/** 40 jobs without a category. The last ones can be changed, and the very last has a status that isn't offered. */
export const tour = '#/project/102';

/** Counted from 1. */
export const jobTab = (page: Page, position: number) =>
  page.getByRole('tablist', { name: 'Jobs' }).getByRole('tab').nth(position);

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
