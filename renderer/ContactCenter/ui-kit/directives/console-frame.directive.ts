import { Directive, ElementRef, inject, input } from '@angular/core';
import type { SafeResourceUrl } from '@angular/platform-browser';
import {
  CONSOLE_FRAME_ATTRIBUTE,
  FRAMED_APPLICATION_EVENT,
} from '@core/routing/console-frame.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';

/**
 * Shows a page of the web console in a frame. If the user has to log in there first, the login
 * leads to this application instead of the page, so the directive opens the page again.
 */
@Directive({
  selector: 'iframe[appConsoleFrame]',
  host: {
    [CONSOLE_FRAME_ATTRIBUTE]: '',
    '[src]': 'src()',
    [`(${FRAMED_APPLICATION_EVENT})`]: 'reopenPage()',
  },
})
export class ConsoleFrameDirective {
  private readonly frame = inject<ElementRef<HTMLIFrameElement>>(ElementRef).nativeElement;
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private reopenedSrc?: SafeResourceUrl;

  readonly src = input.required<SafeResourceUrl>();

  protected reopenPage(): void {
    const hasReopeningFailed = this.reopenedSrc === this.src();
    this.reopenedSrc = this.src();
    if (hasReopeningFailed) this.toastNotificationsService.openDefaultError();
    const newUrl = hasReopeningFailed ? 'about:blank' : this.frame.src;
    // The frame's current URL contains the login token. `replace` removes this URL from the
    // history, but setting `src` would keep it there.
    this.frame.contentWindow?.location.replace(newUrl);
  }
}
