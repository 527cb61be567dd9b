/** How the tests of every feature find and work what is on the page. */
import type { Locator, Page } from 'playwright-core';

type Within = Page | Locator;

export const button = (within: Within, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });
export const tab = (within: Within, name: string) => within.getByRole('tab', { name, exact: true });
export const block = (within: Within, name: string) => within.getByRole('region', { name, exact: true });

/** An input, by the name under which the server knows it. */
export const field = (within: Within, name: string) => within.locator(`[data-serialize=${name}]`);

/** An input, by its label. */
export const textBox = (within: Within, name: string) => within.getByRole('textbox', { name, exact: true });

/** For `waitFor`. */
export const isGone = { state: 'detached' } as const;

/** Tests are quicker than any hand: the next press could pass for a second one of the last. Whoever scrolls has gone on. */
const moveOn = () => void dispatchEvent(new WheelEvent('wheel'));

export async function pressOn(next: Locator): Promise<void> {
  await next.evaluate(moveOn);
  await next.click();
}

/** These buttons, one after the other. */
export async function press(within: Within, ...names: string[]): Promise<void> {
  for (const name of names) await pressOn(button(within, name));
}

/** Types into an input and leaves it, which is when its text is read. */
export async function enter(within: Within, label: string, text: string): Promise<void> {
  const input = textBox(within, label);
  await input.fill(text);
  await input.blur();
}

/** Letter by letter, but without a pause: a busy machine's would pass for the user's, and be answered with a search. */
export const typeQuickly = (box: Locator, text: string) =>
  box.evaluate((input: HTMLInputElement, text) => {
    for (const letter of text) {
      input.value += letter;
      input.dispatchEvent(new InputEvent('input', { bubbles: true }));
    }
  }, text);

/** Text and Enter in one go: the box would take a busy machine's pause between them for the user's, and search twice. */
export async function search(page: Page, text: string): Promise<void> {
  const box = page.getByRole('searchbox');
  await box.click({ trial: true });
  await box.evaluate((input: HTMLInputElement, text) => {
    input.focus();
    input.value = text;
    input.dispatchEvent(new InputEvent('input', { bubbles: true }));
    input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
  }, text);
}

/** To another location, without loading the page anew. */
export async function visit(page: Page, hash: string): Promise<void> {
  await page.evaluate(moveOn);
  await page.evaluate((hash) => void (location.hash = hash), hash);
}

/** An entry of the page's local storage. */
export const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key);

/** Picks a time on the clock, so many hours after the one that shows. */
export async function pickHour(page: Page, label: string, later: number): Promise<void> {
  await textBox(page, label).press('ArrowDown');
  for (const key of [...Array<string>(later).fill('ArrowUp'), 'Enter', 'Enter'])
    await page.keyboard.press(key);
}

/** However busy the machine is, what an animation keeps out of sight for some seconds stays there. */
export const holdAnimations = (page: Page) =>
  page.addStyleTag({ content: '* { animation-duration: 1000s !important }' });
