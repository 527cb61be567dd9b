/*
 * Tries to change each control of a form while a save is under way, then checks that typing goes
 * on where it was once the save is refused. The page shows its state as JSON in an output element,
 * and its Refuse button ends a save that is pending. Each round therefore runs in the same order:
 * save, type in vain, refuse, type again.
 */
import { expect, test } from 'vitest';
import { componentPage } from './support/componentPage';
import { button, press } from './support/find';

const openForm = componentPage('tests/support/pages/sentFormPage.ts');

test('nothing in a form changes while it is being sent, and after a refusal one types on where one was', async () => {
  const page = await openForm('/');
  const record = () => page.locator('output').innerText();
  /** Without taking the focus. */
  const refuse = () => button(page, 'Refuse').evaluate((element: HTMLElement) => element.click());
  const body = page.getByRole('textbox', { name: 'Body' });
  await body.waitFor();

  const before = await record();
  await press(page, 'Save');
  const controls = page.locator('form').locator('input:visible, textarea, select, button, .tiptap');
  for (const control of await controls.all()) {
    // Forced, because a normal click would wait for a disabled control until it timed out.
    await control.click({ force: true });
    await page.keyboard.type('14 ');
    await page.keyboard.press('ArrowDown');
    await page.keyboard.press('Enter');
  }
  expect(await record()).toBe(before);
  expect(await page.locator('[popover]').count()).toBe(0);
  await refuse();

  const input = (name: string) => page.locator('form').getByLabel(name, { exact: true });
  await input('Text').press('Enter');
  await refuse();
  await page.keyboard.type('!');
  // A search without a choice would hold up the next save.
  for (const name of ['Text', 'Lines', 'Number', 'Body', 'Found']) {
    await press(page, 'Save');
    await input(name).click();
    await page.keyboard.type('14');
    await refuse();
    await page.keyboard.type('7');
  }
  // Every value has the 7 typed after the refusal and lacks the 14 typed before it. Text also
  // keeps the ! that followed the save by Enter.
  const typed = { Text: '!Stage7', Lines: 'Gate 37', Number: 72, Body: '<p>Strike7</p>' };
  expect(JSON.parse(await record())).toMatchObject(typed);
  // Its search may have opened the list of the same name by now.
  expect(await page.getByRole('combobox', { name: 'Found' }).inputValue()).toBe('Harbour7');
});
