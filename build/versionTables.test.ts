// @vitest-environment node
import { ESLint } from 'eslint';
import { expect, test } from 'vitest';
import { newestVersion, packagedVersions } from '../src/core/packagedVersions';

test('the linter folds the rules of dropped versions, and names those that no version changes any more', async () => {
  const table = `byVersion({
    '1.0': { form: 'short' as 'short' | 'long', digits: 1, hasLeads: false },
    '1.1': { digits: 2 },
    '1.2': { digits: 3, 7: 'new' },
    '${packagedVersions[0]}': { form: 'long' },
    '${newestVersion}': { form: 'short', hasLeads: true },
  });`;
  // Of the dropped entries, the last one to name a rule wins, so `digits` goes from 1 over 2 to 3.
  // `form` takes its value from the oldest served version but keeps the type behind `as`, and `7`,
  // which the first entry lacks, is appended.
  const folded = `byVersion({
    '${packagedVersions[0]}': { form: 'long' as 'short' | 'long', digits: 3, hasLeads: false, 7: 'new' },
    '${newestVersion}': { form: 'short', hasLeads: true },
  });`;
  const eslint = new ESLint({
    fix: true,
    ruleFilter: ({ ruleId }) => ruleId === 'local/version-tables',
    overrideConfig: { languageOptions: { parserOptions: { projectService: false } } },
  });
  const [result] = await eslint.lintText(table, { filePath: 'src/core/versions.ts' });
  expect(result?.output).toBe(folded);
  const marked = result?.messages.map(({ column, endColumn }) =>
    folded.split('\n')[1]?.slice(column - 1, Number(endColumn) - 1),
  );
  // `form` and `hasLeads` still change in the newest version. `7` does not, but its key is no
  // identifier, so it goes unreported.
  expect(marked).toEqual(['digits: 3']);
});
