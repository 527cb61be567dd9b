import type { Locator, Page } from 'playwright-core';
import type { DashboardCalendarEntry } from '../../src/calendar/records';
import { day } from '../../demo/dates';

/** Answers the page's next question, and gives its text. */
export function answerQuestion(page: Page, answer: 'accept' | 'dismiss'): Promise<string> {
  return new Promise((resolve) =>
    page.once('dialog', (question) => void question[answer]().then(() => resolve(question.message()))),
  );
}

/**
 * Draws all of the user's entries of the weeks around today on today itself. So a test finds its bar in the week or
 * month that shows, wherever in it today lies.
 */
export async function gatherBars(page: Page): Promise<void> {
  await page.route(/dashboard\/calendar/, async (route) => {
    const url = new URL(route.request().url());
    url.search = `days=30&startdate=${day(-10)}`;
    const response = await route.fetch({ url: url.href });
    const entries = (await response.json()) as DashboardCalendarEntry[];
    const json = entries.map((entry) => ({ ...entry, StartDate: day(0, '0:00'), EndDate: day(0, '1:00') }));
    await route.fulfill({ response, json });
  });
  await page.reload();
}

export const bars = (page: Page, text: string | RegExp): Locator =>
  page.locator('.bar').getByRole('button', { name: text });
