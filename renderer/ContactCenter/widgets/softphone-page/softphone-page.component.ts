import { Component, computed, effect, inject, input, signal } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import type { WebphoneItemSize } from '@webphone/panel/ui-state/webphone-ui-state.store';
import { WebphoneComponent } from '@webphone/panel/webphone.component';

/**
 * The layout of a page with a softphone. An element with the `footer` attribute is placed below the
 * content. While the softphone is small, it is next to the footer.
 */
@Component({
  selector: 'app-softphone-page',
  exportAs: 'softphonePage',
  imports: [WebphoneComponent],
  template: `
    <div class="content"><ng-content /></div>
    <ng-content select="[footer]" />
    <app-webphone (changeState)="webphoneState.set($event)" />
  `,
  styleUrl: './softphone-page.component.scss',
  host: { '[class.large]': 'isLargeState()' },
})
export class SoftphonePageComponent {
  /** The name of this page in analytics events. */
  readonly screen = input.required<string>();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  protected readonly webphoneState = signal<WebphoneItemSize>('small');
  readonly isLargeState = computed(() => this.webphoneState() === 'large');

  constructor() {
    effect(() => {
      this.analyticsScreen.value = this.screen();
    });
  }
}
