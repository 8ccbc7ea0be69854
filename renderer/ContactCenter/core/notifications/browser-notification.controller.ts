import { inject, Service } from '@angular/core';
import type { PlatformNotificationOptions } from '@bridge/channels.model';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW } from '../platform/window';
import { PlatformNotification } from './platform-notification';

/** Shows notifications through the browser or, in the desktop application, through the host. */
@Service()
export class BrowserNotificationController {
  private readonly window = inject(WINDOW);
  private readonly ipcPlatform = inject(IPC_PLATFORM);

  /** Returns whether notifications are permitted. Asks the user if there is no decision yet. */
  async getNotificationPermission(): Promise<boolean> {
    if (!('Notification' in this.window)) return false;
    const { permission } = this.window.Notification;
    const decision =
      permission === 'default' ? await this.window.Notification.requestPermission() : permission;
    return decision === 'granted';
  }

  /** Shows a notification. Returns false if notifications are not permitted. */
  async notification(
    title: string,
    options?: PlatformNotificationOptions,
  ): Promise<Notification | PlatformNotification | false> {
    if (!('Notification' in this.window)) return false;
    if (this.window.Notification.permission !== 'granted') return false;
    return isDesktopPlatform(this.ipcPlatform)
      ? new PlatformNotification(this.ipcPlatform, title, options)
      : new this.window.Notification(title, options);
  }
}
