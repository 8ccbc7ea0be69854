import { chmodSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

/** The installer's update program lies one folder above the application's. */
const folder = mkdtempSync(join(tmpdir(), 'brevane-installer-'));
const updateProgram = join(folder, 'Update.exe');

beforeEach(() => {
  vi.resetModules();
  vi.spyOn(console, 'log').mockImplementation(() => undefined);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32');
  vi.spyOn(process, 'execPath', 'get').mockReturnValue(join(folder, 'app-2.0.0', 'Brevane.exe'));
});
afterEach(() => vi.restoreAllMocks());

async function startBy(command: string) {
  vi.spyOn(process, 'argv', 'get').mockReturnValue([process.execPath, command]);
  const { app } = await import('../../../testing/electron');
  const { Installer } = await import('./installer');
  const { VersionUpdateToolStore } =
    await import('../version-update-tool/store/version-update-tool.store');
  const lastUpdatedVersion = () => VersionUpdateToolStore.get('lastUpdatedVersion');
  return { app, lastUpdatedVersion, isTaken: Installer.check() };
}

it('goes on with an ordinary start after the installation', async () => {
  expect((await startBy('--squirrel-firstrun')).isTaken).toBe(false);
});

it('notes no new version when its shortcut could not be made, and quits all the same', async () => {
  const { app, isTaken, lastUpdatedVersion } = await startBy('--squirrel-updated');
  expect(isTaken).toBe(true);
  await vi.waitFor(() => expect(app.exits).toEqual(['quit']));
  expect(lastUpdatedVersion()).toBeNull();
});

it('notes the new version for the page that starts first', async () => {
  writeFileSync(updateProgram, '#!/bin/sh\nexit 0\n');
  chmodSync(updateProgram, 0o755);
  const { app, lastUpdatedVersion } = await startBy('--squirrel-updated');
  await vi.waitFor(() => expect(app.exits).toEqual(['quit']));
  expect(lastUpdatedVersion()).toBe('1.0.0');
});
