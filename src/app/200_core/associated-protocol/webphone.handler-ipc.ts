/*
 * Feeds the softphone state from two events: a number from a phone link is stored as waiting, and
 * a message from the main page marks the softphone as initialized.
 */
import { IpcChannel } from '@bridge/channels.model';
import { MainPageIpc } from '../bridge/main-page-ipc';
import { AssociatedProtocol } from './associated-protocol';
import { WebphoneState } from './webphone-state';

export class WebphoneHandlerIpc {
  static init(): void {
    AssociatedProtocol.number$.subscribe((number) => WebphoneState.updateWaitedNumber(number));
    MainPageIpc.on(IpcChannel.InitWebphone, () => WebphoneState.updateInitializedState(true));
  }
}
