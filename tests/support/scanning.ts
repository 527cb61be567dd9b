import type { Page } from 'playwright-core';
import { makeData } from '../../demo/data';
import type { LoadTransaction } from '../../src/scanning/records';

/** The same in every test's own data; `docs/scanning-codes.md` tells their codes. */
export const jobs = makeData(1).warehouseJobs;

export const field = (page: Page) => page.getByLabel('Barcode eingeben');

export const hasFocus = (page: Page) => field(page).evaluate((input) => input === document.activeElement);

/** As a keyboard scanner does: into whatever has the focus, without a pause. */
export const scan = (page: Page, ...codes: string[]) =>
  page.keyboard.type(codes.map((code) => `${code}\n`).join(''));

/**
 * However busy the machine is, the signs of each code now come without a pause, as from a scanner. What a hand does
 * behind a code comes `later`.
 */
export async function scanWithoutPauses(page: Page, later = 0): Promise<void> {
  await page.clock.setFixedTime(Date.now());
  await page.evaluate(
    (value) => Object.defineProperty(Event.prototype, 'timeStamp', { value, configurable: true }),
    later,
  );
}

export const shows = (page: Page, text: string | RegExp) => page.getByText(text).first().waitFor();

/** The bodies of `Load/Process` from now on, without the stamp that every one must have. */
export function watchTransactions(page: Page): LoadTransaction[] {
  const sent: LoadTransaction[] = [];
  page.on('request', (request) => {
    if (!request.url().endsWith('Load/Process')) return;
    const { TimeStamp, IsRealTime, ...rest } = request.postDataJSON() as LoadTransaction;
    sent.push(TimeStamp && IsRealTime ? rest : {});
  });
  return sent;
}

export const savedSession = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('LastLoadSession') ?? 'null') as unknown);
