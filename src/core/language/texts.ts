import { App } from '../app.svelte';
import { byVersion } from '../versions';

/** The German, the English and the French text of one label. An empty one falls back to the one before it. */
export type Text = readonly [german: string, english?: string, french?: string];

const rules = byVersion({
  '6.0': { hasFrench: false },
  '6.7': { hasFrench: true },
});

/** The text in the user's language; German until settings are there. */
export function getLngText(german: string, english = '', french = ''): string {
  const language = App.GlobalWebSettings?.LNG ?? 0;
  if (rules.hasFrench && language === 2 && french) return french;
  return (language > 0 && english) || german;
}

/**
 * Named labels that follow the user's language by themselves:
 * `const labels = texts({ LabelSave: ['Speichern', 'Save', 'Enregistrer'] })`, then `{labels.LabelSave}`.
 */
export function texts<Name extends string>(table: Record<Name, Text>): Readonly<Record<Name, string>> {
  const labels = {} as Record<Name, string>;
  for (const name of Object.keys(table) as Name[]) {
    const text: Text = table[name];
    Object.defineProperty(labels, name, { enumerable: true, get: () => getLngText(...text) });
  }
  return labels;
}
