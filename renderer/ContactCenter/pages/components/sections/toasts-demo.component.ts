/*
 * Shows toasts in two ways: as static samples bound straight to the toast component, and as live
 * ones that the buttons open through the service. Both are driven by `kinds`, so adding a kind
 * there adds two samples and a button.
 */
import { Component, inject } from '@angular/core';
import type { ToastItem, ToastKind } from '@core/toasts/toast.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { ToastNotificationComponent } from '@ui-kit/toasts/toast-notification.component';

const kinds: ToastKind[] = ['neutral', 'info', 'success', 'warning', 'error'];
const longText =
  'Couldn’t locate the call in Recents since you haven’t communicated with this contact in past 7 days. Please save it as your client to have communication history displayed in Clients.';

@Component({
  selector: 'app-toasts-demo',
  imports: [ToastNotificationComponent],
  template: `
    <h2>Toasts</h2>
    <div class="samples">
      @for (item of items; track item.id) {
        <app-toast-notification [item]="item" />
      }
    </div>
    <div class="demo-panel">
      @for (kind of kinds; track kind) {
        <button
          type="button"
          class="secondary"
          (click)="toasts.open('A toast of kind ' + kind, kind)"
        >
          Open {{ kind }}
        </button>
      }
    </div>
  `,
  styles: `
    .samples {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(360px, 480px));
      gap: 16px;
      align-items: center;
    }
  `,
})
export class ToastsDemoComponent {
  protected readonly toasts = inject(ToastNotificationsService);
  protected readonly kinds = kinds;
  /**
   * Each kind yields a plain toast and one with an action, ten items in total. The suffix keeps
   * the ids apart, such as 'info' and 'info-action', which the template's `track item.id` relies
   * on. The long text goes to the error toast with an action, to show how wrapping works beside a
   * button.
   */
  protected readonly items: ToastItem[] = kinds.flatMap((kind) => [
    { id: kind, kind, message: 'The changes are saved' },
    {
      id: `${kind}-action`,
      kind,
      message: kind === 'error' ? longText : 'The list is ready',
      options: { action: { label: 'Download', handler: () => undefined } },
    },
  ]);
}
