import { Component, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ToastAutoDeleteService } from '@core/toasts/toast-auto-delete.service';
import { closesByItself } from '@core/toasts/toast.model';
import { ToastNotificationsQuery } from '@core/toasts/toast-notifications.query';
import { pairwiseWithStart } from '@core/utils/stream-operators.model';
import { ToastNotificationComponent } from './toast-notification.component';

/** Shows the most urgent toast. The timers of the others are paused. */
@Component({
  selector: 'app-toast-notifications-container',
  imports: [ToastNotificationComponent],
  template: `
    @for (toast of toasts(); track toast.id) {
      <app-toast-notification
        animate.enter="fade-in"
        animate.leave="fade-out"
        [item]="toast"
        (hide)="toastAutoDeleteService.hide(toast.id, $event)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr); /* or a long text would widen the column */
      justify-items: start;
    }
    /* One that fades away lies under the next. */
    app-toast-notification {
      grid-area: 1 / 1;
      align-self: end;
    }
  `,
})
export class ToastNotificationsContainerComponent {
  protected readonly toastAutoDeleteService = inject(ToastAutoDeleteService);
  private readonly toastNotificationsQuery = inject(ToastNotificationsQuery);
  protected readonly toasts = toSignal(this.toastNotificationsQuery.selectAll({ limitTo: 1 }));

  constructor() {
    this.toastNotificationsQuery
      .selectFirst()
      .pipe(pairwiseWithStart(undefined), takeUntilDestroyed())
      .subscribe(([before, after]) => {
        if (before) this.toastAutoDeleteService.cancelAutoDelete(before.id);
        if (after && closesByItself(after)) {
          this.toastAutoDeleteService.setAutoDelete(after.id, { useActionHandler: false });
        }
      });
  }
}
