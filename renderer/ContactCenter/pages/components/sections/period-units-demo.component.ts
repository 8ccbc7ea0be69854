/*
 * Shows inputs that edit an amount together with its unit. The first two are bound both ways to
 * signals and echo the result below. The disabled input at the end reads the same signal as the
 * first, so an edit to the retry period shows up there too.
 */
import { Component, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import type { PeriodUnitValue } from '@core/utils/period.model';
import { PeriodUnitInputComponent } from '@ui-kit/date-time/period/period-unit-input.component';

/**
 * The duration input has a maximum of 3600 but is marked invalid above 3000, so 3000 is accepted
 * and 3001 is flagged although it is within the maximum. The preview starts at 30, inside its own
 * limits of 15 to 59. Its object literals are constant, so Angular reuses them and ngModel doesn't
 * see a new value on each change detection.
 */
@Component({
  selector: 'app-period-units-demo',
  imports: [FormsModule, PeriodUnitInputComponent],
  template: `
    <h2>Periods with a unit</h2>
    <div class="demo-panel light">
      <div data-testid="choice">
        <app-period-unit-input
          maxUnit="days"
          placeholder="Retry"
          escapeEnabled
          [(ngModel)]="period"
        />
        <output>{{ period().value }} {{ period().type }}</output>
      </div>
      <div data-testid="seconds">
        <app-period-unit-input
          aria-label="Duration"
          maxUnit="seconds"
          hint="Up to an hour"
          normalizeValueOnKeyup
          [max]="3600"
          [invalid]="seconds().value > 3000"
          [(ngModel)]="seconds"
        />
        <output>{{ seconds().value }}</output>
      </div>
      <app-period-unit-input
        aria-label="Preview"
        highlighted
        maxUnit="minutes"
        [limitOverrides]="{ seconds: { min: 15, max: 59 } }"
        [ngModel]="{ type: 'seconds', value: 30 }"
      />
      <app-period-unit-input placeholder="No unit" />
      <app-period-unit-input aria-label="Wrap-up" maxUnit="days" disabled [ngModel]="period()" />
    </div>
  `,
  styles: `
    .demo-panel {
      align-items: flex-start;
    }
    output {
      display: block;
      font: var(--text-small);
    }
  `,
})
export class PeriodUnitsDemoComponent {
  protected readonly period = signal<PeriodUnitValue>({ type: 'minutes', value: 45 });
  protected readonly seconds = signal<PeriodUnitValue>({ type: 'seconds', value: 30 });
}
