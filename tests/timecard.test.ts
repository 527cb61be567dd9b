/*
 * Clocks people in and out on the time card, the dashboard, the terminal and in a desktop host,
 * against a test server that can be told to fail, to delay or to stay silent. Most tests collect
 * the page's requests in a list that goes on filling, press buttons while a position or an answer
 * is held back, then let go and compare the list with the steps expected. Watchers and holds have
 * to be in place before the press they concern, or its request slips past. The labels follow the
 * language of the person signed in, such as French for marie and German for jonas.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { day } from '../demo/dates';
import { block, button, enter, field, isGone, pickHour, textBox, visit } from './support/find';
import { hashOf, openPage, tellServer, watchRequests } from './support/page';
import { allAnswered, changeAnswer, holdBack, loseAnswers } from './support/requests';
import { openTimeCard, posted, watchPosts } from './support/timecard';

const row = (page: Page, name: RegExp) => page.locator('.entry').filter({ hasText: name });
const dateBar = (page: Page) => page.locator('#divTimecardSelectDate').innerText();

/** The device tells its position when the test calls `window.answerPosition`. */
const holdPosition = (page: Page) =>
  page.evaluate(() => {
    // The page's own callbacks are kept until the test answers. `answerPosition` exists only once
    // the page has asked for a position, and a later question replaces it. An answer with `coords`
    // counts as found, any other as failed.
    navigator.geolocation.getCurrentPosition = (found, failed) => {
      const answerPosition = (answer: object) =>
        'coords' in answer
          ? found(answer as GeolocationPosition)
          : failed?.(answer as GeolocationPositionError);
      Object.assign(window, { answerPosition });
    };
  });
/**
 * Runs as a string in the page, where the function is a global that the test's types do not know.
 * The answer therefore has to survive `JSON.stringify`.
 */
const answerPosition = (page: Page, answer: object) =>
  page.evaluate(`answerPosition(${JSON.stringify(answer)})`);

test.each([
  ['6.7', '?d=…'],
  ['6.4', ''],
])('on a phone with %s a day is clocked, each step once', async (api, time) => {
  const page = await openTimeCard(api, { size: 'small' });
  const posts = watchPosts(page);
  // Starts from yesterday on purpose: the arrival has to bring the day back to today, which the
  // date bar shows further down.
  await button(page, 'Previous day').click();
  await row(page, /Standby/).waitFor();
  const yesterday = await dateBar(page);

  // Waits for the request from before the press, since one that has already gone out would not be
  // seen any more.
  const start = page.waitForRequest('**/StartWorkTrace');
  await button(page, 'Arrival').dblclick();
  expect((await start).postDataJSON()).toEqual({
    IdObject: expect.any(Number),
    IdTable: 20,
    IdTimeCardWorkType: 11,
    Lat: 0,
    Long: 0,
  });
  await page.getByText(/Current Recording: .* - On site/).waitFor();
  expect(await dateBar(page)).not.toBe(yesterday);

  await button(page, 'Exit').click();
  await button(page, 'Exit').waitFor({ state: 'detached' });
  expect(await posted(page, button(row(page, /Warehouse work/), 'Start'))).toEqual({
    ...{
      Caption: 'Warehouse work',
      ObjectCaption: '',
      IdTimeCardWorkType: 2,
      IdTable: 4,
      IdObject: 0,
      Comment: '',
    },
    ...{ PreCaption: '', Color: '#D9822B', IdT: -40, Lat: 0, Long: 0 },
  });
  await page.getByText('Current Recording: Warehouse').waitFor();
  await button(page, /^Departure/).click();
  // Switches off the recording that an arrival starts along with the work time. The first arrival
  // sent StartWorkTrace, and this next one sends StartWorkTime and brings no Exit button.
  await page.getByText('Start recording:').click();
  expect(await button(page, 'Exit').count()).toBe(0);
  await button(page, 'Arrival').click();
  await button(page, /^Departure/).waitFor();
  // Five requests for five steps: the double click on Arrival counts once, and the departure ends
  // the work time without a CloseWorkTrace of its own for the running recording.
  expect(posts).toEqual([
    'TimeCard/StartWorkTrace',
    expect.stringMatching(/^TimeCard\/CloseWorkTrace\?id=\d+$/),
    'TimeCard/StartWorkTrace',
    `TimeCard/CloseWorkTime${time}`,
    `TimeCard/StartWorkTime${time}`,
  ]);
});

test('who starts and ends a recording by keyboard hears of it, and goes on at its row', async () => {
  const page = await openTimeCard('6.7');
  const posts = watchPosts(page);
  const status = page.locator('.timeCard > [role=status]');
  const focused = page.locator(':focus');
  await button(row(page, /Warehouse work/), 'Start').press('Enter');
  await expect.poll(() => status.innerText()).toMatch(/^Started: .*Warehouse/);
  expect(await focused.innerText()).toBe('Exit');
  // The focused button must also have stopped being busy before Enter, so that the key is not
  // pressed while the start is still under way.
  await focused.and(page.locator('[aria-busy=false]')).press('Enter');
  await expect.poll(() => status.innerText()).toMatch(/^Ended: .*Warehouse/);
  // The focus has moved from the vanished Exit button to something in the row just ended. The `s`
  // flag lets the dot run across line breaks in its text.
  expect(await focused.innerText()).toMatch(/Warehouse.* - /s);
  expect(posts).toEqual([
    'TimeCard/StartWorkTrace',
    expect.stringMatching(/^TimeCard\/CloseWorkTrace\?id=\d+$/),
  ]);
});

test('the position goes along, its failure is a warning, and it clocks nobody after the log-out', async () => {
  const page = await openTimeCard('6.7', { user: 'marie' });
  const posts = watchPosts(page);
  // Without the recording the arrival is a StartWorkTime, whose position stands in the address
  // where the list of posts can show it.
  await page.getByRole('checkbox').uncheck();
  await holdPosition(page);
  await button(page, 'Arrivée').click();
  // The progress bar tells that the page is waiting for the position, so there is something to
  // answer.
  await page.getByRole('progressbar').waitFor();
  await answerPosition(page, { coords: { latitude: 47.5, longitude: -7.25 } });
  await button(page, /^Départ/).click();
  await answerPosition(page, { message: 'Denied' });
  await page.locator('.message.warning', { hasText: 'être déterminées. (Denied)' }).waitFor();

  // This arrival still waits for its position when anna signs in. The answer then comes too late
  // for marie and must not clock anna either.
  await button(page, 'Arrivée').click();
  const { authcode } = (await (await tellServer(page, 'signin=anna')).json()) as { authcode: string };
  await page.evaluate(`SignIn('${authcode}')`);
  await page.getByText('Anna Keller').first().waitFor();
  await answerPosition(page, { coords: { latitude: 1, longitude: 2 } });
  await visit(page, '#/timetracking');
  await button(page, 'Previous day').click();
  // Going to another page and loading another day gives a wrong third request time to appear
  // before the list is compared.
  await row(page, /Standby/).waitFor();
  // The denied position did not stop the departure; it went out without `lat` and `long`.
  expect(posts).toEqual(['TimeCard/StartWorkTime?d=…&lat=47.5&long=-7.25', 'TimeCard/CloseWorkTime?d=…']);
});

test('an arrival that waits on the dashboard holds the time card’s buttons too, and then shows there', async () => {
  const page = await openPage('/#/', { user: 'marie' });
  const posts = watchPosts(page);
  await holdPosition(page);
  await button(page, 'Arrivée').click();
  await button(page, 'Saisie des temps').click();
  // `force` skips Playwright's wait for a button that can be pressed, as this one is held while
  // the arrival from the dashboard waits. The press must come to nothing: one post is expected in
  // the end.
  await button(page.locator('#divQualifyActivity'), 'Arrivée').click({ force: true });
  const startsRecording = page.getByRole('checkbox');
  // The arrival has already been sent on its way with this choice, so the key must not change the
  // box until the step is done.
  await startsRecording.press('Space');
  expect(await startsRecording.isChecked(), 'what the arrival was sent with').toBe(true);
  await answerPosition(page, { coords: { latitude: 47.5, longitude: -7.25 } });
  await button(page, /^Départ/)
    .and(page.locator('[aria-busy=false]'))
    .waitFor();
  expect(posts).toHaveLength(1);
});

test.each([{ path: '/#/timetracking' }, { path: '/#/' }, { path: '/#/timetracking', isClocked: true }])(
  'who still taps at $path as the arrival becomes a departure stays at work',
  async (own) => {
    const page = await openPage(own.path, { user: 'marie', size: 'small' });
    const arrival = button(page, 'Arrivée');
    await arrival.waitFor();
    if (own.isClocked) {
      // A second page clocks the person first, so that this page's arrival meets a work time that
      // is already running. The button must turn into a departure there too.
      const terminal = await openPage('/#/timetracking', { user: 'marie', beside: page });
      await button(terminal, 'Arrivée').click();
      await button(terminal, /^Départ/).waitFor();
    }
    const posts = watchPosts(page);
    await tellServer(page, 'delay=400');
    // A handle stays with this one element, whereas the locator would look for the old label again
    // and lose the button as soon as it reads "Départ".
    const clock = await arrival.elementHandle();
    await arrival.tap();
    await clock?.evaluate(async (clock: HTMLElement) => {
      // Looks once per frame and clicks in the first one that shows the new label, sooner than
      // anybody could have read it. This click must not count. The loop ends only if the same
      // element changes its text.
      while (!clock.textContent.includes('Départ')) await new Promise(requestAnimationFrame);
      clock.click();
    });
    // A later, deliberate tap does count, which shows that the button is not simply dead. It is
    // the one CloseWorkTime in the list.
    await button(page, /^Départ/).tap();
    await arrival.waitFor();
    expect(posts).toEqual(['TimeCard/StartWorkTrace', 'TimeCard/CloseWorkTime?d=…']);
  },
);

test('who goes on before the answer is clocked by both buttons, the second with the time of its press', async () => {
  const page = await openTimeCard('6.7', { mayFail: ['CloseWorkTrace'] });
  const posts = watchPosts(page);
  const arrive = await holdBack(page, /StartWorkTrace/);
  // The arrival starts this one, which is another in the evening.
  const next = await page.locator('#divTimeTrackingWorkIconOpenWorkContainer b').innerText();
  await button(page, 'Arrival').click();
  // Asks for the very recording the arrival is starting, and then for another one by a double
  // click. While the answer is held back nothing more is sent, and afterwards the three presses
  // come to a single further StartWorkTrace.
  await button(row(page, RegExp(next)), 'Start').click({ force: true });
  await button(row(page, /Warehouse work/), 'Start').dblclick({ force: true });
  expect(posts).toHaveLength(1);
  arrive();
  await page.getByText('Current Recording: Warehouse').waitFor();

  await tellServer(page, 'fail=CloseWorkTrace');
  const refuse = await holdBack(page, /CloseWorkTrace/);
  await button(page, 'Exit').click();
  // Pressed while the end of the recording is unanswered, so the departure has to wait its turn,
  // and the double click must still give one departure.
  await button(page, /^Departure/).dblclick({ force: true });
  const pressed = await page.evaluate(() => Date.now());
  // Puts a gap between press and request. A time taken only when the request is sent would be at
  // least 50 milliseconds later than `pressed` and fail the comparison below.
  await page.waitForTimeout(50);
  const departure = page.waitForRequest(/CloseWorkTime/);
  refuse();
  const time = new URL((await departure).url()).searchParams.get('d') ?? '';
  expect(new Date(time).getTime()).toBeLessThanOrEqual(pressed);
  await button(page, 'Arrival').waitFor();
  // The refused end of the recording is reported once and does not keep the waiting departure from
  // being sent.
  expect(await page.getByText(/told to fail/).count(), 'the refusal of the first').toBe(1);
  expect(posts).toEqual([
    'TimeCard/StartWorkTrace',
    'TimeCard/StartWorkTrace',
    expect.stringMatching(/^TimeCard\/CloseWorkTrace/),
    'TimeCard/CloseWorkTime?d=…',
  ]);
});

test.each(['Exit', 'Departure'])(
  'who presses again as a start brings "%s" does not mean that',
  async (name) => {
    const page = await openTimeCard('6.7');
    const posts = watchPosts(page);
    await button(row(page, /Warehouse work/), 'Start').click();
    // The loop runs in the page, because a click sent from the test would arrive some frames
    // later. It hits the button in the first frame that has it, as a second press meant for Start
    // would.
    await page.evaluate(async (name) => {
      const find = () => [...document.querySelectorAll('button')].find((one) => one.innerText.includes(name));
      while (!find()) await new Promise(requestAnimationFrame);
      find()?.click();
    }, name);
    // Waits until the button has settled, so that a request caused by the early click would be in
    // the list by now.
    await button(page, RegExp(`^${name}`))
      .and(page.locator('[aria-busy=false]'))
      .waitFor();
    expect(posts).toHaveLength(1);
  },
);

test.each([
  { what: 'is sent before a log-out', isLogOut: true },
  { what: 'is not sent for the next person', isLogOut: false },
])('a departure that waits for another step $what', async ({ isLogOut }) => {
  const page = await openTimeCard('6.7', { mayFail: ['TimeCard'] });
  await button(page, 'Arrival').click();
  await button(page, 'Exit').and(page.locator('[aria-busy=false]')).waitFor();
  // Notes just the three steps in question, in the order in which they are sent; the function
  // gives undefined for other requests, and those do not show in the list.
  const steps = watchRequests(
    page,
    (request) => /CloseWorkTrace|CloseWorkTime|Logout/.exec(request.url())?.[0],
  );
  const answer = await holdBack(page, /CloseWorkTrace/);
  // The answer to this step is held back, so the departure pressed next has to queue behind it.
  await button(page, 'Exit').click();
  await button(page, /^Departure/).click({ force: true });
  if (isLogOut) {
    await button(page, 'Sign Out').click();
    answer();
    await expect.poll(() => hashOf(page)).toBe('#/login');
    // The log-out comes last: the departure still needs the session of the person who pressed it.
    await expect.poll(() => steps).toEqual(['CloseWorkTrace', 'CloseWorkTime', 'Logout']);
    return;
  }
  const { authcode } = (await (await tellServer(page, 'signin=marie')).json()) as { authcode: string };
  // Another person takes over without a log-out. The departure of the one before is dropped then,
  // as it would otherwise be booked for marie.
  await page.evaluate(`SignIn('${authcode}')`);
  await page.getByText('Marie').first().waitFor();
  answer();
  // That a request is missing can be told only after the open ones are answered; checked earlier,
  // the test would pass too soon.
  await allAnswered(page);
  expect(steps).not.toContain('CloseWorkTime');
});

test('a refused departure can be read, though the step before it went without a position', async () => {
  const page = await openTimeCard('6.7', { user: 'marie', mayFail: ['CloseWorkTime'] });
  await page.evaluate(() => {
    // Fails at once and at each call, so all the steps here go without a position, and each has a
    // warning that could push the refusal aside.
    navigator.geolocation.getCurrentPosition = (_found, failed) =>
      failed?.({ message: 'Denied' } as GeolocationPositionError);
  });
  await button(page, 'Arrivée').click();
  await page.getByText('(Denied)').waitFor();
  await tellServer(page, 'fail=CloseWorkTime');
  const exit = button(page, 'Quitter');
  await exit.and(page.locator('[aria-busy=false]')).waitFor();
  // Holds back the loading that follows the end of the recording. The refusal of the departure is
  // then on the screen before the day is loaded, and has to outlast it.
  const reload = await holdBack(page, /TimeCard\/Details/);
  await exit.click();
  await button(page, /^Départ/).click({ force: true });
  await page.getByText(/told to fail/).waitFor();
  reload();
  await exit.waitFor(isGone);
  await button(page, /^Départ/)
    .and(page.locator('[aria-busy=false]'))
    .waitFor();
  expect(await page.getByText(/told to fail/).count()).toBe(1);
});

test('an arrival that was clocked but does not show yet is not clocked once more', async () => {
  const page = await openTimeCard('6.7', { user: 'marie', mayFail: ['TimeCard/Details'] });
  const posts = watchPosts(page);
  const arrival = button(page, 'Arrivée');
  await arrival.waitFor();
  // The arrival itself succeeds and just the loading after it fails, so the page goes on showing
  // "Arrivée" although the work time runs.
  await tellServer(page, 'fail=TimeCard/Details');
  await arrival.click();
  await button(page, 'Essayer à nouveau').waitFor();
  // More than a second later the press can no longer pass for the second half of a double click,
  // and it still must not clock again.
  await page.waitForTimeout(1100);
  // Sends the event straight to the element, without Playwright's wait for the button to be ready
  // for a click.
  await arrival.dispatchEvent('click');
  await tellServer(page, 'fail=');
  await button(page, 'Essayer à nouveau').click();
  await button(page, /^Départ/).waitFor();
  expect(posts).toHaveLength(1);
});

test('a failed arrival can be read until the next one, also after the day has been loaded again', async () => {
  const page = await openTimeCard('6.7', { user: 'marie', mayFail: ['TimeCard'] });
  const failure = page
    .getByRole('alert')
    .getByText(/told to fail/)
    .first();
  const posts = watchPosts(page);
  await button(page, 'Arrivée').waitFor();
  // Covers the arrival and the loading of the day alike, so two failures come up together. The new
  // try clears the one of the loading; the one of the arrival has to stay.
  await tellServer(page, 'fail=TimeCard:502');
  await button(page, 'Arrivée').click();
  const retry = button(page, 'Essayer à nouveau');
  await retry.waitFor();
  await tellServer(page, 'fail=');
  await retry.click();
  await retry.waitFor(isGone);
  await failure.waitFor();
  // Trying again loads the day and does not repeat the arrival.
  expect(posts).toHaveLength(1);
  await button(page, 'Arrivée').click();
  await button(page, /^Départ/).waitFor();
  expect(await failure.count()).toBe(0);
});

test.each([
  ['#/timetracking', 'marie', 'Arrivée', /^Départ/],
  ['#/', 'marie', 'Arrivée', /^Départ/],
  ['#/project/9/job/1/timecard', 'anna', 'Arrival', /^Departure/],
])('after a time-out at /%s the next try waits for nothing', async (path, user, arrival, departure) => {
  // Opens a plain image first, so that the false clock is in place before the application's
  // scripts start and all their timers run on it.
  const page = await openPage('/icon.png', { user, mayFail: ['favicon'] });
  await page.clock.install();
  await page.goto(new URL(`/${path}`, page.url()).href);
  const person = page.locator('label', { hasText: 'Tom Berger' });
  if (user === 'anna') await person.click();
  const posts = watchPosts(page);
  await button(page, arrival).waitFor();
  await tellServer(page, 'fail=TimeCard:silent');
  // The request has to be out before the clock is moved, or the 15 seconds would pass without an
  // answer to wait for.
  await Promise.all([page.waitForRequest(/StartWorkTrace/), button(page, arrival).click()]);
  // Lets the page's timers run through 15 seconds at once, so the time-out comes without real
  // waiting.
  await page.clock.runFor(15_000);
  await page.getByRole('alert').waitFor();
  await tellServer(page, 'fail=');
  await page.clock.runFor(1000);
  if (user === 'anna') await person.click();
  await button(page, arrival).click();
  if (user === 'anna') await person.getByRole('img', { name: 'Departure' }).waitFor();
  else await button(page, departure).waitFor();
  // The silent request and the new try, which was not kept waiting behind the first.
  expect(posts).toHaveLength(2);
});

test.each(['timetracking', ''])(
  'an arrival at /#/%s whose answer is lost shows all the same',
  async (path) => {
    const page = await openPage(`/#/${path}`, { user: 'marie', mayFail: ['StartWorkTrace'] });
    // The server clocks the arrival and its answer does not reach the page. So the page can say no
    // more than that it may have been saved, and learns from the reloaded state that it was.
    await loseAnswers(page, /StartWorkTrace/);
    await button(page, 'Arrivée').click();
    await page.getByRole('alert').getByText("C'est peut-être enregistré malgré tout.").waitFor();
    await button(page, /^Départ/).waitFor();
  },
);

test('who signs out while an arrival waits for the position is clocked all the same', async () => {
  // The log-out may overtake the reload.
  const page = await openPage('/#/', { user: 'marie', mayFail: ['TimeCard/Details'] });
  const steps = watchRequests(page, (request) => /StartWorkTrace|Logout/.exec(request.url())?.[0]);
  await holdPosition(page);
  await button(page, 'Arrivée').click();
  // The log-out has to wait for the arrival, which in turn waits for the position. The double
  // click must not give a second Logout.
  await button(page, 'Déconnexion').dblclick();
  await answerPosition(page, { coords: { latitude: 47.5, longitude: -7.25 } });
  await expect.poll(() => hashOf(page)).toBe('#/login');
  await expect.poll(() => steps).toEqual(['StartWorkTrace', 'Logout']);
});

test.each([
  { path: '/#/', size: 'large', leave: 'Sign Out', login: '#/login' },
  { path: '/terminal.html', size: 'small', leave: 'User logoff', login: '#/tcalogin' },
] as const)('a log-out at $path waits for no reload, and the login tells of a failed step', async (own) => {
  const page = await openPage(own.path, { user: 'tom', size: own.size, mayFail: ['TimeCard'] });
  const step = button(page, /^Departure/);
  await step.waitFor();
  // The function that would let this answer go is not kept: the loading stays open to the end, and
  // a log-out that waited for it would never reach the login.
  await holdBack(page, /TimeCard\/Details/);
  const answerStep = await holdBack(page, /TimeCard\/CloseWorkTime/);
  // Comes after the Departure button is there, since the page needs a working answer to show it.
  await tellServer(page, 'fail=TimeCard:500');
  await step.click();
  await button(page, own.leave).click();
  answerStep();
  await expect.poll(() => hashOf(page)).toBe(own.login);
  await page.getByText(/told to fail/).waitFor();
});

test.each(['timetracking', ''])(
  'who was clocked elsewhere reads so at /#/%s, and can leave',
  async (path) => {
    const page = await openPage(`/#/${path}`, { user: 'marie' });
    await page.getByRole('checkbox').uncheck();
    // The first page was loaded before this one clocks the arrival, so it still offers "Arrivée".
    // Its press finds the work time running and must end in the departure button with a notice,
    // not in an error.
    const terminal = await openPage('/#/timetracking', { user: 'marie', beside: page });
    await button(terminal, 'Arrivée').click();
    await button(terminal, /^Départ/).waitFor();
    await button(page, 'Arrivée').click();
    await button(page, /^Départ/).waitFor();
    await page.getByText('Le temps de travail est déjà en cours.').waitFor();
  },
);

test.each(['timetracking', ''])(
  'a phone that lay open at /#/%s over the night books nothing of yesterday',
  async (path) => {
    const page = await openPage(`/index.html#/${path}`, { user: 'marie', phone: {}, size: 'small' });
    const posts = watchPosts(page);
    const arrival = button(page, 'Arrivée');
    await arrival.waitFor();
    await page.clock.install();
    // Moves the page to 7:00 tomorrow while it still shows today. The press may then only load the
    // new day.
    await page.clock.setSystemTime(day(1, '7:00'));
    const release = await holdBack(page, /TimeCard\/Details/);
    const asked = page.waitForRequest(/TimeCard\/Details/);
    await arrival.click({ force: true });
    // The time card asks for the new date by name, while the dashboard asks for its short form
    // without one.
    expect((await asked).url()).toContain(path ? `d=${day(1).slice(0, 10)}` : 'light=true');
    // Nothing was booked, and the button is gone until the new day is there, so a second press
    // cannot hit the old one.
    expect([posts, await arrival.count()]).toEqual([[], 0]);
    release();
    await arrival.waitFor();

    await Promise.all([page.waitForRequest(/TimeCard\/Details/), page.evaluate('phonePlatform.resume()')]);
    // The dashboard has no day to choose, so the rest concerns the time card alone.
    if (!path) return;
    await button(page, 'Jour précédent').click();
    const chosen = await dateBar(page);
    await page.clock.setSystemTime(day(2, '7:00'));
    await page.evaluate('phonePlatform.resume()');
    // A day that somebody chose stays through a change of date; only a page left on today moves
    // along.
    expect(await dateBar(page)).toBe(chosen);
  },
);

test('at the terminal an end is corrected, and the next person sees nothing of it', async () => {
  // The log-off may overtake the last reload.
  const page = await openPage('/terminal.html', {
    user: 'tom',
    size: 'small',
    mayFail: ['TimeCard/Details'],
  });
  await button(page, /^Departure/).click();
  const form = page.getByRole('dialog');
  await form.getByText('more than 24 hours').waitFor();
  const date = form.getByRole('textbox', { name: 'Date' });
  const proposed = await date.inputValue();
  await enter(form, 'Time', '');
  await button(form, 'Save').click();
  await form.getByText('Enter a time').waitFor();
  await enter(form, 'Date', day(-1).slice(0, 10));
  await textBox(form, 'Time').fill('17:30');
  // Filling in the time sets the date back to the proposed one at once, before the field is left,
  // and replaces the date typed just above.
  expect(await date.inputValue()).toBe(proposed);
  await enter(form, 'Date', day(5).slice(0, 10));
  await button(form, 'Save').click();
  await form.getByText('in the future').waitFor();
  await pickHour(page, 'Time', 1);
  expect(await date.inputValue()).toBe(proposed);
  const correction = page.waitForRequest(/force/);
  await button(form, 'Save').click();
  // The date is the proposed one, two days ago, and not the one five days ahead that was typed
  // before the hour was picked.
  expect((await correction).url()).toContain(`/TimeCard/CloseWorkTime/?d=${day(-2, '18:30')}.000&force=1`);

  // The log-off waits for an arrival that is slow to be answered.
  await button(page, 'Arrival').waitFor();
  const steps = watchRequests(page, (request) => /StartWorkTrace|Details|Logout/.exec(request.url())?.[0]);
  // The slow answer leaves time to press the log-off while the arrival is still open.
  await tellServer(page, 'delay=400');
  await button(page, 'Arrival').click();
  await button(page, 'User logoff').click();
  await expect.poll(() => hashOf(page)).toBe('#/tcalogin');
  await expect.poll(() => steps).toEqual(['StartWorkTrace', 'Details', 'Logout']);

  await tellServer(page, 'delay=0');
  // With null for a day the page has no rows of its own to show, so anything left from the person
  // before would stand out.
  await page.route(/TimeCard\/Details/, (route) =>
    route.fulfill({ contentType: 'application/json', body: 'null' }),
  );
  await page.getByLabel('User Name').fill('anna');
  await page.getByLabel('Password').fill('anna-2468');
  await page.keyboard.press('Enter');
  await block(page, 'Recordings').waitFor();
  expect(await page.locator('main').getByRole('button').count()).toBe(0);
});

test('on a 12-hour clock the suggested end says nothing about the one that is typed', async () => {
  const page = await openTimeCard('6.7', { user: 'clara' });
  const answer = { Success: false, DoEndDateCorrection: true };
  // The nearest 5:30 to the suggested 23:59 is in the morning, 5 hours 31 minutes later, against 6
  // hours 29 minutes back to the afternoon. Counted from the start at 8:00, the first 5:30 is PM,
  // and that is the one expected.
  const [WorkStart, WorkEnd] = [day(-1, '8:00'), day(-1, '23:59')];
  await changeAnswer(page, /TimeCard\/CloseWorkTime/, { ...answer, WorkStart, WorkEnd });
  await button(page, /^Arrival/).click();
  await button(page, /^Departure/).click();
  const time = field(page, 'ProposeTime');
  await time.fill('5:30');
  await page.keyboard.press('Tab');
  expect(await time.inputValue()).toBe('5:30 PM');
});

test('on a narrow terminal the day is whole, and each button has its word and is easy to hit', async () => {
  const page = await openPage('/terminal.html', { user: 'jonas', size: { width: 500, height: 800 } });
  await block(page, 'Aufzeichnungen').getByText('Hinzufügen').first().waitFor();
  // Content wider than its box would be cut off or need scrolling.
  expect(
    await page.locator('#divTimecardSelectDate').evaluate((day) => day.scrollWidth <= day.clientWidth),
  ).toBe(true);
  expect((await button(page, 'Abmelden').boundingBox())?.height).toBe(48);

  // The next tap is on its way there while the arrival is answered.
  const leave = button(page, 'Benutzer abmelden');
  // The box is compared as a whole, so neither place nor size may change when "Kommen" gives way
  // to "Gehen"; a tap already under way would miss otherwise.
  const place = await leave.boundingBox();
  await button(page, /^Kommen/).click();
  await button(page, /^Gehen/).waitFor();
  expect(await leave.boundingBox()).toEqual(place);
});

test('in the desktop program’s dashboard every control hands over its key and nothing else', async () => {
  const page = await openPage('/terminal.html', { desktopHost: { webapiclient: 'TCADashboard' } });
  const posts = watchPosts(page);
  await block(page, 'Outstanding qualifications').getByRole('button').last().click();
  await row(page, /Standby/).waitFor();
  const takeCalls = async () => {
    // `splice(0)` empties the host's list as it reads it, so each turn gets just the calls since
    // the one before.
    const calls = (await page.evaluate('desktopHost.calls.splice(0)')) as string[][];
    // The date goes first, as its digits would otherwise be taken for the id. Then the first run
    // of two or more digits becomes "id", while the single 1 in "1|||day" stays.
    return calls.map((call) =>
      call
        .join(' ')
        .replace(`${day(-1)}.000`, 'day')
        .replace(/\d{2,}/, 'id'),
    );
  };

  await page
    .locator('main section:not(:has(.pending)) button')
    .filter({ hasNotText: /^\s*Start\s*$/ })
    .evaluateAll((buttons) => buttons.forEach((one) => (one as HTMLElement).click()));
  // Rows of one kind give the same call once their ids are masked, so the set leaves one of each
  // to compare.
  const calls = [...new Set(await takeCalls())].map((call) => call.replace(/^ButtonClick /, ''));
  expect(calls.map((call) => call.replace(/ByRA 1\|\|\|\w+/, 'ByRA 1|||id')).sort()).toEqual([
    ...['ExpenseDelete id', 'ExpenseEdit id', 'ExpenseNew 1|||day'],
    ...[
      'QualiDay 1|||day',
      'QualiDelete id',
      'QualiEdit id',
      'QualiNew 1|||day',
      'QualiNew 1|||day|||Equipment check',
    ],
    ...['TemplatesEdit ', 'TraceDelete id', 'TraceEdit id', 'TraceNew 1|||day'],
    ...[
      'TraceNew 1|||day|||Drive to the customer',
      'TraceNew 1|||day|||Warehouse work',
      'TraceNewByRA 1|||id',
    ],
    ...['WorkTimeDelete id', 'WorkTimeEdit id', 'WorkTimeNew 1|||day'],
  ]);
  await row(page, /Standby/)
    .getByRole('button')
    .first()
    .dblclick();
  expect(await takeCalls()).toHaveLength(1);
  await Promise.all([page.waitForRequest(/TimeCard\/Details\?d=/), page.evaluate('RefreshContent()')]);
  // The desktop program does the work here: the page itself neither posts nor opens a form.
  expect([posts, await page.getByRole('dialog').count()]).toEqual([[], 0]);

  await page.getByRole('checkbox').uncheck();
  await button(page, 'Start work time').click();
  await button(row(page, /Warehouse work/), 'Start').click();
  await button(page, 'Exit').click();
  await button(page, /^End work time/).click();
  await button(page, 'Start work time').waitFor();
  expect(await takeCalls()).toEqual(
    ['WorkTimeStart', 'WorkTraceStart', 'WorkTraceEnd', 'WorkTimeEnd'].map(
      (key) => `PostAction ${key} 1|||id`,
    ),
  );
});

test('nothing acts on a day whose rows are not there', async () => {
  const page = await openTimeCard('6.7', { server: { fail: 'TimeCard' }, mayFail: ['TimeCard/Details'] });
  await page.getByRole('alert').getByText('Error 500').waitFor();
  // The first loading has failed, so there is no day yet. Going to another day must load it and
  // take the error away.
  await tellServer(page, 'fail=');
  await button(page, 'Previous day').click();
  await row(page, /Standby/).waitFor();
  expect(await page.getByRole('alert').count()).toBe(0);

  await button(page, 'Next day').click();
  await row(page, /Standby/).waitFor(isGone);
  const posts = watchPosts(page);
  const release = await holdBack(page, /TimeCard\/Details/);
  await button(page, 'Previous day').click();
  // The day shown and the day loaded differ while the answer is held back. Both buttons are
  // pressed by force and must neither post nor open a form.
  for (const name of ['Qualify Day', 'Add']) await button(page, name).first().click({ force: true });
  expect([posts, await page.getByRole('dialog').count()]).toEqual([[], 0]);
  release();
  await row(page, /Standby/).waitFor();
  const qualified = page.waitForRequest(/QualifyDay/);
  await button(page, 'Qualify Day').click();
  expect((await qualified).url()).toContain(`/Timecard/QualifyDay?d=${day(-1).slice(0, 10)}`);

  await tellServer(page, 'fail=Details');
  await button(page, 'Previous day').click();
  // The rows of the day before must not stand under the new date when its loading fails.
  await block(page, 'Recordings').waitFor(isGone);
  await tellServer(page, 'fail=');
  await button(page, 'Try again').click();
  await expect.poll(() => block(page, 'Outstanding qualifications').getByRole('button').count()).toBe(1);
  await tellServer(page, 'fail=Details');
  // This time the same day is loaded again. Its rows still belong to it, so they stay next to the
  // error.
  await page.evaluate('RefreshContent()');
  await button(page, 'Try again').waitFor();
  expect(await block(page, 'Recordings').count()).toBe(1);
});

test('somebody without a time card is told so, and nothing is asked', async () => {
  const page = await openPage('/#/projects', { user: 'olivia' });
  // Waits for the projects, so that the watch begins after the page has started up and covers just
  // the visit to the time card.
  await page.locator('[data-row]').first().waitFor();
  const requests = watchRequests(page, (request) => /api\.json\/timecard.*/i.exec(request.url())?.[0]);
  await visit(page, '#/timetracking');
  await page.getByText('No Time Card user!').waitFor();
  await button(page, 'Next day').click();
  expect(requests).toEqual([]);
});

test('6.1 has a calendar or a week strip, whose arrows leave the day alone', async () => {
  const page = await openTimeCard('6.1');
  const posts = watchPosts(page);
  await button(page, 'CheckIn').click();
  await button(page, 'CheckOut').waitFor();
  await button(page, 'Next month').click();
  await Promise.all([
    page.waitForRequest(/Details\?d=/),
    page.locator('[data-calendar-day]', { hasText: '15' }).click(),
  ]);
  expect(await page.locator('#spanCalendarDate').innerText()).toMatch(/^15 /);

  await page.setViewportSize({ width: 400, height: 800 });
  await page.locator('[aria-current=date]', { hasText: '15' }).waitFor();
  await page.locator('#divQualifyActivity[aria-busy=false]').waitFor();
  // Turns the strip without choosing a day. The recording added next is still saved for the 15th,
  // which its end proves.
  await button(page, 'Next week').click();
  await button(block(page, 'Recordings'), 'Add').click();
  const form = page.getByRole('dialog', { name: 'Trace' });
  // Start and end are still the same here, which the form refuses. Picking 10:00 as the start then
  // moves the end to 11:00.
  await button(form, 'Save').click();
  await form.getByText('The end date must exceed the start date.').waitFor();
  await pickHour(page, 'Start', 10);
  const { TraceEnd } = await posted(page, button(form, 'Save'));
  // The Swedish format writes year, month and day with hyphens before the time, so day and hour
  // can be checked without knowing the month.
  expect(new Date(String(TraceEnd)).toLocaleString('sv')).toMatch(/-15 11:00:00$/);
  await button(block(page, 'Recordings'), /10:00/).click();
  // Saving a recording that exists sends its ID along and goes to the same address as a new one.
  expect(await posted(page, button(form, 'Save'))).toMatchObject({ ID: expect.any(Number) });
  expect(posts).toEqual(['TimeCard/StartWorkTime', 'TimeCard/SaveWorkTrace', 'TimeCard/SaveWorkTrace']);
});
