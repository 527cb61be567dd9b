/*
 * Types keys into an element at a made-up pace and checks which of them still reach it after the
 * listener has judged them. The listener is registered once and remembers the last sign between
 * the cases, so the clock here only ever runs forward.
 */
import { beforeAll, expect, test } from 'vitest';
import { dropScannedEnter } from './scannedEnter';

beforeAll(dropScannedEnter);

let now = 0;

/** A number is a pause, `↵` the Enter key. Gives which keys are left to what has the focus. */
function type(element: string, pace: number, ...parts: (string | number)[]): string {
  document.body.innerHTML = element;
  // Far more than the longest pause within a code, so no Enter is taken for the end of the
  // previous case's code.
  now += 5000;
  let left = '';
  for (const part of parts) {
    if (typeof part === 'number') now += part;
    else
      for (const sign of part) {
        now += pace;
        const key = sign === '↵' ? 'Enter' : sign;
        const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
        Object.defineProperty(event, 'timeStamp', { value: now });
        // `dispatchEvent` gives `false` once a listener has prevented the default, so dropped keys
        // are missing from the result.
        if (document.body.firstElementChild?.dispatchEvent(event)) left += sign;
      }
  }
  return left;
}

test.each<[string, string, number, (string | number)[], string]>([
  ['a code', '<button>', 10, ['D0001 01↵'], 'D000101'],
  ['a slow code', '<a href="#">', 95, ['D000', 160, '101↵'], 'D000101'],
  ['a second Enter', '<input type="checkbox">', 95, ['12345678↵↵'], '12345678'],
  ['what a hand presses', '<button>', 100, ['↵ ↵'], '↵ ↵'],
  ['what a hand presses after a code', '<button>', 10, ['123↵', 300, '↵'], '123↵'],
  ['a code in an input', '<input>', 10, ['D0001 01↵'], 'D0001 01↵'],
  ['a search for an entry', '<select>', 100, ['de l↵'], 'de l↵'],
  ['several lines', '<textarea>', 100, ['a b↵'], 'a b↵'],
])('of %s on %s at %i ms a sign, %j, these keys count: %j', (_name, element, pace, parts, left) => {
  expect(type(element, pace, ...parts)).toBe(left);
});
