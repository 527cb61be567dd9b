/*
 * Tries dayTexts on both sides of its limits, 130 and 90 pixels, and in a version whose text
 * ignores the width.
 */
import { expect, test } from 'vitest';
import { importAt } from '../../testing/setup';

const full = 'Mon, May 4, 2026';

test.each([
  ['6.6', [full, 'May 4, 2026', 'May 4, 2026', '5/4'], full],
  ['6.5', [full, full, full, full], undefined],
])('the days of %s say as much as their width allows', async (version, texts, title) => {
  const { dayTexts } = await importAt(version, () => import('./scale'));
  const shown = [131, 130, 91, 90].map((width) => dayTexts(new Date(2026, 4, 4), width));
  // For toEqual an undefined title equals a missing one.
  expect(shown).toEqual(texts.map((text) => ({ text, title })));
});
