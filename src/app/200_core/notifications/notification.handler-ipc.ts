/*
 * Connects the main page to the notification controller. A show request returns the new id, and
 * the page uses that id to match clicks and to request closing.
 */
import { IpcChannel } from '@bridge/channels.model';
import { environment } from '../../environment';
import { MainPageIpc } from '../bridge/main-page-ipc';
import { toNotificationOptions } from './notification-options.model';
import { NotificationController } from './notification.controller';

const { main } = environment.application.browsers;

export class NotificationHandlerIpc {
  static init(): void {
    MainPageIpc.handle(IpcChannel.NotificationShow, ({ sender }, title, options) => {
      const { id, notification } = NotificationController.show(
        toNotificationOptions(title, options, main),
      );
      notification.once('click', () => {
        // A notification can outlive the page that asked for it, and sending to destroyed contents
        // would throw.
        if (!sender.isDestroyed()) sender.send(IpcChannel.NotificationClick, id);
      });
      return id;
    });
    MainPageIpc.on(IpcChannel.NotificationClose, (_event, id) =>
      NotificationController.close(String(id)),
    );
  }
}
