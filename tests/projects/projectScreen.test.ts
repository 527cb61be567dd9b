/*
 * Checks the project screen around its forms: which project or job a location opens, how the tabs
 * ask for their lists, what a failed request leaves on the page, and how printing, attachments,
 * signatures and the phone layout behave. Many tests compare the requests recorded by watchReads
 * in exact order. That array keeps growing, so it is emptied or sliced before later comparisons.
 * Failures are switched on and off with tellServer, while mayFail names beforehand the requests
 * that a test expects to fail.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { button, tab, visit } from '../support/find';
import { folderOf, hashOf, openPage, tellServer } from '../support/page';
import { jobTab, save, tour } from '../support/project';
import { changeAnswer, holdBack, watchReads } from '../support/requests';
import { screenStates } from '../support/walk/screens';

const rows = (page: Page) => page.locator('main [data-row]');
/**
 * True when the page as a whole could be scrolled sideways. The function runs in the browser,
 * where innerWidth is the width of the window.
 */
const isTooWide = (page: Page) => page.evaluate(() => document.documentElement.scrollWidth > innerWidth);

test('a location shows its own project or why there is none, and names no other path', async () => {
  const page = await openPage('/#/project/9999', { mayFail: ['GetFormData', '%2F'] });
  await page.getByText('Project not exists.').waitFor();
  // Without a project the title has neither number nor name and falls back to the plain word.
  expect(await page.title()).toBe('Dreiland Event Rental - Project');

  const reads = watchReads(page);
  // Job 1 belongs to project 1, not to 101. The job is read, but then the form data of the project
  // is fetched and the project's own form shows, with a single tab in the list of jobs.
  await visit(page, '/project/101/job/1');
  await page.getByLabel('Project Name').waitFor();
  expect(await page.getByRole('tablist', { name: 'Jobs' }).getByRole('tab').count()).toBe(1);
  expect(reads).toEqual(['projects/details/101', 'Jobs/Details/1', 'Projects/GetFormData/101?type=edit']);

  await tellServer(page, 'fail=Projects/GetFormData');
  await visit(page, '/project/1/job/1');
  await page.getByText('Error 500').waitFor();
  // A failure here leaves no tab at all, not even those that need no form data. Trying again must
  // still reach the job named in the location.
  expect(await page.getByRole('tab').count()).toBe(0);
  await tellServer(page, 'fail=');
  await button(page, 'Try again').click();
  await page.getByLabel('Job Name').waitFor();

  await visit(page, '/project/1%2Fx');
  await page.getByText('Project not exists.').waitFor();
  // The slash stays encoded in the request, so "1%2Fx" is looked up as one id and does not become
  // a path below details/1.
  expect(reads.at(-1)).toBe('projects/details/1%2Fx');
});

test.each(['/#/project/1', '/#/project/1/job/1'])('the walks open every tab of %s', async (location) => {
  const page = await openPage(location);
  await tab(page, 'Activities').waitFor();
  // The last tab list holds the sections of the screen. Its first tab is skipped because the head
  // is open from the start and needs no step.
  const [, ...behindTheHead] = await page.getByRole('tablist').last().getByRole('tab').allInnerTexts();
  const steps = screenStates.filter((state) => state.location === location).flatMap((state) => state.steps);
  // The steps may contain more than the tabs, but no tab may be absent from them. A tab added to
  // the screen therefore fails here until a walk opens it.
  expect(steps).toEqual(expect.arrayContaining(behindTheHead));
});

test('among 40 jobs the last one chosen shows, in view; one that fails leaves the location', async () => {
  const page = await openPage(`/${tour}`, { mayFail: ['GetFormData'] });
  await tab(page, 'Time Recording').click();
  await rows(page).first().waitFor();
  expect(await page.getByRole('table').getAttribute('aria-rowcount')).toBe('5001');

  // The job's id is the tab's id without its first character. The word boundary in the pattern
  // below keeps an id from also matching longer ids that begin with it.
  const slow = (await jobTab(page, 2).getAttribute('id'))?.slice(1);
  await holdBack(page, new RegExp(`Jobs/Details/${slow}\\b`));
  // Waiting starts together with the click, so a quick request cannot be missed. The request then
  // hangs, which leaves the job half opened.
  await Promise.all([page.waitForRequest(/Jobs\/Details/), jobTab(page, 2).click()]);
  // Moving on to the last tab has to cancel the request that is still open; the browser reports
  // this as a failed request.
  await Promise.all([page.waitForEvent('requestfailed'), page.keyboard.press('End')]);
  await page.getByText(/-40$/).waitFor();
  await page.reload();
  await page.getByText(/-40$/).waitFor();
  // A tab without a box gives zeros, and x > 0 then fails. Otherwise both edges of the tab have to
  // lie within 1280 pixels.
  const { x = 0, width = 0 } = (await jobTab(page, 40).boundingBox()) ?? {};
  expect([x > 0 && x + width < 1280, await isTooWide(page)]).toEqual([true, false]);
  const name = 'Sound, light and power in Weidenfels, town hall';
  // The chosen tab shows its name in full, while its neighbour is shortened with dots.
  expect([await jobTab(page, 40).getAttribute('title'), await jobTab(page, 40).innerText()]).toEqual([
    name,
    name,
  ]);
  expect(await jobTab(page, 39).innerText()).toContain('...');

  const location = hashOf(page);
  await tellServer(page, 'fail=jobs/GetFormData');
  await jobTab(page, 39).click();
  await page.locator('#jobTab').getByText('Error 500').waitFor();
  // The location changes only once a job could be opened. After the failure it still names the
  // former job, and it moves on when the second try succeeds.
  expect(hashOf(page)).toBe(location);
  await tellServer(page, 'fail=');
  await button(page, 'Try again').click();
  await page.getByText(/-39$/).waitFor();
  expect(hashOf(page)).not.toBe(location);
});

test('each list is asked for at each showing, and has its own failure', async () => {
  // The order matters: the entries before Items are opened in the project, and those from Items on
  // in job 1. That is why Activities occurs twice, with table=project and table=job.
  const lists = [
    ['Time Recording', 'TimeCard/List2Object/1?table=project'],
    ['Attachments', 'ShortCuts/List2Object/1?table=project&style=List'],
    ['Activities', 'Activities/List2Object/1?table=project&style=list'],
    ['Items', 'Items/BillOfItems/1'],
    ['Appointments', 'Appointments/List/1?style=list'],
    ['Activities', 'Activities/List2Object/1?table=job&style=list'],
  ] as const;
  const page = await openPage('/#/project/1', {
    server: { fail: 'List,BillOfItems' },
    mayFail: ['List', 'BillOfItems', 'GetFormdata'],
  });
  await page.getByLabel('Project Name').waitFor();
  const reads = watchReads(page);
  for (const [name, path] of lists) {
    if (name === 'Items') await Promise.all([page.waitForURL(/job/), jobTab(page, 1).click()]);
    // Emptied in place, because the recorder goes on writing to this same array.
    reads.length = 0;
    await tellServer(page, 'fail=List,BillOfItems');
    await tab(page, name).click();
    await page.getByText('Error 500').waitFor();
    // A list that could not be loaded offers neither Add nor Edit.
    expect(await page.getByRole('button', { name: /^(Add|Edit)$/ }).count()).toBe(0);
    await tellServer(page, 'fail=');
    await button(page, 'Try again').click();
    await page.getByRole('table').waitFor();
    await tab(page, 'Main Data').click();
    // The response is awaited as well, so that the repeated request is recorded before the
    // comparison.
    await Promise.all([page.waitForResponse(/api\.json/), tab(page, name).click()]);
    // Three equal requests: the failed one, the second try, and the one made on coming back from
    // Main Data. A list kept from an earlier showing would make it two.
    expect(reads).toEqual([path, path, path]);
  }
  await tellServer(page, 'fail=Activities/GetFormdata');
  await button(page, 'Add').click();
  await page.locator('#jobActivityTab').getByText('Error 500').waitFor();
  // One pixel below the wide layout, the list is asked for again in its compact style, and its
  // section stays open.
  await page.setViewportSize({ width: 991, height: 800 });
  await expect.poll(() => reads.at(-1)).toBe('Activities/List2Object/1?table=job&style=compact');
  expect(await button(page, 'Activities').getAttribute('aria-expanded')).toBe('true');
});

test("the search for an activity's party asks for contacts too", async () => {
  const page = await openPage('/#/project/1');
  await tab(page, 'Activities').click();
  await button(page, 'Add').click();
  // An exact name is needed, since the names of other buttons can merely begin with Edit.
  await page.locator('#modalActivityDetail').getByRole('button', { name: 'Edit', exact: true }).click();
  const search = page.waitForRequest(/addresses\/list\?searchtext/);
  await page.locator('#modalNewAdress').getByRole('searchbox').fill('Sommer');
  // The address search of a project's head has the same style and showleads values; here
  // showcontacts=1 comes on top.
  expect((await search).url()).toContain('&style=2&showleads=0&showcontacts=1&');
});

test('attachments are uploaded and downloaded with the token of the moment, and reports printed', async () => {
  const page = await openPage('/#/project/1');
  await tab(page, 'Attachments').click();
  await button(page, 'Add').click();
  const files = ['a.txt', 'b.txt'].map((name) => ({
    name,
    mimeType: 'text/plain',
    buffer: Buffer.from(name),
  }));
  await page.locator('input[type=file]').setInputFiles(files);
  await button(page, 'Save').click();
  // Both are marked.
  await page.locator('.justSaved').nth(1).waitFor();

  await tab(page, 'Main Data').click();
  // The first round prints from the project. It ends by opening job 1, so the second round prints
  // from the job, and the path changes from project to job.
  for (const [report, path] of [
    ['Quotation', '1/project/1'],
    ['Delivery note', '3/job/1'],
  ] as const) {
    await button(page, 'Print').click();
    // The report opens in a new browser page, which is announced by the context and not by the
    // page that was clicked.
    const [printed] = await Promise.all([page.context().waitForEvent('page'), button(page, report).click()]);
    await printed.getByRole('heading', { name: report }).waitFor();
    expect(printed.url()).toContain(`/print/${path}/?access_token=`);
    await printed.close();
    await jobTab(page, 1).click();
    await page.getByLabel('Job Name').waitFor();
  }

  await tab(page, 'PROJECT').click();
  await tab(page, 'Attachments').click();
  await button(page, 'Upload-2').waitFor();
  // The token is replaced after the list has loaded, and window.open is replaced by a function
  // that only notes the address. The noted address must hold the new token, which shows that it is
  // read at the click and not when the list is drawn.
  await page.evaluate(() => {
    localStorage.setItem('accessToken', 'renewed');
    Object.assign(window, { open: (opened: string) => Object.assign(window, { opened }) });
  });
  await button(page, 'Upload-2').click();
  expect(await page.evaluate('opened')).toMatch(
    /\/ShortCuts\/download\/\d+\?access_token=renewed&access_key=/,
  );
});

test('with Microsoft services the storage is asked first, and decides', async () => {
  const page = await openPage('/#/project/1');
  await changeAnswer(page, /getwebsettings/i, { AzureSettings: { TenantID: 't', ApplicationID: 'a' } });
  // The altered settings take effect only when the page asks for them again.
  await page.reload();
  await page.getByLabel('Project Name').waitFor();
  const reads = watchReads(page);
  await tab(page, 'Attachments').click();
  await button(page, 'Floor plan').waitFor();
  // The order is part of the check: first the question about the storage, then the list.
  expect(reads).toEqual([
    'DMS/Details?id=1&table=Project',
    'ShortCuts/List2Object/1?table=project&style=List',
  ]);

  await changeAnswer(page, /DMS\/Details/, { ProviderType: 1, Parameter1: null });
  await tab(page, 'Main Data').click();
  await tab(page, 'Attachments').click();
  await page.getByText('The SharePoint View is not configured.').waitFor();
  // The first two entries are those compared above. After them only the storage was asked: its
  // answer led to the message, so no list was requested.
  expect(reads.slice(2)).toEqual(['DMS/Details?id=1&table=Project']);
});

test.each(['6.0', '6.7'])(
  'on a phone of %s the back button leads out of everything, in German',
  async (version) => {
    const page = await openPage(`${folderOf(version)}${tour}`, {
      user: 'jonas',
      size: { width: 400, height: 800 },
    });
    // Counting from zero, this is job 39. The locator looks the row up at each use, so it still
    // works after the list has been left and drawn again.
    const job = page.getByRole('list', { name: 'Jobs' }).getByRole('button').nth(38);
    await job.waitFor();
    // The project itself is the outermost screen here and therefore has no back button.
    expect([await button(page, 'Zurück').count(), await isTooWide(page)]).toEqual([0, false]);
    await job.click();
    await button(page, 'Termine').click();
    await page
      .getByText(/\d:00 - .*\d:00$/)
      .first()
      .waitFor();
    expect(await page.getByLabel('Jobname').count()).toBe(0);
    expect(await page.getByRole('heading', { level: 1 }).innerText()).toContain('Orchestra tour');

    await button(page, 'Aktivitäten').click();
    await button(page, 'Hinzufügen').click();
    await page.getByLabel('Bezeichnung', { exact: true }).fill('Schlüssel holen');
    // The location ends with the job's id, and the new activity has to refer to that job.
    const id = Number(hashOf(page).split('/').at(-1));
    expect(await save(page, 'Speichern')).toMatchObject({ IdRefType: 4, IdRefObject: id });
    await page.getByRole('button', { name: /^Schlüssel holen/ }).click();
    await page.getByRole('dialog').waitFor();
    // The first Back closes only the dialog. The next one leaves the job.
    await button(page, 'Zurück').click();
    await page.getByRole('dialog').waitFor({ state: 'detached' });

    // Goes back to the list of jobs and expects the focus on the row that was opened, the row
    // within the 800 pixels of the window, the project's location, and no further back button.
    const returnToRow = async () => {
      await button(page, 'Zurück').click();
      await expect.poll(() => job.evaluate((row) => row === document.activeElement)).toBe(true);
      const { y = 0 } = (await job.boundingBox()) ?? {};
      expect([hashOf(page), y > 0 && y < 800, await button(page, 'Zurück').count()]).toEqual([tour, true, 0]);
    };
    await returnToRow();
    // Also from a job that the location has opened.
    await job.click();
    // The reload has to wait for the job's location; otherwise it would load the project again and
    // there would be nothing to go back from.
    await page.waitForURL(/job/);
    await page.reload();
    await returnToRow();
  },
);

test('the signature page opens in place of the client, unless its address is none of the web', async () => {
  const page = await openPage('/#/project/1/job/1');
  await tab(page, 'Items').click();
  await button(page, 'Acknowledge receipt').click();
  await page.getByRole('heading', { name: /^Delivery note/ }).waitFor();
  await changeAnswer(page, /Jobs\/Details/, { DeliveryNoteSignUrl: 'javascript:alert(1)' });
  await page.goBack();
  await jobTab(page, 1).click();
  await tab(page, 'Items').click();
  // The rows show that the list has loaded. Counting the button earlier would give zero in any
  // case.
  await rows(page).first().waitFor();
  expect(await button(page, 'Acknowledge receipt').count()).toBe(0);
  await button(page, 'Edit').click();
  await page.waitForURL(/#\/project\/1\/job\/1\/items$/);
});

test("the phone app opens the signature page on the server, in the phone's own browser", async () => {
  const page = await openPage('/#/project/1/job/1', { phone: {} });
  await tab(page, 'Items').click();
  await button(page, 'Acknowledge receipt').click();
  // The path is completed with the origin of the page, since a browser outside the app needs a
  // full address.
  const address = new URL('/deliverynote/sign/1', page.url()).href;
  // Other calls may have been noted too; only this one has to be among them.
  expect(await page.evaluate('phonePlatform.calls')).toContainEqual(['openBrowser', address, '_system']);
});
