import { Component, input } from '@angular/core';
import { UserDatePipe } from '@data/people/user-date.pipe';

/** The day before the first item of that day. */
@Component({
  selector: 'app-date-item',
  imports: [UserDatePipe],
  template: `<span>{{ date() | userDate: 'MMMM d, yyyy' }}</span>`,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      padding-block: 1rem;
    }
  `,
})
export class DateItemComponent {
  readonly date = input.required<Date | string>();
}
