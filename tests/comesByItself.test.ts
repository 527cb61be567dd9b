/*
 * Checks that what arrives unasked does not disturb somebody who is typing. A question of the
 * server, a failed upload and a push message are each timed to come in the middle of an entry, and
 * must wait until it is finished. The first two share one test through a table of functions, each
 * of which prepares its arrival and returns the function that releases it. The setTimeout imported
 * here returns a promise and hides the global one in this module, but not inside code that runs in
 * the page.
 */
import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { press, tab, textBox } from './support/find';
import { hashOf, openPage } from './support/page';
import { jobTab } from './support/project';
import { allAnswered, holdBack } from './support/requests';

/** Each begins in a project and gives the function that lets it come. */
const arrivals: Record<string, (page: Page) => Promise<() => void>> = {
  async 'a question of the server'(page) {
    const message = { IdWorkflowInstanceTrigger: 1, Question: 'Is the hall heated?', DialogType: 'yesno' };
    await page.route(/WorkflowMessages\/GetNext/, (route) => route.fulfill({ json: message }));
    const answer = await holdBack(page, /WorkflowMessages\/GetNext/);
    // The wait and the press start together, so the request cannot slip by unseen. When both are
    // done, the question is on its way but held back.
    await Promise.all([page.waitForRequest(/GetNext/), press(page, 'Save')]);
    return answer;
  },
  async 'a failed upload'(page) {
    const answer = await holdBack(page, /ShortCuts\/Upload/);
    await tab(page, 'Attachments').click();
    await press(page, 'Add');
    const file = { name: 'setup.exe', mimeType: 'text/plain', buffer: Buffer.from('1') };
    await page.getByRole('dialog').locator('input[type=file]').setInputFiles(file);
    await press(page.getByRole('dialog'), 'Save', 'Cancel');
    return answer;
  },
};

test.each(Object.keys(arrivals))('%s waits until an amount is typed to its end', async (name) => {
  const page = await openPage('/#/project/1', { mayFail: ['status of 415'] });
  const arrive = await arrivals[name]?.(page);
  await jobTab(page, 1).click();
  await tab(page, 'Cost Planner').click();
  const amount = page.locator('[data-serialize=DiscountValue]');
  await amount.click();
  await page.keyboard.type('25');
  arrive?.();
  // The amount is half typed when the arrival is let go. A dialog that opened now would take the
  // focus, and the last digit would be lost: 25.00 instead of 250.00.
  await allAnswered(page);
  await page.waitForTimeout(1000);
  await page.keyboard.type('0');
  const sent = page.waitForRequest('**/Jobs/SetRentalPrice/1*');
  await page.keyboard.press('Tab');
  await sent;
  await page.getByRole('dialog').waitFor();
  expect(await amount.inputValue()).toBe('250.00');
});

test('a push message waits for the form on the screen, and for what a login leads back to', async () => {
  interface Phone {
    phonePlatform: object;
    tell?: (data: object) => void;
  }
  const page = await openPage('/#/lead/create', {
    phone: {},
    size: 'small',
    mayFail: ['401', 'common/logout'],
  });
  // An init script runs at the next load, before the page's own scripts, hence the reload. It
  // keeps the app's message listener so that the test can call it as a push would.
  await page.addInitScript(() => {
    const app = window as unknown as Phone;
    const onMessage = (tell: Phone['tell']) => (app.tell = tell);
    Object.assign(app.phonePlatform, { push: { getToken: () => Promise.resolve('token'), onMessage } });
  });
  await page.reload();
  await textBox(page, 'Company').fill('Harbour Stage');
  await page.keyboard.press('Tab');
  await page.evaluate(() => {
    const message = { IdTable: 3, IdObject: 2, Action: 'open' };
    (window as unknown as Phone).tell?.(message);
  });
  // The form has gone before the login is there.
  await page.route(/assets\/login/, (route) => setTimeout(2000).then(() => route.fallback()));
  // Without a refresh token and with a last use in the distant past, the next save has to go
  // through the login.
  await page.evaluate(() => {
    localStorage.removeItem('refreshToken');
    localStorage.setItem('lastUseTime', '1');
  });
  await press(page, 'Save');
  await page.getByLabel('Password').fill('anna-2468');
  await press(page, 'Login');
  await textBox(page, 'Company').waitFor();
  // Leaves time for the message to push the form aside, which it must not do before the form is
  // saved.
  await page.waitForTimeout(2000);
  expect(await textBox(page, 'Company').inputValue()).toBe('Harbour Stage');
  await press(page, 'Save');
  await expect.poll(() => hashOf(page)).toBe('#/project/2');
  await page.goBack();
  await page.getByText('Harbour Stage').first().waitFor();
});
