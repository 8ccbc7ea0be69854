import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatTooltip } from '@angular/material/tooltip';
import { Router } from '@angular/router';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { NEW_MESSAGE_FRAGMENT, RoutePaths } from '@core/routing/route-paths.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { NEW_MESSAGE_ID } from '@data/interactions/placeholder-interaction.model';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import { IconKeyboardComponent, IconMessageComponent } from '@ui-kit/icons/icons.component';
import { WebphoneItemStateService } from '../item-state/webphone-item-state.service';

/** Buttons for opening the dial pad and for writing a new message. */
@Component({
  selector: 'app-webphone-dialpad-collapse',
  imports: [IconKeyboardComponent, IconMessageComponent, MatTooltip, RoundButtonComponent],
  template: `
    <button
      app-round-button
      aria-label="Dial pad"
      dark
      filled
      matTooltip="Dial pad"
      matTooltipPosition="above"
      type="button"
      [matTooltipShowDelay]="1000"
      [size]="48"
      (click)="openDialpad()"
    >
      <app-icon-keyboard icon />
    </button>
    <span
      class="message"
      matTooltipClass="webphone-lines"
      matTooltipPosition="above"
      [class.blocked]="isBlocked()"
      [matTooltip]="tooltipMessage()"
      [matTooltipShowDelay]="1000"
    >
      <button
        app-round-button
        aria-label="New message"
        dark
        filled
        type="button"
        [disabled]="isBlocked()"
        [size]="48"
        (click)="openChat()"
      >
        <app-icon-message icon />
      </button>
    </span>
  `,
  styles: `
    :host {
      display: flex !important;
      justify-content: center;
      gap: var(--space-l);
    }
    .message {
      display: flex;
      border-radius: 50%;
    }
    .blocked {
      cursor: not-allowed;

      button {
        pointer-events: none;
      }
    }
  `,
})
export class WebphoneDialpadCollapseComponent {
  private readonly webphoneItemStateService = inject(WebphoneItemStateService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly router = inject(Router);
  private readonly interactionsQuery = inject(InteractionsQuery);

  private readonly hasSmsBusinessNumbers = toSignal(
    inject(BusinessNumbersQuery).hasSmsBusinessNumbers$,
  );
  private readonly hasDraft = toSignal(this.interactionsQuery.smsDraftExist$);
  private readonly activeId = toSignal(this.interactionsQuery.selectActiveId());

  protected readonly isBlocked = computed(
    () => this.hasSmsBusinessNumbers() === false || this.activeId() === NEW_MESSAGE_ID,
  );
  protected readonly tooltipMessage = computed(() => {
    if (this.hasSmsBusinessNumbers() === false) {
      return 'Business number is required to send messages';
    }
    return this.hasDraft()
      ? 'There is an incomplete process of sending\n a new message'
      : 'Send a new message';
  });

  protected openDialpad(): void {
    this.webphoneItemStateService.updateDialpadState('large');
    this.analyticsService.sendEvent('Expand_Webphone', this.analyticsScreen.value);
  }

  protected openChat(): void {
    void this.router.navigate([`/${RoutePaths.agentWorkplace}`], {
      fragment: NEW_MESSAGE_FRAGMENT,
    });
    this.analyticsService.sendEvent('Send_New_Message', this.analyticsScreen.value);
  }
}
