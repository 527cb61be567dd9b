import { expect, test } from 'vitest';
import { importAt } from '../../testing/setup';

test.each([
  ['6.7', undefined, 'Speichern'],
  ['6.7', 0, 'Speichern'],
  ['6.7', 1, 'Save'],
  ['6.7', 2, 'Enregistrer'],
  ['6.7', 5, 'Save'],
  ['6.6', 2, 'Save'],
  ['6.7', -1, 'Speichern'],
])('at %s the language %s reads %s', async (version, LNG, expected) => {
  await importAt(version, async () => {
    const [{ App }, { texts }] = [await import('../app.svelte'), await import('./texts')];
    const labels = texts({ LabelSave: ['Speichern', 'Save', 'Enregistrer'] });
    App.GlobalWebSettings = LNG === undefined ? null : { LNG, GlobalizeCulture: null };
    expect(labels.LabelSave).toBe(expected);
  });
});
