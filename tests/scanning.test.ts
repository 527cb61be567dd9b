/*
 * Plays whole scanning sessions in a browser: loading, unloading, check-out and check-in, with
 * questions, refusals and lost connections in between. Codes are typed as a scanner would type
 * them, and the tests compare the text on the screen with the transactions and paths that were
 * sent. The collectors for these must be started before the action that they are to see. An open
 * question holds up the codes behind it, which wait for the answer or are named as not completed
 * when their screen is left.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { day } from '../demo/dates';
import type { PhonePlatform } from '../src/platform/phone';
import { press, visit } from './support/find';
import { hashOf, openPage, tellServer } from './support/page';
import { holdBack, watchPaths } from './support/requests';
import {
  field,
  hasFocus,
  jobs,
  savedSession,
  scan,
  scanWithoutPauses,
  shows,
  watchTransactions,
} from './support/scanning';

/**
 * As text, because the requests carry it so, and toEqual tells '5' from 5.
 */
const idJob = String(jobs.toLoad.IdJob);
const loadLocation = `/#/load/job/${idJob}`;
/**
 * What the loading transactions have in common. The tests spread it and add the barcode or the
 * ids, the quantity and, for an answer, the status.
 */
const load = { eTransactionType: 1, IdJobs: [idJob], IdStockItem2JobCase: 0 };

/**
 * The table appears only once the list has been read, so this is the point from which a test can
 * rely on the screen.
 */
const hasList = (page: Page) => page.getByRole('table', { name: 'Item Name' }).waitFor();
/** What a question, a refusal or a failure says, with the scan that it means. */
const tells = (page: Page, text: string) => page.getByRole('alert').filter({ hasText: text }).waitFor();
/** The band that flashes at a booking, and the row that it tints. */
const signs = (page: Page) => page.locator('.flash, .counted').allInnerTexts().then(inOneLine);
/**
 * Joins the cells of a row with single blanks, so that a text such as ' 12\n11  XLR ' is compared
 * as '12 11 XLR', whatever the layout.
 */
const inOneLine = (texts: string[]) => texts.map((text) => text.trim().replace(/\s+/g, ' '));
const counter = (page: Page) => page.locator('output').textContent();

test('a job is loaded from the start screen, past every question, and checked out', async () => {
  const page = await openPage('/#/barcodescan');
  const reads = watchPaths(page, /Load\/(Allow|List)/);
  const sent = watchTransactions(page);
  await field(page).waitFor();
  await scan(page, '116-053');
  // The job's code comes while the item's code is still being refused. It has to wait for the Ok
  // and then open the question on how to proceed.
  await scan(page, `J${idJob}`);
  // A refusal stays until it is read, and says which code it means.
  await tells(page, '116-053 This barcode is outside the scope of the current operation.');
  await press(page, 'Ok');
  await shows(page, 'How do you wish to proceed?');
  await press(page, 'Load Job');
  await hasList(page);
  expect(await savedSession(page)).toEqual({
    ...{ DisplayMode: 0, ShowItems: 0, IdFlighCase: 0, IdJobs: [idJob], LoadTyp: 1, IdProject: 0 },
  });

  // The quantity starts at 1. The button 10 leads from there to 10, not to 11, and 1 then adds
  // one, which gives the 11 that is booked below.
  await press(page, '10', '1');
  await scan(page, '116-053');
  await shows(page, '11 / 12 XLR cable 10 m');
  await page.getByRole('row', { name: '12 11 XLR cable 10 m' }).waitFor();
  // The first text is that of the band, which shows up without words here; the second is the row
  // with 12 wanted and 11 loaded.
  expect(await signs(page)).toEqual(['', '12 11 XLR cable 10 m']);
  // Order and number both count: one request for permission, then two for the list, which differ
  // only in how they write the job.
  expect(reads).toEqual([
    `Load/Allow/?idjobs=${idJob}`,
    `Load/List?idjobs=${idJob}&unload=0&displaymode=0&showitems=0&idcase=0`,
    `Load/List?idjobs[]=${idJob}&unload=0&displaymode=0&showitems=0&idcase=0`,
  ]);
  // Rescind turns the quantity negative and 1 takes it one further, from -1 to -2. Of the 11
  // loaded, 9 are left.
  await press(page, 'Settings', 'Rescind', '1');
  await scan(page, '116-053');
  await shows(page, '9 / 12 XLR');
  // A click on the pressed button ends the rescinding, so that the next quantity is positive
  // again.
  await page.getByRole('button', { name: 'Rescind', pressed: true }).click();
  await press(page, '10');
  await scan(page, '116-053');
  // 9 and 10 make 19, more than the 12 that are wanted, so the app asks. After a No nothing is
  // booked and the quantity stays at 10 for another try.
  await press(page, 'No');
  await expect.poll(() => counter(page)).toBe('10');
  await scan(page, '116-053');
  await press(page, 'Yes');
  await shows(page, '19 / 19 XLR');
  // Sent once for the scan that ends with No and once for the one that ends with Yes. The Yes then
  // raises the wanted number to 19 in a transaction of its own, and only after that the booking is
  // repeated with a status.
  const tooMany = { ...load, Barcode: '116-053', Quantity: 10 };
  expect(sent.splice(0)).toEqual([
    { ...load, Barcode: '116-053', Quantity: 11 },
    { eTransactionType: 1, IdJobs: [idJob], Barcode: '116-053', Quantity: -2 },
    tooMany,
    tooMany,
    {
      eTransactionType: 6,
      IdJobs: [idJob],
      IdStockType: 53,
      IdStocktype2JobGroup: expect.any(Number),
      Quantity: 19,
    },
    { ...tooMany, eTransactionStatus: 8 },
  ]);

  // A pick by hand is booked by the ids of type and device, without a barcode. The Yes sends two
  // more transactions, the second of which repeats the booking with a barcode of null.
  await press(page, 'Settings', 'Load manually');
  await page.getByRole('searchbox').fill('Aurel 8');
  await press(page, 'Aurel 8 loudspeaker', 'Aurel 8 loudspeaker #3 (D000103)', 'Yes');
  await shows(page, '1 / 4 Aurel 8');
  expect(sent.splice(0)).toEqual([
    { ...load, IdStockType: 1, IdStockItem: 3, Quantity: 1 },
    { eTransactionType: 12, IdStockItem: 3 },
    expect.objectContaining({ ...load, eTransactionStatus: 6, Barcode: null, Message: expect.any(Object) }),
  ]);

  // All six are scanned in one go, and the answers below follow in the order of the questions: No
  // for D000104, a transfer for D000105, loading as an item for D000106, Ok for D002701 and Light
  // for 116-052. The last code repeats the first, which is loaded by then.
  await scan(page, 'D000104', 'D000105', 'D000106', 'D002701', '116-052', 'D000104');
  await press(page, 'No');
  await page.getByLabel('Unload/cancel Device on another Job').check();
  await press(page, 'Finalize');
  await page.getByRole('radiogroup', { name: '#6' }).getByLabel('Load as Item').check();
  await press(page, 'Finalize', 'Ok', 'Light');
  await shows(page, 'Aurel 8 loudspeaker #4 is already loaded.');
  // A refusal neither flashes the band nor tints a row.
  expect(await signs(page)).toEqual([]);
  await press(page, 'Ok');
  // Each transaction shrinks to its type and the first of status, barcode and flag that it has.
  // '1,D000105' is thus a scan, '2,128' an unloading with a flag, and '1,5' the answer with its
  // status.
  expect(
    sent
      .splice(0)
      .map((request) =>
        [
          request.eTransactionType,
          request.eTransactionStatus ?? request.Barcode ?? request.eActivityFlag,
        ].join(),
      ),
  ).toEqual(
    '1,D000104 1,7 1,D000105 2,128 1,5 1,D000106 1,5 1,D002701 1,4 1,116-052 1,3 1,D000104'.split(' '),
  );

  // What is scanned behind a container goes into it, and behind a desk counts for it, however early it comes.
  await scan(page, 'C000001', '107-022', 'C000001', 'C000002', 'D001501', 'D001701', '107-022', '116-054');
  await tells(page, 'C000001 Assign items to the Transport Container?');
  await press(page, 'Yes');
  await tells(page, 'C000002 The following Items');
  await press(page, 'Finalize');
  await tells(page, '107-022 This Item was not booked as a Linked Associated Item.');
  await press(page, 'Ok');
  await page.getByRole('row', { name: '2 1 Network cable' }).waitFor();
  await press(page, 'Finalize', 'Ok');
  await shows(page, '2 / 2 Network cable');
  // An id of 0 stands for no case, so only a truthy one adds the words.
  const place = ({ IdStockItem2JobCase: inCase }: (typeof sent)[number]) => (inCase ? ' in case' : '');
  // What was answered in a question has no barcode and is written as quantity and type, such as '2
  // of 9'. The first 107-022, between the two scans of C000001, goes into the case; the second,
  // behind the desks, does not.
  expect(
    sent
      .splice(0)
      .map(
        (request) => `${request.Barcode ?? `${request.Quantity} of ${request.IdStockType}`}${place(request)}`,
      ),
  ).toEqual([
    ...['C000001', '107-022 in case', 'C000001 in case', 'C000002', '1 of 26 in case', '2 of 9 in case'],
    ...['D001501', 'D001701', '107-022', '116-054', '1 of 15', '1 of 17', '2 of 54'],
  ]);

  // The code of the job that is open leads to its check-out instead of loading it again.
  await scan(page, `J${idJob}`);
  await page.getByLabel('Check out').check();
  await page.getByLabel('Include Expendable Items').check();
  await page.getByLabel('Print Delivery Note').check();
  await press(page, 'Finalize');
  await shows(page, 'Some items are still missing.');
  await press(page, 'Ok');
  // A check-out that is refused leaves the session in place, so that the user can choose another
  // option. Only the successful one further down clears it.
  expect(await savedSession(page)).not.toBeNull();
  await page.getByLabel('Option').selectOption({ label: 'Job for the missing items' });
  const date = day(9).slice(0, 10);
  await page.locator('#inputFinishDialogTimePicker').fill(date);
  await press(page, 'Finalize');
  await page.getByRole('row', { name: /Out .* Reading hall/ }).waitFor();
  // The first transaction, which the scan of the job's code caused, is left out. The date goes out
  // as milliseconds times 10000 plus a fixed offset: 1970-01-01 gives 621355968e9 itself, and each
  // day after it adds 864e9.
  await expect
    .poll(() => sent.slice(1))
    .toEqual([
      { IdJobs: [idJob], eTransactionType: 3, eActivityFlag: 1024 },
      {
        IdJobs: [idJob],
        eTransactionType: 3,
        eActivityFlag: 1028,
        Additional: Date.parse(date) * 1e4 + 621355968e9,
      },
      { IdJobs: [idJob], eTransactionType: 7 },
    ]);
  expect(await savedSession(page)).toBeNull();
});

test('two jobs of a project are unloaded on a phone, with a reload halfway, and checked in', async () => {
  const [pier, office] = jobs.toUnload;
  // In the order in which the jobs are ticked below. toEqual compares arrays by position, so a
  // swap would fail.
  const IdJobs = [pier.IdJob, office.IdJob];
  const page = await openPage('/V6.4/#/unload/project', { size: 'small' });
  const sent = watchTransactions(page);
  await page.getByRole('searchbox').fill('regatta');
  await page.getByRole('link', { name: 'Harbour regatta' }).click();
  await page.getByLabel('Pier stage').waitFor();
  // Nothing is chosen yet, so the choice comes again.
  await page.reload();
  await page.getByLabel('Pier stage').check();
  await page.getByLabel('Race office').check();
  await press(page, 'Select');
  await hasList(page);
  const longName = page.getByRole('cell', { name: 'Wireless receiver, 2 channels' });
  // Text that is wider than its cell makes scrollWidth larger than clientWidth, so 0 means that
  // the whole name is to be seen.
  expect(await longName.evaluate((cell) => cell.scrollWidth - cell.clientWidth), 'cut off').toBe(0);

  await scan(page, 'D005001');
  const hours = page.getByLabel('Current Operating Hours');
  // The field comes filled with the last reading. The bounds and the sums below are built on it,
  // so the test doesn't depend on a certain number.
  const last = Number(await hours.inputValue());
  // The phone's keyboard would cover the question.
  expect(await hasFocus(page)).toBe(true);
  // Each of these must be refused with its message and left standing as typed. The button 10 can't
  // add to them either: '12.5' stays '12.5' and doesn't become 22.5.
  for (const [text, problem] of [
    ['15x', 'Enter a whole number.'],
    ['12.5', 'Enter a whole number.'],
    ['', 'Enter a whole number.'],
    ['-5', 'Enter 0 or more.'],
  ] as const) {
    await hours.fill(text);
    await press(page, '10', 'Finalize');
    await shows(page, problem);
    expect(await hours.inputValue()).toBe(text);
  }
  // The scan is still the latest transaction, so none of the wrong readings was sent.
  expect(sent.at(-1)?.Barcode).toBe('D005001');
  await hours.fill('1');
  // While the answer is held back, the press on 100 falls into the time in which the reading is
  // being sent. It must not count, which is why the field still says 1 afterwards.
  const release = await holdBack(page, /Load\/Process/);
  await press(page, 'Finalize', '100');
  release();
  await shows(page, `The last reading was ${last}.`);
  await press(page, 'Ok');
  expect(await hours.inputValue()).toBe('1');
  await hours.fill(String(last));
  // Each press adds 100, so a last reading of 1500 would be sent as 1700. The Yes belongs to the
  // question that follows the booking and opens the service form.
  await press(page, '100', '100', 'Finalize', 'Yes');
  expect(sent.at(-1)).toEqual({
    eTransactionType: 8,
    Quantity: last + 200,
    IdStockItem: expect.any(Number),
    IdJobs,
  });

  const name = page.getByLabel('Name', { exact: true });
  expect(await name.inputValue()).toBe('Unloading Service Charge');
  await name.fill('');
  await press(page, 'Save');
  await page.locator('[data-serialize=Caption].input-error').waitFor();
  expect(await hasFocus(page)).toBe(true);
  await name.fill('Oil change');
  // The file exists only in memory; one byte is enough for an upload.
  await page
    .locator('#divLoadAttachmentBlock')
    .setInputFiles({ name: 'later.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('x') });
  // The wait is set up before the press, as the request could otherwise be gone before anyone
  // listens.
  const service = page.waitForRequest('**/Services/Save');
  await press(page, 'Save');
  // Two jobs are being unloaded, but the service names just the one that the device came from.
  expect((await service).postDataJSON()).toEqual({
    ...{ IdStockTypeServiceType: 2, IdStockTypeDamagedCause: 11, Caption: 'Oil change', Quantity: 1 },
    ...{ IdStockType: 50, IdStockItem: expect.any(Number), IdJobSource: pier.IdJob },
  });
  // The photo is refused at first, and a code that is scanned under its pane waits.
  await shows(page, 'An error occurred during upload.');
  // The code has to outlast the failed upload. It is booked when the second try has closed the
  // pane, which the count of the next line shows.
  await scan(page, 'D000701');
  await press(page, 'Try again');
  await shows(page, '1 / 3 Aurel sub 15');

  await page.reload();
  await hasList(page);
  // count looks just once, so the list must be there before its absence means something.
  expect(await page.getByText('Beer garden').count()).toBe(0);
  await scan(page, 'C000003', 'D001502', 'D001702');
  await press(page, 'Unload Content');
  await page.getByRole('row', { name: 'Stage box 32 in 16 out #2' }).waitFor();
  await press(page, 'Finalize', 'References quick unload');
  await shows(page, '2 / 2 Network cable');
  // The quick unload goes by ids and quantity. Those that depend on the demo data are only
  // required to be numbers, while the zeros are exact.
  expect(sent.at(-1)).toEqual({
    ...{
      eTransactionType: 2,
      eTransactionStatus: 0,
      IdJobs,
      IdStockItem2JobCase: 0,
      eActivityFlag: 1,
      Quantity: 2,
    },
    ...{
      IdStockType2JobParent: expect.any(Number),
      IdStockItem2JobParent: 0,
      IdStockType2Job: expect.any(Number),
    },
    ...{ IdStockType: 54, IdStockItem: 0, IdStockItem2Job: 0 },
  });

  await press(page, 'Settings', 'Finalize');
  await page.getByLabel('Check in', { exact: true }).check();
  await page.getByLabel('Option').selectOption({ label: 'Book the rest at once' });
  await page.getByLabel('Update Check-In date').check();
  await press(page, 'Finalize');
  await page.getByRole('row', { name: /In .* Race office/ }).click();
  expect(sent.at(-1)).toEqual({ IdJobs, eTransactionType: 4, eActivityFlag: 2049 });
  await shows(page, 'has been returned.');
  // After the check-in there is nothing left to scan for, and the field is gone.
  expect(await field(page).count()).toBe(0);
});

test('50 codes on a slow line arrive once each and in order, also with a question in their midst', async () => {
  const page = await openPage(`/#/load/job/${jobs.withEverything.IdJob}`);
  await hasList(page);
  // The delay is set after the list has come, so that it slows only what the test is about.
  await tellServer(page, 'delay=300');
  const sent = watchTransactions(page);
  const codes = Array.from(
    { length: 50 },
    (_, index) => ['116-053', '116-052', '107-022'][index % 3] as string,
  );
  // The sixth code is a device that raises a question; the others are plain items that are booked
  // without one.
  codes[5] = 'D000104';
  await scan(page, ...codes.slice(0, 25));
  // Neither a code nor its Enter presses the button that has the focus.
  await page.getByRole('button', { name: 'Yes' }).focus();
  await scan(page, ...codes.slice(25));
  // Six codes have been sent, the last of them being the one in question, and 50 - 6 = 44 are
  // left.
  await shows(page, 'Waiting: 44');
  expect(sent).toHaveLength(6);
  await press(page, 'No');
  // The answer and the 44 codes make 45 more requests. At 300 ms each, one after the other, they
  // need over 13 seconds, hence the long timeout.
  await expect.poll(() => sent.length, { timeout: 50_000 }).toBe(51);
  // The answer No is a transaction with a barcode of null, right behind the sixth code. toSpliced
  // puts it there in a copy and leaves codes as it is.
  expect(sent.map(({ Barcode }) => Barcode)).toEqual(codes.toSpliced(6, 0, null as never));
  expect(await hasFocus(page)).toBe(true);
});

test('a broken line halts the queue at its code, and codes that are left behind are named', async () => {
  // The list fails first: without it there is no field to scan into, only the button to try again.
  const page = await openPage(loadLocation, { server: { fail: 'Load/List' }, mayFail: ['Load/'] });
  const sent = watchTransactions(page);
  await page.getByRole('button', { name: 'Try again' }).waitFor();
  expect(await field(page).count()).toBe(0);
  await tellServer(page, 'fail=Load/Process:offline');
  await press(page, 'Try again');
  await hasList(page);

  // Cancel gives up the first code alone. The second then meets the same broken line, is sent
  // again once the line is back, and the third follows. This is why 116-053 stands twice in the
  // list below and D000101 once.
  await scan(page, 'D000101', '116-053', '107-022');
  await tells(page, 'D000101');
  await tells(page, 'It may have been saved all the same.');
  await press(page, 'Cancel');
  await tells(page, '116-053');
  await tellServer(page, 'fail=');
  await press(page, 'Try again');
  await shows(page, '1 / 6 LED PAR');
  expect(sent.map(({ Barcode }) => Barcode)).toEqual(['D000101', '116-053', '116-053', '107-022']);

  await scan(page, 'D000103', 'D000102');
  await shows(page, 'Transfer it?');
  // Only the part behind the # changes, so the browser keeps the page and, with it, the codes that
  // are still waiting.
  await page.goto(page.url().replace(/\d+$/, String(jobs.withEverything.IdJob)));
  await shows(page, 'These scans were not completed: D000103, D000102');
  await shows(page, 'You are currently loading another Job.');
  await press(page, 'No');
  await hasList(page);
  // No leads back to the job that was open. The fifth transaction is D000103, whose question was
  // left unanswered; D000102 was not sent at all.
  expect([hashOf(page), sent.length]).toEqual([`#/load/job/${idJob}`, 5]);
});

test('no code is lost to a list that is late, to a pick, or to the other hand', async () => {
  const page = await openPage('/#/barcodescan');
  const sent = watchTransactions(page);
  await field(page).waitFor();
  await scanWithoutPauses(page);
  const sendList = await holdBack(page, /Load\/List/);
  // Half a code is typed on the start screen and the rest on the job's screen. Both halves must
  // still meet as 116-053.
  await page.keyboard.type('116-');
  await visit(page, `/load/job/${idJob}`);
  await page.getByRole('button', { name: 'Scan', exact: true }).waitFor();
  await scan(page, '053', '107-022');
  await shows(page, 'Waiting: 2');
  sendList();
  await shows(page, '1 / 6 LED PAR');

  // From 1 the button leads to 2, and the pick by hand uses it up: it is booked as '2 53', and the
  // counter is back at 1 at the end.
  await press(page, '1', 'Manual');
  const sendDevices = await holdBack(page, /Items\/DeviceList/);
  await page.getByRole('searchbox').fill('XLR cable 10');
  await press(page, 'XLR cable 10 m');
  await scan(page, 'D000104');
  sendDevices();

  await page.keyboard.type('D000101');
  // The Enter that ends a code arrives while Yes has the focus. It must complete D000101 and not
  // answer the question about D000104.
  await page.getByRole('button', { name: 'Yes' }).focus();
  await page.keyboard.press('Enter');
  await shows(page, 'Waiting: 1');
  // The second click of the pair falls on what comes after the question and must change nothing
  // there.
  await page.getByRole('button', { name: 'No', exact: true }).dblclick();
  await shows(page, '2 / 4 Aurel 8');
  expect(await counter(page)).toBe('1');
  expect(sent.map(({ Quantity, Barcode, IdStockType }) => `${Quantity} ${Barcode ?? IdStockType}`)).toEqual([
    '1 116-053',
    '1 107-022',
    '2 53',
    '1 D000104',
    '1 1',
    '1 D000101',
  ]);
});

test('a code that is booked after its screen was left shows as soon as the user is back', async () => {
  const page = await openPage(loadLocation);
  await hasList(page);
  const answer = await holdBack(page, /Load\/Process/);
  // Both run together, so that the booking is certain to be on its way before the screen is left.
  await Promise.all([page.waitForRequest(/Load\/Process/), scan(page, '107-022')]);
  await visit(page, '#/barcodescan');
  await page.getByRole('table', { name: 'Load/Unload' }).waitFor();
  await page.goBack();
  await hasList(page);
  // The list has been read again before the booking is answered. The row can show the 1 only if
  // the late answer still reaches the new screen.
  answer();
  await page.getByRole('row', { name: '6 1 LED PAR' }).waitFor();
});

test('codes wait for the session of the job that was tapped, which tells its name', async () => {
  const page = await openPage('/#/load/job');
  const sent = watchTransactions(page);
  const job = page.getByRole('link', { name: 'Reading hall' });
  // Read before the click, as the link goes away with the list of jobs.
  const name = (await job.textContent()) ?? '';
  await scanWithoutPauses(page);
  const admit = await holdBack(page, /Load\/Allow/);
  // The codes must come while the permission is pending, so the test first makes sure that it has
  // been asked for.
  await Promise.all([page.waitForRequest(/Load\/Allow/), job.click()]);
  await scan(page, 'D000101', '116-053');
  admit();
  await shows(page, '1 / 12 XLR');
  await page.reload();
  await hasList(page);
  await page.getByText(name, { exact: true }).waitFor();
  // Nine characters of the name are enough, which leaves the title free to shorten the rest.
  expect(await page.title()).toMatch(new RegExp(`${name.slice(0, 9)}.* Load Job$`));

  await visit(page, `/load/job/${jobs.withEverything.IdJob}`);
  await shows(page, 'You are currently loading another Job.');
  // With the focus on No, the Enter of the next scan could send the user back. The code has to
  // wait for the answer and then count for the new job.
  await page.getByRole('button', { name: 'No', exact: true }).focus();
  await scan(page, '107-022');
  await shows(page, 'Waiting: 1');
  await press(page, 'Yes');
  await shows(page, /^1 \/ \d+ LED PAR/);
  expect(await page.getByText(name, { exact: true }).count()).toBe(0);
  expect(sent.map(({ Barcode }) => Barcode)).toEqual(['D000101', '116-053', '107-022']);
});

test('the scan behind a saved service scrolls nothing away', async () => {
  // The window is so low that scrolling to a row would show in scrollY.
  const page = await openPage(loadLocation, { size: { width: 390, height: 480 } });
  await hasList(page);
  await scan(page, 'D000104');
  await press(page, 'Yes', 'Save');
  await hasList(page);
  await scan(page, '107-022');
  await page.getByRole('row', { name: '6 1 LED PAR' }).waitFor();
  expect(await page.locator('.justSaved').count()).toBe(0);
  expect(await page.evaluate(() => scrollY)).toBe(0);
});

test('on a phone the list keeps its place, however long the name of what was scanned', async () => {
  const page = await openPage(loadLocation, { size: 'small' });
  const top = () => page.getByRole('table').evaluate((table) => table.getBoundingClientRect().top);
  await hasList(page);
  const before = await top();
  await scan(page, '116-054');
  await shows(page, '1 / 2 Network cable on drum, 50 m');
  // The comparison is exact, so a name that breaks into a second line and pushes the table down
  // fails here.
  expect(await top()).toBe(before);
  await scan(page, 'C000001');
  await press(page, 'Yes');
  await shows(page, 'Container open');
  expect(await top()).toBe(before);
});

test('codes that the login keeps from their session are named there', async () => {
  const page = await openPage('/#/load/job', { mayFail: ['400', '401', 'common/logout'] });
  const job = page.getByRole('link', { name: 'Reading hall' });
  await job.waitFor();
  await scanWithoutPauses(page);
  // With these values the session counts as ended, and the token that could renew it is refused.
  // The next request therefore leads to the login.
  await page.evaluate(() => Object.assign(localStorage, { validUntil: '1', refreshToken: 'refused' }));
  const refuse = await holdBack(page, /token/);
  // The codes are to come after the request for a token and before its refusal.
  await Promise.all([page.waitForRequest(/token/), job.click()]);
  await scan(page, 'D000101', '116-053');
  refuse();
  await page.getByLabel('Password').waitFor();
  await shows(page, 'These scans were not completed: D000101, 116-053');
});

test.each([
  ['lead/create', 'Save'],
  ['activity', 'Add', 'Save'],
])('what was not completed covers no button of the next screen on a phone, %s', async (path, ...names) => {
  const page = await openPage(loadLocation, { size: 'small' });
  await hasList(page);
  await scan(page, 'D000103', 'D000101');
  await shows(page, 'Waiting: 1');
  await visit(page, path);
  // A click waits until its target is not covered by anything else, so a message on top of the
  // button would fail the test here.
  await press(page, ...names);
  await shows(page, 'These scans were not completed: D000103, D000101');
});

test('a code counts wherever it is typed, and what it is typed into keeps its value', async () => {
  const page = await openPage(`/#/unload/job/${jobs.toUnload[1].IdJob}`);
  const sent = watchTransactions(page);
  await hasList(page);
  await scanWithoutPauses(page);
  await press(page, 'Settings');
  const display = page.getByLabel('Display');
  await display.click();
  // The choice is made by keyboard, so this Enter belongs to the list of options. Afterwards the
  // focus must be back where codes are typed.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect.poll(() => display.inputValue()).toBe('1');
  expect(await hasFocus(page)).toBe(true);

  await scan(page, 'D005001');
  const hours = page.getByLabel('Current Operating Hours');
  await hours.fill('1525');
  // A code of digits alone looks just like a reading. The field gets back its 1525, and the code
  // waits behind the question.
  await scan(page, '4012345');
  await shows(page, 'Waiting: 1 (4012345)');
  expect(await hours.inputValue()).toBe('1525');
  await press(page, 'Cancel', 'Ok', 'Settings', 'Finalize');

  await page.getByLabel('Check in', { exact: true }).check();
  const option = page.getByLabel('Option');
  const chosen = await option.inputValue();
  await option.focus();
  // A list of options jumps to the entry that begins with a typed letter, so a code could change
  // the choice unnoticed.
  await scan(page, 'B000102');
  await press(page, 'Menu');
  // Here the Enter of the code would follow the link and leave the screen.
  await page.getByRole('link', { name: 'Dashboard' }).focus();
  await scan(page, 'D000103');
  await shows(page, 'Waiting: 2 (B000102, D000103)');
  expect(await option.inputValue()).toBe(chosen);
  expect(sent.map(({ Barcode }) => Barcode)).toEqual(['D005001', '4012345']);
});

test('codes wait in sight while jobs are ticked, and a reading is typed where the question is', async () => {
  const [, { IdJob, Project }] = jobs.toUnload;
  const page = await openPage(`/#/unload/project/${Project.IdProject}`);
  const sent = watchTransactions(page);
  await page.getByLabel('Race office').check();
  await scanWithoutPauses(page);
  await scan(page, 'D005001');
  await shows(page, 'Waiting: 1 (D005001)');
  const answer = await holdBack(page, /Load\/Process/);
  await press(page, 'Select');
  await hasList(page);
  // The question comes in the midst of the next code.
  await page.keyboard.type('116-');
  answer();
  const hours = page.getByLabel('Current Operating Hours');
  await hours.waitFor();
  // The first half was typed before the question took the focus, the second half after it.
  // Together they must give 116-052, with nothing left in the reading.
  await scan(page, '052', 'D000702');
  await shows(page, 'Waiting: 2 (116-052, D000702)');
  await page.keyboard.type('1540');
  expect(await hours.inputValue()).toBe('1540');
  await press(page, '10');
  // The digits replace the 1550 that the button has made of 1540; otherwise they would be added to
  // its end.
  await page.keyboard.type('1560');
  await press(page, 'Finalize');
  await expect.poll(() => sent[1]).toMatchObject({ eTransactionType: 8, Quantity: 1560, IdJobs: [IdJob] });
});

test('what is typed outside of the field shows there, and a button that is pressed meanwhile takes nothing from it', async () => {
  const page = await openPage(loadLocation);
  const sent = watchTransactions(page);
  await hasList(page);
  await scanWithoutPauses(page);
  await field(page).blur();
  await page.keyboard.type('116-');
  expect(await field(page).inputValue()).toBe('116-');
  await press(page, '10');
  await page.keyboard.type('0');
  await page.getByRole('button', { name: '1', exact: true }).hover();
  // The 5 is typed while the mouse button is down, when the focus could have moved to the button.
  // The code still comes out as 116-053, and 10 plus 1 gives the quantity of 11.
  await page.mouse.down();
  await page.keyboard.type('5');
  await page.mouse.up();
  await scan(page, '3');
  await shows(page, '11 / 12 XLR');
  expect(sent).toEqual([{ ...load, Barcode: '116-053', Quantity: 11 }]);
});

test('waiting codes and an open service form outlast a login', async () => {
  const page = await openPage(loadLocation);
  const sent = watchTransactions(page);
  // In one step: the list's reload would otherwise meet the ended session first, and take the button away.
  async function endSessionAndPress(name: string): Promise<void> {
    const button = page.getByRole('button', { name, exact: true });
    // A trial goes through the checks of a click without clicking, so the button is known to be
    // ready for the step below.
    await button.click({ trial: true });
    await button.evaluate((element: HTMLElement) => {
      localStorage.removeItem('refreshToken');
      localStorage.setItem('lastUseTime', '1');
      element.click();
    });
  }
  async function signIn(): Promise<void> {
    await page.getByLabel('Password').fill('anna-2468');
    await press(page, 'Login');
  }
  await hasList(page);
  await scan(page, 'D000104', '116-053', 'D000103', '107-022');
  await press(page, 'Yes');
  await page.getByLabel('Name', { exact: true }).fill('Rattles');
  // An option in a closed list doesn't count as visible, so the wait is for it to be attached.
  await page.getByLabel('Cause').locator('option').first().waitFor({ state: 'attached' });
  // The save meets the ended session. After the login the form must come back with what was typed,
  // and is saved by a second press.
  await endSessionAndPress('Save');
  await signIn();
  expect(await page.getByRole('textbox', { name: 'Name', exact: true }).inputValue()).toBe('Rattles');
  await press(page, 'Save');

  await shows(page, 'Transfer it?');
  await endSessionAndPress('No');
  await signIn();
  await tells(page, 'D000103');
  // The answer No did not get through before the login, so only the three scans are counted. It
  // follows with Try again, as the null in the last list.
  expect(sent).toHaveLength(3);
  await press(page, 'Try again');
  await shows(page, '1 / 6 LED PAR');
  expect(sent.map(({ Barcode }) => Barcode)).toEqual(['D000104', '116-053', 'D000103', null, '107-022']);
});

test('the settings outlast a reload, and the information mode opens what it is given', async () => {
  const page = await openPage(loadLocation);
  const reads = watchPaths(page, /Load\/List/);
  await hasList(page);
  await scan(page, 'C000001');
  await press(page, 'Yes', 'Settings');
  await page.getByLabel('Display').selectOption({ label: 'Content Flightcase' });
  await page.getByLabel('Show Devices').check();
  await page.reload();
  await hasList(page);
  // The id of the open container is kept as well, which is any number but 0.
  expect(reads.at(-1)).toMatch(/displaymode=4&showitems=1&idcase=[1-9]/);
  await press(page, 'Settings', 'Close Container');
  // With the container closed, the display that needs one falls back to 0, while the choice to
  // show devices stays.
  await expect.poll(() => reads.at(-1)).toMatch(/displaymode=0&showitems=1&idcase=0/);

  await press(page, 'Service');
  await scan(page, '116-053');
  await page.getByRole('textbox', { name: 'Quantity' }).waitFor();
  await press(page, 'Back');
  await scan(page, 'nothing');
  // Its repair would be stored for no item.
  await tells(page, 'nothing Unknown barcode: nothing');
  expect(await page.getByRole('button', { name: 'Save' }).count()).toBe(0);
  await press(page, 'Ok');
  await scan(page, 'J1');
  await tells(page, 'J1 This barcode is outside the scope of the current operation.');
  await press(page, 'Ok', 'Settings', 'Info');
  // The unknown code halts the queue until its Ok. The next one opens the page of item 53, and the
  // third is left behind and named.
  await scan(page, 'nothing', '116-053', '107-022');
  await shows(page, 'The barcode was not found. Barcode: nothing');
  await press(page, 'Ok');
  await shows(page, 'These scans were not completed: 107-022');
  expect(hashOf(page)).toBe('#/items/53');
});

test('the phone app scans with its camera, in the pick lists too', async () => {
  // The camera gives this same code at each scan. It is refused among the jobs to unload, opens
  // its job among those to load, and leads to the check-out once the job is open.
  const page = await openPage('/#/unload/project', { size: 'small', phone: { barcode: `J${idJob}` } });
  await press(page, 'Scan Barcode');
  await shows(page, 'This barcode is outside the scope');
  await visit(page, '/load/job');
  await page.getByText('Load Job').waitFor();
  await press(page, 'Scan Barcode', 'Scan');
  await page.getByLabel('Check out').waitFor();
  expect(await field(page).count()).toBe(0);

  // The camera needs a moment to open, and people tap again.
  const cameras = await page.evaluate(() => {
    const phone = window.phonePlatform as PhonePlatform;
    let opened = 0;
    // The promise is never settled, as if the camera stayed open, while the count goes up at once
    // with each call.
    phone.scanBarcode = () => new Promise(() => opened++);
    const scan = [...document.querySelectorAll('button')].find(
      ({ innerText }) => innerText.trim() === 'Scan',
    );
    // Both clicks come in one step, before the page has a chance to redraw. If the button were not
    // found, the count would be 0 and the test would fail too.
    scan?.click();
    scan?.click();
    return opened;
  });
  expect(cameras).toBe(1);
});
