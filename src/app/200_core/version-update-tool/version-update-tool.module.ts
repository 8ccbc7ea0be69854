/*
 * Drives Electron's updater on Windows and publishes the downloaded release to the rest of the
 * application. `init` sets the feed address, attaches the listeners and then starts the timer, so
 * no event of the first check is missed. A missing or non-https address ends `init` before any of
 * this.
 */
import { autoUpdater } from 'electron';
import type { NewReleaseData } from '@bridge/channels.model';
import { BehaviorSubject, timer } from 'rxjs';
import { environment } from '../../environment';
import { logDownloadedReleases, isHttps } from './updater-events';

const { remoteReleasesUrl, checkUpdatesPeriod } = environment;

/**
 * Starts the automatic updates on Windows. When an update is ready, the page offers to install it.
 */
export class VersionUpdateToolModule {
  /**
   * Private, so that other code can read releases but not emit them.
   */
  private static readonly _updateDownloaded$ = new BehaviorSubject<NewReleaseData | null>(null);
  /**
   * Emits the latest downloaded release, or null if there is none. New subscribers get it
   * immediately.
   */
  static readonly updateDownloaded$ = this._updateDownloaded$.asObservable();

  /**
   * Gives the current value without a subscription; null until a download has finished.
   */
  static get downloadedRelease(): NewReleaseData | null {
    return this._updateDownloaded$.value;
  }

  static init(): void {
    if (!remoteReleasesUrl) return;
    if (!isHttps(remoteReleasesUrl)) {
      console.error('[UpdaterService.Error]:', `Not an https address: ${remoteReleasesUrl}`);
      return;
    }
    autoUpdater.setFeedURL({ url: remoteReleasesUrl });
    this.logEvents();
    logDownloadedReleases().subscribe((release) => this._updateDownloaded$.next(release));
    // The first check runs right after startup, the next ones after each period.
    timer(0, checkUpdatesPeriod).subscribe(() => this.checkUpdates());
  }

  static checkUpdates(): void {
    // Catches only what the call itself throws. Failures during the check or download arrive later
    // as "error" events.
    try {
      autoUpdater.checkForUpdates();
    } catch (error) {
      console.error('[UpdaterService.CheckUpdates]:', error);
    }
  }

  private static logEvents(): void {
    autoUpdater.on('checking-for-update', () =>
      console.log('[UpdaterService.CheckingForUpdate]: Checking for update'),
    );
    autoUpdater.on('update-available', () =>
      console.log('[UpdaterService.UpdateAvailable]: Update available'),
    );
    autoUpdater.on('update-not-available', () =>
      console.log('[UpdaterService.UpdateNotAvailable]: Update not available'),
    );
    autoUpdater.on('before-quit-for-update', () =>
      console.log('[UpdaterService.BeforeQuitForUpdate]: Before quit for update'),
    );
    // Without a listener, Node.js throws when an emitter emits "error", so this one does more than
    // log.
    autoUpdater.on('error', (error) => console.error('[UpdaterService.Error]:', error));
  }
}
