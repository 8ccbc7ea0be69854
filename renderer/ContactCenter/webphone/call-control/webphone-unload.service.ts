import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { WebphoneCallMethodsService } from './webphone-call-methods.service';
import { WebphoneCampaignService } from './webphone-campaign.service';
import { isIncomingCall, wasAnswered } from '../calls/call-rules.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneStateQuery } from '../state/webphone-state.query';

/** Warns a user who closes the page during a call. Ends all calls when the page closes. */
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
    // Send the agent's choices first, because `windowUnload` ends the calls and the registration.
    this.windowUnloadController.registerUnload(() =>
      this.webphoneCampaignService.sendUnconfirmedChoices(),
    );
    this.windowUnloadController.registerUnload(() => this.windowUnload());
  }

  windowBeforeUnload(callCount: number): void {
    this.windowUnloadController.updateBeforeUnloadValue('webphone', callCount > 0);
  }

  /**
   * Ends all calls without waiting, because the page is closing. If one call fails to end, the
   * others still end.
   */
  windowUnload(): void {
    for (const call of this.webphoneCallQuery.getAll()) {
      // Decline a ringing call only in this window, so that it keeps ringing in the user's other
      // windows.
      const isOnlyRinging = isIncomingCall(call) && !wasAnswered(call);
      const reason = isOnlyRinging ? 'WindowClosed' : undefined;
      this.webphoneCallMethodsService
        .hangup({ callid: call.callid, force: true, reason })
        .catch(() => undefined);
    }
    try {
      this.webphoneStateQuery.userAgent?.unregister();
    } catch {
      // The connection is already closed, which also ended the registration.
    }
  }
}
