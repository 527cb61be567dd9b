/*
 * Opens pages at the small size and checks which of two quick presses count when the screen
 * changes beneath them. The first test sends the second half of a double click to whatever has
 * just opened, then a fresh click that must get through. The second makes presses that are both
 * meant and looks at the state they leave. The last waits inside the page until a pressed button
 * has gone, then presses the same spot at once and again after a pause. Each case opens its own
 * page, so no state passes from one to the next.
 */
import { expect, test } from 'vitest';
import { button, visit } from './support/find';
import { openPage, tellServer } from './support/page';

test.each([
  { what: 'a pane', path: 'timetracking', opener: 'Ask for the final', comes: '.pane .footer button' },
  { what: 'a job', path: 'project/102', opener: 'Sound, light', comes: '#jobTab h2' },
  { what: 'the next screen', path: 'projects', opener: 'Sommer', comes: '#ProjectHead button' },
  { what: 'the menu', path: 'activity', opener: 'Menu', comes: '#menuBar.isOpen a' },
  { what: 'what scanning shows next', path: 'load/job/254', opener: 'Settings', comes: 'main select' },
])('a double click presses nothing in $what that it has opened', async ({ path, opener, comes }) => {
  const page = await openPage(`/#/${path}`, { size: 'small' });
  await page.emulateMedia({ reducedMotion: 'reduce' });
  // Some openers are plain text in the main area, others are buttons that may lie outside it, so
  // both are looked for. Without first() a name that matches twice would make the click fail.
  const first = page.getByRole('main').getByText(opener).or(button(page, opener)).first();
  await first.click();
  await page.locator(comes).first().waitFor();
  // Added after the first click, so that click cannot set the mark. It sits on the window and
  // hears a click only if nothing has stopped it on the way up.
  await page.evaluate(() => addEventListener('click', () => document.body.classList.add('pressed')));
  // The mouse still rests where the first click left it. A count of 2 makes the browser report
  // this press as the second of a double click.
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  expect(await page.locator('body.pressed').count()).toBe(0);
  // On a busy machine it may have come late, and only just.
  await page.waitForTimeout(500);
  // Without a count this is a new single click at the same spot. It has to arrive, which also
  // proves that the listener works.
  await page.mouse.down();
  await page.mouse.up();
  expect(await page.locator('body.pressed').count()).toBe(1);
});

test('a second press that is meant counts: on a caption, and by a key after a touch', async () => {
  const page = await openPage('/#/project/1/job/1/timecard', { size: 'small' });
  const person = page.locator('label', { hasText: 'Anna Keller' });
  const isSelected = () => person.getByRole('checkbox').isChecked();
  // Both clicks have to count: an empty box is ticked and emptied again. If one were swallowed, it
  // would end up ticked.
  await person.dblclick();
  expect(await isSelected(), 'by two clicks').toBe(false);
  for (let tap = 0; tap < 2; tap++) await person.tap();
  expect(await isSelected(), 'by two taps').toBe(false);

  await visit(page, '#/calendar');
  await button(page, 'Next month').tap();
  for (let press = 0; press < 2; press++) await button(page, 'Next month').press('Enter');
  // One tap and two Enter presses make three months. Leaving out the day gives the first of the
  // month, so a 31st cannot spill over, and a month past December rolls on: November is 10, and 13
  // becomes February of the next year.
  const today = new Date();
  const month = new Date(today.getFullYear(), today.getMonth() + 3);
  const title = month.toLocaleDateString('en-GB', { month: 'long', year: 'numeric' });
  await button(page, title).waitFor();
});

test.each([
  { what: 'a saved form', path: 'timetracking', opener: '.entry button.row', name: 'Save' },
  { what: 'a clocked crew', path: 'project/1/job/1/timecard', opener: 'label.selectable', name: 'Arrival' },
  {
    what: 'a function of a job',
    path: 'project/1/job/1/resource',
    opener: '[data-row] button.row, li button.row',
    name: 'Save',
    byMouse: true,
  },
])('who presses again as $what goes presses nothing that lies below', async (own) => {
  const page = await openPage(`/#/${own.path}`, { size: 'small' });
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.locator(own.opener).first().tap();
  const pressed = button(page, own.name);
  await pressed.scrollIntoViewIfNeeded();
  // Measured beforehand, because a button that has left the document has no box any more.
  const place = await pressed.boundingBox();
  await tellServer(page, 'delay=500');
  // In the page: on a busy machine a tap from here could come too late.
  const hearing = pressed.evaluate(async (pressed, place) => {
    // Looks once a frame, so that the first tap falls as soon as the button is out of the
    // document.
    while (pressed.isConnected) await new Promise(requestAnimationFrame);
    const [clientX, clientY] = place ? [place.x + place.width / 2, place.y + place.height / 2] : [];
    const types = ['mousedown', 'click'];
    const heard = new Set<string>();
    for (const type of types) addEventListener(type, () => heard.add(type));
    const tap = () => {
      const below = document.elementFromPoint(clientX ?? 0, clientY ?? 0);
      const options = { bubbles: true, cancelable: true, clientX, clientY, detail: 1 };
      for (const type of types) below?.dispatchEvent(new MouseEvent(type, options));
      // A copy, because the set goes on filling: with the set itself, the second tap would also
      // show up in the first result.
      return [...heard];
    };
    const atOnce = tap();
    await new Promise((resolve) => setTimeout(resolve, 550));
    return { atOnce, later: tap() };
  }, place);
  // The script in the page is already waiting by now. Its result may be awaited only after this
  // press, since it cannot end before the button goes.
  await (own.byMouse ? pressed.click() : pressed.tap());
  expect(await hearing).toEqual({ atOnce: [], later: ['mousedown', 'click'] });
});
