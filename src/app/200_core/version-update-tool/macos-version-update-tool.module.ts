/*
 * Runs periodic update checks on macOS and hands the download and restart dialog to
 * `AutomaticUpdates`. The first check starts that service, and later checks, from the timer or the
 * tray menu, only ask it to look again.
 */
import { autoUpdater } from 'electron';
import { timer } from 'rxjs';
import { environment } from '../../environment';
import { TrayState } from '../tray/tray-state';
import { AutomaticUpdates } from './automatic-updates';
import { logDownloadedReleases } from './updater-events';

const { remoteReleasesUrl, checkUpdatesPeriod } = environment;
const notConfigured = 'autoupdate not configured';

/**
 * Starts the automatic updates on macOS. When an update is ready, a system dialog offers a restart.
 */
export class MacOSVersionUpdateToolModule {
  static init(): void {
    console.log('[UpdaterService]: init');
    if (!remoteReleasesUrl) {
      console.error('[UpdaterService]: init error:', notConfigured);
      return;
    }
    logDownloadedReleases().subscribe();
    autoUpdater.on('before-quit-for-update', () => {
      console.log('[UpdaterService.BeforeQuitForUpdate]: Before quit for update');
      // `quitAndInstall` closes the windows before "before-quit" is emitted, so the flag must be
      // set here. Otherwise the windows would be hidden and block the installation.
      TrayState.updateIsQuit(true);
    });
    timer(0, checkUpdatesPeriod).subscribe(() => this.checkUpdates());
  }

  static checkUpdates(): void {
    console.log('[UpdaterService]: checkUpdates');
    if (!remoteReleasesUrl) {
      console.error('[UpdaterService]: checkUpdates error:', notConfigured);
      return;
    }
    // An address that isn't https makes `startOrCheck` throw. The error is logged here and doesn't
    // reach the timer or the menu.
    try {
      AutomaticUpdates.startOrCheck({ type: 'static-storage', baseUrl: remoteReleasesUrl });
    } catch (error) {
      console.error('[UpdaterService]: checkUpdates error:', error);
    }
  }
}
