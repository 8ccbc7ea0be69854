/*
 * Renders one date picker for each entry of a fixed list, with its name as the caption. Config and
 * value flow one way into the picker through plain bindings, so a date picked on the page isn't
 * written back to the list.
 */
import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { DatePickerItemComponent } from '@ui-kit/date-time/calendar/date-picker-item.component';
import {
  CalendarWeekDay,
  type DatePickerItemConfig,
} from '@ui-kit/date-time/calendar/date-picker-item.model';
import type { DateList } from '@ui-kit/date-time/days.model';

type Sample = { name: string; config: DatePickerItemConfig; value?: DateList };

/**
 * Spread into a config to pin the calendar to March 2026, so the sample dates stay in view
 * whatever today is.
 */
const march = { year: 2026, month: 3 };
/**
 * Names must be unique, because the template's loop tracks the samples by name.
 */
const samples: Sample[] = [
  { name: 'Today', config: {} },
  {
    name: 'One date, bounded',
    config: { ...march, minDate: '2026-03-05T09:00:00Z', maxDate: '2026-03-24T09:00:00Z' },
    value: ['2026-03-17T10:30:00.000Z'],
  },
  {
    name: 'Range from Monday on',
    config: { firstWeekDay: CalendarWeekDay.Monday, valueCount: 2 },
    value: ['2026-03-10T00:00:00.000Z', '2026-03-26T23:59:59.999Z'],
  },
  {
    name: 'Range into the next month',
    config: { valueCount: 2, ...march },
    value: ['2026-02-10T00:00:00.000Z', '2026-03-12T23:59:59.999Z'],
  },
];

@Component({
  selector: 'app-calendars-demo',
  imports: [DatePickerItemComponent, FormsModule],
  template: `
    <h2>Calendars</h2>
    <div class="demo-panel light">
      @for (sample of samples; track sample.name) {
        <figure>
          <figcaption>{{ sample.name }}</figcaption>
          <app-date-picker-item [config]="sample.config" [ngModel]="sample.value" />
        </figure>
      }
    </div>
  `,
})
export class CalendarsDemoComponent {
  protected readonly samples = samples;
}
