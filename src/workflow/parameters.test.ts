/*
 * Checks how a parameter's raw value becomes an input, and what that input sends when the user
 * touches nothing. Most cases run inputOf straight into answerOf, so they pin the two together.
 */
import { expect, test } from 'vitest';
import { answerOf, inputOf } from './parameters';

const captionsOf = (Value: string | null) => {
  const input = inputOf({ Name: 'Access', Type: 'combobox', Value });
  return 'options' in input ? input.options.map(({ caption }) => caption) : undefined;
};

// The two first choices share the value 1 and still both appear. The text "null" counts as an
// empty list, just like null.
test('choices come in pairs, the last perhaps without a caption', () => {
  expect(captionsOf('1|Front|1|Yard|3')).toEqual(['Front', 'Yard', '']);
  expect(['', 'null', null].map(captionsOf)).toEqual([[], [], []]);
});

test('an untouched moment is sent with its seconds', () => {
  const input = inputOf({ Name: 'Access', Type: 'datetimepicker', Value: '2026-03-05T23:59:59' });
  expect(answerOf(input)).toEqual(new Date(2026, 2, 5, 23, 59, 59));
});

// Undefined means that the answer leaves the parameter out: a radio button drops the value 0, a
// combo box sends it.
test.each([
  ['radiobutton', '0|None|1|One', undefined],
  ['radiobutton', 'a|None', undefined],
  ['radiobutton', '2|Two|1|One', '2'],
  ['combobox', '0|None|1|One', '0'],
  ['combobox', '|None|1|One', undefined],
  ['combobox', null, undefined],
  ['checkbox', 'true', 'False'],
  ['checkbox', 'True', 'True'],
  ['numbertextbox', '12.5 kg', 12.5],
  ['numbertextbox', null, 0],
  ['objectselection', '3', 0],
  ['textbox', 7, '7'],
  ['signature', 'Otto', ''],
])('an untouched %s of %j is sent as %j', (Type, Value, answer) => {
  expect(answerOf(inputOf({ Name: 'x', Type, Value }))).toBe(answer);
});
