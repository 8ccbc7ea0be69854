/*
 * Shows a fixed message with a link to an article. The parent decides when it appears, because the
 * component holds no condition of its own. The `alert` role lets screen readers announce the
 * message when it is inserted into the page.
 */
import { Component, inject } from '@angular/core';
import { WINDOW_CONFIG } from '@core/platform/window';
import { IconDangerComponent } from '@ui-kit/icons/icons.component';

/** Shown when the backend has refused an emergency address. */
@Component({
  selector: 'app-error-validation-note',
  imports: [IconDangerComponent],
  template: `
    <app-icon-danger class="icon--24px" />
    <p>
      We were not able to update your registered Location for Emergency Calls. This could be a case
      of typos, incorrect address and/or incorrect ZIP provided. Please re-enter your address. Tip:
      if your house number contains a hyphen please try to exclude "-". E.g. use 3575 instead of
      35-75.
      <a target="_blank" rel="noopener" [href]="articleUrl">Learn more about your safety</a>
    </p>
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--space-m);
      padding: var(--space-m) var(--space-l);
      border-radius: var(--radius-m);
      background: var(--color-warn-100);
    }
    app-icon-danger {
      flex-shrink: 0;
      fill: var(--text-error);
    }
  `,
  host: { role: 'alert' },
})
export class ErrorValidationNoteComponent {
  /**
   * Protected rather than private, because the template reads it.
   */
  protected readonly articleUrl = inject(WINDOW_CONFIG).article911Url;
}
