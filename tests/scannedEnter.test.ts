/*
 * Makes sure that the keystrokes of a scanned code, with its Enter, don't press the button that
 * has the focus, while a single Enter still does. The first test counts the requests of the time
 * card; the second goes through several screens and lets a click leave its trace in the page
 * title.
 */
import { expect, test } from 'vitest';
import { button, press } from './support/find';
import { openPage, type PageOptions } from './support/page';
import { watchPaths } from './support/requests';
import { isAtRest } from './support/routes';
import { scan, scanWithoutPauses } from './support/scanning';

test('after an arrival, a code that is scanned on the time card is no departure', async () => {
  const page = await openPage('/#/timetracking');
  const clocked = watchPaths(page, /TimeCard.(Start|Close)/);
  await button(page, /^Arrival/).click();
  // The button rests for a moment.
  await expect.poll(() => button(page, /^Departure/).getAttribute('aria-busy')).toBe('false');
  // splice empties the list as it is counted, so that later checks see only what follows.
  expect(clocked.splice(0)).toHaveLength(1);
  await scanWithoutPauses(page);
  await scan(page, 'D000101');
  await page.waitForFunction(isAtRest);
  expect(clocked).toEqual([]);
  await scanWithoutPauses(page, 1000);
  await page.keyboard.press('Enter');
  await expect.poll(() => clocked.join()).toMatch(/^TimeCard.CloseWorkTime/);
});

test.each<[string, string[], string, PageOptions?]>([
  ['/#/dashboard', [], 'Time Recording'],
  ['/#/items/1/device/1', [], 'Create workshop Activity'],
  ['/#/activity', ['Add'], 'Save'],
  // Its own codes don't count under the pane.
  ['/#/barcodescan', ['Menu', 'Barcode'], 'Cancel'],
  ['/#/login', [], 'Login', { user: null }],
  ['/roomplan.html', [], 'Wider days'],
])('at %s, behind %j, a code does not press "%s"', async (path, way, name, options) => {
  const page = await openPage(path, options);
  await press(page, ...way);
  const target = button(page, name);
  await target.focus();
  // In the capture phase the window notices a click before a handler further down could stop it.
  await page.evaluate(() => addEventListener('click', () => (document.title = 'pressed'), true));
  await scanWithoutPauses(page);
  // The blank in the code matters, since the space key presses a focused button too.
  await scan(page, 'D0001 01', '');
  expect(await page.title()).not.toBe('pressed');
  expect(await target.evaluate((element) => element === document.activeElement)).toBe(true);
});
