/*
 * Presses a mounted button while the promise of its handler is pending and again once it has
 * settled, and counts the calls.
 */
import { flushSync, mount, unmount } from 'svelte';
import { expect, test, vi } from 'vitest';
import Button from './Button.svelte';

test('a button waits until its step ends, and cannot start it twice', async () => {
  let end = () => {};
  // Each call puts its own `resolve` into `end`, so the test decides when the step is over.
  const save = vi.fn(() => new Promise<void>((resolve) => (end = resolve)));
  const component = mount(Button, { target: document.body, props: { onclick: save } });
  const button = document.querySelector('button') as HTMLButtonElement;
  const press = () => {
    button.click();
    flushSync();
  };

  press();
  press();
  expect(save).toHaveBeenCalledOnce();
  expect(button.getAttribute('aria-busy')).toBe('true');

  end();
  await vi.waitFor(() => expect(button.getAttribute('aria-busy')).toBe('false'));
  press();
  expect(save).toHaveBeenCalledTimes(2);
  await unmount(component);
});
