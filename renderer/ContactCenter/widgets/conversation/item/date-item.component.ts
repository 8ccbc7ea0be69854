/*
 * Turns a date into a heading whose wording depends on how long ago it was. The period selects a
 * pattern from `formats`, and the text is computed again when the date or the user's day changes.
 */
import { Component, computed, inject, input } from '@angular/core';
import { formatUserDate } from '@core/utils/date-format.model';
import { type DatePeriod, getDatePeriod } from '@core/utils/date-utils.model';
import { UserDayService } from '@core/utils/user-day.service';

/**
 * The inner quotes make "Today" literal text; the other patterns are filled from the date. For
 * example, `MMMM d` gives "March 1".
 */
const formats: Record<DatePeriod, string> = {
  today: "'Today'",
  last7Days: 'EEEE',
  thisYear: 'MMMM d',
  moreThanAYearAgo: 'MMMM d, yyyy',
};

/** The date above the first call or message of each day. */
@Component({
  selector: 'app-date-item',
  template: `{{ text() }}`,
  styles: `
    :host {
      align-self: center;
      margin: var(--space-l) 0;
      padding: var(--space-xs) var(--space-m);
      border-radius: var(--radius-m);
      color: var(--text-muted);
      background: var(--surface-sunken);
      font: var(--text-small-strong);
    }
    :host:empty {
      visibility: hidden;
    }
  `,
  host: { role: 'heading', 'aria-level': '3' },
})
export class DateItemComponent {
  readonly date = input.required<Date | string>();

  private readonly userDay = inject(UserDayService);
  protected readonly text = computed(() => {
    this.userDay.day(); // Updates the text at midnight, for example from "Today" to "Monday"
    const period = getDatePeriod(this.date());
    // Without a period the host stays empty, and the `:empty` style hides it but keeps its space.
    return period ? formatUserDate(this.date(), formats[period]) : '';
  });
}
