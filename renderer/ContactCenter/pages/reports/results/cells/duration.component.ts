import { Component, input } from '@angular/core';
import { DurationPipe } from '@core/utils/pipes/duration.pipe';
import { NumberValueComponent } from './number-value.component';
import type { NumberValue } from './number-value.model';

/** Shows a duration in clock format, with an optional second value below it, such as the trend. */
@Component({
  selector: 'app-duration',
  imports: [DurationPipe, NumberValueComponent],
  template: `
    <span class="figures">
      <span class="clock">{{ value() | duration: 'time' : true }}</span>
      @if (additionalValue(); as additional) {
        <app-number-value class="additional" [value]="additional" />
      }
    </span>
  `,
  styleUrl: './figures.scss',
})
export class DurationComponent {
  /** In seconds. */
  readonly value = input<number | null>();
  readonly additionalValue = input<NumberValue | number | null>();
}
