/*
 * Browser tests of what Back, Forward, Escape, reload and login do to the history and to whatever
 * lies above a screen: menu, form, address picker or calendar. Many of them open one screen and
 * visit a second, so that a known place lies below; the hash after one Back then tells whether a
 * step was swallowed or a surplus entry was left. Whether a form counts as unsaved is read from
 * its data-unsaved mark or from the question that the browser asks before a reload.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { button, press, textBox, visit } from './support/find';
import { jobTab } from './support/project';
import { hashOf, openPage, sizes } from './support/page';
import { holdBack } from './support/requests';

const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });

test.each(Object.keys(sizes) as (keyof typeof sizes)[])(
  'Back closes what lies on top, one after the other, and then leaves the screen (%s)',
  async (size) => {
    const page = await openPage('/#/projects', { size });
    await visit(page, '/activity');
    await press(page, 'Add');
    await textBox(page, 'Name').fill('Half of it');
    await dialog(page, 'New Activity').getByRole('button', { name: 'Edit' }).first().click();
    await dialog(page, 'Choose address').waitFor();

    // Four Backs follow: for the picker, the calendar, the form, and at last the screen. The text
    // of the form is read in between, since a Back that took two layers would lose it.
    await page.goBack();
    await dialog(page, 'Choose address').waitFor({ state: 'detached' });
    await button(page, 'Calendar').first().click();
    await page.locator('[data-calendar-day]:visible').first().waitFor();
    await page.goBack();
    await page.locator('[data-calendar-day]:visible').first().waitFor({ state: 'detached' });
    expect(await textBox(page, 'Name').inputValue()).toBe('Half of it');
    await page.goBack();
    await dialog(page, 'New Activity').waitFor({ state: 'detached' });
    expect(hashOf(page)).toBe('#/activity');
    await page.goBack();
    await expect.poll(() => hashOf(page)).toBe('#/projects');
  },
);

test.each(Object.keys(sizes) as (keyof typeof sizes)[])(
  "a mouse's side button closes the calendar, and not the form below the pointer (%s)",
  async (size) => {
    const page = await openPage('/#/activity', { size });
    await press(page, 'Add');
    await textBox(page, 'Name').fill('Half of it');
    const days = page.locator('[data-calendar-day]:visible');
    await button(page, 'Calendar').first().click();
    await days.first().waitFor();

    // boundingBox gives null for an input that does not show. NaN keeps the types plain and is no
    // place on the page, so no other spot is pressed by mistake.
    const { x, y } = (await textBox(page, 'Name').boundingBox()) ?? { x: NaN, y: NaN };
    // Playwright's own mouse has left, right and middle only, so the side button is sent through
    // the DevTools protocol, which needs a Chromium browser.
    const mouse = await page.context().newCDPSession(page);
    for (const type of ['mousePressed', 'mouseReleased'] as const) {
      await mouse.send('Input.dispatchMouseEvent', {
        type,
        x: x + 9,
        y: y + 9,
        button: 'back',
        clickCount: 1,
      });
    }
    // The days can vanish at the press itself, so their absence does not yet tell that the step
    // back is over. The state is polled as well: 1 is its value with the form alone on top.
    await expect.poll(() => days.count()).toBe(0);
    // Back arrives after the press.
    await expect.poll(() => page.evaluate('history.state.above')).toBe(1);
    expect(await textBox(page, 'Name').inputValue()).toBe('Half of it');
  },
);

test('a stray Escape or reload takes no half-filled form away', async () => {
  const page = await openPage('/#/activity');
  const questions: string[] = [];
  // These are the browser's own questions, not the app's dialogs. An unanswered one would block
  // the page, and dismissing it means to stay.
  page.on('dialog', (question) => {
    questions.push(question.type());
    void question.dismiss();
  });
  await press(page, 'Add');
  await textBox(page, 'Name').pressSequentially('Half of it');
  await button(page, 'Calendar').first().click();
  await page.locator('[data-calendar-day]:visible').first().waitFor();
  await page.keyboard.press('Escape');
  await page.locator('[data-calendar-day]:visible').first().waitFor({ state: 'detached' });
  // The first Escape has closed the calendar. This one reaches the form, which has to stay because
  // something was typed.
  await page.keyboard.press('Escape');
  // It ends with the answer to the question, so nothing waits for a new page.
  await page.evaluate(() => location.reload());
  await expect.poll(() => questions).toEqual(['beforeunload']);
  expect(await textBox(page, 'Name').inputValue()).toBe('Half of it');

  await press(page, 'Cancel');
  await dialog(page, 'New Activity').waitFor({ state: 'detached' });
  // After Cancel nothing is unsaved, so this reload runs through and the list of questions stays
  // at one.
  await page.reload();
  await button(page, 'Add').waitFor();
  expect(questions).toHaveLength(1);
});

test.each([
  [
    'an address',
    async (page: Page) => {
      await dialog(page, 'New Activity').getByRole('button', { name: 'Edit' }).first().click();
      await dialog(page, 'Choose address').getByRole('listitem').first().click();
      await dialog(page, 'Choose address').waitFor({ state: 'detached' });
    },
  ],
  [
    'a day',
    async (page: Page) => {
      await button(page, 'Calendar').first().click();
      await page.locator('[data-calendar-day]:visible').first().click();
    },
  ],
])('%s that was picked is as unsaved as what was typed', async (_what, pick) => {
  const page = await openPage('/#/activity');
  await press(page, 'Add');
  await dialog(page, 'New Activity').waitFor();
  // A fresh form must carry no mark, or the wait after the pick would prove nothing.
  expect(await page.locator('form[data-unsaved]').count()).toBe(0);
  await pick(page);
  await page.locator('form[data-unsaved]').waitFor();
  let isAsked = false;
  page.on('dialog', (question) => {
    isAsked = true;
    void question.dismiss();
  });
  await page.evaluate(() => location.reload());
  await expect.poll(() => isAsked).toBe(true);
});

test('Back leaves the catalogue of a phone at once, which has nothing behind it to come back to', async () => {
  const page = await openPage('/#/projects', { size: 'small' });
  await visit(page, '/items');
  await page.getByRole('searchbox').waitFor();
  await page.goBack();
  await expect.poll(() => hashOf(page)).toBe('#/projects');
});

test.each([
  ['closed by its button', (page: Page) => press(page, 'Cancel')],
  ['closed by Escape', (page: Page) => page.keyboard.press('Escape')],
  ['open at a reload', (page: Page) => page.reload()],
])('a form that was %s is passed by Back and forward', async (_how, close) => {
  const page = await openPage('/#/projects');
  await visit(page, '/activity');
  await press(page, 'Add');
  await dialog(page, 'New Activity').waitFor();
  await close(page);
  await dialog(page, 'New Activity').waitFor({ state: 'detached' });
  await visit(page, '/items');
  await page.getByRole('searchbox').waitFor();

  const places: string[] = [];
  // Each step waits until the hash differs from the one before. If Back stopped at an entry of the
  // closed form, the hash would stay #/activity and the poll would time out.
  for (const go of ['goBack', 'goBack', 'goForward', 'goForward'] as const) {
    const before = hashOf(page);
    await page[go]();
    await expect.poll(() => hashOf(page)).not.toBe(before);
    places.push(hashOf(page));
  }
  expect(places).toEqual(['#/activity', '#/projects', '#/activity', '#/items']);
});

test('a bookmark of the screen that shows leaves its open form to the user, and to Back', async () => {
  const page = await openPage('/#/projects');
  await visit(page, '/activity');
  await press(page, 'Add');
  await textBox(page, 'Name').fill('Half of it');
  // Going to the same address with a hash loads no new document, so the form keeps its text. The
  // single Back at the end shows that no second entry was left either.
  await page.goto(page.url());
  expect(await textBox(page, 'Name').inputValue()).toBe('Half of it');
  await press(page, 'Cancel');
  await dialog(page, 'New Activity').waitFor({ state: 'detached' });
  await page.goBack();
  await expect.poll(() => hashOf(page)).toBe('#/projects');
});

async function signIn(page: Page): Promise<void> {
  await textBox(page, 'User Name').fill('anna');
  await page.getByLabel('Password').fill('anna-2468');
  await page.keyboard.press('Enter');
}

test.each<[string, string, (page: Page) => Promise<void>]>([
  [
    'the dashboard, with a log-out in between',
    '/dashboard',
    async (page) => {
      await press(page, 'Menu');
      await page.getByRole('link', { name: 'Projects', exact: true }).click();
      await page.getByRole('heading', { name: 'Projects' }).waitFor();
      await press(page, 'Menu');
      await press(page.getByRole('navigation'), 'Sign Out');
      await signIn(page);
    },
  ],
  [
    'the dashboard, with a session that ended by itself',
    '/dashboard',
    async (page) => {
      // A last use far in the past makes the session count as over at the reload, and the login
      // appears without a log-out.
      await page.evaluate(() => localStorage.setItem('lastUseTime', '1'));
      await page.reload();
      await signIn(page);
    },
  ],
  [
    'a lead, with its form in between',
    '/lead/1',
    async (page) => {
      await press(page, 'Menu');
      await page.keyboard.press('Escape');
      await press(page, 'Edit', 'Save');
    },
  ],
])('one Back passes what stands in the history twice: %s', async (_, path, leaveAndReturn) => {
  const page = await openPage('/#/activity');
  await visit(page, path);
  await button(page, 'Menu').waitFor();
  await leaveAndReturn(page);
  await expect.poll(() => hashOf(page)).toBe(`#${path}`);
  // The screen was left and entered again, with a login or a form in between. One Back has to pass
  // all of that and reach the screen before.
  await page.goBack();
  await expect.poll(() => hashOf(page)).toBe('#/activity');
  await page.getByRole('heading', { name: 'Activities' }).waitFor();
});

test('a form that opened while the job below was loading takes the next Back', async () => {
  const page = await openPage('/#/project/1');
  const answer = await holdBack(page, /Jobs\/Details/);
  await jobTab(page, 1).click();
  await press(page, 'Create Job');
  await page.getByRole('dialog').waitFor();
  // The form is already open when the job's answer comes and the hash moves to the job. Back must
  // close the form and leave that hash alone.
  answer();
  await page.waitForFunction(() => location.hash.includes('job'));
  await page.goBack();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(hashOf(page)).toMatch(/job/);
});

// A case gets forget, which sets the state of the current entry to null and keeps its address, and
// calls it at the point of its walk where the state is to be lost. The last value is the hash that
// the walk must end on.
test.each<[string, (page: Page, forget: () => Promise<void>) => Promise<void>, string]>([
  [
    'the login comes after a log-out',
    async (page, forget) => {
      await press(page, 'Menu');
      await page.goBack();
      await forget();
      await page.goForward();
      await page.goBack();
      await press(page, 'Menu');
      await press(page.getByRole('navigation'), 'Sign Out');
      await textBox(page, 'User Name').waitFor();
    },
    '#/login',
  ],
  [
    'Forward ends, and Back leads on',
    async (page, forget) => {
      await press(page, 'Add');
      await dialog(page, 'New Activity').waitFor();
      await page.goBack();
      await dialog(page, 'New Activity').waitFor({ state: 'detached' });
      await forget();
      await page.reload();
      await button(page, 'Add').waitFor();
      await page.evaluate(() => {
        // An object is put on window, as a bare number would be copied with the value 0 and never
        // change.
        const steps = { count: 0 };
        addEventListener('popstate', () => steps.count++);
        Object.assign(window, { steps });
      });
      await page.goForward();
      // Steps that go on without end give no event to wait for, so a fixed time passes. Five or
      // more popstate events by then count as a loop.
      await page.waitForTimeout(1500);
      expect(await page.evaluate('steps.count')).toBeLessThan(5);
      await page.goBack();
    },
    '#/projects',
  ],
])('where the browser has forgotten the state of an entry, %s', async (_, walk, place) => {
  const page = await openPage('/#/projects');
  await visit(page, '/activity');
  await button(page, 'Add').waitFor();
  // Firefox does so when the same address is entered again.
  await walk(page, () => page.evaluate(() => history.replaceState(null, '')));
  await expect.poll(() => hashOf(page)).toBe(place);
});
