/*
 * Holds the starting values for a page of text, password, search, time and period inputs. One
 * field is a reactive form control, and the other editable values are signals, so the page covers
 * both ways of binding a value.
 */
import { Component, signal } from '@angular/core';
import { FormControl, FormsModule, ReactiveFormsModule } from '@angular/forms';
import { MatCheckbox } from '@angular/material/checkbox';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import { MatTooltip } from '@angular/material/tooltip';
import type { PeriodUnitValue } from '@core/utils/period.model';
import { TimeInputComponent } from '@ui-kit/date-time/fields/time-input.component';
import { PeriodUnitInputComponent } from '@ui-kit/date-time/period/period-unit-input.component';
import { IconFilterComponent } from '@ui-kit/icons/icons.component';
import { InputComponent } from '@ui-kit/inputs/input.component';
import { PasswordInputComponent } from '@ui-kit/inputs/password-input.component';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';

@Component({
  selector: 'app-input-demo',
  imports: [
    FormsModule,
    IconFilterComponent,
    InputComponent,
    MatCheckbox,
    MatRadioButton,
    MatRadioGroup,
    MatTooltip,
    PasswordInputComponent,
    PeriodUnitInputComponent,
    ReactiveFormsModule,
    SearchInputComponent,
    TimeInputComponent,
  ],
  templateUrl: './input-demo.component.html',
  styles: `
    app-input {
      max-width: 400px;
    }
    .password {
      width: 250px;
    }
  `,
})
export class InputDemoComponent {
  /**
   * Each entry is a string of class names. The last three repeat the first three with search-large
   * added, so 'search-white' at index 1 pairs with 'search-white search-large' at index 4.
   */
  protected readonly searchLooks = [
    '',
    'search-white',
    'search-110',
    'search-large',
    'search-white search-large',
    'search-110 search-large',
  ];
  /**
   * Created without nonNullable, so its value type is string | null and reset() without an
   * argument gives null, not 'Initial value'.
   */
  protected readonly inputControl = new FormControl('Initial value');
  /**
   * The unit and the amount form one object, here 50 minutes. A change must set a new object,
   * since a signal compares by reference and misses a mutation in place.
   */
  protected readonly unitValue = signal<PeriodUnitValue>({ type: 'minutes', value: 50 });
  /**
   * The time is a 24-hour string with seconds, not a Date.
   */
  protected readonly timeValue = signal('13:45:00');
  protected readonly multilineText = signal(
    'Lorem ipsum dolor sit amet, consectetur adipiscing elit, sed do eiusmod tempor incididunt',
  );
  protected readonly inputWithActionText = signal('Search input with custom action');
}
