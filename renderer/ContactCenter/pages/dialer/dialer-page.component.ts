/*
 * Lays out the projected content beside the webphone and tracks the webphone's size. The webphone
 * reports its size through an event that sets a signal, and the host's `large` class follows from
 * it.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import type { WebphoneItemSize } from '@webphone/panel/ui-state/webphone-ui-state.store';
import { WebphoneComponent } from '@webphone/panel/webphone.component';

/** The frame of the dialer's pages: their content, and the softphone, which can grow beside it. */
@Component({
  selector: 'app-dialer-page',
  exportAs: 'dialerPage',
  imports: [WebphoneComponent],
  template: `
    <div class="content"><ng-content /></div>
    <app-webphone (changeState)="webphoneState.set($event)" />
  `,
  styleUrl: './dialer-page.component.scss',
  host: { '[class.large]': 'isLargeState()' },
})
export class DialerPageComponent {
  protected readonly webphoneState = signal<WebphoneItemSize>('small');
  /**
   * Public, unlike the signal behind it, so a template that holds this component through
   * `dialerPage` can read it.
   */
  readonly isLargeState = computed(() => this.webphoneState() === 'large');

  constructor() {
    // Set once at creation, whichever content is projected.
    inject(AnalyticsScreen).value = AnalyticsScreenName.Campaigns;
  }
}
