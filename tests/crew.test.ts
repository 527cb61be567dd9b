/** The screen on which a leader clocks a job's crew. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { day } from '../demo/dates';
import type { TimeCardUser2Job } from '../src/timecard/records';
import { button, isGone, textBox, visit } from './support/find';
import { hashOf, openPage, tellServer, watchRequests } from './support/page';
import { changeAnswer, holdBack } from './support/requests';
import { posted, watchPosts } from './support/timecard';

/** One of a crew. */
const personOf = (page: Page, name: string) => page.locator('label', { hasText: name });

/** Gives the moment as the server gets it. */
async function enterEarlier(page: Page): Promise<string> {
  // The Swedish locale writes local time as year-month-day and a 24-hour clock, so cutting at 16
  // characters drops the seconds: "2024-05-03 14:07:31" gives the date 2024-05-03 and the time
  // 14:07. Shortly after midnight, going back 100 minutes lands on the day before, which is why
  // the date is filled in as well.
  const [date = '', time = ''] = new Date(Date.now() - 100 * 60_000)
    .toLocaleString('sv')
    .slice(0, 16)
    .split(' ');
  // Both languages are matched because one of the tests below works on a German screen.
  await page.getByRole('textbox', { name: /^(Date|Datum)/ }).fill(date);
  await page.getByRole('textbox', { name: /^(Time|Zeit)/ }).fill(time);
  // Leaving the field lets whatever listens for a change or a blur take the entry over before a
  // button is pressed.
  await page.keyboard.press('Tab');
  return `${date}T${time}:00.000`;
}

test('whoever comes back to a crew before the answer clocks nobody twice, and soon sees who is there', async () => {
  const page = await openPage('/#/project/1/job/1/timecard');
  const posts = watchPosts(page);
  const anna = page.locator('label', { hasText: 'Anna Keller' });
  // Selects Anna and presses a button, but returns while the answer is still under way. The hold
  // is set up before the click and the wait for the request starts together with it, so neither
  // can miss the request. Calling the returned function lets the answer through.
  const press = async (name: string, path: RegExp) => {
    await anna.click();
    const answer = await holdBack(page, path);
    await Promise.all([page.waitForRequest(path), button(page, name).click()]);
    return answer;
  };
  const arrive = await press('Arrival', /StartWorkTrace/);
  await visit(page, '#/activity');
  await page.getByRole('heading', { name: 'Activities' }).waitFor();
  await page.goBack();
  // The first arrival has been sent but not answered, and the screen was left and entered again in
  // between. This second press must therefore find out from something that outlives the screen
  // that Anna is already being clocked; the single post counted below proves it.
  await anna.click();
  await button(page, 'Arrival').click();
  arrive();
  // The picture in a row names what the person can do next: Departure for somebody who has
  // arrived, Arrival for somebody who has left.
  await anna.getByRole('img', { name: 'Departure' }).waitFor();
  await button(page, 'Arrival').waitFor(isGone);
  expect(posts).toHaveLength(1);

  const depart = await press('Departure', /CloseWorkTime/);
  await visit(page, '#/timetracking');
  // The pending departure is visible on another screen too, where the leader's own button is busy
  // until the answer comes.
  await button(page, /^Departure/)
    .and(page.locator('[aria-busy=true]'))
    .waitFor();
  // The people are there before the answer, and the screen only after it.
  const showJob = await holdBack(page, /Jobs\/Details/);
  await Promise.all([page.waitForResponse(/TimeCardUsers2JobList/), page.goBack()]);
  await Promise.all([page.waitForResponse(/CloseWorkTime/), depart()]);
  showJob();
  await anna.getByRole('img', { name: 'Arrival' }).waitFor();
});

test('a leader who signs out right after clocking a crew reads at the login what has failed', async () => {
  const page = await openPage('/#/project/9/job/1/timecard');
  const refused = { Success: false, Message: 'Not today' };
  // One answer is turned into the refusal and the rest stay as the server gives them, so a single
  // failure among two people has to be enough for a message.
  await changeAnswer(page, /StartWorkTrace/, refused, { times: 1 });
  const answer = await holdBack(page, /StartWorkTrace/);
  for (const name of ['Tom Berger', 'Nina Schäfer']) {
    await personOf(page, name).click();
    await button(page, 'Arrival').click();
  }
  await button(page, 'Sign Out').click();
  // Released after the press on Sign Out, so that the refusal arrives while the leader is already
  // on the way out and has to be carried over to the login.
  answer();
  await expect.poll(() => hashOf(page)).toBe('#/login');
  await page.getByText('Not today').waitFor();
});

test('a leader clocks a group in, and again only the one who was refused', async () => {
  const page = await openPage('/#/project/9/job/1/timecard', { size: 'small' });
  const posts = watchPosts(page);
  const person = (name: string) => page.locator('label', { hasText: name });
  const stagehands = page.getByRole('region', { name: 'Stagehand' });
  await person('Tom Berger').click();
  // Stefan is at work already, as his departure at the end shows, while Tom is still to arrive.
  // One selection goes in one direction, so choosing Tom takes the checkbox away from Stefan.
  expect(await person('Stefan Weber').getByRole('checkbox').count()).toBe(0);
  expect(await page.locator('h1 a').getAttribute('href')).toBe('#/project/1/job/1');

  const entered = await enterEarlier(page);
  await button(stagehands, 'Select all').click();
  expect(await posted(page, button(page, 'Arrival'))).toEqual({
    ...{ IdObject: expect.any(Number), IdTable: 20, IdTimeCardWorkType: 11, Lat: 0, Long: 0 },
    StartDate: entered,
  });
  await person('Eva Göppert').getByRole('alert').getByText('Work time is already recorded').waitFor();
  // Characters 11 to 16 of the moment are its time of day: "2024-05-03T14:07:00.000" gives
  // "14:07". The row of whoever was refused shows the time that was tried.
  expect(await person('Eva Göppert').innerText()).toContain(entered.slice(11, 16));
  await person('Tom Berger').getByRole('img', { name: 'Departure' }).waitFor();
  expect(await page.locator('label.selected').count()).toBe(0);

  // Leaving and coming back shows that the refusal is kept outside the screen and not lost with
  // it.
  await visit(page, '#/activity');
  await page.getByRole('heading', { name: 'Activities' }).waitFor();
  await page.goBack();
  await person('Eva Göppert').getByRole('alert').waitFor();

  // The time that was entered for her is there again, to be corrected.
  await person('Eva Göppert').click();
  const time = page.getByRole('textbox', { name: 'Time' });
  expect(await time.inputValue()).toBe(entered.slice(11, 16));
  await time.fill(new Date().toTimeString().slice(0, 5));
  // The second click of the pair must send nothing, which the count of posts at the end checks.
  await button(page, 'Arrival').dblclick();
  await person('Eva Göppert').getByRole('img', { name: 'Departure' }).waitFor();
  expect(await page.getByRole('alert').count()).toBe(0);
  await person('Stefan Weber').click();
  await button(page, /^Departure/).click();
  await person('Stefan Weber').getByRole('img', { name: 'Arrival' }).waitFor();
  // Four arrivals come from the group (Tom, Nina, Eva and Peter) and the fifth from Eva's second
  // try. A repeat for somebody who had succeeded, or a post for each half of the double click,
  // would make the list longer.
  expect(posts).toEqual([
    ...Array<string>(5).fill('TimeCard/StartWorkTrace'),
    'TimeCard/CloseWorkTime/?idtcu=8&force=1&d=…',
  ]);
});

test('while some of a crew are being clocked, the next ones are, each with their own time', async () => {
  const page = await openPage('/#/project/9/job/1/timecard');
  const hasArrived = (name: string) => personOf(page, name).getByRole('img', { name: 'Departure' });
  // Collects the start times in the order in which they are sent. Requests for which the callback
  // gives undefined leave no entry, or the comparison with exactly two times below would fail.
  const times = watchRequests(page, (request) =>
    request.url().includes('StartWorkTrace')
      ? (request.postDataJSON() as { StartDate: string }).StartDate
      : undefined,
  );
  // Just the first request is held, so Nina's, sent later, can be answered while Tom's is still
  // open.
  const answerTom = await holdBack(page, /StartWorkTrace/, { times: 1 });
  await personOf(page, 'Tom Berger').click();
  const entered = await enterEarlier(page);
  await button(page, 'Arrival').click();
  await personOf(page, 'Nina Schäfer').click();
  await button(page, 'Arrival').click();
  // The list that shows her was asked for before he is answered.
  await hasArrived('Nina Schäfer').waitFor();
  // Of a group that has partly come, the time of day would choose who is meant.
  await personOf(page, 'Eva Göppert').click();
  await button(page.getByRole('region', { name: 'Stagehand' }), 'Select all').click();
  // Tom is still unanswered and Nina has arrived, so selecting the whole group takes neither of
  // them.
  expect(await page.locator('label.selected').allInnerTexts()).toEqual(['Eva Göppert', 'Peter Wolf']);
  answerTom();
  await hasArrived('Tom Berger').waitFor();
  // The time entered for Tom goes with his request alone; Nina's must differ, or the entry would
  // have stayed in the bar for the next person.
  expect(times).toEqual([entered, expect.not.stringContaining(entered)]);
  // Tom's late answer redraws the list but must leave the selection made in the meantime as it is.
  expect(await page.locator('label.selected').count()).toBe(2);
});

test('who is tried again is clocked at the time that the bar shows, also beside somebody who comes now', async () => {
  const page = await openPage('/#/project/9/job/1/timecard', { mayFail: ['StartWorkTrace'] });
  await tellServer(page, 'fail=StartWorkTrace');
  const tom = personOf(page, 'Tom Berger');
  await tom.click();
  const entered = await enterEarlier(page);
  await button(page, 'Arrival').click();
  await tom.getByRole('alert').waitFor();
  expect(await tom.innerText()).toContain(entered.slice(11, 16));
  await tellServer(page, 'fail=');
  // Watching starts after the failed try, so the two times expected below belong to Tom's second
  // try and to Nina. The replacement cuts all up to the value and all from its closing quote on:
  // {"StartDate":"2024-05-03T14:07:00.000","Lat":0} leaves 2024-05-03T14:07:00.000.
  const times = watchRequests(page, (request) =>
    request.url().includes('StartWorkTrace')
      ? request.postData()?.replace(/.*"StartDate":"|".*/g, '')
      : undefined,
  );
  await tom.click();
  expect(await tom.innerText()).toContain('told to fail');
  // Once he is selected, the time he failed with moves from his row into the bar, where it can be
  // corrected; the reason for the failure stays in the row.
  expect(await tom.innerText()).not.toContain(entered.slice(11, 16));
  const time = textBox(page, 'Time');
  expect(await time.inputValue()).toBe(entered.slice(11, 16));
  await personOf(page, 'Nina Schäfer').click();
  const shown = await time.inputValue();
  // Nina has no failed time of her own, so with her in the selection the bar gives up Tom's. Both
  // must then be sent with one and the same moment.
  expect(shown).not.toBe(entered.slice(11, 16));
  await button(page, 'Arrival').click();
  await tom.getByRole('img', { name: 'Departure' }).waitFor();
  expect(times).toHaveLength(2);
  expect(new Set(times).size).toBe(1);
  expect(times).not.toContain(entered);
});

test('on a 12-hour clock the plan tells when somebody has left who forgot to say so', async () => {
  const page = await openPage('/#/project/9/job/1/timecard', { user: 'clara' });
  const time = textBox(page, 'Time');
  await personOf(page, 'Stefan Weber').click();
  await textBox(page, 'Date').fill(day(-1).slice(0, 10));
  // A bare 6 may mean morning or evening. On the day before both lie in the past, so the present
  // cannot decide between them and the planned times have to.
  await time.fill('6');
  await page.keyboard.press('Tab');
  expect(await time.inputValue()).toBe('6:00 PM');
});

test('who stands in two functions is under way in both, and leaves once', async () => {
  // A plain picture is opened first, so that the page has an origin to build the address from and
  // the route is in place before the crew's list is asked for.
  const page = await openPage('/icon.png', { mayFail: ['favicon'] });
  await page.route(/TimeCardUsers2JobList/, async (route) => {
    const response = await route.fetch();
    const people = (await response.json()) as TimeCardUser2Job[];
    const twice = people.filter(({ Name }) => Name === 'Julia Fischer');
    const other = {
      IdResourceFunctionAllocation: 999,
      ResourceFunction: 'Driver',
      IdResourceAllocation: 999,
    };
    // The copy keeps the person but gets another function and other allocation numbers, since the
    // later spread wins. Rows that are told apart by allocation thus still belong to one person.
    await route.fulfill({ response, json: [...people, ...twice.map((person) => ({ ...person, ...other }))] });
  });
  await page.goto(new URL('/#/project/9/job/1/timecard', page.url()).href);
  const posts = watchPosts(page);
  const answer = await holdBack(page, /CloseWorkTime/);
  const rows = personOf(page, 'Julia Fischer');
  await rows.first().click();
  await button(page, 'Departure').click();
  // These texts are read at once, without waiting, so both rows must change with the press itself.
  // The click on the other row below then selects nobody, because its person is already leaving.
  expect(await rows.allInnerTexts()).toEqual(Array(2).fill(expect.stringContaining('Departure …')));
  await rows.last().click();
  expect(await page.locator('label.selected').count()).toBe(0);
  answer();
  await rows.last().getByRole('img', { name: 'Arrival' }).waitFor();
  expect(posts).toHaveLength(1);
});

test('what fails for a crew moves no row, selects nobody, and is gone once a list shows them clocked', async () => {
  const mayFail = ['StartWorkTrace', 'TimeCardUsers2JobList'];
  const page = await openPage('/#/project/9/job/1/timecard', { user: 'jonas', size: 'small', mayFail });
  const nina = personOf(page, 'Nina Schäfer');
  // The offsets are measured within the page and do not change with scrolling, which is why the
  // scroll position is compared separately.
  const places = () =>
    page.locator('main label').evaluateAll((rows) => rows.map((row) => (row as HTMLElement).offsetTop));
  await nina.click();
  await enterEarlier(page);
  const [before, scrolled] = [await places(), await page.evaluate('scrollY')];
  const text = 'Zu dieser Zeit ist schon Arbeitszeit erfasst, oder der Einsatz ist noch nicht bestätigt. ';
  // The text is repeated to be far longer than a row on a small screen, where it would push the
  // rows below down if it were given room. Only the answer is altered: the server has recorded the
  // arrival, so the list loaded later shows her as arrived without another press.
  await changeAnswer(page, /StartWorkTrace/, { Success: false, Message: text.repeat(3) }, { times: 1 });
  // The list that would follow the arrival fails as well, so the refusal stays in view until the
  // list is asked for again.
  await tellServer(page, 'fail=TimeCardUsers2JobList:500');
  await button(page, 'Kommen').click();
  await nina.getByRole('alert').waitFor();
  await button(page, 'Erneut versuchen').waitFor();
  expect([await places(), await page.evaluate('scrollY')]).toEqual([before, scrolled]);
  expect(await page.locator('label.selected').count()).toBe(0);

  await tellServer(page, 'fail=');
  await button(page, 'Erneut versuchen').click();
  await nina.getByRole('img', { name: 'Gehen' }).waitFor();
  expect(await page.getByRole('alert').count()).toBe(0);
  expect(await places()).toEqual(before);
});

test('a crew whose time nobody has entered is clocked at the press, and sees the present until then', async () => {
  const page = await openPage('/#/project/9/job/1/timecard');
  await page.clock.install();
  const time = textBox(page, 'Time');
  // Asks the page for the time and not the test, because the clock installed above runs ahead in
  // the page alone.
  const present = () => page.evaluate(() => new Date().toLocaleString('sv').slice(0, 16).replace(' ', 'T'));
  await page.locator('label', { hasText: 'Tom Berger' }).click();
  await page.clock.runFor(240_000);
  expect(await time.inputValue()).toBe((await present()).slice(11));
  // Somebody may be turning the clock.
  const seen = await time.inputValue();
  await time.click();
  await page.getByRole('slider', { name: 'Hours' }).waitFor();
  await page.clock.runFor(240_000);
  expect(await time.inputValue()).toBe(seen);
  // The field still shows the time from four minutes ago, since it stood still while the picker
  // was open. Opening the picker enters nothing, so the moment of the press is what gets sent.
  const { StartDate } = await posted(page, button(page, 'Arrival'));
  expect(StartDate).toBe(`${await present()}:00.000`);
});

test('the bar that clocks a crew comes over nobody whom a finger is about to select', async () => {
  const page = await openPage('/#/project/1/job/1/timecard', { size: 'small' });
  const first = page.locator('label.selectable').first();
  await first.waitFor();
  // Probes the middle of the screen every 10 pixels and gives the rows that are topmost there; a
  // height of 667 makes 66 probes, from 0 to 650. A row that the bar covers completely would drop
  // out of the list.
  const rowsInReach = () =>
    page.evaluate(() => {
      const heights = Array.from({ length: innerHeight / 10 }, (_, index) => index * 10);
      const hit = heights.map((y) => document.elementFromPoint(innerWidth / 2, y)?.closest('label'));
      return [...new Set(hit)].map((label) => label?.innerText);
    });
  const before = await rowsInReach();
  await first.tap();
  await button(page, 'Arrival').waitFor();
  expect(await rowsInReach()).toEqual(before);
});

test('no row of a crew moves when the first person is selected', async () => {
  const page = await openPage('/#/project/1/job/1/timecard', { user: 'marie' });
  const julia = page.locator('label', { hasText: 'Julia Fischer' });
  const before = await julia.boundingBox();
  await page.locator('label', { hasText: 'Anna Keller' }).click();
  // This button appears with the selection, so the row is measured after the screen has changed.
  await button(page, 'Désélectionner tout').waitFor();
  expect(await julia.boundingBox()).toEqual(before);
});
