/*
 * Follows the HTML body of an activity from the server's answer through the editor or the reading
 * frame and back into the save request. openMail and openText put their own Body into the answer
 * of Activities/Details and then open the first row, so each test knows exactly what came in.
 * savedBody presses Save and returns what goes out, to be compared as a whole or in pieces. The
 * large sample mail serves the editing tests of two versions and the read-only view.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { press } from './support/find';
import { hashOf, openPage } from './support/page';
import { changeAnswer, holdBack } from './support/requests';

const picture = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

/**
 * The sample tries to set the title in three ways: by an event handler, a script element and a
 * link. The pattern in unsafe finds traces of each. The word Regards has to stay unique, since
 * typeAtTheEnd looks it up.
 */
const mail = `<html><head><title>Mail</title><style>p { color: red }</style></head><body>
  <h2>Offer</h2><h3>Stage</h3>
  <table width="300" border="1">
    <thead><tr><th colspan="3" style="background-color: yellow">Parts</th></tr></thead>
    <tr><td>Truss</td><td align="right">12</td><td>340</td></tr>
    <tr><td>Lamp</td><td>4</td><td>80</td></tr>
  </table>
  <ol start="3"><li>Load</li></ol>
  <div align="center"><font color="green">20 m<sup>2</sup></font> <s>free</s></div>
  <div><span style="background-color: pink"><b>Mind</b></span> <a href="https://example.com/">the map</a></div>
  <p><img src="${picture}" width="40" onload="top.document.title = 1"></p>
  <script>top.document.title = 2</script>
  <p><a href="javascript:top.document.title = 3">Run</a> <a href="/api.json/">Stray</a></p>
  <p style="margin-left: 40px">Regards</p>
</body></html>`;

async function openMail(version: string, AllowEdit = true): Promise<Page> {
  // Chromium reports the handler as soon as the mail is read for cleaning, where nothing runs.
  const page = await openPage(`${version}/#/activity`, { mayFail: ['inline event handler'] });
  // The answer must be changed before the row is opened, because opening it is what fetches
  // Details.
  await changeAnswer(page, /Activities\/Details/, { Body: mail, AllowEdit, AllowBodyEdit: true });
  await openFirst(page);
  return page;
}

async function openText(Body: string): Promise<Page> {
  const page = await openPage('/#/activity');
  await changeAnswer(page, /Activities\/Details/, { Body, AllowEdit: true });
  await openFirst(page);
  return page;
}

const openFirst = (page: Page) => page.locator('[data-row]').getByRole('button').first().click();

async function typeAtTheEnd(page: Page, text: string): Promise<void> {
  // The paragraph is much wider than its one word, so a click in its middle puts the caret at the
  // end of the line, and "!" gives "Regards!".
  await page.locator('.tiptap').getByText('Regards').click();
  await page.keyboard.type(text);
}

async function savedBody(page: Page): Promise<string> {
  // Listening starts before the click, so that the request cannot be missed. Waiting until the
  // dialog is gone lets a test open the row again right afterwards.
  const request = page.waitForRequest(/Activities\/Save/);
  await page.getByRole('button', { name: 'Save' }).click();
  await page.locator('#modalActivityDetail').waitFor({ state: 'detached' });
  return (await request).postDataJSON().Body;
}

const unsafe = /script|onload|document\.title/;

test('up to 6.6 an edited text keeps its tables, pictures and formats', async () => {
  const page = await openMail('/V6.6');
  await typeAtTheEnd(page, '!');
  const body = await savedBody(page);
  // The editor writes its own form of the same content: cells gain a paragraph, font colours
  // become span styles, and the centred div becomes a paragraph with text-align.
  for (const kept of [
    '<h2>Offer</h2><h3>Stage</h3><table width="300" border="1">',
    '<th colspan="3" style="background-color: yellow;"><p>Parts</p></th>',
    '<tr><td><p>Truss</p></td><td align="right"><p>12</p></td><td><p>340</p></td></tr>',
    '<ol start="3">',
    '<p style="text-align: center;"><span style="color: green;">20 m<sup>2</sup></span> <s>free</s></p>',
    '<strong><span style="background-color: pink;">Mind</span></strong>',
    `<img src="${picture}" width="40">`,
    '<p style="margin-left: 40px;">Regards!</p>',
  ]) {
    expect(body).toContain(kept);
  }
  expect(body).not.toMatch(unsafe);
});

test('in 6.7 the words of what is dropped stay apart, and a text without a change goes back as it came', async () => {
  const page = await openMail('');
  await typeAtTheEnd(page, '!');
  await page.getByRole('button', { name: 'Undo' }).click();
  // After Undo nothing differs from the start, so the mail must go back character for character,
  // even with its head and script, and not as the editor would write it.
  expect(await savedBody(page)).toBe(mail);

  await openFirst(page);
  await typeAtTheEnd(page, '!');
  const body = await savedBody(page);
  // A dropped table leaves one paragraph per row with spaces between the cells. Joined without
  // them, the first row would read Truss12340.
  expect(body).toMatch(/^<p>Offer<\/p><p>Stage<\/p><p>Parts<\/p><p>Truss 12 340<\/p><p>Lamp 4 80<\/p>/);
  expect(body).toContain('<a href="https://example.com/">the map</a>');
  expect(body).toContain('<p style="margin-left: 40px;">Regards!</p>');
  expect(body).not.toMatch(/<(img|sup|s)\b/);
  expect(body).not.toMatch(unsafe);
});

test('an edited text keeps all links but those that can run, and a press on them leads nowhere', async () => {
  // In docs/data:1 the colon comes after a slash, so it is a relative address and has no scheme.
  const links = ['file:///S:/Plan.pdf', '\\\\server\\plans', 'www.example.com', 'docs/data:1', '#/project/1'];
  // A leading blank, a line break inside the word, a control character and capitals all have to be
  // recognised, which a plain comparison with "javascript:" would not do.
  const running = ['javascript:1', ' java&#10;Script:1', '&#1;vbscript:1', 'DATA:text/html,1'];
  const Body = [...links, ...running].map((href) => `<p><a href="${href}">Plan</a></p>`).join('');
  const page = await openText(`${Body}<p>Regards</p>`);
  await typeAtTheEnd(page, '!');
  // Picks the last link that is kept, #/project/1. Following it would change the hash, which is
  // how a press that leads somewhere would show.
  const plan = page
    .locator('.tiptap')
    .getByText('Plan')
    .nth(links.length - 1);
  await plan.click();
  await press(page, 'Link', 'Apply');

  // While the save is held the text cannot be edited, and there a browser follows links by itself,
  // so the press is tried again. The body may only be awaited after release, or both would wait
  // for each other.
  const release = await holdBack(page, /Activities\/Save/);
  const body = savedBody(page);
  await page.locator('.tiptap[contenteditable=false]').waitFor();
  await plan.click();
  expect(hashOf(page)).toBe('#/activity');
  release();
  const kept = links.map((href) => `<p><a href="${href}">Plan</a></p>`);
  expect(await body).toBe(`${kept.join('')}${'<p>Plan</p>'.repeat(running.length)}<p>Regards!</p>`);
});

test('a pasted link leads where it did, whatever its text looks like, and a bare address becomes one', async () => {
  const page = await openText('<p>Offer</p><p>Regards</p>');
  const paste = (data: Record<string, string>) =>
    page.locator('.tiptap').evaluate((editor, data) => {
      // The event is built by hand, so the clipboard of the machine plays no part. It has to be
      // cancelable for the editor to be able to stop the browser's own paste.
      const clipboardData = new DataTransfer();
      for (const [type, text] of Object.entries(data)) clipboardData.setData(type, text);
      editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
    }, data);

  const file = '<a href="file:///S:/plan.zip">plan.zip</a>';
  const fair = '<a href="https://www.example.org/fair">www.example.org</a>';
  await typeAtTheEnd(page, ': ');
  await paste({ 'text/html': `${file}, example.com, ${fair}`, 'text/plain': 'plan.zip' });
  // Plain text takes on the link at the caret, which must not lead this one elsewhere.
  await paste({ 'text/plain': 'https://example.com/' });
  // The double click selects the word. Pasting a link over it keeps the word and gives it the
  // address from the HTML, with /fair, and not the shorter plain text.
  await page.locator('.tiptap').getByText('Offer').dblclick();
  await paste({ 'text/html': fair, 'text/plain': 'www.example.org' });
  expect(await savedBody(page)).toBe(
    '<p><a href="https://www.example.org/fair">Offer</a></p>' +
      `<p>Regards: ${file}, <a href="http://example.com">example.com</a>, ${fair}` +
      '<a href="https://example.com/">https://example.com/</a></p>',
  );
});

test('an address typed for a link stays as it is, unless it is of the web or a mail, or could run', async () => {
  const kept = [
    'file:///S:/Plan.zip',
    'S:\\Plan.pdf',
    '\\\\server\\plan',
    '/plan',
    '#/project/1',
    'tel:+49 761 555',
  ];
  const links = [
    ...kept.map((typed) => [typed, typed]),
    ['example.org/plan', 'https://example.org/plan'],
    ['info@example.org', 'mailto:info@example.org'],
    ['java\tscript:alert(1)', 'https://java\tscript:alert(1)'],
    ['JavaScript:alert(1)', null],
    ['vbscript:x', null],
    ['data:text/html,1', null],
  ] as const;
  // One paragraph for each pair, so the index finds the right one. Each starts with a link, which
  // shows that a refused address does not leave the old one in place.
  const page = await openText('<p><a href="file:///S:/Plan.pdf">Plan</a></p>'.repeat(links.length));
  for (const [index, [typed]] of links.entries()) {
    await page.locator('.tiptap p').nth(index).getByText('Plan').click();
    await press(page, 'Link');
    await page.getByLabel('Address of the link').fill(typed);
    await press(page, 'Apply');
  }
  const lines = links.map(([, href]) => (href ? `<p><a href="${href}">Plan</a></p>` : '<p>Plan</p>'));
  expect(await savedBody(page)).toBe(lines.join(''));
});

test('a mail that is only read keeps its layout, in a frame that would run no script', async () => {
  const page = await openMail('', false);
  const frame = page.locator('iframe');
  await frame.contentFrame().getByText('Regards').waitFor();
  const shown = await frame.getAttribute('srcdoc');
  for (const kept of ['colspan="3"', 'start="3"', 'width="300"', 'align="right"', 'color="green"', picture]) {
    expect(shown).toContain(kept);
  }
  expect(shown).not.toMatch(unsafe);
  expect(shown).not.toContain('api.json');
  // allow-scripts is not in the list, so the browser runs no script in the frame. The popup
  // entries let links open in a window that does not inherit these limits.
  expect(await frame.getAttribute('sandbox')).toBe(
    'allow-same-origin allow-popups allow-popups-to-escape-sandbox',
  );
});

test('a number in a table of HTML stays whole, and the table scrolls sideways', async () => {
  const page = await openPage('/#/activity', { size: 'small' });
  const cells = [
    '10.03.2026',
    '12.345,50 €',
    '1.234.567,89',
    'Scheinwerfer',
    '98.765,43',
    '10.03.2026',
    '4.711',
  ];
  const Body = `<table width="100%"><tr>${cells.map((text) => `<td>${text}</td>`).join('')}</tr></table>
    <p>${'long'.repeat(40)}</p>`;
  await changeAnswer(page, /Activities\/Details/, { Body, AllowEdit: false });
  await openFirst(page);
  const content = page.locator('iframe').contentFrame();
  // The highest cell counts: below 40 pixels, no number has been broken over several lines.
  const heights = await content.locator('td').evaluateAll((all) => all.map((cell) => cell.clientHeight));
  expect(Math.max(...heights)).toBeLessThan(40);
  // The table may make the document wider than the screen, but the word of 160 letters below it
  // has to break within the visible width.
  const frame = await content.locator('html').evaluate((html) => ({
    scrolls: html.scrollWidth > html.clientWidth,
    text: (html.querySelector('p')?.scrollWidth ?? 0) <= html.clientWidth,
  }));
  expect(frame).toEqual({ scrolls: true, text: true });
});
