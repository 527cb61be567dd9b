/*
 * Checks the frame around the screens: the header with its menu, the way back, the scroll position
 * and the page for unknown addresses. The helpers find the menu by role, so the same steps work
 * for different users, languages and versions. Movement between screens goes through hash changes
 * or the browser's own history, without a reload, so that state kept in memory is part of what is
 * tested. Where timing matters, a test slows the server down or waits a fixed while to catch
 * something that would happen too late.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { button, visit } from './support/find';
import { hashOf, openPage, tellServer, type PageOptions } from './support/page';

/**
 * The beginning of the name is enough for Menu as well as Menü, so it does not depend on the
 * user's language.
 */
const menuButton = (page: Page) => page.locator('#headLine').getByRole('button', { name: /^Men/ });
const menu = (page: Page) => page.getByRole('navigation');
/** What a keyboard can reach in the menu, from top to bottom. */
const entries = (page: Page) => menu(page).locator('a, button').allInnerTexts();

test.each<[path: string, options: PageOptions, entries: string]>([
  [
    '/',
    { user: 'anna' },
    'Dashboard, Calendar, Projects, Room plan, OBU, Activities, Barcode, Items, Address Book, Time Recording, Sign Out',
  ],
  [
    '/',
    { user: 'jonas', size: 'small' },
    'Dashboard, Kalender, Projekte, Raumplan, OBU, Aktivitäten, Barcode, Artikel, Adressbuch, Zeiterfassung, Abmelden',
  ],
  [
    '/',
    { user: 'marie', phone: {} },
    "Tableau de bord, Calendrier, Projets, Plan de la salle, OBU, Allouer/Décharger, Activités, Code-barres, Article, Carnet d'adresses, Saisie des temps, Déconnexion, Réglages",
  ],
  ['/', { user: 'olivia' }, 'Dashboard, Calendar, Projects, Items, Sign Out'],
  ['/V6.2/', { user: 'tom' }, 'Dashboard, Calendar, Projects, Time Card, Sign Out'],
])('the menu at %s for %o has what the user may open', async (path, options, expected) => {
  const page = await openPage(path, options);
  await menuButton(page).click();
  // Joining the names into one string checks their order too, and an entry too many fails as
  // surely as a missing one.
  expect((await entries(page)).join(', ')).toBe(expected);
});

test('the menu opens over each screen anew, by pointer and by keyboard', async () => {
  // The delay lets the menu open before the screen has arrived, which is the overlap examined
  // first.
  const page = await openPage('/#/projects', { size: 'small', server: { delay: 300 } });
  const content = page.getByRole('main');
  // The open menu pushes the content aside by 280 pixels, so its left edge tells how far the menu
  // is. While the content has no box the result is undefined, and a poll simply tries again.
  const left = async () => (await content.boundingBox())?.x;
  await menuButton(page).click();
  await page.getByRole('heading', { name: 'Projects' }).waitFor(); // the screen arrives below the open menu
  await expect.poll(left).toBe(280);

  // Opened again on its way out, it stays.
  await menuButton(page).click();
  await menuButton(page).click();
  // The pause outlasts the closing that was interrupted. If its end still hid the menu, the two
  // checks below would notice.
  await page.waitForTimeout(500);
  await expect.poll(left).toBe(280);
  expect(await menu(page).isVisible()).toBe(true);

  // At 380 pixels from the left the click falls beside the menu, on the content, and must close
  // it.
  await page.mouse.click(380, 400);
  await expect.poll(left).toBe(0);
  expect(await menu(page).isVisible()).toBe(false);

  await menuButton(page).press('Enter');
  // Opened by keyboard, the menu puts the focus on the entry of the current screen and not on the
  // first one, which would be Dashboard.
  await expect.poll(() => page.locator(':focus').innerText()).toBe('Projects');
  await page.keyboard.press('Escape');
  await expect.poll(left).toBe(0);
  // After Escape the focus has to return to the button, otherwise keyboard users would lose their
  // place in the page.
  expect(await menuButton(page).evaluate((button) => button === document.activeElement)).toBe(true);

  await menuButton(page).click();
  await menu(page).getByRole('link', { name: 'Calendar' }).click();
  await expect.poll(() => page.getByRole('heading', { level: 1 }).innerText()).toBe('Calendar');
  await expect.poll(left).toBe(0);
});

test('the shell stays while screens change, back and forward', async () => {
  const page = await openPage('/#/calendar');
  const title = page.getByRole('heading', { level: 1 });
  await expect.poll(() => title.innerText()).toBe('Calendar');
  // The mark is set on the element itself, so a header that was built anew would come without it.
  // The check at the end of the test relies on this.
  await page.locator('#headLine').evaluate((header) => (header.dataset['same'] = 'yes'));
  await menuButton(page).click();
  await menu(page).getByRole('link', { name: 'Room plan' }).click();
  await expect.poll(() => title.innerText()).toBe('Room plan');
  expect(await page.title()).toMatch(/ - Room plan$/);
  await page.goBack();
  await expect.poll(() => title.innerText()).toBe('Calendar');
  await page.goForward();
  await expect.poll(() => title.innerText()).toBe('Room plan');
  await menuButton(page).click();
  expect(await menu(page).locator('[aria-current=page]').allInnerTexts()).toEqual(['Room plan']);
  expect(await page.locator('#headLine').getAttribute('data-same')).toBe('yes');
});

test('on a phone an arrow leads back from the parts of a record, and a long title takes two lines', async () => {
  const page = await openPage('/#/calendar', { user: 'jonas', size: { width: 390, height: 800 } });
  await button(page, 'Ressourcenstatus hinzufügen').first().click();
  const title = page.getByRole('heading', { level: 1 });
  await expect.poll(() => title.innerText()).toBe('Ressourcenstatus hinzufügen');
  // Equal heights show that the long title is wrapped in full and not cut off.
  expect(await title.evaluate((element) => element.scrollHeight - element.clientHeight)).toBe(0);
  await button(page, 'Zurück').click();
  // Parts of a job lead back to the job, while an address or a new lead leads to the address book.
  // The way back depends on the location alone, as these screens are opened directly.
  for (const [from, to] of [
    ['#/project/1/job/1/items', '#/project/1/job/1'],
    ['#/project/1/job/1/resource', '#/project/1/job/1'],
    ['#/project/1/job/1/timecard', '#/project/1/job/1'],
    ['#/lead/create', '#/addressbook'],
    ['#/address/1', '#/addressbook'],
  ] as const) {
    await visit(page, from);
    // The title must already hold the link to the expected target, or the click could hit the
    // arrow of the screen before.
    await title.locator(`[href="${to}"]`).waitFor();
    await button(page, 'Zurück').click();
    await expect.poll(() => hashOf(page)).toBe(to);
  }
});

test.each([
  { does: 'returns to the place', scrolls: false },
  { does: 'leaves a user alone who has scrolled', scrolls: true },
])('back $does on the dashboard once its lists have come', async ({ scrolls }) => {
  const page = await openPage('/#/dashboard', { size: 'small' });
  await page.getByRole('listitem').first().waitFor();
  await page.evaluate(() => scrollTo(0, 1000));
  await visit(page, '#/calendar');
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(0);
  // The lists now come 600 milliseconds late, so there is a time when the dashboard is shown but
  // still too short for the old position. The user's own scrolling falls into it.
  await tellServer(page, 'delay=600');
  await page.goBack();
  await page.getByRole('heading', { name: 'Dashboard' }).waitFor();
  if (scrolls) await page.mouse.wheel(0, -2000);
  await page.getByRole('listitem').first().waitFor();
  // A late jump to the old position would happen within this pause and spoil the result for the
  // user who has scrolled.
  await page.waitForTimeout(300);
  // To a pixel, by which the browser may keep a row in its place.
  expect(Math.round((await page.evaluate(() => scrollY)) / 10)).toBe(scrolls ? 0 : 100);
});

test('back holds its place against nobody, also where a screen reader or a search in the page scrolls', async () => {
  const page = await openPage('/#/addressbook', { size: 'small' });
  const scrollTo = (top: number) => page.evaluate((top) => window.scrollTo(0, top), top);
  const place = () => page.evaluate(() => scrollY);
  await page.getByRole('listitem').first().waitFor();
  await scrollTo(1000);
  await visit(page, '#/calendar');
  await expect.poll(place).toBe(0);
  // As long as something is unanswered, the list may still grow.
  await page.evaluate('App.currentOpenConnections++');
  await page.goBack();
  await expect.poll(place).toBe(1000);
  // Scrolling by script sends no wheel, touch or key event, so the app has to give way to the
  // changed position itself.
  await scrollTo(400);
  await page.waitForTimeout(200);
  expect(await place()).toBe(400);
});

test.each(['large', 'small'] as const)('back returns to the place in a long %s list', async (size) => {
  const page = await openPage('/#/addressbook', { size });
  // The text in the middle of the window is compared instead of the scroll position, since the
  // same row can lie at another height once rows have been measured again.
  const rowInTheMiddle = () => page.evaluate(() => document.elementFromPoint(200, 400)?.textContent);
  await page.getByRole(size === 'large' ? 'table' : 'list').waitFor();
  // In steps, so that rows of different heights are measured on the way.
  await page.evaluate(async () => {
    // From 0 to 20,000 in steps of 500 makes 41 stops, with 50 milliseconds at each for the rows
    // to be drawn.
    for (let top = 0; top <= 20_000; top += 500) {
      scrollTo(0, top);
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  });
  await page.waitForTimeout(500); // the rows settle
  const row = await rowInTheMiddle();
  await visit(page, '#/calendar');
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(0);
  await page.goBack();
  await expect.poll(rowInTheMiddle).toBe(row);
});

test('a link of a push message leads on, and back does not return to it', async () => {
  const page = await openPage('/#/calendar');
  await expect.poll(() => page.title()).toMatch(/Calendar$/);
  // Only the first link opens the project, with its number 17 taken over and OPEN accepted in
  // capitals. Another first number or another last word leads to the dashboard.
  const targets = { '3/17/OPEN': '#/project/17', '4/17/open': '#/dashboard', '3/17/close': '#/dashboard' };
  for (const [link, target] of Object.entries(targets)) {
    await visit(page, `#/pushnotification/${link}`);
    await expect.poll(() => hashOf(page)).toBe(target);
    // One step back must reach the calendar. If the link had stayed in the history, it would lead
    // forward again and trap the user.
    await page.goBack();
    await expect.poll(() => hashOf(page)).toBe('#/calendar');
  }
});

test('an unknown location says so and leads back', async () => {
  // Nobody is signed in, so the message has to come for an unknown address without a detour
  // through the login.
  const page = await openPage('/#/projekt/5', { user: null });
  await expect
    .poll(() => page.getByRole('alert').innerText())
    .toBe('The URL you entered could not be found.');
  expect(await page.title()).toBe('Page not found');
  expect(await page.getByRole('link', { name: 'Go back to Dashboard' }).getAttribute('href')).toBe('#/');
});

test('whoever signs in next finds nothing of the one before', async () => {
  const page = await openPage('/#/addressbook');
  await page.getByRole('searchbox').fill('berg');
  await page.getByText('Berger').first().waitFor();
  await page.locator('#headLine').getByRole('button', { name: 'Sign Out' }).click();
  await page.locator('#userName').fill('jonas');
  await page.locator('#passWord').fill('jonas-2468');
  await page.keyboard.press('Enter');
  await expect.poll(() => page.locator('#headLine').innerText()).toContain('Jonas Brückner');
  // The page was not reloaded in between, so the language has to change in the running app.
  expect(await page.locator('html').getAttribute('lang')).toBe('de');
  await menuButton(page).click();
  expect(await entries(page)).toContain('Kalender');
  await menu(page).getByRole('link', { name: 'Adressbuch' }).click();
  expect(await page.getByRole('searchbox').inputValue()).toBe('');
  // Searching the whole text catches names and titles left over in parts that are not checked one
  // by one.
  expect(await page.locator('body').innerText()).not.toMatch(/Anna Keller|Address Book/);
});

test('the keyboard can be followed where the system forces its own colours, which know no shadows', async () => {
  const page = await openPage('/#/projects');
  await page.emulateMedia({ forcedColors: 'active' });
  const button = page.getByRole('button', { name: 'Menu' });
  // Taken after the forced colours are switched on, so that the focus is the only difference
  // between the two pictures.
  const before = await button.screenshot();
  await page.keyboard.press('Tab');
  await expect.poll(() => button.evaluate((element) => element === document.activeElement)).toBe(true);
  // Forced colours remove box shadows, so a focus ring drawn only with a shadow would leave both
  // pictures equal, byte for byte.
  expect((await button.screenshot()).equals(before)).toBe(false);
});
