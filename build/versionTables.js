import { readFileSync } from 'node:fs';

const list = readFileSync(new URL('../src/core/packagedVersions.ts', import.meta.url), 'utf8');
const versions = list.match(/\d+\.\d+/g);

/**
 * A lint rule for the tables of `byVersion`. With `--fix` the first entry takes in those of versions that are no
 * longer served. What has the same value in all the others is reported, since it needs no rule any more.
 */
export default {
  meta: { type: 'problem', fixable: 'code', schema: [] },
  create({ sourceCode, report }) {
    const nameOf = ({ key }) => sourceCode.getText(key);
    const rulesOf = (entries) =>
      new Map(entries.flatMap(({ value }) => value.properties.map((rule) => [nameOf(rule), rule])));

    function* fold(fixer, base, dropped) {
      yield fixer.replaceText(base.key, `'${versions[0]}'`);
      const changed = rulesOf(dropped);
      for (const rule of base.value.properties) {
        const now = changed.get(nameOf(rule));
        if (!now) continue;
        // The type behind `as` is also that of the later entries.
        const before = rule.value.type === 'TSAsExpression' ? rule.value.expression : rule.value;
        yield fixer.replaceText(before, sourceCode.getText(now.value));
        changed.delete(nameOf(rule));
      }
      const added = [...changed.values()].map((rule) => `, ${sourceCode.getText(rule)}`);
      yield fixer.insertTextAfter(base.value.properties.at(-1), added.join(''));
      for (const entry of dropped) {
        yield fixer.removeRange([sourceCode.getTokenBefore(entry).range[0], entry.range[1]]);
      }
    }

    return {
      'CallExpression[callee.name="byVersion"] > ObjectExpression'({ properties: [base, ...later] }) {
        if (base.key.value !== versions[0]) {
          const dropped = later.filter(({ key }) => versions.indexOf(key.value) <= 0);
          const message = `The oldest version is ${versions[0]}. "npx eslint --fix src" folds the older ones.`;
          report({ node: base.key, message, fix: (fixer) => [...fold(fixer, base, dropped)] });
          return;
        }
        const changing = rulesOf(later);
        for (const rule of base.value.properties) {
          // A table by ids or kinds may also hold what all versions share.
          const isNamed = rule.key.type === 'Identifier' && !rule.computed;
          if (isNamed && !changing.has(nameOf(rule))) {
            report({ node: rule, message: 'This is the same in every version, so it needs no rule.' });
          }
        }
      },
    };
  },
};
