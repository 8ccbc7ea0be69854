import { Component, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { DateInputComponent } from '@ui-kit/date-time/fields/date-input.component';
import { DateTime } from 'luxon';

@Component({
  selector: 'app-date-pickers-demo',
  imports: [DateInputComponent, FormsModule],
  template: `
    <h2 id="date-picker-section">Date-pickers</h2>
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
  protected readonly minDate = DateTime.local(2018, 4, 5).toISO();
  protected readonly maxDate = DateTime.now().toISO();
  protected readonly date = signal(this.maxDate);
}
