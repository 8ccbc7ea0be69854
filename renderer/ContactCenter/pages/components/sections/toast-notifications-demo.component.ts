/*
 * Opens live toasts through the injected service, with one button for each of four severities and
 * a fifth for a message with markup. The component keeps no toast state of its own: a click hands
 * a fixed sentence to the service.
 */
import { Component, inject } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { fillerSentence, formattedSentence } from './filler';

@Component({
  selector: 'app-toast-notifications-demo',
  template: `
    <h2>Toast Notifications</h2>
    <div class="demo-panel light">
      <button type="button" class="primary" (click)="toasts.openSuccess(text)">Success</button>
      <button type="button" class="primary" (click)="toasts.openInfo(text)">Info</button>
      <button type="button" class="primary" (click)="toasts.openWarning(text)">Warning</button>
      <button type="button" class="primary" (click)="toasts.openError(text)">Error</button>
      <button type="button" class="primary" (click)="toasts.openSuccess(markup)">
        HTML Success
      </button>
    </div>
  `,
})
export class ToastNotificationsDemoComponent {
  protected readonly toasts = inject(ToastNotificationsService);
  protected readonly text = fillerSentence;
  /**
   * Uses `openSuccess` just like the first button, so the two toasts differ in their content and
   * not in their kind.
   */
  protected readonly markup = formattedSentence;
}
