import type { WebContents } from 'electron';
import { IpcChannel } from '@bridge/channels.model';
import { filter, map } from 'rxjs';
import { filterNull } from '../../400_shared/helpers/filter-null';
import { WebContentsIpc } from '../bridge/web-contents-ipc';
import { WebphoneState } from './webphone-state';

/** The user no longer expects a call from an older link. */
const maxWaitMs = 10 * 60_000;

/** Sends the waiting number to the main page once its softphone can dial. */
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
