/*
 * Shows a button that asks the parent to reload the report and tells the age of the data in its
 * tooltip. The age is derived from lastUpdate and the current time, so the text has to be
 * recomputed as time passes, even when no input changes.
 */
import { Component, computed, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { elapsedSince } from '@core/utils/date-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { intervalCounter } from '@core/utils/stream-operators.model';
import { MS_IN_MINUTE } from '@core/utils/time-units.model';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconRefreshComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { describeAge } from './report-age.model';

/** Reloads the report. The tooltip shows how old the visible data is. */
@Component({
  selector: 'app-refresh-button',
  imports: [IconRefreshComponent, TertiaryButtonComponent, TooltipDirective],
  template: `
    <button
      app-tertiary-button
      type="button"
      appearance="stroke"
      aria-label="Refresh"
      appTooltipPosition="top"
      [appTooltip]="tooltip()"
      (click)="refresh.emit()"
    >
      <app-icon-refresh />
    </button>
  `,
})
export class RefreshButtonComponent {
  readonly lastUpdate = input<IsoText | null>(null);
  readonly refresh = output();

  private readonly recomputeEveryMinute = toSignal(intervalCounter(MS_IN_MINUTE));
  protected readonly tooltip = computed(() => {
    // The counter's value is ignored; reading it makes this computed signal depend on it. Without
    // this read, the tooltip would keep the age computed when lastUpdate last changed.
    this.recomputeEveryMinute();
    const lastUpdate = this.lastUpdate();
    return lastUpdate && describeAge(elapsedSince(lastUpdate, 'ms'));
  });
}
