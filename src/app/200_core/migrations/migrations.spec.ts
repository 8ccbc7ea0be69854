/*
 * Checks the migration runner with in-memory migrations: how often each one runs, how a failure
 * depends on its level, and that the default list leaves the macOS login item alone. The console
 * is silenced before each test and all spies are restored afterwards, so the faked platform
 * doesn't leak into other tests.
 */
import { app } from 'electron';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MigrationModule } from './migration.module';

beforeEach(() => {
  for (const level of ['info', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation(() => undefined);
  }
});
afterEach(() => vi.restoreAllMocks());

it('runs each migration only once, even if it fails', async () => {
  const execute = vi.fn();
  const failing = vi.fn().mockRejectedValue(new Error('no such item'));
  const migrations = [
    { id: 'one', level: 'standart' as const, execute: failing },
    { id: 'two', level: 'standart' as const, execute },
  ];
  await MigrationModule.init(migrations);
  // The second call stands for the next start. The failed "standart" migration must not run again,
  // nor stop the one after it.
  await MigrationModule.init(migrations);
  expect([failing.mock.calls.length, execute.mock.calls.length]).toEqual([1, 1]);
});

it("doesn't start the application if a required migration fails", async () => {
  const required = {
    id: 'required',
    level: 'blocked' as const,
    execute: () => Promise.reject('no'),
  };
  await expect(MigrationModule.init([required])).rejects.toBe('no');
  // A failed "blocked" migration must keep rejecting on later starts, instead of counting as done.
  await expect(MigrationModule.init([required])).rejects.toBe('no');
});

it("doesn't change the login item on macOS", async () => {
  vi.spyOn(process, 'platform', 'get').mockReturnValue('darwin');
  // Starts from true, so a migration that removed the item would show.
  app.setLoginItemSettings({ openAtLogin: true });
  await MigrationModule.init();
  expect(app.getLoginItemSettings().openAtLogin).toBe(true);
});
