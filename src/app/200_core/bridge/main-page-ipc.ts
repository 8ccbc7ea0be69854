import { ipcMain, type IpcMainEvent, type IpcMainInvokeEvent } from 'electron';
import type { PageMessages, PageRequests } from '@bridge/channels.model';
import { MainWindowModule } from '../windows/main-window.module';

/** Each handler must check the types of the payload, because the page could send anything. */
type Unchecked<Payload extends unknown[]> = { [Index in keyof Payload]: unknown };

/** Registers handlers for messages from the main page. Messages from other senders are ignored. */
export class MainPageIpc {
  static on<C extends keyof PageMessages>(
    channel: C,
    receive: (event: IpcMainEvent, ...payload: Unchecked<PageMessages[C]>) => void,
  ): void {
    ipcMain.on(channel, (event, ...payload) => {
      if (this.isAccepted(event, channel)) {
        receive(event, ...(payload as Unchecked<PageMessages[C]>));
      }
    });
  }

  static handle<C extends keyof PageRequests>(
    channel: C,
    answer: (
      event: IpcMainInvokeEvent,
      ...payload: Unchecked<PageRequests[C]['payload']>
    ) => PageRequests[C]['answer'],
  ): void {
    ipcMain.handle(channel, (event, ...payload) => {
      if (!this.isAccepted(event, channel)) throw new Error(`Refused: ${channel}`);
      return answer(event, ...(payload as Unchecked<PageRequests[C]['payload']>));
    });
  }

  private static isAccepted(event: IpcMainEvent | IpcMainInvokeEvent, channel: string): boolean {
    const isAccepted = MainWindowModule.isPage(event.senderFrame);
    if (!isAccepted) console.warn('[MainPageIpc.IsAccepted]: Refused', channel);
    return isAccepted;
  }
}
