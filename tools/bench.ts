// Angular's packages are only partly compiled. The compiler finishes them when they are loaded.
import '@angular/compiler';
import { build, type Plugin } from 'esbuild';
import { glob } from 'node:fs/promises';
import { basename, join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Bench, Figure } from './figures.ts';
import { root } from './processes.ts';

/**
 * Keeps the local cloud and the tools out of the bundle, because they load files from paths
 * relative to their own folder.
 */
const runInPlace: Plugin = {
  name: 'run-in-place',
  // The bundle lies in `dist/bench`, where a relative import such as `../tools/figures.ts` would
  // lead to a wrong place. So the path is resolved from the importing file's folder and becomes an
  // absolute URL.
  setup: ({ onResolve }) =>
    onResolve({ filter: /\/(dev|tools)\/.*\.ts$/ }, ({ path, resolveDir }) => ({
      path: pathToFileURL(resolve(resolveDir, path)).href,
      external: true,
    })),
};

async function load(file: string): Promise<Bench> {
  const outfile = join(root, 'dist', 'bench', `${basename(file, '.ts')}.mjs`);
  await build({
    absWorkingDir: root,
    entryPoints: [file],
    outfile,
    bundle: true,
    platform: 'node',
    format: 'esm',
    target: 'node24',
    packages: 'external',
    tsconfig: 'tsconfig.page.json',
    plugins: [runInPlace],
    logLevel: 'warning',
  });
  // A file URL, because `import` doesn't accept a Windows path with a drive letter.
  const { default: bench } = await import(pathToFileURL(outfile).href);
  return bench;
}

/**
 * A value equal to its limit passes. The negated comparison also reports NaN, for which `value >
 * limit` would be false, even if the figure has no limit.
 */
const isBroken = ({ value, limit = Infinity }: Figure): boolean => !(value <= limit);
const show = (value: number): string =>
  value.toLocaleString('en-US', { maximumSignificantDigits: 3 });

const wanted = process.argv.slice(2);
const files: string[] = [];
for await (const file of glob('bench/*.ts', { cwd: root })) files.push(file);
let broken = 0;
// The benchmarks run one after another, so that they don't slow each other down. Sorting keeps
// their order the same on each run.
for (const file of files.sort()) {
  const name = basename(file, '.ts');
  if (wanted.length > 0 && !wanted.includes(name)) continue;
  const bench = await load(file);
  const figures = await bench();
  broken += figures.filter(isBroken).length;
  console.log(`\n── ${name}`);
  console.table(
    figures.map((figure) => ({
      measured: figure.name,
      value: `${show(figure.value)} ${figure.unit}`,
      limit: figure.limit === undefined ? '' : `${show(figure.limit)} ${figure.unit}`,
      '': isBroken(figure) ? 'TOO MUCH' : '',
    })),
  );
}
if (broken > 0) console.error(`\n${broken} figures are above their limit`);
// Setting the code instead of calling `process.exit` lets pending output be written.
process.exitCode = broken > 0 ? 1 : 0;
