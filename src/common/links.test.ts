/*
 * Checks the links that lead to the client's own screens, those made of text that somebody has
 * typed, and downloads, which open outside the client. A null stands for no link, so callers have
 * to expect it. The screens differ by version, so one test imports the module once for each
 * version it looks at.
 */
import { expect, test, vi } from 'vitest';
import { importAt } from '../testing/setup';
import { buildRedirectLinkByTableId, downloadFile, toLink, toWebLink } from './links';

// An id of 0 still gets a link; only a missing one does not. Table 4 needs `IdProject` and table
// 10 needs `IdStockType`, so the wrong extra gives null just as none does.
test.each([
  [1, 7, undefined, '#/address/7'],
  [2, 7, undefined, '#/items/7'],
  [3, 0, undefined, '#/project/0'],
  [4, 230, { IdProject: 17 }, '#/project/17/job/230'],
  [4, 230, undefined, null],
  [10, 88, { IdStockType: 5 }, '#/items/5/device/88'],
  [10, 88, { IdProject: 5 }, null],
  [34, 7, undefined, '#/activity/7'],
  [102, 7, undefined, '#/dashboard/workflowtrigger/7'],
  [12, 7, undefined, null],
  [3, null, undefined, null],
  [null, 7, undefined, null],
])('table %s, id %s, %o leads to %s', (table, id, extras, link) => {
  expect(buildRedirectLinkByTableId(table, id, extras)).toBe(link);
});

test('older versions have fewer screens to lead to', async () => {
  const linksAt = async (version: string) => {
    const module = await importAt(version, () => import('./links'));
    return [1, 34, 102].map((table) => module.buildRedirectLinkByTableId(table, 7));
  };
  // The spelling with one "d" is the path that 6.1 expects, so it has to stay.
  expect(await linksAt('6.1')).toEqual(['#/adress/7', null, null]);
  expect(await linksAt('6.6')).toEqual(['#/address/7', null, '#/dashboard/workflowtrigger/7']);
});

// The colon before 8080 introduces a port, not a scheme. The blank before `data:` must not hide
// the scheme.
test.each([
  ['www.example.com', 'https://www.example.com'],
  ['http://example.com', 'http://example.com'],
  ['example.com:8080/shop', 'https://example.com:8080/shop'],
  ['javascript:alert(document.cookie)', null],
  [' data:text/html,x', null],
  ['mailto:info@example.com', null],
  ['', null],
  [null, null],
])('the web address %s links to %s', (typed, link) => {
  expect(toWebLink(typed)).toBe(link);
});

test('a typed link may be a mail address or a telephone number too', () => {
  const typed = ['info@example.com', 'tel:+49 761 555', 'example.com/@info', 'javascript:alert(1)'];
  expect(typed.map(toLink)).toEqual([
    'mailto:info@example.com',
    'tel:+49 761 555',
    'https://example.com/@info',
    null,
  ]);
});

test('a download opens outside the client, and only from the web', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  downloadFile('https://example.com/note.pdf?access_token=x');
  expect(open).toHaveBeenCalledWith(
    'https://example.com/note.pdf?access_token=x',
    '_system',
    expect.stringContaining('noreferrer'),
  );
  // Without this, the call from the first download would make the last expectation fail.
  open.mockClear();
  expect(() => downloadFile('javascript:alert(1)')).toThrow();
  expect(open).not.toHaveBeenCalled();
});
