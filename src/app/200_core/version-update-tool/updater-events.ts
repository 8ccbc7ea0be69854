/*
 * Turns the updater's download event into a stream of release objects, and checks update
 * addresses. Each subscription adds its own listener and therefore logs every release itself. The
 * address check returns false for text that isn't a URL, instead of throwing.
 */
import { autoUpdater } from 'electron';
import type { NewReleaseData } from '@bridge/channels.model';
import { fromEvent, map, tap, type Observable } from 'rxjs';

/**
 * The order follows the arguments of Electron's "update-downloaded" event. The event object comes
 * first and is dropped by the mapping below.
 */
type Downloaded = [event: unknown, notes: string, name: string, date: Date, updateURL: string];

/** Logs the releases that Electron's updater has downloaded, and emits them. */
export const logDownloadedReleases = (): Observable<NewReleaseData> =>
  fromEvent(autoUpdater, 'update-downloaded', (...release: Downloaded) => release).pipe(
    map(([, releaseNotes, releaseName, releaseDate, updateURL]) => ({
      releaseName,
      releaseNotes,
      releaseDate,
      updateURL,
    })),
    tap(({ releaseName, releaseNotes, releaseDate, updateURL }) => {
      console.log('[UpdaterService.UpdateDownloaded]: Release name: ', releaseName);
      console.log('[UpdaterService.UpdateDownloaded]: Release notes: ', releaseNotes);
      console.log('[UpdaterService.UpdateDownloaded]: Release date: ', releaseDate);
      console.log('[UpdaterService.UpdateDownloaded]: Update url: ', updateURL);
    }),
  );

/** Updates contain executable code, so they are only loaded over https. */
export const isHttps = (address: string): boolean =>
  URL.canParse(address) && new URL(address).protocol === 'https:';
