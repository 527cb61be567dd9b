/*
 * Checks the name cut from Windows paths, file addresses and bare names, and the extension cut
 * from that name.
 */
import { expect, test } from 'vitest';
import { extractFileExtension, extractFileName } from './fileNames';

// With both separators present, the backslash decides.
test.each([
  ['C:\\fakepath\\a.png', 'a.png', '.png'],
  ['file:///photos/2026.03/z.jpg', 'z.jpg', '.jpg'],
  ['D:\\in/out\\b.tar.gz', 'b.tar.gz', '.gz'],
  ['README', 'README', '.README'],
  ['', '', ''],
])('the file name of "%s"', (path, name, extension) => {
  expect(extractFileName(path)).toBe(name);
  expect(extractFileExtension(name)).toBe(extension);
});
