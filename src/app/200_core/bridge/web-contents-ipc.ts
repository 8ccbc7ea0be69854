import type { WebContents } from 'electron';
import type { HostMessages } from '@bridge/channels.model';
import { Subscription } from 'rxjs';

/** The base class of senders that belong to one page and end with it. */
export abstract class WebContentsIpc {
  private readonly subscriptions = new Subscription();

  constructor(protected readonly webContents: WebContents) {
    webContents.once('destroyed', () => this.subscriptions.unsubscribe());
  }

  protected set subscription(subscription: Subscription) {
    this.subscriptions.add(subscription);
  }

  protected send<C extends keyof HostMessages>(channel: C, ...payload: HostMessages[C]): void {
    this.webContents.send(channel, ...payload);
  }
}
