/*
 * Runs the version query against a fake host and against none. Injecting the query and reading its
 * stream has to load the store, register the release listener and show the toast, without the test
 * calling any of these steps.
 */
import { TestBed } from '@angular/core/testing';
import type { NewReleaseData, PlatformBridge } from '@bridge/channels.model';
import { firstValueFrom } from 'rxjs';
import { IPC_PLATFORM } from '../platform/window';
import { ToastNotificationsStore } from '../toasts/toast-notifications.store';
import { VersionUpdateQuery } from './version-update.query';

const release = { releaseName: '1.1.0' } as NewReleaseData;

it('reports a finished update once, and finds a release that is already downloaded', async () => {
  // Does nothing until the store registers its listener through `onNewRelease`, which replaces it.
  let announce = (_: NewReleaseData): void => undefined;
  const updater: Partial<PlatformBridge['updater']> = {
    getVersion: async () => '1.0.0',
    // True only if the store passes on the version that `getVersion` returned.
    isFirstrunAfterUpdate: async (version) => version === '1.0.0',
    onNewRelease: (callback) => (announce = callback),
    // Answers synchronously, so the release is found only if the listener is registered before the
    // request. The version data must be stored by then too, because `newUpdateDownloaded` throws
    // while `data` is null.
    requestUpdate: () => announce(release),
  };
  TestBed.configureTestingModule({
    providers: [{ provide: IPC_PLATFORM, useValue: { type: 'Desktop', updater } }],
  });
  const query = TestBed.inject(VersionUpdateQuery);
  // Takes the first emission, so a premature false before loading has ended would fail the test.
  expect(await firstValueFrom(query.hasNewRelease$)).toBe(true);
  expect(query.getValue()).toMatchObject({ data: { version: '1.0.0' }, loading: false });
  const toasts = TestBed.inject(ToastNotificationsStore).getAll();
  expect(toasts).toMatchObject([{ kind: 'success', message: 'Update completed successfully' }]);
});

it('has no version data in an ordinary browser', async () => {
  TestBed.configureTestingModule({ providers: [{ provide: IPC_PLATFORM, useValue: null }] });
  const query = TestBed.inject(VersionUpdateQuery);
  expect(await firstValueFrom(query.hasNewRelease$)).toBe(false);
  // Loading has to end even though there is no host to ask.
  expect(query.getValue()).toMatchObject({ data: null, loading: false });
});
