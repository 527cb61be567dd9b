// @vitest-environment node
import { expect, test } from 'vitest';
import { dateTextOf, received, toJson } from './dates';

// A text sent without `Z` counts as local already, so only its first 19 characters are kept; one
// with `Z` is turned into local time.
test('a date comes back as it was sent, in local time from 6.5 and in UTC before', () => {
  const noon = new Date(2026, 6, 1, 12, 30);
  const stored = '2026-07-01T12:30:00';
  expect(dateTextOf(noon)).toBe(stored);

  expect(received('2026-07-01T12:30:00.000')).toBe(stored);
  expect(toJson({ StartDate: stored }, false)).toBe(`{"StartDate":"${stored}"}`);

  expect(received(noon.toISOString())).toBe(stored);
  expect(toJson({ StartDate: stored }, true)).toBe(`{"StartDate":"${noon.toISOString()}"}`);

  // The pattern spans the whole text, so a date inside a sentence stays untouched.
  expect(received('Delivery on 2026-07-01T12:30:00.000')).toBe('Delivery on 2026-07-01T12:30:00.000');
});
