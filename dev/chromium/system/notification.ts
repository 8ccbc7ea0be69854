/*
 * Keeps the notifications that are currently shown in a set instead of displaying them, and emits
 * the events that the host listens for.
 */
import type {
  Notification as ElectronNotification,
  NotificationConstructorOptions,
} from 'electron';
import { EventEmitter } from 'node:events';
import { emitEvent } from '../events.ts';

export const shownNotifications = new Set<Notification>();

export class Notification
  extends EventEmitter
  implements Pick<ElectronNotification, 'show' | 'close' | 'title' | 'body'>
{
  static isSupported(): boolean {
    return true;
  }

  readonly title: string;
  readonly body: string;
  readonly options: NotificationConstructorOptions;

  constructor(options: NotificationConstructorOptions = {}) {
    super();
    this.options = options;
    this.title = options.title ?? '';
    this.body = options.body ?? '';
  }

  show(): void {
    shownNotifications.add(this);
    emitEvent(this, 'show');
  }
  close(): void {
    // Deleting returns false if the notification isn't shown, so closing it twice emits the event
    // only once.
    if (shownNotifications.delete(this)) emitEvent(this, 'close');
  }
}
