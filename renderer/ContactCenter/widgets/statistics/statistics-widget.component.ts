import { booleanAttribute, Component, input } from '@angular/core';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** A single statistic with its label. Shows a placeholder until the value is loaded. */
@Component({
  selector: 'app-statistics-widget',
  imports: [TooltipDirective],
  template: `
    <div class="header">
      @if (isRealtime()) {
        <i [class.failed]="realtimeError()"></i>
      }
      @if (isRealtime() && realtimeError()) {
        <span appTooltip="Last Update">{{ lastUpdatedAt() }}</span>
      } @else {
        {{ header() }}
      }
    </div>
    @if (value(); as value) {
      <div class="value" animate.enter="fade-in">{{ value }}</div>
    } @else {
      <div class="value"><span class="skeleton-animation__light"></span></div>
    }
    <div class="label">{{ label() }}</div>
  `,
  styleUrl: './statistics-tile.scss',
  host: { '[class.first]': 'isFirst()' },
})
export class StatisticsWidgetComponent {
  readonly header = input('');
  readonly label = input('');
  readonly value = input<string | null>(null);
  readonly isFirst = input(false, { transform: booleanAttribute });
  /** Whether the value is updated in real time. If so, a dot marks the value. */
  readonly isRealtime = input(false, { transform: booleanAttribute });
  /** Whether realtime events are missing. If so, the header shows the time of the last update. */
  readonly realtimeError = input(false, { transform: booleanAttribute });
  readonly lastUpdatedAt = input<string | null>(null);
}
