// Starts every npm command, and installs missing packages first. So this script can't use packages
// itself, and must also run on Node 18.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
const windows = process.platform === 'win32';
const nodeFolder = join(root, 'node_modules', 'node', 'bin');
const projectNode = join(nodeFolder, windows ? 'node.exe' : 'node');
const installedMark = join(root, 'node_modules', '.installed');

function installPackages() {
  const wanted = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex');
  const installed = existsSync(installedMark) && readFileSync(installedMark, 'utf8');
  if (installed === wanted && existsSync(projectNode)) return;
  console.log('Installing packages …');
  const npm = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: windows,
  });
  if (npm.status !== 0) process.exit(npm.status ?? 1);
  writeFileSync(installedMark, wanted);
}

const [task = 'start', ...options] = process.argv.slice(2);
installPackages();
const child = spawn(projectNode, [join(root, 'tools', `${task}.ts`), ...options], {
  cwd: root,
  // Programs in packages run the first `node` in the PATH. The machine's version may be too old.
  env: { ...process.env, PATH: `${nodeFolder}${delimiter}${process.env['PATH']}` },
  stdio: 'inherit',
});
// The terminal also sends Ctrl+C to the child, which cleans up. This process waits for the child.
process.on('SIGINT', () => undefined);
process.on('SIGTERM', () => child.kill('SIGTERM'));
child.on('exit', (code, signal) => process.exit(signal ? 1 : (code ?? 1)));
