import type { Notification } from 'electron';

/**
 * Keeps references to the visible notifications. Without a reference, a notification could be
 * garbage-collected, and clicks on it would have no effect.
 */
export class NotificationState {
  private static readonly notifications = new Map<string, Notification>();

  static get ids(): string[] {
    return [...this.notifications.keys()];
  }

  static set(id: string, notification: Notification): void {
    this.notifications.set(id, notification);
  }

  static get(id: string): Notification | undefined {
    return this.notifications.get(id);
  }

  static delete(id: string): void {
    this.notifications.delete(id);
  }
}
