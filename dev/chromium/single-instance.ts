import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { json } from 'node:stream/consumers';
import { getPath, manifest } from './paths.ts';

export type SecondStart = { argv: string[]; workingDirectory: string; additionalData: unknown };

/**
 * The lock's answer is needed at once, so a short process hands the start over while this one waits for it.
 * An owner that lives may still be about to listen; one that crashed has left its lock behind.
 */
const handOverScript = `
  const { connect } = require('node:net');
  const [address, owner] = process.argv.slice(1);
  const start = require('node:fs').readFileSync(0);
  const deadline = Date.now() + 3000;
  const retry = () => {
    try { process.kill(Number(owner), 0); } catch { process.exit(1); }
    if (Date.now() > deadline) process.exit(1);
    setTimeout(attempt, 50);
  };
  const attempt = () => {
    const socket = connect(address, () => socket.end(start));
    socket.on('error', () => {}).on('close', (failed) => (failed ? retry() : process.exit(0)));
  };
  attempt();
`;

let isOwner = false;
export const hasSingleInstanceLock = (): boolean => isOwner;

/** One instance for each user-data folder. Later starts reach the first through `onSecondStart`. */
export function requestSingleInstanceLock(
  additionalData: unknown,
  onSecondStart: (start: SecondStart) => void,
): boolean {
  if (isOwner) return true;
  const folder = getPath('userData');
  const lockFile = join(folder, 'instance.lock');
  const name = `${manifest.name}-${createHash('sha256').update(folder).digest('hex').slice(0, 16)}`;
  const address =
    process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`);
  mkdirSync(folder, { recursive: true });
  while (!isOwner) {
    try {
      writeFileSync(lockFile, String(process.pid), { flag: 'wx' });
      isOwner = true;
    } catch (error) {
      if (!(error instanceof Error && 'code' in error && error.code === 'EEXIST')) throw error;
      const start: SecondStart = {
        argv: process.argv,
        workingDirectory: process.cwd(),
        additionalData,
      };
      const script = ['-e', handOverScript, address, readFileSync(lockFile, 'utf8')];
      const { status } = spawnSync(process.execPath, script, { input: JSON.stringify(start) });
      if (status === 0) return false;
      rmSync(lockFile, { force: true });
    }
  }
  if (process.platform !== 'win32') rmSync(address, { force: true });
  createServer((socket) => {
    json(socket).then(
      (start) => onSecondStart(start as SecondStart),
      (error: unknown) => console.error('[SecondStart]:', error),
    );
  })
    .listen(address)
    .unref();
  process.on('exit', () => {
    rmSync(lockFile, { force: true });
  });
  return true;
}
