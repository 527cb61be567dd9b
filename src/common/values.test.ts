import { expect, test } from 'vitest';
import { compareArrays, isNullString, isStringEmpty } from './values';

test('what counts as nothing', () => {
  const nothing = [undefined, null, '', 'null', 0, false, []];
  const something = ['NULL', '0', ' ', 1, true, {}, [1]];
  expect(nothing.filter((value) => !isNullString(value))).toEqual([]);
  expect(something.filter(isNullString)).toEqual([]);
  expect([isStringEmpty(false), isStringEmpty(0)]).toEqual([false, true]);
});

test('lists are compared by what they hold', () => {
  expect(compareArrays([1, 2, 2], [2, 1])).toBe(true);
  expect(compareArrays([1], [1, 3])).toBe(false);
  expect(compareArrays<unknown>([1], ['1'])).toBe(false);
  expect(compareArrays(undefined, [])).toBe(true);
});
