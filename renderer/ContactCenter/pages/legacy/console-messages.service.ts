/*
 * Maps each message from a framed page to one call on the service that can carry it out, such as
 * the router, the toasts or the softphone. The class keeps no state of its own, so messages are
 * handled independently of each other. Softphone actions run through `useSoftphone`, which logs
 * their failures and swallows them. In the other cases that await or return a promise, a rejection
 * passes on to the caller of `handleMessage`.
 */
import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { ConfigStateService } from '@core/config/config-state.service';
import { toLoggedError } from '@core/http/logged-error.model';
import { HeaderNotificationsService } from '@core/notices/header-notifications.service';
import type { PostMessage } from '@core/post-message/post-message.model';
import { LogoutService } from '@core/routing/logout.service';
import { HubspotChatController } from '@core/support-chat/hubspot-chat.controller';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { BusinessNumbersService } from '@data/business-numbers/business-numbers.service';
import { WebphoneCallMethodsController } from '@webphone/controllers/webphone-call-methods.controller';
import { WebphoneThirdMethodsController } from '@webphone/controllers/webphone-third-methods.controller';
import { WebphoneCallInProgressError } from '@webphone/state/webphone-error.model';

/** Handles messages from web console pages in an iframe. */
@Service()
export class ConsoleMessagesService {
  private readonly router = inject(Router);
  private readonly businessNumbersService = inject(BusinessNumbersService);
  private readonly configStateService = inject(ConfigStateService);
  private readonly headerNotificationsService = inject(HeaderNotificationsService);
  private readonly hubspotChatController = inject(HubspotChatController);
  private readonly logoutService = inject(LogoutService);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly webphoneThirdMethodsController = inject(WebphoneThirdMethodsController);

  /**
   * The type of `data` follows from `event`, so each case can read its own fields without a cast.
   * An event that matches no case has no effect.
   */
  async handleMessage({ event, data }: PostMessage): Promise<void> {
    switch (event) {
      case 'webphone-call':
        // The number is normalized inside the callback, so that an error thrown there would also
        // be caught by `useSoftphone`. The next case passes its number on as received.
        return this.useSoftphone(() =>
          this.webphoneCallMethodsController.call({ number: normalizePhone(data.targetPhone) }),
        );
      case 'expand-webphone':
        return this.useSoftphone(() => this.webphoneThirdMethodsController.expand(data.number));
      case 'notification':
        this.toastNotificationsService.open(data.message, data.notificationKind);
        return;
      case 'internal-navigation':
        // The promise resolves to false if the navigation is cancelled, for example by a guard.
        // That result is ignored here.
        await this.router.navigate(data.commands, { queryParams: data.query });
        return;
      case 'logout':
        return this.logoutService.logOut();
      case 'profile-saved':
        // Must finish before the notifications are synchronized, so that the sync starts only
        // after the configuration has been reloaded.
        await this.configStateService.reload();
        return this.headerNotificationsService.syncNotifications();
      case 'support-chat':
        this.hubspotChatController.command('open');
        return;
      case 'header-notification':
        return this.headerNotificationsService.removeNotification(data.notification);
      case 'refresh-phones':
        await this.businessNumbersService.reload({ skipLoadingIndication: false });
        return;
      case 'form-dirty':
      case 'keydown-escape':
        return; // Only dialogs with a web console page need these messages
    }
  }

  /**
   * Takes a function instead of a promise, so that the action starts inside the `try` and
   * synchronous errors are caught as well as rejections. Neither branch below rethrows or shows a
   * toast, so `handleMessage` resolves even if the action failed.
   */
  private async useSoftphone(startAction: () => Promise<unknown>): Promise<void> {
    try {
      await startAction();
    } catch (error) {
      // A call that is already in progress is an expected state, so it is logged as a warning
      // without error details. Anything else is logged as an error.
      if (error instanceof WebphoneCallInProgressError) {
        console.warn('[ConsoleMessagesService.useSoftphone]: Call is in progress');
      } else {
        console.error('[ConsoleMessagesService.useSoftphone]:', toLoggedError(error));
      }
    }
  }
}
