/*
 * Checks when `whenFree` lets something show, with real input fields and a faked clock. `come`
 * starts one wait and gives back a probe, which a test asks again after it has typed, moved the
 * focus or let time pass.
 */
import { mount, unmount } from 'svelte';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { whenFree } from './busy';
import SearchInput from './fields/SearchInput.svelte';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  document.body.innerHTML = '';
});

/** Tells whether something that comes by itself may show by now. */
function come(): () => Promise<boolean> {
  let hasShown = false;
  void whenFree().then(() => (hasShown = true));
  return async () => {
    // Advancing by 0 lets settled promises run their callbacks without any time passing.
    await vi.advanceTimersByTimeAsync(0);
    return hasShown;
  };
}

function type(input: HTMLInputElement, text: string): void {
  // The focus comes first, since only the focused field counts as being typed into. Setting
  // `value` fires no event, so the input event is sent by hand.
  input.focus();
  input.value = text;
  input.dispatchEvent(new InputEvent('input', { bubbles: true }));
}

function addInput(): HTMLInputElement {
  const input = document.createElement('input');
  document.body.append(input);
  return input;
}

test.each<[string, (input: HTMLInputElement) => unknown]>([
  ['has the focus and its old text', (input) => ((input.value = 'Press conference'), input.focus())],
  ['has given its text away', (input) => input.dispatchEvent(new Event('change', { bubbles: true }))],
  ['was emptied by a scan', (input) => (input.value = '')],
  ['has gone', (input) => input.remove()],
])('a field that %s holds nothing up', async (state, change) => {
  const input = addInput();
  if (!state.startsWith('has the focus')) type(input, 'half');
  change(input);
  // No time passes here, so the wait has to end without a single pause.
  expect(await come()()).toBe(true);
});

test('a half-typed text does, also on the way to the next field', async () => {
  const [first, second] = [addInput(), addInput()];
  type(first, '25');
  const hasShown = come();
  await vi.advanceTimersByTimeAsync(5000);
  expect(await hasShown()).toBe(false);
  second.focus();
  // One look at most fits into 699 ms. It finds nothing typed, but the text in the second field
  // sets the count back to 0.
  await vi.advanceTimersByTimeAsync(699);
  type(second, '7');
  await vi.advanceTimersByTimeAsync(5000);
  expect(await hasShown()).toBe(false);
  first.focus();
  // Two pauses of 700 ms are enough for both looks. The first field still holds 25, but no longer
  // counts as typed since it lost the focus.
  await vi.advanceTimersByTimeAsync(1400);
  expect(await hasShown()).toBe(true);
});

test('a search does until it is sent, although the box keeps the focus', async () => {
  const onsearch = vi.fn();
  const box = mount(SearchInput, { target: document.body, props: { onsearch } });
  const input = document.querySelector('input');
  if (input) type(input, 'lam');
  const hasShown = come();
  expect(await hasShown()).toBe(false);
  await vi.advanceTimersByTimeAsync(2100);
  expect(onsearch).toHaveBeenCalledOnce();
  expect(await hasShown()).toBe(true);
  void unmount(box);
});
