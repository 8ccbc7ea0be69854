import type { WebContents } from 'electron';
import type { HostMessages } from '@bridge/channels.model';
import { Subscription } from 'rxjs';

/** The base class of services that send messages to a single page until the page is destroyed. */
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
