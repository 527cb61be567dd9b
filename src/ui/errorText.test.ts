/*
 * Mounts the component with a reason and its bracketed details joined into one text, and checks
 * that the page shows all of it while the details alone stand in the small element.
 */
import { mount, unmount } from 'svelte';
import { expect, test } from 'vitest';
import ErrorText from './ErrorText.svelte';

test.each([
  ['Error 404: Not Found', '(server: http://host, message: Gone)'],
  ['Connection error', ' (Oops , code: 500, server: http://host)'],
  ['Connection error', ' (Not Found) (Code: 404) '],
  ['No connection could be established.', '(timeout) (http://host)'],
  ['Only three are left (of eight).', undefined],
])('of an error the reason stands out: "%s" and "%s"', (reason, details = '') => {
  const page = mount(ErrorText, { target: document.body, props: { text: reason + details } });
  // No small element counts as no details, as the last row expects.
  const small = document.querySelector('small')?.textContent ?? '';
  expect([document.body.textContent, small]).toEqual([reason + details, details]);
  void unmount(page);
});
