/*
 * Checks how keystrokes are told apart as a device's code or a hand's text, mostly by pace, place
 * and the text that results. `type` plays the keys against a clock of its own, `now`, so the
 * timing does not depend on how fast the tests run. Codes land in `codes`; the inputs show what
 * was left to them or put back.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { readTypedCodes } from './typedCodes';

const find = (id: string) => document.querySelector<HTMLInputElement>(`#${id}`) as HTMLInputElement;
let codes: string[];
let stop: () => void;
let now = 0;

beforeEach(() => {
  document.body.innerHTML = `<input id="field"><input id="hours" inputmode="numeric" value="1525">
    <input id="name" value="Oil"><select id="list"></select><button id="button"></button>`;
  codes = [];
  stop = readTypedCodes({ field: find('field'), onscan: (code) => codes.push(code) });
  // The run of signs outlives `stop()`, being kept by the module and not by the reader. This gap
  // ends it, or the last test's signs would join the next code.
  now += 5000;
});

afterEach(() => stop());

/** A number is a pause, `↵` the Enter key, `⇥` the Tab key. Gives whether the last key was left to what has the focus. */
function type(id: string, pace: number, ...parts: (string | number)[]): boolean {
  let isLeft = true;
  for (const part of parts) {
    // Comes on top of the pace: 160 at a pace of 10 puts 170 ms between two signs.
    if (typeof part === 'number') now += part;
    else
      for (const sign of part) {
        now += pace;
        const key = { '↵': 'Enter', '⇥': 'Tab' }[sign] ?? sign;
        const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
        // An event gets its `timeStamp` from the browser when it is made, and the constructor
        // takes none.
        Object.defineProperty(event, 'timeStamp', { value: now });
        isLeft = find(id).dispatchEvent(event);
        // Dispatched events type nothing, so a sign that was let through is added here, after the
        // handler as in a browser.
        if (isLeft && key === sign && find(id).matches('input')) find(id).value += key;
      }
  }
  return isLeft;
}

// The pace counts pauses and the Enter: `D000`, 80, `101` takes 640 ms for 7 signs, about 91 each
// and just within the 95 for slow scanners. That limit holds only in numeric inputs whose text is
// no amount, such as `15254012345` with its 11 digits.
test.each<[string, number, (string | number)[], string]>([
  ['hours', 10, ['4012345↵'], '4012345'],
  ['hours', 80, ['4012345↵'], '4012345'],
  ['hours', 80, ['116-053↵'], '116-053'],
  ['hours', 10, ['4012', 160, '345↵'], '4012345'],
  ['hours', 80, ['D000', 80, '101↵'], 'D000101'],
  ['name', 10, ['D000101↵'], 'D000101'],
  ['name', 10, ['D000', 160, '101↵'], 'D000101'],
  ['list', 80, ['a', 900, 'D000101↵'], 'D000101'],
  ['button', 80, ['D0001 01↵'], 'D0001 01'],
  ['field', 250, ['D0001', 900, '01↵'], 'D000101'],
])('what a scanner types into the %s at %i ms a sign, %j, is one code', (id, pace, parts, code) => {
  const { value } = find(id);
  expect(type(id, pace, ...parts)).toBe(false);
  expect([codes, find(id).value]).toEqual([[code], value]);
});

// `.7500` at 65 is too slow for the limit of 60, and `1525.7500` is an amount. `25,-` makes none,
// but 100 exceeds 95. The Tab splits `0730` into two runs of two signs; as one run of four it
// would pass for a code.
test.each([
  ['hours', 130, '0↵', '15250'],
  ['hours', 40, '45↵', '152545'],
  ['hours', 110, '.75↵', '1525.75'],
  ['hours', 65, '.7500↵', '1525.7500'],
  ['hours', 100, ' min↵', '1525 min'],
  ['hours', 100, '25,-↵', '152525,-'],
  ['name', 80, ' change↵', 'Oil change'],
  ['name', 20, '07⇥30↵', 'Oil0730'],
  ['button', 100, '↵', ''],
])('what a hand types into the %s at %i ms a sign, "%s", stays there', (id, pace, text, expected) => {
  expect(type(id, pace, text)).toBe(true);
  expect([codes, find(id).value]).toEqual([[], expected]);
});

test('a code that follows a text written by hand is taken out of it', () => {
  // The 300 ms before the next sign begin a new run, whose text to restore already includes this
  // 0.
  type('hours', 120, '0');
  expect(type('hours', 10, 290, '116-052↵')).toBe(false);
  expect([codes, find('hours').value]).toEqual([['116-052'], '15250']);
});

test('a letter typed on a list waits nowhere for the next code', () => {
  find('list').focus();
  type('list', 80, 'a');
  expect([document.activeElement, find('field').value]).toEqual([find('list'), '']);
});

test('a code that is begun in the field or on a button goes on in the field, however slowly', () => {
  // The run belongs to the field from here on, so the signs sent to the other two are added there
  // and kept from `hours`.
  type('field', 40, 'D0');
  type('hours', 40, '0');
  type('button', 40, '01');
  type('field', 40, '01↵');
  type('button', 200, 'D');
  expect(document.activeElement).toBe(find('field'));
  type('field', 200, '0001', 900, '02');
  expect(find('field').value).toBe('D000102');
  type('field', 200, '↵');
  expect([codes, find('hours').value]).toEqual([['D000101', 'D000102'], '1525']);
});

test('a code goes on where the focus has gone by itself, also with another reader', () => {
  // The field is about to go with these signs in it. Only the run still has them, and joins them
  // to `053` under the next reader.
  type('field', 10, '116-');
  find('field').remove();
  stop();
  const field = find('name');
  field.value = '';
  stop = readTypedCodes({ field, onscan: (code) => codes.push(code) });
  type('name', 80, '053↵');
  type('button', 80, 'D0001');
  type('name', 80, '01↵');
  expect([codes, field.value]).toEqual([['116-053', 'D000101'], '']);
});

test('where nobody waits for a code, its Enter presses nothing, and a hand still does', () => {
  stop();
  stop = readTypedCodes({});
  find('button').focus();
  // With no field, the signs stay with the button and only the Enter is caught, after which the
  // focus is taken away.
  expect(type('button', 30, '0012345678↵')).toBe(false);
  // A second Enter finds nothing to press.
  expect(document.activeElement).toBe(document.body);
  expect(type('button', 30, 300, '↵')).toBe(true);
  // Without `onscan` the letters are left to the list, which finds its entries by them.
  expect(type('list', 120, 'wa')).toBe(true);
});
