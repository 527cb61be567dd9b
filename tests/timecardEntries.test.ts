/*
 * Drives the entry forms of the time card in a browser page and checks both the body that Save
 * posts and what the page shows afterwards. A test opens the card for one API version, opens a
 * form through a list's Add button or an entry, types, and hands over to `save` or `remove`, which
 * wait until the form is gone. One pane locator serves all forms, so a form has to be closed
 * before the next one is opened. Some tests first change the demo data or a server answer and then
 * call RefreshContent, because the card is already on screen by then.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { day } from '../demo/dates';
import { block, button, enter, pickHour, textBox } from './support/find';
import { demoOf, openPage, tellServer } from './support/page';
import { changeAnswer } from './support/requests';
import { openTimeCard, posted, watchPosts } from './support/timecard';

/**
 * A locator is looked up anew at each use, so a `form` constant taken at the start of a test also
 * serves the forms that are opened later.
 */
const formOf = (page: Page) => page.locator('.pane');

/**
 * Returns the posted body only once the pane has gone, so that the next step cannot act on a form
 * that is still closing. A refused save keeps the pane open and would time out here, which is why
 * steps that expect a refusal click Save themselves.
 */
async function save(page: Page) {
  const body = await posted(page, button(formOf(page), 'Save'));
  await formOf(page).waitFor({ state: 'detached' });
  return body;
}

/**
 * The final count is read once and without retry, so the entry has to be off the list by the time
 * the pane has closed.
 */
async function remove(page: Page, name: string, entry: RegExp): Promise<void> {
  await button(block(page, name), entry).click();
  await button(formOf(page), 'Delete').click();
  await formOf(page).waitFor({ state: 'detached' });
  expect(await button(block(page, name), entry).count()).toBe(0);
}

/**
 * Playwright refuses to click a locator with several matches, hence the first one.
 */
const add = (page: Page, name: string) => button(block(page, name), 'Add').first().click();

test.each(['6.7', '6.4'])(
  '%s adds, edits and deletes a night’s recording, a qualification and a work time',
  async (api) => {
    const page = await openTimeCard(api);
    const form = formOf(page);
    // Both forms of the same moment: 6.4 gets the UTC instant, 6.7 the local time without a zone.
    // In a zone two hours ahead of UTC, 22:00 is sent as 20:00:00.000Z to the one and as
    // 22:00:00.000 to the other.
    const wire = (moment: string) => (api === '6.4' ? new Date(moment).toISOString() : `${moment}.000`);

    await add(page, 'Recordings');
    await form.getByLabel('Activity Type').selectOption('Project');
    // The keys go to whatever has the focus, so choosing Project must already have moved it to the
    // field that searches for one.
    await page.keyboard.type('-0001');
    await page.getByRole('option', { name: /-0001/ }).click();
    // Equal times give an entry of no length. Save must refuse it, keep the form open and mark the
    // end as invalid.
    await enter(form, 'Start', '22:00');
    await enter(form, 'End', '22:00');
    await button(form, 'Save').click();
    await form.locator('[data-serialize=TraceEnd][aria-invalid]').waitFor();
    // The window shrinks to the width of a phone while the form is half filled; the body below
    // proves that the start typed before survives this.
    await page.setViewportSize({ width: 420, height: 800 });
    // An end earlier than the start belongs to the next day: 22:00 to 04:00 runs from day 0 to day
    // 1.
    await enter(form, 'End', '04:00');
    const night = { TraceStart: wire(day(0, '22:00')), TraceEnd: wire(day(1, '4:00')) };
    expect(await save(page)).toEqual({
      IdTimeCardWorkType: 1,
      IdTable: 3,
      IdObject: 1,
      Comment: '',
      ...night,
    });
    // Only the type is changed here, so the night has to come back from the stored entry
    // unaltered, its end still on day 1.
    await button(page, /Set-up.*22:00/).click();
    await form.getByLabel('Assignment Type').selectOption('Driving');
    expect(await save(page)).toMatchObject({
      IdTimeCardWorkTrace: expect.any(Number),
      IdObject: 1,
      ...night,
    });
    await remove(page, 'Recordings', /Driving.*22:00/);

    // Nothing is typed before Save: the 45 minutes have to be in the form from the start.
    await button(page, /Equipment check/).click();
    expect(await save(page)).toMatchObject({
      IdTimeCardWorkType: 3,
      IdTable: 2,
      IdObject: 1,
      WorkingMinutes: 45,
    });
    await button(page, /Workshop/).click();
    await enter(form, 'Duration (Min)', '90');
    expect(await save(page)).toMatchObject({ ID: expect.any(Number), WorkingMinutes: 90 });
    await remove(page, 'Qualifications', /Workshop/);

    await add(page, 'Work time');
    await enter(form, 'Date', day(-1).slice(0, 10));
    // Noon of the day before collides with a work time that the card already holds. The form stays
    // open after the refusal, and the same entry is then corrected to 22:00.
    await enter(form, 'Start', '12:00');
    await button(form, 'Save').click();
    await form.getByText('overlaps another one').waitFor();
    await enter(form, 'Start', '22:00');
    await enter(form, 'End', '05:00');
    const shift = { WorkStart: wire(day(-1, '22:00')), WorkEnd: wire(day(0, '5:00')) };
    expect(await save(page)).toEqual({ IdTimeCardWorkTime: 0, ...shift });
    // Saved again without a change, to show that an entry across midnight keeps both of its dates
    // when it is read back into the form.
    await button(page, '22:00 - 05:00').click();
    expect(await save(page)).toMatchObject(shift);
    await remove(page, 'Work time', /22:00 - 05:00/);
  },
);

// The watch is planned from 19:00 to 23:00. In the first case only its start changes and the end
// stays at 23:00; in the second the end is typed before the start and must not be moved by it. A
// string as the result is the message of a refusal, as for 09:00 to 01:00 in 6.1.
test.each([
  ['6.4', /Night watch/, { Start: '17:30' }, ['17:30', '23:00']],
  ['6.5', 'Add', { End: '23:00', Start: '18:00' }, ['18:00', '23:00']],
  ['6.1', 'Add', { Start: '09:00', End: '01:00' }, 'The end date must exceed the start date.'],
] as const)('%s, "%s": Save takes the times as they were typed', async (api, opener, typed, result) => {
  const page = await openTimeCard(api);
  const watch = { Caption: 'Night watch', DateStart: day(0, '19:00'), DateEnd: day(0, '23:00') };
  await changeAnswer(page, /TimeCard\/Details/, { ResourceAllocations: [watch] });
  await block(page, 'Recordings').waitFor();
  await page.evaluate('RefreshContent()');
  await button(block(page, 'Recordings'), opener).first().click();
  const form = formOf(page);
  // `fill` does not leave the field, so the last time is still being edited when Save is clicked.
  // The times are filled in the order in which the case lists them.
  for (const [label, time] of Object.entries(typed)) await textBox(form, label).fill(time);
  if (typeof result === 'string') {
    await button(form, 'Save').click();
    await form.getByText(result).waitFor();
    return;
  }
  const { TraceStart, TraceEnd } = await save(page);
  // Compared as dates, because the versions write the same moment as different strings.
  expect([TraceStart, TraceEnd].map((moment) => new Date(String(moment)))).toEqual(
    result.map((time) => new Date(day(0, time))),
  );
});

// The prefix completes the names of the posted fields, such as WorkStart or TraceEnd.
test.each([
  ['6.7', 'Work time', 'Work'],
  ['6.7', 'Recordings', 'Trace'],
  ['6.3', 'Work time', 'Work'],
  ['6.1', 'Recordings', 'Trace'],
])('%s, "%s": a new entry of which only the start was typed lasts an hour', async (api, list, prefix) => {
  const page = await openTimeCard(api);
  const form = formOf(page);
  await add(page, list);
  await textBox(form, 'Date').fill(day(-9).slice(0, 10));
  // The start is typed twice, so the end has to follow the second entry as well: 9 gives 10:00,
  // and an hour after 18 must not remain.
  for (const text of ['18', '9']) {
    await textBox(form, 'Start').click();
    await page.keyboard.press('ControlOrMeta+A');
    await page.keyboard.type(text);
  }
  // Read while the cursor is still in Start, so the end has to follow the typing itself and not
  // the leaving of the field.
  expect(await textBox(form, 'End').inputValue()).toBe('10:00');
  const body = await save(page);
  const moments = ['Start', 'End'].map((part) => new Date(String(body[prefix + part])));
  expect(moments).toEqual([new Date(day(-9, '9:00')), new Date(day(-9, '10:00'))]);
});

test('a double click that enters a time selects all of it, whichever part it hits', async () => {
  const page = await openTimeCard('6.7');
  await add(page, 'Recordings');
  const start = textBox(formOf(page), 'Start');
  await start.dblclick({ position: { x: 42, y: 15 } });
  // A single digit replaces the whole time only if hours and minutes were both selected; it then
  // becomes 07:00.
  await page.keyboard.type('7');
  await page.keyboard.press('Tab');
  expect(await start.inputValue()).toBe('07:00');
});

test('on a 12-hour clock a working day is typed and corrected without AM and PM', async () => {
  const page = await openTimeCard('6.7', { user: 'clara' });
  const saved = async () => {
    const { TraceStart, TraceEnd } = await save(page);
    return [TraceStart, TraceEnd];
  };
  await add(page, 'Recordings');
  await textBox(formOf(page), 'Start').click();
  await page.keyboard.type('7:30');
  await page.keyboard.press('Tab');
  // Tab has moved the focus from Start to End. A bare 4 after a start of 7:30 is taken as 16:00.
  await page.keyboard.type('4');
  expect(await saved()).toEqual([`${day(0, '7:30')}.000`, `${day(0, '16:00')}.000`]);
  await button(block(page, 'Recordings'), /7:30/).click();
  // The end was 16:00, and 8 becomes 20:00 although 08:00 would also lie after the start.
  await textBox(formOf(page), 'End').fill('8');
  expect(await saved()).toEqual([`${day(0, '7:30')}.000`, `${day(0, '20:00')}.000`]);

  await add(page, 'Recordings');
  // 12a is midnight, the very start of the day, and 4:30 after it stays in the morning.
  await textBox(formOf(page), 'Start').fill('12a');
  await page.keyboard.press('Tab');
  await page.keyboard.type('4:30');
  expect(await saved()).toEqual([`${day(0)}.000`, `${day(0, '4:30')}.000`]);

  await add(page, 'Recordings');
  // 11p to 7 first gives a night from 23:00 to 07:00 of the next day. The bare 8 then moves the
  // start to 20:00, not to 08:00, and leaves the typed end alone.
  for (const [label, text] of [
    ['Start', '11p'],
    ['End', '7'],
    ['Start', '8'],
  ] as const)
    await enter(formOf(page), label, text);
  expect(await saved()).toEqual([`${day(0, '20:00')}.000`, `${day(1, '7:00')}.000`]);
});

test.each([
  ['6.7', 'Work time', 'Work'],
  ['6.4', 'Work time', 'Work'],
  ['6.7', 'Recordings', 'Trace'],
])('%s, "%s": a stored entry keeps its length behind its end, and may end in the night', async (...own) => {
  const [api, list, prefix] = own;
  const page = await openTimeCard(api);
  const card = demoOf(page).data.timeCards.of(1);
  const period = { start: day(0, '9:30'), end: day(0, '10:30') };
  // Empties the list in place, so that no other work time can overlap the ones saved below.
  // Without a card the optional calls do nothing, and the test would fail at the missing 09:30
  // entry.
  card?.workTimes.splice(0);
  card?.add(card.workTimes, period);
  card?.add(card.traces, { ...period, IdTimeCardWorkType: 1, IdTable: 3, IdObject: 1, Comment: '' });
  await block(page, list).waitFor();
  await page.evaluate('RefreshContent()');
  const form = formOf(page);
  const saved = async () => {
    const body = await save(page);
    return ['Start', 'End'].map((part) => new Date(String(body[prefix + part])));
  };

  await button(block(page, list), /09:30/).click();
  await textBox(form, 'Start').click();
  await page.keyboard.type('14:30');
  // The entry lasts an hour, from 9:30 to 10:30, so a start of 14:30 pushes the end to 15:30.
  expect(await textBox(form, 'End').inputValue()).toBe('15:30');
  expect(await saved()).toEqual([new Date(day(0, '14:30')), new Date(day(0, '15:30'))]);
  await button(block(page, list), /14:30/).click();
  await pickHour(page, 'End', 10);
  // An end of 01:30 lies before the start of 14:30 and therefore counts as day 1.
  expect(await saved()).toEqual([new Date(day(0, '14:30')), new Date(day(1, '1:30'))]);
});

test('a recording of a planned night ends in the same one of the two hours that October has', async () => {
  const page = await openTimeCard('6.4');
  // In Central European time the clocks go back at 01:00Z that night, so 00:30Z and 01:30Z both
  // read 02:30. The time shown cannot tell them apart; the saved end must still be the later one.
  // The case needs such a time zone to mean anything.
  const night = { TraceStart: '2026-10-24T20:00:00.000Z', TraceEnd: '2026-10-25T01:30:00.000Z' };
  const watch = { Caption: 'Night watch', DateStart: night.TraceStart, DateEnd: night.TraceEnd };
  await changeAnswer(page, /TimeCard\/Details/, { ResourceAllocations: [watch] });
  await block(page, 'Recordings').waitFor();
  await page.evaluate('RefreshContent()');
  await button(block(page, 'Recordings'), /Night watch/).click();
  await enter(formOf(page), 'Date', '2026-10-24');
  expect(await save(page)).toMatchObject(night);
});

test.each([
  ['6.7', 'Recordings', 'Trace'],
  ['6.3', 'Work time', 'Work'],
])(
  '%s, "%s": an entry of 26 hours shows the date of its end, and only what is typed changes',
  async (...own) => {
    const [api, list, prefix] = own;
    const page = await openTimeCard(api);
    const wire = (moment: string) => (api === '6.3' ? new Date(moment).toISOString() : `${moment}.000`);
    const card = demoOf(page).data.timeCards.of(1);
    // The seconds, 10 and 59, do not appear among the typed times. They show whether an untouched
    // moment is sent as it was stored or rebuilt from the fields.
    const period = { start: day(0, '7:10').replace(/00$/, '10'), end: day(1, '9:00').replace(/00$/, '59') };
    card?.add(card.workTimes, period);
    card?.add(card.traces, { ...period, IdTimeCardWorkType: 1, IdTable: 3, IdObject: 1, Comment: '' });
    await block(page, list).waitFor();
    await page.evaluate('RefreshContent()');
    const open = () => button(block(page, list), /07:(10|25)/).click();
    const form = formOf(page);

    await open();
    expect(await save(page)).toMatchObject({
      [`${prefix}Start`]: wire(period.start),
      [`${prefix}End`]: wire(period.end),
    });
    await open();
    // With an end date of its own the end does not follow the start: it keeps even its 59 seconds,
    // while the typed start gets none.
    await textBox(form, 'Start').fill('07:25');
    expect(await save(page)).toMatchObject({
      [`${prefix}Start`]: wire(day(0, '7:25')),
      [`${prefix}End`]: wire(period.end),
    });
    await open();
    // Moving the start by a day takes the end date along, from day 1 to day 2. Only the day of the
    // month is looked for, as the field has its own way of writing dates.
    await textBox(form, 'Date').fill(day(1).slice(0, 10));
    expect(await textBox(form, 'End Date').inputValue()).toContain(String(new Date(day(2)).getDate()));
    await textBox(form, 'End Date').fill(day(1).slice(0, 10));
    await textBox(form, 'End').fill('17:00');
    expect(await save(page)).toMatchObject({ [`${prefix}End`]: wire(day(1, '17:00')) });
  },
);

test('a new recording is marked, and not the rows of the next day that is looked at', async () => {
  const page = await openPage('/#/timetracking', { size: 'small' });
  const marked = page.locator('.justSaved');
  await add(page, 'Recordings');
  await button(formOf(page), 'Save').click();
  await marked.getByText('Set-up').waitFor();
  await button(page, 'Previous day').click();
  // Standby shows that the previous day has arrived; a count taken earlier could pass on a list
  // that is still empty.
  await page.getByText('Standby').waitFor();
  expect(await marked.count()).toBe(0);
});

test('a recording started from further down the page is marked and comes into view', async () => {
  const page = await openPage('/#/timetracking', { size: 'small' });
  const start = button(block(page, 'Recordings'), 'Start').last();
  await start.evaluate((element) => element.scrollIntoView());
  await start.click();
  await page.locator('.justSaved').first().waitFor();
  const end = button(block(page, 'Recordings'), 'Exit');
  const header = await page.locator('header').first().boundingBox();
  // The running entry must lie below the page header and not behind it. A missing header gives
  // NaN, which no number exceeds, so the check then fails.
  await expect.poll(async () => (await end.boundingBox())?.y).toBeGreaterThan(header?.height ?? NaN);
});

test('an expense is an amount or a distance', async () => {
  const page = await openPage(`/#/timetracking/${Date.parse(day(3, '14:00'))}`);
  const form = formOf(page);
  const posts = watchPosts(page);
  await add(page, 'Travel Expenses');
  // The refused amount stays in the form: after the change to Hotel it is still there, written as
  // 14,000.00.
  await enter(form, 'Costs', '14000');
  await button(form, 'Save').click();
  await form.locator('[data-serialize=Costs][aria-invalid]').waitFor();
  await form.getByLabel('Travel Expenses Type').selectOption('Hotel');
  expect(await textBox(form, 'Costs').inputValue()).toBe('14,000.00');
  await form.getByLabel('Travel Expenses Type').selectOption('Own car');
  // For the own car the same field holds kilometres: 120 x 0.30 € is 36.00 €. The body then
  // carries Distance and no Costs.
  await enter(form, 'Costs', '120');
  expect(await form.locator('output').innerText()).toBe('km x 0.30 € = 36.00 €');
  const shared = { Comment: '', WorkingDay: `${day(3)}.000`, IdProject: 0 };
  expect(await save(page)).toEqual({
    IdTimeCardExpense: 0,
    IdTimeCardExpenseType: 3,
    Distance: 120,
    ...shared,
  });

  await button(page, /Own car/).click();
  // The 120 kilometres must not turn into an amount of 120, so the costs start at 0.
  await form.getByLabel('Travel Expenses Type').selectOption('Other');
  expect(await save(page)).toEqual({
    IdTimeCardExpense: expect.any(Number),
    IdTimeCardExpenseType: 4,
    Costs: 0,
    ...shared,
  });
  await remove(page, 'Travel Expenses', /Other/);
  expect(posts.at(-1)).toMatch(/^TimeCard\/DeleteExpense\/\d+$/);
});

test('no entry is saved without its choices, and a retired type stays', async () => {
  const page = await openTimeCard('6.5', { server: { fail: 'GetFormData' }, mayFail: ['GetFormData'] });
  const form = formOf(page);
  await button(page, 'Previous day').click();
  await button(page, /Standby/).click();
  await form.getByRole('alert').waitFor();
  // Without its choices the form offers no Save, since it could otherwise post an entry with a
  // missing type.
  expect(await button(form, 'Save').count()).toBe(0);
  await tellServer(page, 'fail=');
  await button(form, 'Try again').click();
  expect(await form.locator('option:checked').first().innerText()).toBe('Standby');

  await tellServer(page, 'fail=GetFormData');
  // Changing the type asks for the choices again. As that fails, Save disappears and Cancel is the
  // way out.
  await form.getByLabel('Assignment Type').selectOption('Workshop');
  await button(form, 'Save').waitFor({ state: 'detached' });
  await button(form, 'Cancel').click();

  // This version offers no travel.
  await tellServer(page, 'fail=');
  await button(page, /Own car/)
    .first()
    .click();
  expect(await save(page)).toMatchObject({ IdTimeCardExpenseType: 3, Costs: expect.any(Number) });
});
