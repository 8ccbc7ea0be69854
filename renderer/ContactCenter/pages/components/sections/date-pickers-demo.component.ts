/*
 * Shows a date range picker and a date input that share the same limits. Both write the user's
 * choice back to signals through two-way bindings, and demoConfig stands in for the configuration.
 */
import { Component, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import type { DateList } from '@ui-kit/date-time/days.model';
import { DateInputComponent } from '@ui-kit/date-time/fields/date-input.component';
import { DateRangePickerComponent } from '@ui-kit/date-time/range/date-range-picker.component';
import { DateTime } from 'luxon';
import { demoConfig } from './demo-config';

@Component({
  selector: 'app-date-pickers-demo',
  imports: [DateInputComponent, DateRangePickerComponent, FormsModule],
  providers: [demoConfig],
  template: `
    <h2 id="date-picker-section">Date-pickers</h2>
    <div class="demo-panel light">
      <app-date-range-picker [minDate]="minDate" [maxDate]="maxDate" [(ngModel)]="dates" />
    </div>
    <div class="demo-panel light">
      <app-date-input
        showDatePickerButton
        showClearButton
        [min]="minDate"
        [max]="maxDate"
        [(ngModel)]="date"
      />
    </div>
  `,
})
export class DatePickersDemoComponent {
  /**
   * Luxon counts months from 1, so this is midnight on 5 April 2018 in the local zone.
   */
  protected readonly minDate = DateTime.local(2018, 4, 5).toISO();
  protected readonly maxDate = DateTime.now().toISO();
  protected readonly dates = signal<DateList>([]);
  /**
   * Starts at the upper limit. Fields are initialized in order, so maxDate must stay above.
   */
  protected readonly date = signal(this.maxDate);
}
