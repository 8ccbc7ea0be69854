/*
 * Holds the sample values for date and time inputs, which are laid out in a separate template.
 * Each sample has its own signal, so editing one field leaves the others alone.
 */
import { Component, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { DateInputComponent } from '@ui-kit/date-time/fields/date-input.component';
import { TimeInputComponent } from '@ui-kit/date-time/fields/time-input.component';

@Component({
  selector: 'app-date-fields-demo',
  imports: [DateInputComponent, FormsModule, TimeInputComponent],
  templateUrl: './date-fields-demo.component.html',
  styles: `
    .sample {
      display: grid;
      justify-items: start;
      gap: 4px;
    }
    output {
      font: var(--text-small);
    }
  `,
})
export class DateFieldsDemoComponent {
  protected readonly emptyDate = signal<string | null>(null);
  /**
   * Carries an offset of two hours: 08:15 here is 06:15 in UTC.
   */
  protected readonly date = signal<string | null>('2024-01-02T08:15:00.000+02:00');
  protected readonly boundedDate = signal<string | null>('2026-03-12T10:00:00.000Z');
  protected readonly emptyTime = signal<string | null>(null);
  /**
   * Times are plain clock strings with no date or zone.
   */
  protected readonly time = signal<string | null>('14:05:00');
  protected readonly boundedTime = signal<string | null>('10:00:00');
}
