/*
 * Draws three animated header cells and three rows as a placeholder, and marks itself as busy for
 * assistive technology.
 */
import { booleanAttribute, Component, input } from '@angular/core';

/** Loading placeholder for the table of a report. */
@Component({
  selector: 'app-report-loading',
  template: `
    <div class="header">
      @for (cell of [1, 2, 3]; track cell) {
        <div class="skeleton skeleton-animation__light"></div>
      }
    </div>
    @for (row of [1, 2, 3]; track row) {
      <div class="row skeleton skeleton-animation__light"></div>
    }
  `,
  styleUrl: './report-loading.component.scss',
  host: { 'aria-busy': 'true', 'aria-label': 'Loading', '[class.wide]': 'wide()' },
})
export class ReportLoadingComponent {
  /**
   * The transform lets a template write the bare attribute "wide", whose empty string counts as
   * true.
   */
  readonly wide = input(false, { transform: booleanAttribute });
}
