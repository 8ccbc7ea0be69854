import { chmodSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

/** Contains fakes of the programs that the application starts, `reg.exe` and `Update.exe`. */
let folder: string;

// The commands start real processes, which can be slow.
const timeout = 20_000;
vi.setConfig({ testTimeout: timeout });

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'brevane-installer-'));
  vi.resetModules();
  vi.spyOn(console, 'log').mockImplementation(() => undefined);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32');
  vi.spyOn(process, 'execPath', 'get').mockReturnValue(join(folder, 'app-2.0.0', 'Brevane.exe'));
  vi.stubEnv('SystemRoot', folder);
});
afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

/**
 * Installs a fake program that records its arguments. The returned function reads these arguments.
 */
function install(program: string): () => string[] {
  const file = join(folder, program);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, `#!/bin/sh\nprintf '%s\\n' "$*" >> "$0.log"\n`);
  chmodSync(file, 0o755);
  return () => readFileSync(`${file}.log`, 'utf8').trim().split('\n');
}

async function startBy(command: string) {
  vi.spyOn(process, 'argv', 'get').mockReturnValue([process.execPath, command]);
  const { app, shell } = await import('../../../testing/electron');
  const { Installer } = await import('./installer');
  const { VersionUpdateToolStore } =
    await import('../version-update-tool/store/version-update-tool.store');
  const isTaken = Installer.check();
  if (isTaken) await vi.waitFor(() => expect(app.exits).toEqual(['quit']), timeout);
  return {
    app,
    shell,
    isTaken,
    lastUpdatedVersion: VersionUpdateToolStore.get('lastUpdatedVersion'),
  };
}

it('starts normally after the installation', async () => {
  expect((await startBy('--squirrel-firstrun')).isTaken).toBe(false);
});

it('installs a shortcut, a hidden start at login, and the telephone schemes', async () => {
  const shortcuts = install('Update.exe');
  const registry = install('System32/reg.exe');
  const { app } = await startBy('--squirrel-install');
  expect(shortcuts()).toEqual(['--createShortcut=Brevane.exe']);
  expect(app.loginItem).toMatchObject({
    openAtLogin: true,
    enabled: true,
    path: join(folder, 'Update.exe'),
    args: ['--processStart', '"Brevane.exe"', '--process-start-args', '"--hidden"'],
  });
  expect(registry()).toContain(
    String.raw`add HKCU\Software\Classes\Brevane.tel\shell\open\command /ve /t REG_SZ /d "${process.execPath}" "%1" /f`,
  );
  expect(app.schemes).toEqual(['brevane']);
});

it("doesn't store the new version if the shortcut can't be created, but still quits", async () => {
  expect((await startBy('--squirrel-updated')).lastUpdatedVersion).toBeNull();
});

it('stores the new version, so that the page can report the update', async () => {
  install('Update.exe');
  expect((await startBy('--squirrel-updated')).lastUpdatedVersion).toBe('1.0.0');
});

it('removes the shortcut, the login item and the stored data when it is uninstalled', async () => {
  const shortcuts = install('Update.exe');
  const { app, shell } = await startBy('--squirrel-uninstall');
  expect(shortcuts()).toEqual(['--removeShortcut=Brevane.exe']);
  expect(app.loginItem).toMatchObject({ openAtLogin: false, enabled: false });
  expect(shell.trash).toEqual([join(app.getPath('sessionData'), 'Partitions')]);
});
