// Fails when the page loads too much before its first screen: that belongs into a part that loads later.
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { binary, root, run } from './processes.ts';

const limitInBytes = 250_000;
const folder = join(root, 'dist', 'first-load');

await run(binary('ng'), ['build', '--configuration', 'production', '--output-path', folder]);
const page = await readFile(join(folder, 'browser', 'index.html'), 'utf8');
const files = new Set(page.match(/[\w-]+\.(?:js|css)(?=")/g));
files.delete('index.js'); // the boot script, which the host's build adds
let size = 0;
for (const file of files) {
  size += gzipSync(await readFile(join(folder, 'browser', file))).byteLength;
}
console.log(`The first load takes ${Math.round(size / 1000)} kB compressed`);
if (size > limitInBytes) {
  console.error(`It may take ${limitInBytes / 1000} kB`);
  process.exitCode = 1;
}
