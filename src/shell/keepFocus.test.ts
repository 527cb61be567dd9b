/*
 * Takes the focused element away in different ways and checks which element holds the focus
 * afterwards. `keepFocus` is connected once, so its listeners serve all cases, while each case
 * builds the page anew.
 */
import { beforeAll, expect, test } from 'vitest';
import { keepFocus } from './keepFocus';

const element = (id: string) => document.getElementById(id) as HTMLButtonElement;

beforeAll(keepFocus);

test.for<{ when: string; focused: string[]; change: () => unknown; expected: string }>([
  { when: 'its row goes', focused: ['open'], change: () => element('row').remove(), expected: 'list' },
  {
    when: 'it is disabled',
    focused: ['open'],
    change: () => (element('open').disabled = true),
    expected: 'row',
  },
  {
    when: 'it goes from a pane',
    focused: ['open', 'retry'],
    change: () => element('retry').remove(),
    expected: 'pane',
  },
  {
    when: 'a pane goes with the row that opened it',
    focused: ['open', 'retry'],
    change: () => ['row', 'pane'].forEach((id) => element(id).remove()),
    expected: 'list',
  },
  {
    when: 'the screen knows a better place',
    focused: ['open'],
    // Focusing "add" disconnects the observer, which drops the queued record of the removal.
    change: () => [element('row').remove(), element('add').focus()],
    expected: 'add',
  },
  {
    when: 'the next screen has a row in its place',
    focused: ['open'],
    // The next row is looked up in the old, detached list, so "other" is not taken.
    change: () => (element('list').outerHTML = '<ul role="list"><li id="other" data-row="0"></li></ul>'),
    expected: 'screen',
  },
  {
    when: 'it was given up, and something else changes',
    focused: ['open'],
    change: () => [element('open').blur(), element('pane').remove()],
    expected: '',
  },
])('the focus goes to "$expected" when $when', async ({ focused, change, expected }) => {
  document.body.innerHTML = `
    <main id="screen">
      <ul role="list" id="list"><li id="row" data-row="0"><button id="open"></button></li></ul>
      <button id="add"></button>
    </main>
    <div id="pane"><button id="retry"></button></div>`;
  // The order counts: the last one focused has the latest trail, which is tried first.
  for (const id of focused) element(id).focus();
  change();
  // The first timer is set before the observer reports, so `restoreFocus` runs after it and before
  // the second.
  for (let turn = 0; turn < 3; turn++) await new Promise((resolve) => setTimeout(resolve));
  expect(document.activeElement?.id).toBe(expected);

  // A container that was lent a `tabindex` must lose it once the focus moves on.
  element('add').focus();
  expect(document.querySelector('[tabindex]')).toBeNull();
});
