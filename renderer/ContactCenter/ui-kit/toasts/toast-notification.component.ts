/*
 * Displays a single toast, with its kind as the host's CSS class, and reports through `hide` how
 * the user ended it. The component doesn't remove itself: the container passes the emitted result
 * on to the service together with the toast's id.
 */
import { Component, computed, input, output } from '@angular/core';
import type { ToastItem, ToastOptions, ToastResult } from '@core/toasts/toast.model';
import { ClickGuardDirective } from '@ui-kit/directives/click-guard.directive';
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
    ClickGuardDirective,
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

  private wasActionUsed = false;

  protected useAction({ handler }: NonNullable<ToastOptions['action']>): void {
    // On a busy page, the toast may still be visible when the second click of a double click
    // arrives.
    if (this.wasActionUsed) return;
    // Must be set before the handler runs. Otherwise a click that arrives while the handler is
    // running, or after it has thrown, would run it again.
    this.wasActionUsed = true;
    // Even if the handler throws, `hide` is emitted, so that a failing action doesn't leave the
    // toast open. The error still reaches the caller.
    try {
      handler();
    } finally {
      this.hide.emit({ useActionHandler: true });
    }
  }
}
