import { spawn, type ChildProcess, type SpawnOptions } from 'node:child_process';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

export const binary = (name: string): string => join(root, 'node_modules', '.bin', name);

/** Ends this command with a message that tells the user what to do. */
export function giveUp(advice: string): never {
  console.error(`\n${advice}`);
  process.exit(1);
}

export class CommandFailedError extends Error {}

/** Starts a command in the repository's root folder. */
export function start(command: string, args: string[], options: SpawnOptions = {}): ChildProcess {
  // On Windows, programs from packages need a shell. Without quotes, the shell would split paths
  // and arguments at spaces.
  const shell = process.platform === 'win32';
  const [program = '', ...rest] = [command, ...args].map((text) => (shell ? `"${text}"` : text));
  return spawn(program, rest, { cwd: root, stdio: 'inherit', shell, ...options });
}

/** Runs a command in the repository's root folder. Rejects if the exit code is not 0. */
export function run(command: string, args: string[], options: SpawnOptions = {}): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = start(command, args, options);
    child.on('error', reject);
    child.on('exit', (code) =>
      code === 0
        ? resolve()
        : reject(new CommandFailedError(`${command} ${args.join(' ')} ended with ${code}`)),
    );
  });
}
