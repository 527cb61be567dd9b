/*
 * Checks which ids become one encoded segment and which fail as a `RequestFailure`.
 */
import { expect, test } from 'vitest';
import { RequestFailure } from '../../core/server/requests';
import { pathSegment } from './pathSegment';

// The percent sign is encoded too, so decoding `%252e%252e` once gives no dots.
test.each([
  ['12', '12'],
  ['A..B', 'A..B'],
  ['1/Delete?x=#', '1%2FDelete%3Fx%3D%23'],
  ['%2e%2e', '%252e%252e'],
])('%s stays one segment', (id, segment) => expect(pathSegment(id)).toBe(segment));

test.each(['..', '.', '../Save', '1/../Save', '1\\..\\Save', '', undefined])('%s is refused', (id) => {
  expect(() => pathSegment(id)).toThrow(RequestFailure);
});
