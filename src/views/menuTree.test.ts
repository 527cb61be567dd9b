/*
 * Builds one menu tree under two versions and checks what the items show and report. The menu
 * module settles its rules as it loads, so each case imports it for its own version.
 */
import { expect, test, vi } from 'vitest';
import { importAt } from '../testing/setup';
import type { GenericMenuNode } from './menuTree.svelte';

/**
 * `b` is of an unknown kind and yields no item, but its divider passes on to `c`. The text 'true'
 * is not the boolean, so `c` starts unchecked.
 */
const tree: GenericMenuNode = {
  Childs: {
    a: { Name: 'a', Text: 'A', eType: 0, Value: 5, Enabled: false, Visible: false },
    b: { Name: 'b', Text: 'B', eType: 9, IsFirstInGroup: true },
    c: { Name: 'c', Text: 'C', eType: 2, Value: 'true' },
    d: { Name: 'd', Text: 'D', eType: 1, Childs: { e: { Name: 'e', Text: 'E', eType: 0 } } },
  },
};

test.for([
  ['6.6', { closes: false, value: null, subMenu: undefined }],
  ['6.7', { closes: true, value: '5', subMenu: ['E'] }],
] as const)('the menu of %s', async ([version, { closes, value, subMenu }]) => {
  const { GenericMenu } = await importAt(version, () => import('./menuTree.svelte'));
  const report = vi.fn();
  const [button, check, entry] = new GenericMenu(tree, { x: 0, y: 0 }, report).items;
  expect(button?.closes).toBe(closes);
  expect(check).toMatchObject({ checked: false, startsGroup: true });
  expect(entry?.children?.map(({ caption }) => caption)).toEqual(subMenu);
  button?.onselect?.(true);
  check?.onselect?.(true);
  expect(report.mock.calls).toEqual([
    ['a', value],
    ['c', true],
  ]);
});
