import type { WebContents } from 'electron';
import { IpcChannel } from '@bridge/channels.model';
import { filter, map } from 'rxjs';
import { filterNull } from '../../400_shared/helpers/filter-null';
import { WebContentsIpc } from '../bridge/web-contents-ipc';
import { WebphoneState } from './webphone-state';

/** Nobody expects an older link to call any more. */
const maxWaitMs = 10 * 60_000;

/** Hands the main page the number that waits, once its softphone can dial it. */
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
