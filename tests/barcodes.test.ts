/*
 * Drives the barcode lookup through a browser page. A code comes from a picture, from typing or
 * from the phone's camera, and the tests then check which hash route the page ends on or which
 * message it shows. The folder in front of the address picks the app version, so the same steps
 * run against several of them with their own links and texts. Answers that must come late are held
 * back and released by hand, which fixes the order of events instead of leaving it to timing.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { isGone, press, visit } from './support/find';
import { hashOf, openPage, tellServer, watchRequests } from './support/page';
import { holdBack } from './support/requests';
import { field, scan, shows } from './support/scanning';

async function openLookup(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Menu', exact: true }).click();
  await page.getByRole('navigation').getByRole('button', { name: 'Barcode' }).click();
  await page.locator('#modalBarcodeUpload').waitFor();
}

/**
 * The content is the single byte x, so the code travels in the file name alone: for P2 the page is
 * given P2.png.
 */
const choose = (page: Page, code: string) =>
  page
    .locator('#barcodeFileSelect')
    .setInputFiles({ name: `${code}.png`, mimeType: 'image/png', buffer: Buffer.from('x') });

/**
 * Codes that lead to the same place in all three folders of the next test. Each folder adds its
 * own in links, where the route for one code may differ, as with A1001 between V6.1 and V6.5.
 */
const everywhere = {
  '116-053': '#/items/53',
  D000102: '#/items/1/device/2',
  P2: '#/project/2',
  J1: '#/project/1/job/1',
};

test.for([
  {
    folder: 'V6.1/',
    button: 'Save',
    links: { A1001: '#/adress/1001' },
    noScreen: 'This is not a valid I.D.',
  },
  { folder: 'V6.5/', button: 'Search', links: { A1001: '#/address/1001' }, noScreen: /./ },
  {
    folder: '',
    button: 'Search',
    links: { W1: '#/dashboard/workflowtrigger/1', T1: '#/activity/1' },
    noScreen: /./,
  },
])('the lookup of /$folder opens each kind from a picture', async ({ folder, button, links, noScreen }) => {
  const page = await openPage(`/${folder}#/barcodescan`);
  const pane = page.locator('#modalBarcodeUpload');
  for (const [code, link] of Object.entries({ ...everywhere, ...links })) {
    // Each round starts on the scan page, and the field shows that it is there.
    await field(page).waitFor();
    await openLookup(page);
    await choose(page, code);
    await pane.getByRole('button', { name: button }).click();
    await expect.poll(() => hashOf(page)).toBe(link);
    // The hash can change before the old screen has gone. Without this wait the next round could
    // take the old field for the new one.
    await field(page).waitFor({ state: 'detached' });
    await visit(page, '/barcodescan');
  }

  await field(page).waitFor();
  await openLookup(page);
  // The empty code has to come first. It chooses no file, and once a picture is selected in this
  // dialog the request to select one could not be seen. The pattern /./ accepts any alert that has
  // text.
  for (const [code, text] of [
    ['', /select an image/i],
    ['blurred', 'Barcode not detected.'],
    ['L1', noScreen],
  ] as const) {
    if (code) await choose(page, code);
    await pane.getByRole('button', { name: button }).click();
    await pane.getByRole('alert').filter({ hasText: text }).waitFor();
  }
});

test.for([
  ['V6.5/', 'Common/BarcodeSearch/a%2Fb%20%3F%26%23%C3%A4?'],
  ['', 'Common/BarcodeSearch/?id=a%2Fb%20%3F%26%23%C3%A4&'],
])('a code with odd signs arrives whole at the server of /%s', async ([folder, path = '']) => {
  const page = await openPage(`/${folder}#/barcodescan`);
  // The wait is set up before the code is sent, or a quick request could be missed. V6.5 expects
  // the code in the path and the newest page in the query, both encoded: the slash as %2F, the
  // space as %20 and ä as %C3%A4.
  const asked = page.waitForRequest((request) => request.url().includes(path));
  await field(page).fill('a/b ?&#ä');
  await press(page, 'Scan Barcode');
  await asked;
  await shows(page, 'The barcode was not found. Barcode: a/b ?&#ä');
});

test('the lookup takes a typed code at once, and an answer after Cancel leads nowhere', async () => {
  const page = await openPage('/#/barcodescan');
  await field(page).waitFor();
  await openLookup(page);
  const answerP2 = await holdBack(page, /BarcodeScan/);
  await choose(page, 'P2');
  const answered = page.waitForResponse('**/BarcodeScan');
  await press(page, 'Search');
  await shows(page, 'Barcode will be sent.');
  await press(page, 'Cancel');
  answerP2();
  // Once the body has arrived in full, the cancelled lookup has had its chance to navigate. The
  // hash checked further down is still the scan page and not project 2.
  await (await answered).finished();

  await page.getByRole('navigation').getByRole('button', { name: 'Barcode' }).click();
  await page.locator('#barcodeSearchInput').waitFor();
  await scan(page, 'nothing');
  await shows(page, 'The barcode was not found. Barcode: nothing');
  expect(hashOf(page)).toBe('#/barcodescan');
  await page.locator('#barcodeSearchInput').fill('');
  await press(page, 'Search');
  await shows(page, 'Please select an image or enter a barcode.');
  await tellServer(page, 'delay=300');
  const answer = await holdBack(page, /items\/details/i);
  // Three scans in a row: the unknown one leads nowhere, 116-053 opens item 53, and P2, overtaken
  // by that, is reported as not completed.
  await scan(page, 'unknown', '116-053', 'P2');
  await expect.poll(() => hashOf(page)).toBe('#/items/53');
  await shows(page, 'These scans were not completed: P2');
  const pane = page.locator('#modalBarcodeUpload');
  // The details are still held back here, so the pane must stay busy and close after they are
  // released.
  await pane.locator('[aria-busy=true]').waitFor();
  answer();
  await pane.waitFor(isGone);

  await openLookup(page);
  // Item 53 is already open, so the hash does not change, and the pane has to close all the same.
  await scan(page, '116-053');
  await pane.waitFor(isGone);
});

test.for([
  ['V6.1/', 'Barcode not detected.'],
  ['V6.2/', 'The barcode was not found. Barcode: read'],
])("the lookup of /%s uses the phone's camera", async ([folder, text = '']) => {
  const page = await openPage(`/${folder}#/activity`, { size: 'small', phone: { barcode: 'read' } });
  await page.locator('[data-row]').first().waitFor();
  await openLookup(page);
  await press(page, 'Scan Barcode');
  await shows(page, text);
});

test('the public page shows a device to somebody who is not signed in, on a phone', async () => {
  const page = await openPage('/barcodeinfo.html', {
    user: null,
    size: 'small',
    mayFail: ['barcodeinfo/details'],
  });
  await shows(page, 'Der Barcode wurde nicht gefunden.');
  // Collects the names of headers that would carry a session. Playwright gives header names in
  // lower case, so the pattern needs no other spelling.
  const ownHeaders = watchRequests(page, (request) =>
    Object.keys(request.headers()).find((name) => /^(zv-|authorization)/.test(name)),
  );
  await page.route('**/barcodeinfo/details/?barcode=D000105', async (route) => {
    const Footer = '<b>Imprint</b><iframe src="/"></iframe><a href="javascript:1">x</a>';
    // Takes the server's real answer and replaces its footer, whose frame and script link must be
    // gone from the page while the bold text stays.
    await route.fulfill({ json: { ...((await (await route.fetch()).json()) as object), Footer } });
  });
  await page.goto(new URL('?barcode=D000105', page.url()).href);
  await shows(page, '0.87 Ohm ( < 0.30 Ohm)');
  await page.getByRole('img', { name: 'Not passed' }).waitFor();
  expect(await page.title()).toBe('Aurel 8 loudspeaker - Barcode Information');
  expect(await page.locator('footer').innerHTML()).toMatch(/<b>Imprint<\/b><a>x<\/a>/);

  await press(page, 'Next picture');
  await page.getByRole('link', { name: 'in its case' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Previous picture' }).click();
  await page.getByRole('dialog', { name: 'Aurel 8 loudspeaker', exact: true }).waitFor();
  await press(page, 'Close');
  const link = await page.getByRole('link', { name: 'Safety notes' }).getAttribute('href');
  expect((await page.request.get(link ?? '')).status()).toBe(200);
  // The second value shows that this page runs without the global App object that the signed-in
  // pages have.
  expect(await page.evaluate(() => [document.documentElement.scrollWidth, 'App' in window])).toEqual([
    420,
    false,
  ]);
  expect(ownHeaders).toEqual([]);

  const answer = await holdBack(page, /barcodeinfo\/details/);
  await page.goto(new URL('V6.6/barcodeinfo.html?barcode=D000101&lng=2', page.url()).href);
  await page.getByRole('progressbar').waitFor();
  answer();
  await shows(page, 'EarthBond (RSL)');
  expect(await page.getByRole('progressbar').count()).toBe(0);
  await tellServer(page, 'fail=barcodeinfo/details:503');
  await page.reload();
  await shows(page, /^Verbindungsfehler \(Service Unavailable , code: 503, server: http/);
});
