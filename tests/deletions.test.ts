/** Deleting asks no question, so nobody may come upon it by the way. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { block, button, isGone, textBox } from './support/find';
import { openPage, type PageOptions } from './support/page';
import { watchPosts } from './support/timecard';

/**
 * Returns with the form of the previous day's first work time open. Waiting for End matters, since
 * callers measure and press fields of that form at once.
 */
async function openWorkTime(size: PageOptions['size']): Promise<Page> {
  const page = await openPage('/#/timetracking', { size });
  await button(page, 'Previous day').click();
  await block(page, 'Work time').locator('button.row').first().click();
  await textBox(page, 'End').waitFor();
  return page;
}

test.each(['large', 'small'] as const)('in the %s layout the keyboard comes to Save first', async (size) => {
  const page = await openWorkTime(size);
  const deletion = button(page, 'Delete');
  // A button that is not drawn gives NaN, and no comparison with NaN holds, so a missing box fails
  // the check instead of passing as 0.
  const left = (await deletion.boundingBox())?.x ?? NaN;
  expect(left, 'far from Save').toBeLessThan((await textBox(page, 'End').boundingBox())?.x ?? NaN);
  await textBox(page, 'End').focus();
  const names: string[] = [];
  // Ends as soon as Delete has the focus. Were Delete to come before Save, the list would end
  // without Save and the comparison would fail.
  while (names.at(-1) !== 'Delete') {
    await page.keyboard.press('Tab');
    names.push(await page.locator(':focus').innerText());
  }
  expect(names).toEqual(size === 'large' ? ['Cancel', 'Save', 'Delete'] : ['Save', 'Delete']);
});

test('a tap beside the open clock closes it, and deletes nothing', async () => {
  const page = await openWorkTime('small');
  const posts = watchPosts(page);
  const clock = page.getByRole('dialog', { name: 'Clock' });
  await textBox(page, 'End').tap();
  await clock.getByRole('slider').waitFor();
  // The clock covers the rest of the button.
  await button(page, 'Delete').tap({ position: { x: 10, y: 10 } });
  await clock.waitFor(isGone);
  expect(posts).toEqual([]);
  // The form must still be open for this. The single post that follows also proves that the
  // watcher does record, so the empty list above means something.
  await textBox(page, 'End').tap();
  await clock.getByRole('slider').waitFor();
  await button(page, 'Save').tap();
  await textBox(page, 'End').waitFor(isGone);
  expect(posts).toEqual(['Timecard/SaveWorkTime']);
});
