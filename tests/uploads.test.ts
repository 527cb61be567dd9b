/*
 * Checks in a browser how chosen files reach the server one after another, and what the upload
 * dialog says about each. `watchUploads` notes the requests in their order while `states` reads
 * the dialog, so a test can compare what was sent with what is shown. It has to be set up before
 * the first upload. To fix the moment of a failure, tests hold or abort single requests with a
 * route that serves once; later requests then reach the test server as usual.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { componentPage } from './support/componentPage';
import { press } from './support/find';
import { watchRequests } from './support/page';

const openUploads = componentPage('tests/support/pages/uploadsPage.ts');

/**
 * The content is the file's own name, so no file is empty and differently named files differ in
 * content.
 */
const file = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) });

/** Each upload so far as `object?table… file name`, in the order of the requests. */
const watchUploads = (page: Page) =>
  watchRequests(page, (request) => {
    const target = request.url().split('/ShortCuts/Upload/')[1];
    // The file name stands only in the multipart body. The bytes are read as UTF-8, which keeps
    // the Ü in a name whole. Requests to other addresses have no target and yield undefined.
    const name = /filename="([^"]*)"/.exec(request.postDataBuffer()?.toString() ?? '')?.[1];
    return target && request.method() === 'POST' ? `${target} ${name}` : undefined;
  });

const states = (page: Page) => page.getByRole('dialog').locator('.after').allInnerTexts();

test('a refused file is tried again alone, under its own name and number', async () => {
  const page = await openUploads('/');
  const uploads = watchUploads(page);
  await press(page, 'Upload documents');
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Name', { exact: true }).fill('Plan & Übersicht');
  await dialog.getByLabel('Apply name to file name').check();
  // One name is applied to three files, so each gets a number and keeps its ending. README has no
  // dot, and its whole name serves as the ending: Plan & Übersicht-3.README.
  await dialog.locator('input[type=file]').setInputFiles([file('a.pdf'), file('plan.later'), file('README')]);
  await press(page, 'Save');

  await dialog.getByRole('alert').getByText('An error occurred during upload.').waitFor();
  expect(await states(page)).toEqual(['Uploaded', 'Failed: The file is still being checked.', 'Uploaded']);
  await press(page, 'Try again');
  await page.getByText('Finished: 1').waitFor();
  await expect.poll(() => dialog.count()).toBe(0);

  const caption = (number: number) => `1?table=3&caption=${encodeURIComponent(`Plan & Übersicht-${number}`)}`;
  // The fourth request repeats the second with the number 2. Counting anew for the retry would
  // have made it 1 or 4.
  expect(uploads).toEqual([
    `${caption(1)} Plan & Übersicht-1.pdf`,
    `${caption(2)} Plan & Übersicht-2.later`,
    `${caption(3)} Plan & Übersicht-3.README`,
    `${caption(2)} Plan & Übersicht-2.later`,
  ]);
});

test('a closed dialog comes back when the line breaks, and sends the rest', async () => {
  const page = await openUploads('/', {
    size: 'small',
    mayFail: ['ShortCuts/Upload'],
  });
  const uploads = watchUploads(page);
  await press(page, 'Upload documents');
  const dialog = page.getByRole('dialog');
  await dialog.locator('input[type=file]').setInputFiles([file('1.txt'), file('2.txt'), file('3.txt')]);
  let breakLine = (): void => undefined;
  // A promise runs its function at once, so `breakLine` is set before the route can need it.
  const broken = new Promise<void>((resolve) => (breakLine = resolve));
  // Holds the second file until `breakLine` is called and then aborts it. The route serves once,
  // so the retry gets through.
  await page.route(/caption=Upload-2/, (route) => broken.then(() => route.abort()), { times: 1 });
  await press(page, 'Upload');
  await dialog.getByText('Upload in progress...').waitFor();
  await press(page, 'Cancel');
  expect(await dialog.count()).toBe(0);
  // The line breaks only after the dialog is seen to be closed, so its return can only come from
  // the failure.
  breakLine();

  await dialog.getByText('Outstanding').waitFor();
  // After a broken line the third file is not attempted but stays outstanding; Try again then
  // sends 2.txt and 3.txt, and 1.txt no second time.
  expect(await states(page)).toEqual(['Uploaded', expect.stringMatching(/^Failed: /), 'Outstanding']);
  await press(page, 'Try again');
  await page.getByText('Finished: 1').waitFor();
  expect(uploads.map((upload) => upload.split(' ')[1])).toEqual(['1.txt', '2.txt', '2.txt', '3.txt']);
});

test('a log-out takes the dialog along, and files that wait for their turn stay unsent', async () => {
  const page = await openUploads('/');
  const uploads = watchUploads(page);
  const dialog = page.getByRole('dialog');
  const send = async (name: string): Promise<void> => {
    await press(page, 'Upload documents');
    await dialog.locator('input[type=file]').setInputFiles([file(name)]);
    await press(page, 'Save');
  };
  let answer = (): void => undefined;
  const answered = new Promise<void>((resolve) => (answer = resolve));
  // Keeps the first upload unanswered, so that waiting.txt has to queue behind it when the log-out
  // comes.
  await page.route(/ShortCuts\/Upload/, (route) => answered.then(() => route.fulfill({ json: {} })), {
    times: 1,
  });
  await send('slow.txt');
  await dialog.getByText('Upload in progress...').waitFor();
  await press(page, 'Cancel');
  await send('waiting.txt');
  await dialog.getByText('Outstanding').waitFor();

  await page.evaluate(() =>
    (window as unknown as { LogMeOut(link: boolean): Promise<void> }).LogMeOut(false),
  );
  await dialog.waitFor({ state: 'detached' });
  await send('next.txt'); // the page signs in anew for it
  // The answer to slow.txt arrives after the log-out and must not set off waiting.txt, which was
  // queued behind it.
  answer();
  await page.getByText('Finished: 1').waitFor();
  expect(uploads.map((upload) => upload.split(' ')[1])).toEqual(['slow.txt', 'next.txt']);
});

test('attachments follow the save of their form, and none that is refused holds up the others', async () => {
  const page = await openUploads('/', { phone: {}, mayFail: ['local resource', 'status of 415'] });
  const uploads = watchUploads(page);
  // The photo is taken before the files are chosen, so its last place in the requests is not due
  // to the order of the steps.
  await press(page, 'Photo');
  await page.getByText('1.jpg').waitFor();
  await page
    .getByRole('group', { name: 'Attachments of a form' })
    .locator('input')
    .setInputFiles([file('a.txt'), file('setup.exe')]);
  await press(page, 'Save the form');
  await page.getByRole('alert').waitFor();
  expect(await states(page)).toEqual([
    'Uploaded',
    expect.stringContaining('Programs are not accepted.'),
    'Uploaded',
  ]);
  // The photos of the phone come last, whenever they were taken.
  expect(uploads).toEqual(['7?table=16 a.txt', '7?table=16 setup.exe', '7?table=16 1.jpg']);

  // Cancel gives up the refused program; the two accepted files still count as a finished upload.
  await press(page, 'Cancel');
  await page.getByText('Finished: 1').waitFor();
});

test('a photo that is too large holds up no other, and a lost line is named', async () => {
  const page = await openUploads('/', {
    phone: {},
    size: 'small',
    mayFail: ['local resource', 'ShortCuts/Upload'],
  });
  // Affects just the next upload: a status is sent as the answer, and 0 breaks the connection
  // instead.
  const refuse = (status: number) =>
    page.route(/ShortCuts\/Upload/, (route) => (status ? route.fulfill({ status }) : route.abort()), {
      times: 1,
    });
  await press(page, 'Upload documents');
  const dialog = page.getByRole('dialog');
  for (let count = 1; count <= 2; count++) {
    await press(dialog, 'Photo');
    // Both photos are called 1.jpg, so only the count tells when the second one has arrived.
    await expect.poll(() => dialog.getByText('1.jpg').count()).toBe(count);
  }
  await refuse(413);
  await press(page, 'Upload');
  await dialog.getByRole('alert').waitFor();
  expect(await states(page)).toEqual([expect.stringContaining('413'), 'Uploaded']);
  // The second photo is already uploaded, so this break hits the retry of the first.
  await refuse(0);
  await press(page, 'Try again');
  // When the connection breaks, the page cannot know whether the server had already stored the
  // file, and the message says so.
  const lost = 'Failed: Connection error. It may have been saved all the same.';
  await expect.poll(() => states(page)).toEqual([expect.stringContaining(lost), 'Uploaded']);
});

test('up to 6.4 a document goes alone and needs a name, which stays after a refusal', async () => {
  const page = await openUploads('/V6.4/');
  const uploads = watchUploads(page);
  await press(page, 'Upload documents');
  const dialog = page.getByRole('dialog');
  await press(page, 'Save');
  await dialog.getByText('Please enter a name').waitFor();
  await dialog.getByText('Please select a file.').waitFor();

  await dialog.getByLabel('Name').fill('Plan');
  await dialog.locator('input[type=file]').setInputFiles([file('later.txt')]);
  await press(page, 'Save');
  await dialog.getByRole('alert').getByText('The file is still being checked.').waitFor();
  // Pressed again without any typing: name and file must have outlasted the refusal, which makes
  // the two requests identical.
  await press(page, 'Save');
  await page.getByText('Finished: 1').waitFor();
  expect(uploads).toEqual(Array(2).fill('1?table=project&caption=Plan later.txt'));
});
