import { Component, computed, input, output } from '@angular/core';
import type { ToastItem, ToastOptions, ToastResult } from '@core/toasts/toast.model';
import {
  IconCheckComponent,
  IconCloseComponent,
  IconInfoComponent,
  IconWarningComponent,
  IconXCircleComponent,
} from '@ui-kit/icons/icons.component';

@Component({
  selector: 'app-toast-notification',
  imports: [
    IconCheckComponent,
    IconCloseComponent,
    IconInfoComponent,
    IconWarningComponent,
    IconXCircleComponent,
  ],
  templateUrl: './toast-notification.component.html',
  styleUrl: './toast-notification.component.scss',
  host: { '[class]': 'item().kind', role: 'alert' },
})
export class ToastNotificationComponent {
  readonly item = input.required<ToastItem>();
  readonly hide = output<ToastResult>();

  protected readonly action = computed(() => this.item().options?.action);

  protected useAction({ handler }: NonNullable<ToastOptions['action']>): void {
    try {
      handler();
    } finally {
      this.hide.emit({ useActionHandler: true });
    }
  }
}
