/*
 * Drives a browser through the head forms of projects and jobs and checks what a save sends, what
 * the page shows afterwards and what outlasts navigation, a change of layout and a login. Each
 * test opens its own page and fills fields through the small locators below, and many compare the
 * value that save gives back with the expected parts of the record. Answers are altered, held back
 * or made to fail before the click that asks for them, because a later change would miss the
 * request. Steps within a test build on each other, so moving one can change what the following
 * checks mean.
 */
import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { button, isGone, tab } from '../support/find';
import { demoOf, hashOf, openPage, tellServer, watchRequests } from '../support/page';
import { jobTab, pickAddress, save, tour } from '../support/project';
import { changeAnswer, holdBack, watchReads } from '../support/requests';

/**
 * A label search matches parts of names and also elements named by aria-label, such as the group
 * "End Date". Keeping only inputs and selects leaves a control that can be filled and read.
 */
const field = (page: Page, label: string) => page.getByLabel(label).and(page.locator('input, select'));
/**
 * Gives the text that the user reads, not the option's value. An option without text gives an
 * empty string, which is how a missing category looks further down.
 */
const chosen = (page: Page, label: string) => field(page, label).locator('option:checked').textContent();
/**
 * Gives the data-serialize names of the marked inputs in document order, so an expected array
 * fixes both the fields and their order. It does not wait and gives an empty array when nothing is
 * marked, which is why callers poll it.
 */
const marked = (page: Page) =>
  page.locator('.input-error').evaluateAll((inputs) => inputs.map(({ dataset }) => dataset['serialize']));

describe('the heads', () => {
  test('of a project and its job are saved, and are there after back, forward and a reload', async () => {
    const page = await openPage('/#/project/1');
    // The angle brackets and the ampersand have to arrive unchanged in the request and later in
    // the page title.
    await field(page, 'Project Name').fill('Gala <b>&');
    expect(await page.title()).toMatch(/^Dreiland Event Rental - \d\d-0001 \w/);
    await field(page, 'Status').selectOption('Confirmed');
    await field(page, 'Category').selectOption('Trade fair');
    // Recording starts before the address is picked, so the first entry is the address search. The
    // same array later proves that the job was opened and saved without reading the project's
    // details again.
    const reads = watchReads(page);
    await pickAddress(page, 'Edit: Customer Address', 'Tom Berger');
    expect(reads[0]).toBe('addresses/list/?style=2&showleads=0');
    // The button's position is kept for a comparison after the save: the message that appears must
    // not push Save to another place.
    const place = await button(page, 'Save').boundingBox();
    expect(await save(page)).toMatchObject({
      IdProject: 1,
      Caption: 'Gala <b>&',
      ProjectState: { IdProjectState: 2, ID: 2 },
      Category: { IdCategory: 3 },
      Address_Customer: { IdAddress: 5 },
    });
    await button(page, 'Yes').click();
    const said = page.getByText('The project has been saved.');
    await said.waitFor();
    expect([await page.title(), await button(page, 'Save').boundingBox()]).toEqual([
      expect.stringMatching(/-0001 Gala <b>&$/),
      place,
    ]);
    // Typing again takes the message away. The saved name is then restored, because the check
    // after going back expects it in the field.
    await field(page, 'Project Name').fill('Gala');
    await said.waitFor(isGone);
    await field(page, 'Project Name').fill('Gala <b>&');

    // Both hooks write to one array on window, which the test reads later. An entry holds the
    // project id, whether the jobs came as an array, the job id and the tab number. The function
    // runs in the browser and therefore cannot use variables of the test.
    await page.evaluate(() => {
      const calls: unknown[] = [];
      const note = ({ model, modelJobs, jobData, curTab }: Record<string, Record<string, unknown>>) =>
        calls.push([model?.['IdProject'], Array.isArray(modelJobs), jobData?.['IdJob'], curTab]);
      Object.assign(window, { calls, customProjectOpenNewJob: note, customProjectSaveJobHead: note });
    });
    await jobTab(page, 1).click();
    await page.waitForURL(/#\/project\/1\/job\/1$/);
    await field(page, 'Job Name').fill('Light');
    await field(page, 'End Date').fill('3 May 2070');
    await field(page, 'End time').fill('22:15');
    // The end is typed into two fields but sent as one value: 3 May 2070 and 22:15 become
    // 2070-05-03T22:15:00.000, with no zone at the end.
    expect(await save(page)).toMatchObject({
      IdJob: 1,
      Project: { IdProject: 1, ID: 1 },
      JobState: { IdJobState: 3, ID: 3 },
      DayTimeIn: '2070-05-03T22:15:00.000',
    });
    // The tab takes its new name after the save, so this wait comes before the calls are counted.
    await tab(page, 'Light').waitFor();
    // The two entries are equal: project 1, an array of jobs, job 1 and tab 1. They do not tell
    // which hook made which call, only that there were two.
    expect(await page.evaluate('calls')).toEqual(Array(2).fill([1, true, 1, 1]));
    expect(reads.filter((path) => path.startsWith('projects/details'))).toEqual([]);

    // The project's screen has to show the end date just saved in the job, next to the values that
    // were saved in the project itself.
    await page.goBack();
    await page.getByRole('group', { name: 'End Date' }).getByText('3 May 2070').waitFor();
    expect([await field(page, 'Project Name').inputValue(), await chosen(page, 'Status')]).toEqual([
      'Gala <b>&',
      'Confirmed',
    ]);
    await page.getByText('Tom Berger').waitFor();
    await page.goForward();
    await field(page, 'Job Name').waitFor();
    // Going forward to the job must not call a hook again. This has to be read before the reload,
    // which throws away everything that was put on window.
    expect(await page.evaluate('calls.length')).toBe(2);
    await page.reload();
    expect(await field(page, 'End time').inputValue()).toBe('22:15');

    await field(page, 'End Date').fill('4 May 2070');
    await save(page);
    // This time the way back is the tab and not the history, and the page has been reloaded since.
    // The project must still show the job's newest end date.
    await tab(page, 'PROJECT').click();
    await page.getByRole('group', { name: 'End Date' }).getByText('4 May 2070').waitFor();
  });

  test('keep input, marks and dialogs over other tabs and the other layout; a job forgets them', async () => {
    const page = await openPage('/#/project/1', { mayFail: ['Addresses/Details'] });
    // This name is never saved in this test. The last check looks for it after the work in the
    // job, the tab changes and both resizes.
    await field(page, 'Project Name').fill('Half of it');
    await jobTab(page, 1).click();
    await field(page, 'Job Name').fill('');
    await save(page);
    await expect.poll(() => marked(page)).toEqual(['Caption']);

    // The typed name clears the mark on Caption. The emptied start time is marked as
    // DayTimeOutTime and the unreadable end date as DayTimeIn, since "out" is the start of a job
    // and "in" its end.
    await field(page, 'Job Name').fill('Typed');
    await field(page, 'Start time').fill('');
    await field(page, 'End Date').fill('soon');
    await button(page, 'Save').click();
    await expect.poll(() => marked(page)).toEqual(['DayTimeOutTime', 'DayTimeIn']);

    // The failure is switched on before the address is picked, so that reading the chosen address
    // is what fails and leaves an alert in the job.
    await tellServer(page, 'fail=Addresses/Details');
    await pickAddress(page, 'Edit: Delivery Address', 'Tom Berger');
    await page.getByRole('alert').getByText('Error 500').waitFor();
    await tab(page, 'Appointments').click();
    await tab(page, 'Main Data').click();
    await button(page, 'Print').click();
    await button(page, 'Delivery note').waitFor();
    // The window shrinks while the choice of prints is open. The narrow layout must still show
    // that choice, now under a heading of its own, and Back must lead to the form with its input.
    await page.setViewportSize({ width: 420, height: 800 });
    // Being in the document is enough here; the panel need not be visible while the print choice
    // is shown.
    await page.locator('#jobPanelCollapse').waitFor({ state: 'attached' });
    await page.getByRole('heading', { name: 'Print', level: 1 }).waitFor();
    await button(page, 'Back').click();
    expect(await field(page, 'Job Name').inputValue()).toBe('Typed');

    // The width of 992 brings the tabs back. Choosing the job there drops its typed name and its
    // alert, while the project's unsaved name stays.
    await page.setViewportSize({ width: 992, height: 800 });
    await jobTab(page, 1).click();
    await expect.poll(() => field(page, 'Job Name').inputValue()).not.toBe('Typed');
    expect(await page.getByRole('alert').count()).toBe(0);
    await tab(page, 'PROJECT').click();
    expect([await field(page, 'Project Name').inputValue(), hashOf(page)]).toEqual([
      'Half of it',
      '#/project/1',
    ]);
  });

  test('send what the lists do not offer as it is stored, and ask for a status that has no id', async () => {
    const page = await openPage(`/${tour}`);
    // The job is read when its tab is clicked, so the answer has to be altered before that.
    await changeAnswer(page, /Jobs\/Details/, { Stock: { IdStock: 2, Caption: 'Valbrune' } });
    await jobTab(page, 40).click();
    await field(page, 'Job Name').waitFor();
    expect([await chosen(page, 'Status'), await chosen(page, 'Category')]).toEqual(['Optioned', '']);
    const body = await save(page);
    // The stored status goes out with its id 9 in both properties. A job without a category sends
    // no such property at all, rather than null.
    expect(body).toMatchObject({ JobState: { IdJobState: 9, ID: 9 }, Stock: { IdStock: 2, ID: 2 } });
    expect(body).not.toHaveProperty('Category');

    const Category = { IdCategory: 77, Caption: 'Gone', Color: 0xff102030 };
    // The second reading of the same job brings a status with a caption but no id, a category with
    // id 77 and no stock.
    await changeAnswer(page, /Jobs\/Details/, { JobState: { Caption: 'Optioned' }, Category, Stock: null });
    // An answer can report success and still carry messages. This one has to appear as a status
    // text although the save went through.
    const warned = { Success: true, ErrorMessages: { DayTimeIn: 'The van is booked twice.' } };
    await page.route(/Jobs\/Save/, (route) => route.fulfill({ json: warned }));
    await jobTab(page, 40).click();
    // The form of the first reading is still on the page after the click, so waiting for a field
    // would prove nothing. Only the new category shows that the second answer has arrived.
    await expect.poll(() => chosen(page, 'Category')).toBe('Gone');
    await button(page, 'Save').click();
    await page.getByText('Please choose a status.').waitFor();
    await field(page, 'Status').selectOption('Packed');
    const second = await save(page);
    await page.getByRole('status').getByText('The van is booked twice.').waitFor();
    // The chosen status is sent with its id twice, the category with its id alone, without caption
    // and color, and the missing stock as an empty object.
    expect([second['JobState'], second['Category'], second['Stock']]).toEqual([
      { IdJobState: 2, ID: 2 },
      { IdCategory: 77 },
      {},
    ]);
  });

  test('are saved from the address section of a phone, which opens the form for what is missing', async () => {
    const page = await openPage('/#/project/1', { size: 'small' });
    // Set while the project is open. It takes effect further down, when the job is chosen from the
    // list and read.
    await changeAnswer(page, /Jobs\/Details/, { DayTimeIn: null });
    await button(page, 'Customer Address').click();
    await pickAddress(page, 'Edit: Customer Address', 'Tom Berger');
    expect(await save(page)).toMatchObject({ Address_Customer: { IdAddress: 5 } });
    await page.locator('#collapseProjectCustomerAdress').getByText('has been saved').waitFor();

    await page.getByRole('list', { name: 'Jobs' }).getByRole('button').click();
    await button(page, 'Delivery Address').click();
    await button(page, 'Save').click();
    // The end was emptied in the answer above, so both of its halves are marked, the date and the
    // time, although Save was pressed in the address section.
    await expect.poll(() => marked(page)).toEqual(['DayTimeIn', 'DayTimeInTime']);
  });

  test('of a job take the end along with a later start, reckoned from what is stored', async () => {
    const page = await openPage('/#/project/1/job/1');
    // Reads the end straight after the start is filled, without polling, so the form has to move
    // the end at once.
    const endAfter = async (start: string) => {
      await field(page, 'Start Date').fill(start);
      return field(page, 'End Date').inputValue();
    };
    // The end moves to 3 May with the first start and returns to 2 May with the second. It is
    // worked out anew from the stored dates, not from the end shown last. Once 2 May is stored, a
    // start on 1 May is earlier than the stored one and leaves the end at 2 May.
    expect([await endAfter('3 May 2070'), await endAfter('2 May 2070')]).toEqual([
      '3 May 2070',
      '2 May 2070',
    ]);
    await save(page);
    await page.getByText('The job has been saved.').waitFor();
    expect(await endAfter('1 May 2070')).toBe('2 May 2070');
  });

  test('are sent once, and a late answer reaches no other job', async () => {
    const page = await openPage(`/${tour}`);
    const saves = watchRequests(page, (request) => /Jobs\/Save/.exec(request.url())?.[0]);
    const answer = await holdBack(page, /Jobs\/Save/);
    await jobTab(page, 39).click();
    await field(page, 'Job Name').fill('Late');
    // The answer is held back, so the second click falls into the time in which the first save is
    // still open. It must not send another request.
    await button(page, 'Save').dblclick();
    await jobTab(page, 38).click();
    // The other job has to be on screen before the answer is let go, or the answer would still
    // find its own job open.
    await page.getByText(/-38$/).waitFor();
    answer();
    // The new tab name shows that the late answer was taken in. Only then does the absence of a
    // message in the other job mean anything.
    await tab(page, 'Late').waitFor();
    expect([saves.length, await page.getByText('has been saved').count()]).toEqual([1, 0]);
  });

  // Each row states what differs between versions: the wording of the head's tab, how often the
  // manager's label occurs, whether a save renames the job's tab, whether a job without input
  // fields can be printed, and whether the end is sent with a Z. The last row sends local time
  // without it.
  test.each([
    ['6.0', { tab: 'KOPFDATEN', manager: 0, renames: false, printsClosed: 0, end: /:00.000Z$/ }],
    ['6.4', { tab: 'Kopfdaten', manager: 0, renames: false, printsClosed: 0, end: /:00.000Z$/ }],
    ['6.6', { tab: 'Kopfdaten', manager: 1, renames: true, printsClosed: 1, end: /:00.000$/ }],
  ])('of %s have its rows and buttons', async (version, expected) => {
    const page = await openPage(`/V${version}/${tour}`, { user: 'jonas' });
    await jobTab(page, 39).click();
    await field(page, 'Jobname').fill('Bühne');
    await field(page, 'Standort').selectOption('Valbrune');
    const body = await save(page, 'Speichern');
    await page.getByText('Der Job wurde gespeichert.').waitFor();
    expect(body).toMatchObject({
      Stock: { IdStock: 2, ID: 2 },
      DayTimeIn: expect.stringMatching(expected.end) as string,
    });
    expect(await tab(page, expected.tab).count()).toBe(1);
    expect(await page.getByText('Bearbeiter').count()).toBe(expected.manager);
    expect((await jobTab(page, 39).innerText()) === 'Bühne').toBe(expected.renames);
    expect(await page.getByText('Kategorie').count()).toBe(0);

    await jobTab(page, 1).click();
    // Without this wait the fields of job 39 could still be on the page when those of job 1 are
    // counted.
    await page.getByText(/-1$/).waitFor();
    expect(await page.locator('#headDataJob [data-serialize]').count()).toBe(0);
    expect(await button(page, 'Drucken').count()).toBe(expected.printsClosed);
  });

  test('wait with their input for the login, which opens the job that was asked for', async () => {
    const page = await openPage('/#/project/1', { mayFail: ['401', 'common/logout'] });
    await field(page, 'Project Name').fill('Half of it');
    // Without a refresh token and with a last use far in the past, the next step has to go through
    // the login.
    await page.evaluate(() => {
      localStorage.removeItem('refreshToken');
      localStorage.setItem('lastUseTime', '1');
    });
    // This click is met by the login form. After logging in the job opens without a second click,
    // and the project's unsaved name is still there to be saved.
    await jobTab(page, 1).click();
    await page.getByLabel('Password').fill('anna-2468');
    await button(page, 'Login').click();
    await field(page, 'Job Name').waitFor();
    await tab(page, 'PROJECT').click();
    expect(await save(page)).toMatchObject({ Caption: 'Half of it' });
  });
});

describe('a new job', () => {
  test('of a customer needs its times, goes to a typed address and opens without a reload', async () => {
    const page = await openPage('/V6.4/#/project/1', { user: 'olivia', size: 'small' });
    await button(page, 'Create Job').click();
    await button(page, 'Save').click();
    // The name and both times are marked but not the two dates, so a new job needs only these
    // three entries.
    await expect.poll(() => marked(page)).toEqual(['Caption', 'DayTimeOutTime', 'DayTimeInTime']);
    await page.getByText('Enter an End Time').waitFor();
    const form = page.getByRole('dialog');
    expect(await form.getByText('Customer Address').count()).toBe(0);
    await form.getByLabel('Job name').fill('Bar');
    await form.getByLabel('Start time').fill('9:00');
    await form.getByLabel('End time').fill('17:00');
    await button(page, 'Create').click();
    await form.getByLabel('Company').fill('Lido');
    // A value on window is lost when the page loads anew. Finding it at the end proves that the
    // job was opened within the same page.
    await page.evaluate('window.isSamePage = true');
    const body = await save(page);
    expect(body).toMatchObject({ Address_Delivery: { Company: 'Lido', Country: 1 }, Contact_Delivery: null });
    // An exact comparison: the project goes out with nothing but its id. The country above was
    // never typed and is sent as 1.
    expect(body['Project']).toEqual({ IdProject: 1 });

    await page.getByRole('heading', { name: /-\d Bar$/ }).waitFor();
    await button(page, 'Delivery Address').click();
    await page.getByText('Lido').waitFor();
    expect(hashOf(page)).toMatch(/^#\/project\/1\/job\/\d+$/);
    expect(await page.evaluate('window.isSamePage')).toBe(true);
  });

  test('gets the contact that shows with its address', async () => {
    const page = await openPage('/V6.4/#/project/1');
    await button(page, 'Create Job').click();
    const form = page.getByRole('dialog');
    await form.getByLabel('Job name').fill('Bar');
    await pickAddress(page, 'Select: Delivery Address', 'Sommer Events');
    // The contact's name and id are taken from the demo data, so they need not be repeated here.
    // Without such an address the test would wait for the text "undefined undefined" and fail.
    const address = demoOf(page).data.addresses.get(1001);
    await form
      .getByText(`${address?.PrimaryContact?.FirstName} ${address?.PrimaryContact?.Surname}`)
      .waitFor();
    const { IdContact } = address?.PrimaryContact ?? {};
    expect(await save(page)).toMatchObject({ Contact_Delivery: { IdContact } });
  });

  test('whose form is closed before the answer only gets its tab', async () => {
    const page = await openPage('/#/project/101');
    const answer = await holdBack(page, /Jobs\/Save/);
    await field(page, 'Project Name').fill('Half of it');
    await button(page, 'Create Job').click();
    const form = page.getByRole('dialog');
    await form.getByLabel('Job name').fill('First');
    // Searched within the dialog, because the project behind it has a Save button too.
    await form.getByRole('button', { name: 'Save' }).click();
    await button(page, 'Cancel').click();
    // The form is already closed when the answer arrives. The job gets its tab, but the location
    // and the project's unsaved name must stay as they are.
    answer();
    await tab(page, 'First').waitFor();
    expect([await field(page, 'Project Name').inputValue(), hashOf(page)]).toEqual([
      'Half of it',
      '#/project/101',
    ]);
  });
});
