/*
 * Puts the different kinds of inputs side by side, to check that they look alike as fields of one
 * form. The loop draws them on a light and a dark panel, and both panels bind to the same signals,
 * so a date entered in one appears in the other. A toolbar sample follows.
 */
import { Component, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { secondsPeriod } from '@core/utils/period.model';
import { DateInputComponent } from '@ui-kit/date-time/fields/date-input.component';
import { TimeInputComponent } from '@ui-kit/date-time/fields/time-input.component';
import { PeriodUnitInputComponent } from '@ui-kit/date-time/period/period-unit-input.component';
import { InputComponent } from '@ui-kit/inputs/input.component';
import { DropdownInputComponent } from '@ui-kit/menus/dropdown-input.component';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { DemoMenuComponent } from './demo-menu.component';

/**
 * One demo menu after the loop serves the dropdown inputs of both panels. In menu.menu() the first
 * name is the template reference and the second its signal.
 */
@Component({
  selector: 'app-form-fields-demo',
  imports: [
    DateInputComponent,
    DemoMenuComponent,
    DropdownInputComponent,
    FormsModule,
    InputComponent,
    PeriodUnitInputComponent,
    SearchInputComponent,
    TimeInputComponent,
  ],
  template: `
    <h2>Fields of one form</h2>
    @for (theme of ['light', 'dark']; track theme) {
      <div filled class="demo-panel" [class]="theme">
        <app-input viewType="form" edit aria-label="Name" placeholder="Name" />
        <app-dropdown-input placeholder="Campaign" [menu]="menu.menu()" />
        <app-date-input showDatePickerButton [(ngModel)]="date" />
        <app-time-input [(ngModel)]="time" />
        <app-period-unit-input maxUnit="days" aria-label="Pause" [(ngModel)]="period" />
        <app-search-input placeholder="Search..." />
      </div>
    }
    <h3>In a toolbar</h3>
    <div class="demo-panel light">
      <app-search-input placeholder="Search..." />
      <button type="button" class="secondary">Export</button>
      <button type="button" class="primary">Add</button>
    </div>
    <app-demo-menu #menu />
  `,
})
export class FormFieldsDemoComponent {
  /**
   * The explicit type lets the field be set to null, which the type inferred from the string would
   * forbid.
   */
  protected readonly date = signal<string | null>('2026-03-12T10:00:00.000Z');
  protected readonly time = signal<string | null>('14:05:00');
  protected readonly period = signal(secondsPeriod(30));
}
