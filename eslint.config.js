// @ts-check
import { readdirSync } from 'node:fs';
import angular from 'angular-eslint';
import { createTypeScriptImportResolver } from 'eslint-import-resolver-typescript';
import { importX } from 'eslint-plugin-import-x';
import { defineConfig } from 'eslint/config';
import typescript from 'typescript-eslint';

const page = 'renderer/ContactCenter';
/**
 * The order is the rule, from lowest to highest: `data` may import from `core` and `ui-kit`, but
 * not from `webphone`, `widgets` or `pages`. Insert a new layer at its right place, not simply at
 * the end.
 */
const layers = ['core', 'ui-kit', 'data', 'webphone', 'widgets', 'pages'].map(
  (name) => `${page}/${name}/**`,
);
/**
 * The same kind of order within `webphone`: `calls` may use `sip`, `devices` and `state`, but not
 * `audio` or what follows it.
 */
const softphone = [
  'sip',
  'devices',
  'state',
  'calls',
  'audio',
  'call-control',
  'sync',
  'controllers',
  'panel',
].map((name) => `${page}/webphone/${name}/**`);

/**
 * Returns rules that forbid imports from higher layers, including type imports.
 * @param {string[]} layersFromLowest
 */
const forbidHigherLayers = (layersFromLowest) =>
  layersFromLowest
    .slice(0, -1)
    .map((target, index) => ({ target, from: layersFromLowest.slice(index + 1) }));
/**
 * Spread into a zone, this lets imports of `.model.ts` files through. Zones without it, such as
 * those for `bridge` and `dev`, forbid even these.
 */
const models = { except: ['**/*.model.ts'] };
/**
 * Files in `target` may not import from `from`, and an import must satisfy all zones that match
 * it. For layers a, b and c, `forbidHigherLayers` gives two zones: a may not import b or c, and b
 * may not import c. The last group reads the folders from the disk, so a new page is separated
 * from the others without a change here. Its path is relative, so ESLint must run in the root
 * folder.
 */
const zones = [
  { target: 'src/**', from: '{bridge,renderer,dev,e2e,tools}/**', ...models },
  { target: 'src/app/**', from: 'src/main/**' },
  { target: 'src/app/400_shared/**', from: 'src/app/200_core/**' },
  { target: 'bridge/**', from: '{src,renderer,dev,e2e,tools}/**' },
  { target: 'renderer/**', from: '{src,bridge,dev,e2e,tools}/**', ...models },
  { target: 'dev/**', from: '{src,bridge,renderer,e2e,tools}/**' },
  { target: '{e2e,tools}/**', from: '{src,bridge,renderer}/**' },
  // Within the page, a `.model.ts` file may only import other `.model.ts` files.
  { target: `${page}/**/*.model.ts`, from: `${page}/**`, ...models },
  ...forbidHigherLayers(layers),
  ...forbidHigherLayers(softphone),
  ...readdirSync(`${page}/pages`).map((name) => ({
    target: `${page}/pages/${name}/**`,
    from: `${page}/pages/!(${name})/**`,
  })),
];

/**
 * A file gets the rules of all entries that match it, and a later entry wins if two set the same
 * rule. A component of the page therefore gets the common rules, those that need types, and
 * Angular's. The entry with only `ignores` excludes its paths from all others.
 */
export default defineConfig(
  { ignores: ['dist/', '.angular/', '.local/', `${page}/assets/`, `${page}/app.config`] },
  {
    files: ['**/*.ts', '**/*.js', '**/*.mjs'],
    extends: [typescript.configs.recommended],
    plugins: { 'import-x': importX },
    settings: {
      'import-x/resolver-next': [
        createTypeScriptImportResolver({
          project: ['tsconfig.json'],
          noWarnOnMultipleProjects: true,
        }),
      ],
      'import-x/parsers': { '@typescript-eslint/parser': ['.ts'] },
    },
    rules: {
      'import-x/no-cycle': ['error', { ignoreExternal: true }],
      'import-x/no-restricted-paths': ['error', { zones }],
      'import-x/no-duplicates': 'error',
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_' }],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
    },
  },
  {
    // These rules need type information, which JavaScript files don't have.
    files: ['**/*.ts'],
    languageOptions: { parserOptions: { projectService: true } },
    rules: {
      // Reports a missing `await`. Write `void` before a promise that should not be awaited.
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/await-thenable': 'error',
      // Reports each `switch` that doesn't handle all members of a union type.
      '@typescript-eslint/switch-exhaustiveness-check': [
        'error',
        { considerDefaultExhaustiveForUnions: true },
      ],
    },
  },
  {
    // The host's modules are classes that only have static members.
    files: ['src/**/*.ts'],
    rules: { '@typescript-eslint/no-extraneous-class': 'off' },
  },
  {
    files: [`${page}/**/*.ts`],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      '@angular-eslint/directive-selector': [
        'error',
        { type: 'attribute', prefix: 'app', style: 'camelCase' },
      ],
      '@angular-eslint/component-selector': [
        'error',
        { type: ['element', 'attribute'], prefix: 'app', style: 'kebab-case' },
      ],
    },
  },
  {
    files: [`${page}/**/*.html`],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },
);
