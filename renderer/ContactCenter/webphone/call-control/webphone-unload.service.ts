import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { WebphoneCallMethodsService } from './webphone-call-methods.service';
import { WebphoneCampaignService } from './webphone-campaign.service';
import { isIncomingCall, wasAnswered } from '../calls/call-rules.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneStateQuery } from '../state/webphone-state.query';

/** Asks the user before the page closes during a call, and ends the remaining calls when it does. */
@Service()
export class WebphoneUnloadService {
  private readonly windowUnloadController = inject(WindowUnloadController);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallMethodsService = inject(WebphoneCallMethodsService);
  private readonly webphoneCampaignService = inject(WebphoneCampaignService);
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  private readonly callCount$ = this.webphoneCallQuery.selectCount().pipe(takeUntilDestroyed());

  init(): void {
    this.callCount$.subscribe((count) => this.windowBeforeUnload(count));
    // Goes first, because the rest gives up the line.
    this.windowUnloadController.registerUnload(() => this.webphoneCampaignService.sendChoices());
    this.windowUnloadController.registerUnload(() => this.windowUnload());
  }

  windowBeforeUnload(callCount: number): void {
    this.windowUnloadController.updateBeforeUnloadValue('webphone', callCount > 0);
  }

  /**
   * The page does not wait for promises any more. One failure must not prevent the other calls from
   * ending.
   */
  windowUnload(): void {
    for (const call of this.webphoneCallQuery.getAll()) {
      // The other windows of the user ring on.
      const isOnlyRinging = isIncomingCall(call) && !wasAnswered(call);
      this.webphoneCallMethodsService
        .hangup({
          callid: call.callid,
          force: true,
          ...(isOnlyRinging && { reason: 'WindowClosed' }),
        })
        .catch(() => undefined);
    }
    try {
      this.webphoneStateQuery.userAgent?.unregister();
    } catch {
      // The connection is closed already, and with it the registration.
    }
  }
}
