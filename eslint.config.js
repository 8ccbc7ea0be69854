// @ts-check
import { readdirSync } from 'node:fs';
import angular from 'angular-eslint';
import { createTypeScriptImportResolver } from 'eslint-import-resolver-typescript';
import { importX } from 'eslint-plugin-import-x';
import { defineConfig } from 'eslint/config';
import typescript from 'typescript-eslint';

const page = 'renderer/ContactCenter';
/**
 * Types and pure functions are open to every layer, everything else only from above.
 * @param {string} files
 * @param {string} others
 * @param {string[]} open
 */
const keep = (files, others, ...open) => ({
  target: files,
  from: others,
  except: ['**/*.model.ts', ...open],
});
const zones = [
  keep('src/**', '{bridge,renderer,dev,e2e,tools}/**'),
  keep('src/app/**', 'src/main/**'),
  keep('src/app/400_shared/**', 'src/app/200_core/**'),
  keep('bridge/**', '{src,renderer,dev,e2e,tools}/**'),
  keep('renderer/**', '{src,bridge,dev,e2e,tools}/**'),
  { target: '{dev,e2e,tools}/**', from: '{src,bridge,renderer}/**' },
  keep(`${page}/**/*.model.ts`, `${page}/**`),
  keep(`${page}/core/**`, `${page}/{ui-kit,data,webphone,pages}/**`),
  keep(`${page}/ui-kit/!(users)/**`, `${page}/{ui-kit/users,data,webphone,pages}/**`),
  keep(
    `${page}/{data,ui-kit/users,webphone/calls,pages/statuses/shared}/**`,
    `${page}/webphone/!(calls)/**`,
  ),
  keep(`${page}/{data,ui-kit,webphone}/**`, `${page}/pages/**`, '**/pages/statuses/shared/**'),
  ...readdirSync(`${page}/pages`).map((name) =>
    keep(`${page}/pages/${name}/**`, `${page}/pages/!(${name})/**`, '**/pages/*/shared/**'),
  ),
];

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
    // The host keeps its modules as classes with static members.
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
