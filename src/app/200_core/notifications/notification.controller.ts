/*
 * Shows notifications and registers each one under a random id until it closes, so that it can be
 * closed later by id or together with all others.
 */
import { randomUUID } from 'node:crypto';
import { Notification, type NotificationConstructorOptions } from 'electron';
import { NotificationState } from './notification-state';

export class NotificationController {
  static show(options: NotificationConstructorOptions): { id: string; notification: Notification } {
    const id = randomUUID();
    const notification = new Notification(options);
    NotificationState.set(id, notification);
    notification.once('close', () => {
      NotificationState.delete(id);
      notification.removeAllListeners();
    });
    notification.show();
    return { id, notification };
  }

  static close(id: string): void {
    NotificationState.get(id)?.close();
    // Repeats what the "close" listener does. Deleting an id that is already gone has no effect.
    NotificationState.delete(id);
  }

  static closeAll(): void {
    for (const id of NotificationState.ids) this.close(id);
  }
}
