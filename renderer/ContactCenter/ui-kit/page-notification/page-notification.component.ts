/*
 * Shows a notice whose kind sets its icon, its colour scheme and its test id, while the parent
 * projects the text and an optional action into it. For example, 'error' gives the danger icon,
 * the class `dark` and the id `page-notification-error`. Only 'warning' uses the class `light`.
 */
import { Component, input, output } from '@angular/core';
import {
  IconCloseComponent,
  IconDangerComponent,
  IconInfoComponent,
} from '@ui-kit/icons/icons.component';

export type PageNotificationKind = 'info' | 'warning' | 'error';

/** A notice across the top of a page. */
@Component({
  selector: 'app-page-notification',
  imports: [IconCloseComponent, IconDangerComponent, IconInfoComponent],
  template: `
    <div
      class="notification"
      [class]="kind()"
      [class.dark]="kind() !== 'warning'"
      [class.light]="kind() === 'warning'"
      [attr.id-test]="'page-notification-' + kind()"
    >
      <div class="content">
        @if (kind() === 'error') {
          <app-icon-danger class="icon--24px" />
        } @else {
          <app-icon-info class="icon--24px" />
        }
        <div class="text"><ng-content select="[text]" /></div>
        <ng-content select="[action]" />
      </div>
      <button
        type="button"
        class="close"
        id-test="page-notification-close"
        aria-label="Close"
        (click)="closed.emit()"
      >
        <app-icon-close class="icon--16px" type="filled" />
      </button>
    </div>
  `,
  styleUrl: './page-notification.component.scss',
})
export class PageNotificationComponent {
  readonly kind = input<PageNotificationKind>('info');

  /**
   * Emits when the user clicks the close button. The component doesn't hide itself, so the parent
   * has to remove it.
   */
  readonly closed = output<void>();
}
