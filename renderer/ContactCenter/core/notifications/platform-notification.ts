import type { PlatformBridge, PlatformNotificationOptions } from '@bridge/channels.model';

/**
 * A notification that the desktop host shows. Has `onclick` and `close`, like the browser's
 * `Notification`.
 */
export class PlatformNotification {
  onclick: (() => void) | null = null;
  private readonly notification: PlatformBridge['notification'];
  private readonly shown: Promise<string | null>;
  private isClosed = false;

  constructor(platform: PlatformBridge, title: string, options?: PlatformNotificationOptions) {
    this.notification = platform.notification;
    this.shown = this.show(title, options);
  }

  /** Can be called even before the host has returned the notification's id. */
  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    void this.shown.then((id) => id !== null && this.notification.close(id));
  }

  private async show(title: string, options?: PlatformNotificationOptions): Promise<string | null> {
    try {
      const id = await this.notification.show(title, options);
      this.notification.onclick(id, () => this.onclick?.());
      return id;
    } catch (error) {
      console.error('[PlatformNotification.show]:', error);
      return null;
    }
  }
}
