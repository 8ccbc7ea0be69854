/*
 * Turns a ringing call into a desktop notification and keeps hold of it under the call's id until
 * it is clicked or closed. Both public entry points read the call from the store, build the texts
 * and hand over to one shared method, which resolves to whether the notification was put up.
 * Whether the window has focus isn't checked here, so callers have to do that first.
 */
import { inject, Service } from '@angular/core';
import type { PlatformNotificationOptions } from '@bridge/channels.model';
import { WINDOW } from '@core/platform/window';
import { BrowserNotificationController } from '@core/notifications/browser-notification.controller';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { firstValueFrom } from 'rxjs';
import {
  createCampaignNotification,
  createIncomingNotification,
} from '../calls/call-notification.model';
import { isCallIdle, wasAnswered } from '../calls/call-rules.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';

/**
 * The one thing still needed from a notification once it is on screen.
 */
type ShownNotification = { close(): void };

/** Shows desktop notifications about calls while the window doesn't have focus. */
@Service()
export class WebphoneBrowserNotificationService {
  private readonly window = inject(WINDOW);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly browserNotificationController = inject(BrowserNotificationController);
  /**
   * Keyed by call id. An entry is added once its notification is shown, and `close` removes it.
   */
  private readonly openNotifications = new Map<string, ShownNotification>();

  async incoming(callid: string): Promise<boolean> {
    const call = this.webphoneCallQuery.getEntity(callid);
    if (!call?.startedParty) return false;
    // Waits for the first value of the lookup. If it is undefined, the notification is built
    // without a label.
    const businessNumber = await firstValueFrom(
      this.businessNumbersQuery.selectByNumber(call.target.number),
    );
    const { title, ...options } = createIncomingNotification(
      call,
      call.startedParty,
      businessNumber?.label,
    );
    return this.showNotification(callid, title, options);
  }

  async campaign(callid: string): Promise<boolean> {
    const { campaign } = this.webphoneCallQuery.getEntity(callid) ?? {};
    if (!campaign) return false;
    const { title, ...options } = createCampaignNotification(campaign.name);
    return this.showNotification(callid, title, options);
  }

  /**
   * Returns whether an entry existed, so calling it for a call without a notification does no
   * harm.
   */
  close(callid: string): boolean {
    this.openNotifications.get(callid)?.close();
    return this.openNotifications.delete(callid);
  }

  private async showNotification(
    callid: string,
    title: string,
    options: PlatformNotificationOptions,
  ): Promise<boolean> {
    // The call may have been answered or have ended while the notification was being prepared.
    const hasStoppedRinging = () => {
      // Read the call afresh on each check, because the state may change during the `await` below.
      const call = this.webphoneCallQuery.getEntity(callid);
      return !call || wasAnswered(call) || isCallIdle(call);
    };
    if (hasStoppedRinging()) return false;
    const notification = await this.browserNotificationController.notification(title, options);
    if (!notification) return false;
    // If the call stopped ringing during the `await`, `close` found nothing in the map yet, so the
    // notification must be closed here.
    if (hasStoppedRinging()) {
      notification.close();
      return false;
    }
    notification.onclick = () => {
      this.window.focus();
      // Goes through the service's own `close`, so that the map entry is removed too.
      this.close(callid);
    };
    this.openNotifications.set(callid, notification);
    return true;
  }
}
