/*
 * Derives a toggle button from the state of one card and writes the new size back to that state.
 * WebphoneItemQuery supplies the size, hover, position and call, from which hasChevron decides
 * whether the button is rendered. A click goes through WebphoneItemStateService; no copy of the
 * size is kept here, so the label and the arrow follow the card.
 */
import { Component, computed, inject } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneItemStateService } from '../item-state/webphone-item-state.service';
import { hasChevron } from './item-layout.model';

/** Button that expands or collapses its card. */
@Component({
  selector: 'app-webphone-chevron',
  imports: [ChevronComponent, MatTooltip],
  template: `
    @if (isShown()) {
      <button
        animate.enter="fade-in"
        animate.leave="fade-out"
        app-chevron
        theme="dark"
        type="button"
        matTooltipPosition="above"
        [attr.aria-label]="label()"
        [class.supervised]="isSupervised()"
        [direction]="isLarge() ? 'down' : 'up'"
        [matTooltip]="label()"
        (click)="toggle()"
      ></button>
    }
  `,
  styles: `
    :host {
      position: absolute;
      top: -14px;
      right: 0;
      left: 0;
      z-index: 1;
      display: flex;
      justify-content: center;
      pointer-events: none;
    }
    button {
      pointer-events: auto;
    }
    .supervised {
      --app-chevron-border-color: var(--color-accent-120);
    }
  `,
})
export class WebphoneChevronComponent {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneItemService = inject(WebphoneItemStateService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  protected readonly isLarge = computed(() => this.webphoneItemQuery.item().state === 'large');
  protected readonly label = computed(() => (this.isLarge() ? 'Collapse' : 'Expand'));
  /**
   * A hovered small card without a call has the chevron only if it is in front. A campaign call in
   * preview or wrap-up has it even without hover and behind other cards.
   */
  protected readonly isShown = computed(() => {
    const { state, hover } = this.webphoneItemQuery.item();
    const isInFront = this.webphoneItemQuery.isInFront();
    return hasChevron({ state, hover, isInFront, call: this.webphoneItemQuery.call() });
  });
  protected readonly isSupervised = computed(() => {
    const { command, parties } = this.webphoneItemQuery.call()?.supervision ?? {};
    // A command in the supervision data suppresses the highlight even if someone coaches or barges
    // in. Without a call, both values are undefined and the result is false.
    return !command && !!(parties?.Whisper?.length || parties?.BargeIn?.length);
  });

  protected toggle(): void {
    // Read once before the update, because the signal may change with it and the event would then
    // report the opposite action.
    const isLarge = this.isLarge();
    this.webphoneItemService.updateState(isLarge ? 'small' : 'large');
    this.analyticsService.sendEvent(
      isLarge ? 'Collapse_Webphone' : 'Expand_Webphone',
      this.analyticsScreen.value,
    );
  }
}
