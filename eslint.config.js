import { readdirSync } from 'node:fs';
import js from '@eslint/js';
import svelte from 'eslint-plugin-svelte';
import globals from 'globals';
import ts from 'typescript-eslint';
import versionTables from './build/versionTables.js';
import svelteConfig from './svelte.config.js';

/** Each room uses what stands before it. The features use them all, and of each other those before them. */
const rooms = ['platform', 'core', 'common', 'ui', 'shell'];
const features = [
  'uploads',
  'workflow',
  'login',
  'addresses',
  'activities',
  'items',
  'calendar',
  'views',
  'roomplan',
  'projects',
  'timecard',
  'scanning',
  'addressDetail',
  'dashboard',
  'barcodeinfo',
];

const homeless = readdirSync(new URL('src', import.meta.url), { withFileTypes: true }).find(
  (entry) => entry.isDirectory() && ![...rooms, ...features, 'gallery', 'testing'].includes(entry.name),
);
if (homeless) throw new Error(`Give src/${homeless.name} its place among the features of eslint.config.js.`);

/** What stands behind the `../` of an import's address, and why it must not. */
const forbidden = (names, message) => ({ regex: `^(\\.\\./)+(${names})`, message });
const laterThan = (folder) => {
  const order = [...rooms, ...features, 'gallery', 'routes'];
  const later = order.slice(order.indexOf(folder) + 1).join('|');
  return forbidden(`(${later})(/|$)`, 'A folder uses only those before it: see docs/architecture.md.');
};
const pastAnIndex = forbidden(
  `(${features.join('|')})/`,
  'Another feature is used through its index.ts only.',
);

const forbidImports = (folder, ...patterns) => ({
  files: [`src/${folder}/**`],
  rules: { 'no-restricted-imports': ['error', { patterns }] },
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
      // Dates, maps and sets in the state are replaced as a whole, never changed.
      'svelte/prefer-svelte-reactivity': 'off',
      // It is made for SvelteKit's router; ours follows the location's hash.
      'svelte/no-navigation-without-resolve': 'off',
      '@typescript-eslint/no-invalid-void-type': 'off',
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
    },
  },
  {
    files: ['**/*.svelte', '**/*.svelte.ts'],
    languageOptions: { parserOptions: { parser: ts.parser, svelteConfig } },
  },
  {
    // Whether it strikes depends on which chunk arrives first, so a walk in WebKit may miss it.
    files: ['src/**/*.ts'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'AwaitExpression:not(:function AwaitExpression)',
          message: 'A top-level await makes WebKit hand out modules before they have run.',
        },
      ],
    },
  },
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-properties': [
        'error',
        ...['toReversed', 'toSorted', 'toSpliced', 'with'].map((property) => ({
          property,
          message: 'The oldest browsers that the README names do not have it.',
        })),
      ],
    },
  },
  {
    files: ['src/**'],
    plugins: { local: { rules: { 'version-tables': versionTables } } },
    rules: { 'local/version-tables': 'error' },
  },
  ...rooms.map((room) => forbidImports(room, laterThan(room))),
  ...features.map((feature) => forbidImports(feature, laterThan(feature), pastAnIndex)),
  forbidImports('gallery', laterThan('gallery'), pastAnIndex),
  { files: ['**/*.{js,mjs}'], extends: [ts.configs.disableTypeChecked] },
);
