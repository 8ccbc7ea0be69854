/*
 * Implements part of Electron's notification class and keeps the shown notifications in one set
 * for the whole module. `show` and `close` change the set, the registered view reads it, and the
 * registered acts search it by title.
 */
import type {
  Notification as ElectronNotification,
  NotificationConstructorOptions,
} from 'electron';
import { EventEmitter } from 'node:events';
import { addAct, addView } from './desktop.ts';
import { emitEvent } from './events.ts';

const shown = new Set<Notification>();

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
    shown.add(this);
    emitEvent(this, 'show');
  }
  close(): void {
    // `delete` returns false if the notification isn't in the set, so closing it twice, or before
    // `show`, emits nothing.
    if (shown.delete(this)) emitEvent(this, 'close');
  }
}

function findByTitle(title: string): Notification {
  // A set keeps insertion order, so among equal titles the one shown first is found.
  const notification = [...shown].find((candidate) => candidate.title === title);
  if (!notification) throw new Error(`No notification "${title}" is shown.`);
  return notification;
}

addView('notifications', () => [...shown].map(({ options }) => options));
addAct('clickNotification', (title) => emitEvent(findByTitle(title), 'click'));
addAct('closeNotification', (title) => findByTitle(title).close());
