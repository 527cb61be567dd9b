/*
 * Checks the room plan and the OBU plan from outside: what a user picks, types or drags on the one
 * side, and the requests, the address and the bars that follow on the other. The helpers find
 * controls by their visible names, and `requests` boils each address down to a text that can be
 * compared whole. Most tests start that recording only once a screen has settled, so that its list
 * holds nothing but what their own steps cause. Waiting for a band to come or go is what tells
 * them that an answer has been drawn.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { isGone, visit } from '../support/find';
import { hashOf, openPage, tellServer, watchRequests } from '../support/page';

const timeline = (page: Page) => page.getByRole('region');
const band = (page: Page, caption: string) => page.locator('[data-band]').getByText(caption, { exact: true });
const select = (page: Page, name: string) => page.getByRole('combobox', { name, exact: true });
const chosenIn = (page: Page, name: string) => select(page, name).locator('option:checked').innerText();
const days = (page: Page) => timeline(page).locator('.day');
const widthOfDays = async (page: Page) => Math.round((await days(page).first().boundingBox())?.width ?? 0);

/** Paths and queries from now on, without their stamps, and with each date as its day of the month. */
const requests = (page: Page) =>
  watchRequests(page, (request) => {
    // Only addresses of these two kinds that end in a stamp match; anything else gives undefined.
    const address = /\/((Rooms|Obus)\/.*)&_=/.exec(decodeURIComponent(request.url()))?.[1];
    // Only midnights are shortened, so 2077-05-03T00:00:00.000 becomes 03, while a date with
    // another time would stay long and fail the comparison.
    return address?.replace(/\d{4}-\d\d-(\d\d)T00:00:00\.000/g, '$1');
  });

/** Days of the month, counted from the page's today. */
const daysFromToday = (page: Page, ...offsets: number[]) =>
  page.evaluate((offsets) => {
    // `setDate` carries over the end of a month: on the 28th of a month with 30 days, an offset of
    // 7 asks for day 35 and gives 5, padded to 05.
    const dayAt = (offset: number) => new Date(new Date().setDate(new Date().getDate() + offset)).getDate();
    return offsets.map((offset) => String(dayAt(offset)).padStart(2, '0'));
  }, offsets);

async function typeDate(page: Page, id: string, text: string): Promise<void> {
  // `fill` changes the text but leaves the focus in the field; the blur ends the entry as a user
  // who moves on would.
  await page.locator(id).fill(text);
  await page.locator(id).blur();
}

test('the filters of the room plan reach the server, and a chosen room stands in the address', async () => {
  const page = await openPage('/#/activity');
  await page.getByRole('button', { name: 'Add' }).waitFor();
  const asked = requests(page);
  await visit(page, '/roomplan');
  await timeline(page).getByText('Overbooking').first().waitFor();
  const [start, end] = await daysFromToday(page, 0, 7);
  // `splice(0)` hands over what was asked so far and empties the same array, which goes on
  // collecting for the checks below.
  expect(asked.splice(0)).toEqual([
    'Rooms/GetCalendarFormData/?idstock=0&idroomgroup=0&idroom=0',
    `Rooms/Calendar/?idstock=1&idroomgroup=0&idroom=0&startdate=${start}&enddate=${end}` +
      '&idjobstates[]=2&idjobstates[]=1&idjobstates[]=3&showroomuse=true&idroomusetypes=',
  ]);
  // The end date itself gets no column: from offset 0 to offset 7 makes seven days.
  expect(await days(page).count()).toBe(7);

  await select(page, 'Room group').selectOption('Meeting rooms');
  // The group has to be applied before a room is chosen, or the next check could pass on the old
  // plan.
  await band(page, 'Great Hall').waitFor(isGone);
  await select(page, 'Room').selectOption('Silvaner Room');
  await band(page, 'Riesling Room').waitFor(isGone);
  expect([hashOf(page), await chosenIn(page, 'Room group')]).toEqual(['#/roomplan/room/6', 'Meeting rooms']);

  // The other site has neither this room nor any group.
  await select(page, 'Site').selectOption('Valbrune');
  await band(page, 'Orangerie').waitFor();
  expect([await chosenIn(page, 'Room'), await select(page, 'Room group').count()]).toEqual(['All', 0]);

  await select(page, 'View').selectOption('Room');
  for (const id of ['#jobOfferCb', '#jobConfirmedCb', '#jobRejectedCb', '#includeRoomUseCb'])
    await page.uncheck(id);
  await typeDate(page, '#inputDateFrom', '3 May 2077');
  await page.getByRole('button', { name: 'Use Types' }).click();
  await page.getByLabel('Set-up').check();
  await page.getByRole('heading', { name: 'Room plan' }).click();
  // With all three job states unticked their parameter is gone altogether, and the one use type
  // turns the empty `idroomusetypes=` into a list. Both dates read 03 because `requests` drops
  // month and year, so they need not be the same day.
  const filtered =
    'Rooms/Calendar/?idstock=2&idroomgroup=0&idroom=0&startdate=03&enddate=03&showroomuse=false&idroomusetypes[]=1';
  // The steps above may each send a request of their own; only the last one has to carry all the
  // filters.
  await expect.poll(() => asked.at(-1)).toBe(filtered);

  // Neither the other layout nor a text that is no date asks anything.
  asked.length = 0;
  await typeDate(page, '#inputDateTo', 'soon');
  await page.setViewportSize({ width: 800, height: 800 });
  await page.getByRole('button', { name: 'Filters' }).click();
  await select(page, 'Room').selectOption('Galerie');
  // The whole list is compared, so one request too many, from the text or from the new layout,
  // would fail here.
  await expect.poll(() => asked).toEqual([filtered.replace('idroom=0', 'idroom=11')]);

  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goBack();
  await band(page, 'Silvaner Room').waitFor();
  // The chosen view outlasts the way back, while the box unticked above is ticked again.
  expect([await chosenIn(page, 'View'), await page.isChecked('#jobOfferCb')]).toEqual(['Room', true]);
  await page.goForward();
  // The reload drops what the page holds in memory, so site and room have to be found again
  // without it.
  await page.reload();
  await band(page, 'Galerie').waitFor();
  expect([await chosenIn(page, 'Site'), await chosenIn(page, 'Room')]).toEqual(['Valbrune', 'Galerie']);
});

test('a phone shows the whole names of rooms, in two lines if need be, and the longest dates', async () => {
  const page = await openPage('/#/roomplan', { user: 'marie', size: 'small' });
  await page.setViewportSize({ width: 390, height: 800 });
  await typeDate(page, '#inputDateFrom', '28 mars 2070');
  await band(page, 'Riesling Room').waitFor();
  // `evaluateAll` does not wait and would pass on an empty page, hence the wait for a band before
  // it. A text wider than its box counts as cut; the input has no text content and is reported by
  // its id.
  const cut = page.locator('.bold[data-band] span, #inputDateFrom').evaluateAll((names) => {
    const isCut = ({ scrollWidth, clientWidth }: Element) => scrollWidth > clientWidth;
    return names.filter(isCut).map((name) => name.textContent || name.id);
  });
  expect(await cut).toEqual([]);
});

test('a failed load leaves the last plan under its own days, and quick changes end in the last', async () => {
  const page = await openPage('/#/roomplan', { mayFail: ['Rooms/'] });
  await band(page, 'Great Hall').waitFor();
  const firstDay = await days(page).first().innerText();
  await tellServer(page, 'fail=Rooms/Calendar');
  await typeDate(page, '#inputDateFrom', '3 May 2077');
  await page.getByRole('alert').getByText('500').waitFor();
  expect([await days(page).first().innerText(), await band(page, 'Great Hall').count()]).toEqual([
    firstDay,
    1,
  ]);

  // These requests get no answer at all, so those of the group are still open when the site
  // changes. The wait is set up together with the selection, since a request sent before it would
  // be missed.
  await tellServer(page, 'fail=Rooms/:silent');
  await Promise.all([
    page.waitForRequest(/FormData/),
    select(page, 'Room group').selectOption('Meeting rooms'),
  ]);
  await tellServer(page, 'fail=');
  await select(page, 'Site').selectOption('Valbrune');
  await band(page, 'Orangerie').waitFor();
  // The date whose load failed above still holds: the plan that finally comes is the one for it,
  // and the alert goes with the failure.
  await timeline(page).getByTitle('3 May 2077', { exact: false }).first().waitFor();
  expect(await page.getByRole('alert').count()).toBe(0);
});

test('the guest of a 6.5 wall page widens the days on a small screen, and scrolls to the end', async () => {
  const server = { api: '6.5', MultisiteEnabled: false };
  const page = await openPage('/V6.5/roomplan.html', { user: null, size: 'small', server });
  await band(page, 'Great Hall').waitFor();
  const asked = requests(page);
  expect(await widthOfDays(page)).toBe(60);
  await page.locator('[data-boundary="1"]').hover();
  const { x = 0, y = 0, width = 0 } = (await page.locator('[data-boundary="1"]').boundingBox()) ?? {};
  await page.mouse.down();
  // The button went down in the middle of the boundary, so the pointer travels 40 pixels, and the
  // day grows from 60 to 100.
  await page.mouse.move(x + width / 2 + 40, y, { steps: 3 });
  await page.mouse.up();
  expect(await widthOfDays(page)).toBe(100);
  await page.getByRole('button', { name: 'Wider days' }).tap();

  // Four drags of 260 pixels make 1040, nearly the whole of seven days at 150, so the plan is at
  // its end afterwards.
  for (let drag = 0; drag < 4; drag++) {
    await page.mouse.move(400, 600);
    await page.mouse.down();
    await page.mouse.move(140, 600, { steps: 2 });
    await page.mouse.up();
  }
  const lastDay = timeline(page).locator('.day:has([data-boundary="6"])');
  // The button has widened the days by half, from 100 to 150, which is added to the left edge of
  // the last day.
  const rightEdge = async () => Math.round((await lastDay.boundingBox())?.x ?? 0) + 150;
  await expect.poll(rightEdge).toBe(419);

  await page.getByRole('button', { name: 'Filters' }).tap();
  await select(page, 'Room').selectOption('Foyer');
  await band(page, 'Great Hall').waitFor(isGone);
  expect([hashOf(page), await rightEdge()]).toEqual(['#/room/3', 419]);
  // Recording began before the days were widened and dragged, so a single entry also shows that
  // neither of them asks the server.
  expect(asked).toEqual([expect.stringMatching(/idroom=3&.*showroomuse=true$/)]);
  expect(await page.getByText(/^(Site|Use Types|View Bookings)$/).count()).toBe(0);
});

test.each([
  ['roomplan', 'Roomplan module is not activated.'],
  ['obu', 'OBU module is not activated.'],
])('without its right %s says so and asks nothing', async (path, text) => {
  // Starting on the error screen keeps the recording free of requests that a plan would have sent
  // before it began.
  const page = await openPage('/#/error/notallowed', { user: 'tom' });
  const asked = requests(page);
  await visit(page, `/${path}`);
  await page.getByText(text).waitFor();
  expect([asked, await page.locator('main input').count()]).toEqual([[], 0]);
});

test('on the OBU screen a calendar narrows the plan, and an appointment leads to its job', async () => {
  const page = await openPage('/#/obu', { mayFail: ['Jobs/Details'] });
  const bar = (name: string | RegExp) => timeline(page).getByRole('button', { name }).first();
  await band(page, 'Events').waitFor();
  const asked = requests(page);
  await page.check('#showJobAppointments');
  await timeline(page).getByTitle('Event', { exact: true }).first().waitFor();

  // Neither the right button nor the end of a drag is a click.
  await bar('Music Festival').click({ button: 'right' });
  // Press and release fall on the same bar, a few pixels apart, which the browser itself reports
  // as a click; the plan has to tell it from a real one.
  await bar('Music Festival').hover();
  await page.mouse.down();
  await bar('Music Festival').hover({ position: { x: 9, y: 9 } });
  await page.mouse.up();
  await bar('Trade Week').click();
  await bar('Wine Days').waitFor(isGone);
  const [start, end] = await daysFromToday(page, 0, 14);
  const query = `Obus/Calendar/?startdate=${start}&enddate=${end}&showJobAppointments=true&idEventCalendar=`;
  // The first request comes from the tick box and the second from Trade Week. Had the right button
  // or the drag counted, one for Music Festival would stand between them.
  expect(asked).toEqual([`${query}0`, `${query}2`]);

  // An answer without the chosen calendar leaves the way back.
  await page.route(/Obus/, (route) => route.fulfill({ json: null }), { times: 1 });
  // This sends the one request that gets null for an answer; later ones reach the server again.
  await page.uncheck('#showJobAppointments');
  await page.getByText('No entries').waitFor();
  expect(await chosenIn(page, 'Events')).toBe('Valbrune Trade Week');
  await select(page, 'Events').selectOption('-');

  await tellServer(page, 'fail=Jobs/Details');
  await bar(/^\d\d-/).click();
  await page.getByRole('alert').getByText('500').waitFor();
  // The address may change only once the job's details have come, so a failure leaves the user on
  // the plan.
  expect(hashOf(page)).toBe('#/obu');
  await tellServer(page, 'fail=');
  // The same way by keyboard: Tab goes on from this bar to the next control, and Enter has to open
  // a job there.
  await bar('Music Festival').focus();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await page.waitForURL(/#\/project\/\d+\/job\/\d+$/);
});
