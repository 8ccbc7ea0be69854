/*
 * Forwards downloaded releases to one page. The source replays its latest value, so a page opened
 * after a download is told at once; its initial null isn't a release and is filtered out.
 */
import type { WebContents } from 'electron';
import { IpcChannel } from '@bridge/channels.model';
import { filterNull } from '../../400_shared/helpers/filter-null';
import { WebContentsIpc } from '../bridge/web-contents-ipc';
import { VersionUpdateToolModule } from './version-update-tool.module';

/** Notifies a page about downloaded releases. */
export class UpdaterEventsIpc extends WebContentsIpc {
  constructor(webContents: WebContents) {
    super(webContents);
    this.subscription = VersionUpdateToolModule.updateDownloaded$
      .pipe(filterNull())
      .subscribe((release) => {
        console.log(
          `[UpdaterEventsIpc.SendNewReleaseNotification]: Send release data to renderer process (${webContents.getTitle()})`,
        );
        this.send(IpcChannel.NewRelease, release);
      });
  }
}
