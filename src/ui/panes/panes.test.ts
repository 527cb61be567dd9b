/*
 * Checks that open panes form a stack: the topmost has the focus and gets the close request, and
 * what lies below it is inert. Each pane is mounted into a `main` like that of a screen and leaves
 * through its own `onclose`. The document and `panes` are shared by the tests, so whatever a test
 * leaves open is unmounted after it.
 */
import { createRawSnippet, flushSync, mount, unmount } from 'svelte';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { addLocation } from '../../core/routing/closeRequests';
import Pane from './Pane.svelte';
import { panes } from './panes.svelte';

const main = document.createElement('main');
const opened: (() => void)[] = [];

beforeEach(() => {
  main.innerHTML = '<button>Open</button>';
  document.body.append(main);
});

afterEach(() => {
  opened.splice(0).forEach((close) => close());
  main.remove();
});

/** As a screen does it: the pane is in the markup until its `onclose` takes it out. */
function openPane(title: string, onclose = vi.fn()) {
  const children = createRawSnippet(() => ({ render: () => `<input aria-label="${title}" />` }));
  // Runs only after `mount` has returned, so `pane` is set by then. `onclose` finds this same
  // function in `opened` and takes it out before calling it, so that `afterEach` does not unmount
  // the pane again.
  const close = () => void unmount(pane);
  const pane = mount(Pane, {
    target: main,
    props: {
      title,
      children,
      onclose: onclose.mockImplementation(() => opened.splice(opened.indexOf(close), 1)[0]?.()),
    },
  });
  opened.push(close);
  flushSync();
  return onclose;
}

/**
 * Bubbling up from the focused element, the key passes whatever may claim it before it reaches the
 * window. Unless it were cancelable, `preventDefault` would leave no trace in `defaultPrevented`.
 */
const press = (key: string) => {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
  (document.activeElement ?? document.body).dispatchEvent(event);
  flushSync();
};

test('Escape and the back button close the topmost pane, and the focus goes back the way it came', () => {
  const button = main.querySelector('button');
  button?.focus();
  openPane('Activity');
  expect(document.activeElement?.getAttribute('aria-label')).toBe('Activity');
  expect(main.inert).toBe(true);

  // So far the only input, that of Activity. It gets the focus itself, so that the check after
  // Escape proves the return to this very element.
  const input = document.querySelector<HTMLElement>('input');
  input?.focus();
  openPane('Address');
  expect(panes.top?.title).toBe('Address');
  expect(input?.closest('[inert]')).not.toBeNull();

  press('Escape');
  expect(panes.top?.title).toBe('Activity');
  expect(document.activeElement).toBe(input);
  expect(input?.closest('[inert]')).toBeNull();

  panes.top?.close();
  flushSync();
  expect(panes.top).toBeUndefined();
  expect(main.inert).toBe(false);
  expect(document.activeElement).toBe(button);
});

test('a menu or calendar in the pane has the Escape key first', () => {
  const onclose = openPane('Activity');
  const closeMenu = (event: KeyboardEvent) => event.preventDefault();
  document.addEventListener('keydown', closeMenu);
  press('Escape');
  document.removeEventListener('keydown', closeMenu);
  expect(onclose).not.toHaveBeenCalled();
  press('Escape');
  expect(onclose).toHaveBeenCalledOnce();
});

test('the back button closes one pane at a time, and then leaves the screen', async () => {
  addLocation('/screen');
  // `history.back()` returns before the move has happened, so the outcome is polled for.
  const topAfterBack = async (title?: string) => {
    history.back();
    await vi.waitFor(() => {
      flushSync();
      expect(panes.top?.title).toBe(title);
    });
  };
  openPane('Activity');
  openPane('Address');
  await topAfterBack('Activity');
  // Job goes without Back. The next Back must still close Activity, and not be used up by an entry
  // of Job.
  openPane('Job');
  panes.top?.close();
  await topAfterBack();
  expect(location.hash).toBe('#/screen');
  history.back();
  await vi.waitFor(() => expect(location.hash).toBe(''));
});
