/*
 * Builds the host and the page into `dist/app`, and skips what hasn't changed. `buildApplication`
 * compares fingerprints of the source files with those in the stamp file, runs `ng` for the page
 * and esbuild for the host, and then stores the new fingerprints. `buildHost` can also be called
 * alone, and then ignores the stamp.
 */
import { build, type BuildOptions } from 'esbuild';
import { createHash } from 'node:crypto';
import { cp, glob, mkdir, readFile, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { binary, root, run } from './processes.ts';

export type BuildKind = 'development' | 'production';
/** The host runs on Electron, or on an installed Chromium that `dev/chromium` controls. */
export type Platform = 'electron' | 'chromium';

export const appFolder = join(root, 'dist', 'app');
export const pageFolder = join(appFolder, 'renderer', 'ContactCenter');
const hostFolder = join(appFolder, 'main');
const stampFile = join(root, 'dist', 'stamp.json');

type Target = 'host' | 'page';
/**
 * A source that is missing here doesn't cause a new build when it changes.
 * `renderer/ContactCenter/index.ts` belongs to both targets, so a change to it rebuilds both.
 */
const sources: Record<Target, string[]> = {
  host: [
    'src/**/*',
    'bridge/**/*',
    'renderer/loading/**/*',
    'renderer/ContactCenter/index.ts',
    'dev/chromium/**/*',
    'tools/build.ts',
  ],
  page: [
    'renderer/ContactCenter/**/*',
    'bridge/*.model.ts',
    'angular.json',
    'tsconfig*.json',
    'package-lock.json',
  ],
};

/**
 * Combines each file's path, time of change and size, without reading its content. The `variant`
 * is part of the hash, so that a switch from `electron` to `chromium` causes a new build of the
 * host although no file has changed.
 */
async function fingerprint(target: Target, variant: string): Promise<string> {
  const hash = createHash('sha256').update(variant);
  const files: string[] = [];
  for await (const file of glob(sources[target], { cwd: root })) files.push(file);
  // `glob` promises no order, and the hash depends on it.
  for (const file of files.sort()) {
    if (file.endsWith('.spec.ts')) continue;
    const { mtimeMs, size } = await stat(join(root, file));
    hash.update(`${file}:${mtimeMs}:${size};`);
  }
  return hash.digest('hex');
}

const common = {
  absWorkingDir: root,
  bundle: true,
  sourcemap: true,
  logLevel: 'warning',
} satisfies BuildOptions;

export async function buildHost(platform: Platform): Promise<void> {
  // The steps below run in parallel, and `writeFile` doesn't create missing folders.
  await mkdir(hostFolder, { recursive: true });
  await Promise.all([
    build({
      ...common,
      entryPoints: ['src/main/index.ts'],
      outfile: join(hostFolder, 'index.js'),
      platform: 'node',
      format: 'esm',
      target: 'node24',
      external: ['electron', 'playwright-core'],
      alias: platform === 'chromium' ? { electron: './dev/chromium/index.ts' } : {},
      // Defines `require`, with which the bundled CommonJS packages load Node's modules.
      banner: {
        js: "import { createRequire } from 'node:module'; const require = createRequire(import.meta.url);",
      },
    }),
    build({
      ...common,
      entryPoints: ['bridge/index.ts'],
      outfile: join(pageFolder, 'bridge.js'),
      platform: 'browser',
      format: 'cjs',
      external: ['electron'],
    }),
    build({
      ...common,
      entryPoints: ['renderer/loading/index.ts', 'renderer/ContactCenter/index.ts'],
      outdir: join(appFolder, 'renderer'),
      format: 'iife',
    }),
    writeFile(join(hostFolder, 'config.json'), await createHostConfig()),
    cp(join(root, 'src/main/assets'), join(hostFolder, 'assets'), { recursive: true }),
    cp(join(root, 'renderer/loading/index.html'), join(appFolder, 'renderer/loading/index.html')),
    cp(join(root, 'renderer/loading/assets'), join(appFolder, 'renderer/loading/assets'), {
      recursive: true,
    }),
    writeFile(join(appFolder, 'package.json'), await createHostManifest()),
  ]);
}

/**
 * Reads the host's `config.json` and completes the URL of the release feed with this computer's
 * operating system and processor type.
 */
async function createHostConfig(): Promise<string> {
  const config = await readFile(join(root, 'src/main/config.json'), 'utf8');
  // `replace` changes only the first occurrence of each placeholder. On Linux with an x64
  // processor, the values are `linux` and `x64`.
  return config.replace('%PLATFORM%', process.platform).replace('%ARCH%', process.arch);
}

async function createHostManifest(): Promise<string> {
  const { name, productName, version } = JSON.parse(
    await readFile(join(root, 'package.json'), 'utf8'),
  );
  // `type` makes Electron load `main/index.js` as an ES module, the format in which it is built.
  return JSON.stringify(
    { name, productName, version, type: 'module', main: 'main/index.js' },
    null,
    2,
  );
}

async function buildPage(kind: BuildKind): Promise<void> {
  await run(binary('ng'), ['build', '--configuration', kind]);
  const index = join(pageFolder, 'index.html');
  const html = await readFile(index, 'utf8');
  await writeFile(index, html.replaceAll('%BUILD_ID%', String(Date.now())));
}

/** Builds the page and the host if their files or build options have changed. */
export async function buildApplication(kind: BuildKind, platform: Platform): Promise<void> {
  // Without a stamp file, both previous fingerprints are undefined, so everything is built.
  const previousFingerprints: Partial<Record<Target, string>> = await readFile(
    stampFile,
    'utf8',
  ).then(JSON.parse, () => ({}));
  // Taken before the build, so that a file saved during it still causes a new build next time.
  const fingerprints = {
    host: await fingerprint('host', platform),
    page: await fingerprint('page', kind),
  };
  const hasPageChanged = previousFingerprints.page !== fingerprints.page;
  const hasHostChanged = previousFingerprints.host !== fingerprints.host;
  if (hasPageChanged) await buildPage(kind);
  // Building the page deletes the host's bridge script, so the host must be built again afterwards.
  if (hasPageChanged || hasHostChanged) await buildHost(platform);
  // Written last, so that a failed build leaves the old stamp, and the next run tries again.
  await writeFile(stampFile, JSON.stringify(fingerprints));
}

// Other tools can import this module without starting a build.
if (import.meta.main) {
  const development = process.argv.includes('--development');
  await (development
    ? buildApplication('development', 'chromium')
    : buildApplication('production', 'electron'));
}
