/*
 * Pins down when the names on the job tabs are shortened, and to which lengths.
 */
import { expect, test } from 'vitest';
import { shortenCaptions } from './captions';

test.each([
  [[], []],
  [
    [250, 156],
    [250, 156],
  ],
  [
    [250, 157],
    [203, 157],
  ],
  [
    [101, 101, 101, 101],
    [101, 101, 101, 101],
  ],
  [
    [200, 200, 20],
    [137, 137, 20],
  ],
  [
    [200, 133, 134, 0],
    [103, 103, 103, 0],
  ],
])('job names of %j letters get tabs of %j', (lengths, shown) => {
  const captions = shortenCaptions(lengths.map((length) => 'x'.repeat(length)));
  expect(captions.map(({ length }) => length)).toEqual(shown);
});

test('a shortened name keeps its beginning and its end', () => {
  // 40 names of 24 letters are too long together, so each share is 400 / 40 = 10 letters, five
  // from either end.
  expect(shortenCaptions(Array(40).fill('Stage in the old harbour'))[0]).toBe('Stage...rbour');
});
