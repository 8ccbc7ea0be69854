/*
 * Renders a text followed by a link-like button, as long as the reseller policy permits it. A
 * click opens the chat widget and then records the event. If the policies are missing from the
 * config, nothing is rendered.
 */
import { Component, inject, input } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { HubspotChatController } from '@core/support-chat/hubspot-chat.controller';
import { OnboardingAnalyticsService } from '../onboarding-analytics.service';

/** A button that opens the support chat. The reseller can hide this button. */
@Component({
  selector: 'app-chat-with-us',
  template: `
    @if (isPermitted()) {
      {{ text() }}
      <button type="button" (click)="openChat()">{{ linkText() }}</button>
    }
  `,
  styles: `
    button {
      text-decoration: underline 1px var(--border-strong);
      text-underline-offset: 3px;

      &:hover {
        text-decoration-color: currentColor;
      }
    }
  `,
})
export class ChatWithUsComponent {
  private readonly hubspotChatController = inject(HubspotChatController);
  private readonly onboardingAnalyticsService = inject(OnboardingAnalyticsService);

  /**
   * Plain text in front of the button. It may be left out, unlike `linkText`, without which the
   * button would have no label.
   */
  readonly text = input('');
  readonly linkText = input.required<string>();

  /** Depends on `ShowCallUs`. The policy `ShowChat` applies only to the help menu. */
  protected readonly isPermitted = inject(ConfigStateQuery).selectSignal(
    (config) => config.getValue().resellerPolicies?.ShowCallUs,
  );

  protected openChat(): void {
    // The chat opens first, so an exception while sending the event can't prevent it.
    this.hubspotChatController.command('open');
    this.onboardingAnalyticsService.sendEvent('Onb_Chat');
  }
}
