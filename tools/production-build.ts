// Builds the page for production. Fails if the first screen loads too much code, or if the page
// contains code that is only for development.
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { binary, root, run } from './processes.ts';

const limitInBytes = 250_000;
const folder = join(root, 'dist', 'production');

await run(binary('ng'), [
  'build',
  '--configuration=production',
  '--stats-json',
  `--output-path=${folder}`,
]);

const page = await readFile(join(folder, 'browser', 'index.html'), 'utf8');
const files = new Set(page.match(/[\w-]+\.(?:js|css)(?=")/g));
files.delete('index.js'); // The host's build adds this script.
let size = 0;
for (const file of files) {
  size += gzipSync(await readFile(join(folder, 'browser', file))).byteLength;
}
console.log(`The first load takes ${Math.round(size / 1000)} kB compressed`);
if (size > limitInBytes) {
  console.error(`It may take ${limitInBytes / 1000} kB`);
  process.exitCode = 1;
}

type Output = { inputs: Record<string, { bytesInOutput: number }> };
const stats: { outputs: Record<string, Output> } = JSON.parse(
  await readFile(join(folder, 'browser-stats.json'), 'utf8'),
);
// Production builds must not contain the workbench. Only its route and its guard are allowed.
const onlyForDevelopment =
  /\/mocks\/|@faker-js|\.development\.ts|pages\/components\/(?!components)/;
const leaked = Object.entries(stats.outputs)
  .filter(([name]) => name.endsWith('.js'))
  .flatMap(([, { inputs }]) => Object.keys(inputs))
  .filter((file) => onlyForDevelopment.test(file));
if (leaked.length > 0) {
  console.error(`The production build contains\n${leaked.join('\n')}`);
  process.exitCode = 1;
}
