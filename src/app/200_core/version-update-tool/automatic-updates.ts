import { app, autoUpdater, dialog } from 'electron';
import { distinctUntilChanged, exhaustMap, fromEvent, timer } from 'rxjs';
import { isHttps } from './updater-events';

export type StaticStorage = { type: 'static-storage'; baseUrl: string };

const [restartButton, laterButton] = [0, 1];
const recheckPeriodMs = 10 * 60 * 1000;

/** Checks a static release feed, downloads newer releases and offers a restart. */
export class AutomaticUpdates {
  private static isStarted = false;

  /** Starts the automatic updates. Later calls only check for a new release. */
  static startOrCheck({ baseUrl }: StaticStorage): void {
    if (!isHttps(baseUrl)) throw new Error(`Not an https address: ${baseUrl}`);
    if (this.isStarted) {
      autoUpdater.checkForUpdates();
      return;
    }
    this.isStarted = true;
    autoUpdater.setFeedURL({ url: `${baseUrl}/RELEASES.json`, serverType: 'json' });
    autoUpdater.on('error', (error) => console.error('[AutomaticUpdates.Error]:', error));
    const downloadedReleaseNames$ = fromEvent(
      autoUpdater,
      'update-downloaded',
      (_event, _notes, releaseName: string) => releaseName,
    );
    // Each check downloads the latest release again, but the user is asked only once per release.
    const newReleaseNames$ = downloadedReleaseNames$.pipe(distinctUntilChanged());
    newReleaseNames$.pipe(exhaustMap(() => this.offerRestart())).subscribe();
    timer(0, recheckPeriodMs).subscribe(() => autoUpdater.checkForUpdates());
  }

  // The dialog is asynchronous, because the host must keep working while the user is in a call.
  private static async offerRestart(): Promise<void> {
    const { response: clickedButton } = await dialog.showMessageBox({
      type: 'info',
      message: `A new version of ${app.getName()} is ready`,
      detail:
        'Restart now to update, or keep working and get the update the next time you open the app.',
      buttons: ['Restart', 'Later'],
      defaultId: restartButton,
      cancelId: laterButton,
    });
    if (clickedButton === restartButton) autoUpdater.quitAndInstall();
  }
}
