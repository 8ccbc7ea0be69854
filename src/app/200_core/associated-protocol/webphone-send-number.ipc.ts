import type { WebContents } from 'electron';
import { IpcChannel } from '@bridge/channels.model';
import { filter, map } from 'rxjs';
import { filterNull } from '../../400_shared/helpers/filter-null';
import { WebContentsIpc } from '../bridge/web-contents-ipc';
import { WebphoneState } from './webphone-state';

/**
 * If the softphone isn't ready within this time after a click on a phone link, the number is
 * dropped. A call that starts much later would surprise the user.
 */
const maxWaitMs = 10 * 60_000;

/** Sends the number of a clicked link to the main page as soon as the softphone is ready. */
export class WebphoneSendNumberIpc extends WebContentsIpc {
  constructor(webContents: WebContents) {
    super(webContents);
    this.subscription = WebphoneState.select()
      .pipe(
        filter(({ isInitialized }) => isInitialized),
        map(({ waitedNumber }) => waitedNumber),
        filterNull(),
      )
      .subscribe((number) => {
        const { waitedSince } = WebphoneState.getValue();
        WebphoneState.updateWaitedNumber(null);
        if (Date.now() - waitedSince > maxWaitMs) {
          console.log('[WebphoneSendNumberIpc.SendNumber]: The number has waited too long');
          return;
        }
        console.log(
          `[WebphoneSendNumberIpc.SendNumber]: Send called number to renderer process (${webContents.getTitle()})`,
        );
        this.send(IpcChannel.Number, number);
      });
  }
}
