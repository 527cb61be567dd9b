/*
 * Checks how typed text becomes a link or null, and that a download reaches `window.open` only
 * with a web address.
 */
import { expect, test, vi } from 'vitest';
import { downloadFile, toLink, toWebLink } from './webLinks';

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
  open.mockClear();
  // The protocol is checked first, so the error comes before any window opens.
  expect(() => downloadFile('javascript:alert(1)')).toThrow();
  expect(open).not.toHaveBeenCalled();
});
