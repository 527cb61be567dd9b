import { flushSync, mount, unmount } from 'svelte';
import { expect, onTestFinished, test, vi } from 'vitest';
import { App } from '../../core/app.svelte';
import type { StatusItemNotification } from './records';
import { statusGroups } from './statusGroups';
import StatusItems from './StatusItems.svelte';

App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en-GB' };

const items = [
  { key: 'crew', icon: 2, caption: 'Crew' },
  { key: 'none', icon: 0, caption: 'Without rows' },
  { key: '7', icon: 1, caption: 'Items' },
];

function show(rows: StatusItemNotification[]) {
  const onrowmenu = vi.fn();
  const props = { groups: statusGroups({ items }, rows).groups, onrowmenu };
  const shown = mount(StatusItems, { target: document.body, props });
  onTestFinished(() => unmount(shown));
  const press = (name: string) =>
    flushSync(() => document.querySelector<HTMLElement>(`[aria-label="${name}"]`)?.click());
  return { onrowmenu, press };
}

const textsOf = (selector: string) =>
  [...document.querySelectorAll(selector)].map((cell) => cell.textContent.trim());

test('the settings say which keys show and in which order, but all rows count', () => {
  const rows = [
    { Key: 7, Errorlevel: 3 },
    { Key: 'other', Errorlevel: 2 },
    { Key: 'crew', Errorlevel: 1 },
    { Key: '7', Errorlevel: null },
  ];
  const { groups, ...counts } = statusGroups({ items }, rows);
  expect(groups.map(({ Icon, Notifications }) => [Icon, Notifications.map(({ Index }) => Index)])).toEqual([
    [2, [2]],
    [1, [0, 3]],
  ]);
  expect(counts).toEqual({ CountWarnings: 2, CountInformations: 1 });
  expect(statusGroups(null, rows)).toEqual({ groups: [], ...counts });
});

test('a success does not hide the warnings of its group, and a row reports itself', () => {
  const warning = { Key: 7, Errorlevel: 2, Message: '<b>Short</b>', Date: '2026-03-02T09:30:00', Id: 12 };
  const { press, onrowmenu } = show([
    { Key: 'crew', Errorlevel: 0, Message: 'Complete' },
    { Key: 7, Errorlevel: 0 },
    warning,
  ]);
  press('Crew');
  expect([textsOf('p'), textsOf('table')]).toEqual([['Complete'], []]);
  press('Items');
  expect(textsOf('tbody td')).toEqual([
    '',
    '',
    '',
    '',
    '...',
    '',
    '<b>Short</b>',
    '',
    '2 Mar 2026 09:30',
    '...',
  ]);

  const row = document.querySelector('tbody tr:last-child');
  row?.querySelector('button')?.click();
  row?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
  expect(onrowmenu.mock.calls.map(([, reported]) => reported)).toEqual(
    Array(2).fill({ ...warning, Index: 2 }),
  );
  press('Items');
  expect(textsOf('table')).toEqual([]);
});

test.each([
  [
    [2, 2, 1],
    ['2 Warnings', '1 Information'],
  ],
  [[0, -1], ['No messages']],
])('a single group with the levels %j tells its counts', (levels, lines) => {
  show(levels.map((Errorlevel) => ({ Key: 7, Errorlevel })));
  expect(textsOf('.summary:not([hidden]) div')).toEqual(lines);
});
