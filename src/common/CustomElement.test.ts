/*
 * Mounts `CustomElement` with a stubbed global hook and checks that the hook runs only once
 * `CustomizingEnabled` is set, and that it can fill the element it receives.
 */
import { flushSync, mount, unmount } from 'svelte';
import { expect, test, vi } from 'vitest';
import { App } from '../core/app.svelte';
import CustomElement from './CustomElement.svelte';

test('a customizing script fills its place, where the server allows it', () => {
  const context = {};
  // As the script does it: a global function under the hook's name.
  const fill = vi.fn((_context: unknown, name: string, { element }: { element: HTMLElement }) => {
    element.textContent = `filled: ${name}`;
  });
  vi.stubGlobal('templateCustomElement', fill);

  const place = mount(CustomElement, {
    target: document.body,
    props: { name: 'itemsLargeTreeFilter', context },
  });
  // Effects wait for a flush. Without this one, the next check would pass before the component had
  // any chance to call the hook.
  flushSync();
  expect(fill).not.toHaveBeenCalled();

  App.GlobalServerWebSettings = { CustomizingEnabled: true };
  flushSync();
  expect(fill.mock.calls[0]?.[0]).toBe(context);
  expect(document.body.textContent).toBe('filled: itemsLargeTreeFilter');
  void unmount(place);
});
