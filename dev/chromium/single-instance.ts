import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { json } from 'node:stream/consumers';
import { platform } from './command-line.ts';
import { getPath, manifest } from './paths.ts';

export type SecondStart = { argv: string[]; workingDirectory: string; additionalData: unknown };

/**
 * Tells the first instance that the application was started again. Runs in a child process, because
 * the result is needed synchronously. If there is no response, the first instance is still
 * starting, or it has crashed and left its lock behind.
 */
const reportScript = `
  const { connect } = require('node:net');
  const [address, owner] = process.argv.slice(1);
  const start = require('node:fs').readFileSync(0);
  const deadline = Date.now() + 3000;
  const retry = () => {
    try { process.kill(Number(owner || NaN), 0); } catch { process.exit(1); }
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

/**
 * Returns true if no other instance uses the same user-data folder. Otherwise returns false, and
 * `onSecondStart` is called in the first instance.
 */
export function requestSingleInstanceLock(
  additionalData: unknown,
  onSecondStart: (start: SecondStart) => void,
): boolean {
  if (isOwner) return true;
  const folder = getPath('userData');
  mkdirSync(folder, { recursive: true });
  const lockFile = join(folder, 'instance.lock');
  const socketPath = createSocketPath(folder);

  while (!tryTakeLock(lockFile)) {
    const start: SecondStart = {
      argv: process.argv,
      workingDirectory: process.cwd(),
      additionalData,
    };
    const isFirstInstanceRunning = reportToFirstInstance(start, socketPath, lockFile);
    if (isFirstInstanceRunning) return false;
    rmSync(lockFile, { force: true });
  }
  isOwner = true;
  process.on('exit', () => rmSync(lockFile, { force: true }));
  listenForSecondStarts(socketPath, onSecondStart);
  return true;
}

/**
 * Returns the address on which the first instance listens. Windows has named pipes instead of
 * sockets.
 */
function createSocketPath(userDataFolder: string): string {
  const hash = createHash('sha256').update(userDataFolder).digest('hex').slice(0, 16);
  const name = `${manifest.name}-${hash}`;
  return platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`);
}

function tryTakeLock(lockFile: string): boolean {
  try {
    writeFileSync(lockFile, String(process.pid), { flag: 'wx' });
    return true;
  } catch (error) {
    if (error instanceof Error && 'code' in error && error.code === 'EEXIST') return false;
    throw error;
  }
}

function reportToFirstInstance(start: SecondStart, socketPath: string, lockFile: string): boolean {
  const owner = existsSync(lockFile) ? readFileSync(lockFile, 'utf8') : '';
  const script = ['-e', reportScript, socketPath, owner];
  return spawnSync(process.execPath, script, { input: JSON.stringify(start) }).status === 0;
}

function listenForSecondStarts(
  socketPath: string,
  onSecondStart: (start: SecondStart) => void,
): void {
  if (platform !== 'win32') rmSync(socketPath, { force: true });
  const server = createServer((socket) => {
    json(socket).then(
      (start) => onSecondStart(start as SecondStart),
      (error: unknown) => console.error('[SecondStart]:', error),
    );
  });
  server.listen(socketPath).unref();
}
