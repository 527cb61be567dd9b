import { readdirSync } from 'node:fs';
import js from '@eslint/js';
import svelte from 'eslint-plugin-svelte';
import globals from 'globals';
import ts from 'typescript-eslint';
import svelteConfig from './svelte.config.js';

/** Each uses what stands before it; the other folders of src/ are features, which use them all. */
const rooms = ['platform', 'core', 'common', 'ui', 'shell'];
const features = readdirSync(new URL('src', import.meta.url), { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && ![...rooms, 'testing'].includes(entry.name))
  .map(({ name }) => name);

/** Forbids the files of a folder to import others, by what stands behind the `../` of their addresses. */
const forbidImports = (folder, names, message) => ({
  files: [`src/${folder}/**`],
  rules: {
    'no-restricted-imports': ['error', { patterns: [{ regex: `^(\\.\\./)+(${names})`, message }] }],
  },
});

export default ts.config(
  { ignores: ['dist/', '.cache/'] },
  js.configs.recommended,
  ...ts.configs.strict,
  ...svelte.configs.recommended,
  {
    languageOptions: {
      globals: { ...globals.browser, ...globals.node },
      parserOptions: { projectService: true, extraFileExtensions: ['.svelte'] },
    },
    rules: {
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      // Every promise is awaited, returned or handed to the page's handler with `void`.
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
      '@typescript-eslint/no-invalid-void-type': 'off',
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
    },
  },
  {
    files: ['**/*.svelte', '**/*.svelte.ts'],
    languageOptions: { parserOptions: { parser: ts.parser, svelteConfig } },
  },
  ...rooms.map((room, index) =>
    forbidImports(
      room,
      `(${[...rooms.slice(index + 1), ...features].join('|')})(/|$)`,
      'A room uses only what stands above it: see docs/architecture.md.',
    ),
  ),
  ...features.map((feature) =>
    forbidImports(feature, `(${features.join('|')})/`, 'Another feature is used through its index.ts only.'),
  ),
  { files: ['**/*.{js,mjs}'], extends: [ts.configs.disableTypeChecked] },
);
