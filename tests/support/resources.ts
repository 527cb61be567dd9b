import type { Locator, Page } from 'playwright-core';

/** The first row of a function with this name, in either layout. */
export const functionRow = (page: Page, name: string): Locator =>
  page.getByRole('button', { name: new RegExp(`(^|Name: )${name} `) }).first();
